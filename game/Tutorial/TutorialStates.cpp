/*
 * Connects the tutorial's states with the match, the analytics and the profile, and works out the
 * result that the match ends with. Entering the end starts two coroutines that don't wait for each
 * other: one records that the tutorial is over, the other claims the reward and ends the match
 * with what ResultOf makes of it. Both read the match's skipped flag, so it must be set before
 * that state is entered. The machine also takes the tutorial's layer away while the settings are
 * open.
 */
#include "game/Tutorial/TutorialStates.h"

#include "game/Core/Player/AnalyticsNames.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::tutorial {

DATA_ASSET(StartState, flow::StartState<TutorialStateId>)
DATA_ASSET(IntroState, flow::IntroState<TutorialStateId>)
DATA_ASSET(PauseState, flow::PauseState<TutorialStateId>)
DATA_ASSET(EndState, flow::EndState<TutorialStateId>)
DATA_ASSET(TutorialGameplayStateMachine, match::TutorialFlow)

static double secondsOf(const match::TutorialMatch& match) {
    // Keeps the fraction: 90500 milliseconds become 90.5.
    return std::chrono::duration<double>(match.Duration()).count();
}

// ---- the begin, and a break ----------------------------------------------------------------------------------------
void StartState::Enter(State* prev) {
    flow::StartState<TutorialStateId>::Enter(prev);
    Remember().forget();
}
Task<> StartState::Remember() {
    analytics::LogEvent(analytics::EventTutorialBegin);
    co_await _profileSubsystem->prefs().SetBool(profile::TUTORIAL_STARTED_PERF_KEY, true);
}

void PauseState::Enter(State* prev) {
    flow::PauseState<TutorialStateId>::Enter(prev);
    auto* match = _matchSubsystem->GetMatch<match::TutorialMatch>();
    // Pause is also the machine's default state, so there may be no match yet, or one that hasn't
    // started.
    if (match && match->started()) match->Pause();
}
void PauseState::Leave(State* next) {
    flow::PauseState<TutorialStateId>::Leave(next);
    if (auto* match = _matchSubsystem->GetMatch<match::TutorialMatch>()) match->Resume();
}

// ---- the end -------------------------------------------------------------------------------------------------------
void EndState::Enter(State* prev) {
    flow::EndState<TutorialStateId>::Enter(prev);
    Finish().forget();
    ShowMatchResult().forget();
}

Task<> EndState::Finish() {
    auto& match = *_matchSubsystem->GetMatch<match::TutorialMatch>();
    // Read before the last line of this method sets the same preference; afterwards a first skip
    // couldn't be told from a later one.
    const bool isFirst = !_profileSubsystem->prefs().GetBool(profile::TUTORIAL_FINISHED_PREF_KEY);
    analytics::LogEvent(!match.Skipped() ? analytics::EventTutorialComplete
                        : isFirst        ? "initial_tutorial_skipped"
                                         : analytics::EventTutorialSkipped,
                        {{"duration", secondsOf(match)}});
    auto* instancer = ui::UIInstancer::Instance();
    if (instancer && instancer->Tutorial()) instancer->Tutorial()->Deactivate(true).forget();
    co_await _profileSubsystem->prefs().SetBool(profile::TUTORIAL_FINISHED_PREF_KEY, true);
}

// Whatever the server says, the match ends; what it didn't hear is told again in the hub.
Task<> EndState::ShowMatchResult() {
    Ref<match::TutorialMatch> match = _matchSubsystem->GetMatch<match::TutorialMatch>();
    if (match->ended()) co_return;    // the free match has a result of its own
    auto claim = Claim(true);
    // The reward has `_patience` milliseconds, 4000 unless configured otherwise. An answer after
    // 1500 is used; if none has come by 4000, the match ends with an empty reward.
    co_await Race({IPromise(claim), IPromise(Delay(_patience))});
    wire::TutorialMatchResultResponse reward;
    // Asks first whether the claim is finished, because awaiting an unfinished one would wait
    // beyond the limit.
    if (claim.IsFinished()) reward = co_await claim;
    if (match) co_await match->End(ResultOf(*match, _configSubsystem->gameplay().scoringConstants, reward), true);
}

Task<wire::TutorialMatchResultResponse> EndState::Claim(bool didWin) {
    // Who has claimed before gets an empty reward, and no request is made.
    if (_profileSubsystem->profile().claimedTutorialCompletion) co_return {};    // there is one for everybody
    wire::TutorialMatchResultResponse reward;
    const bool isSkipped = _matchSubsystem->GetMatch<match::TutorialMatch>()->Skipped();
    try {
        // A failed request is logged and leaves the reward empty, so the caller can still end the
        // match.
        reward = co_await _profileSubsystem->ClaimTutorialCompletion(didWin, isSkipped);
    } catch (const std::exception&) { logFailure(std::current_exception()); }
    if (reward.lootDrop && !reward.lootDrop->IsEmpty()) _matchSubsystem->AddLootDrop(*reward.lootDrop);
    co_return reward;
}

wire::MatchResultResponse ResultOf(match::TutorialMatch& match, const wire::ScoringConstants& scoring,
                                   const wire::TutorialMatchResultResponse& reward) {
    using wire::MatchActionType, wire::MatchScoreModifierRewardType;
    // How far the value has come from one bound to the other, kept within 0 and 1: between 100 and
    // 300, 150 gives 0.25 and 400 gives 1. Equal bounds give 0 instead of a division by zero.
    auto share = [](std::int32_t from, std::int32_t to, double value) {
        return from == to ? 0 : std::clamp((float(value) - float(from)) / float(to - from), 0.f, 1.f);
    };
    wire::MatchResultResponse result{.matchId = match.id(),
                                     .reason = wire::MatchResultReason::Surrender,
                                     .winningPlayer = match.player(),
                                     .rewardMultiplierA = 1,
                                     .rewardMultiplierB = 1};
    // `points` refers to the final score inside the result, so this both fills that field and
    // feeds the modifiers below. The sum must be complete before they are made.
    auto fill = [&](wire::Player side, wire::MatchScore& score, std::int32_t& points) {
        score.actions = match.GetActions(side);
        for (auto& action : score.actions) {
            // The cap holds for each attack by itself, not for their sum. With a cap of 50, an
            // attack of 80, a heal of 30 and another action of 10 make 60 points. The listed
            // actions keep their own scores, heals included.
            if (action.type == MatchActionType::Attack)
                points += std::min(action.score, scoring.attacks.maxScoreForActions);
            else if (action.type != MatchActionType::Heal) points += action.score;
        }
        score.modifiers = {
            {share(scoring.overall.minScore, scoring.overall.scoreForFullRewards, points),
             wire::MatchScoreModifierType::Score, MatchScoreModifierRewardType::Reward},
            {share(scoring.time.minPlayTime, scoring.time.maxPlayTime, secondsOf(match)),
             wire::MatchScoreModifierType::Time, MatchScoreModifierRewardType::Reward},
            {scoring.gameResult.winModifier, wire::MatchScoreModifierType::Win, MatchScoreModifierRewardType::Score}};
    };
    fill(wire::Player::A, result.matchScorePlayerA, result.playerAScoreFinal);
    fill(wire::Player::B, result.matchScorePlayerB, result.playerBScoreFinal);
    result.playerResults = {{.tokenIncrease = reward.tokenIncrease.text(),
                             .starChange = reward.starChange,
                             .player = match.player(),
                             .seasonPassXP = reward.seasonPassXP,
                             .lootDrop = reward.lootDrop}};
    return result;
}

// ---- the machine ---------------------------------------------------------------------------------------------------
std::vector<TutorialGameplayStateMachine::State*> TutorialGameplayStateMachine::GetStates() {
    return {&*_start, &*_intro, &*_picking, &*_placing, &*_playing, &*_match, &*_pause, &*_end};
}

void TutorialGameplayStateMachine::Setup() {
    match::TutorialFlow::Setup();
    FollowSettings().forget();
}

void TutorialGameplayStateMachine::Dispose() {
    match::TutorialFlow::Dispose();
    // Ends what FollowSettings has tied to this scope, its two listeners among it.
    _inScene.end();
}

// While the settings are open, no darkness and no blocker stands in their way. The lesson waits as it is.
Task<> TutorialGameplayStateMachine::FollowSettings() {
    co_await _inScene.join();
    // The listeners belong to the display, which may not be there yet when the machine is set up.
    co_await Until([this] { return _matchSubsystem->gameplay().HUD; });
    auto& display = *_matchSubsystem->gameplay().HUD.as<hud::HeadUpDisplay>();
    auto hidden = std::make_shared<Ref<SceneObject>>();    // none in the turn that the player has for himself
    _inScene.atEnd(display.OnSettingsOpened.add(this, [hidden] {
        auto& layer = ui::UIInstancer::Instance()->Tutorial();
        // A layer that is already inactive isn't remembered, so closing the settings won't light
        // up what was dark before they opened.
        if (!layer || !layer->object().isActive()) return;
        *hidden = &layer->object();
        layer->object().setActive(false);
    }));
    _inScene.atEnd(display.OnSettingsClosed.add(this, [hidden] {
        // The exchange forgets the layer as it is brought back, so closing twice does nothing the
        // second time.
        if (auto layer = std::exchange(*hidden, nullptr)) layer->setActive(true);
    }));
}

}
