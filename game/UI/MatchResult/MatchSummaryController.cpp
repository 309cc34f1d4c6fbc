/*
 * Fills and runs the screen that stands over the board once a match has ended.
 * MatchSummaryController::Init works out the outcome from the player's side, hands it to the
 * banner and the result to the pages, sets texts, colours and effects, and then starts the
 * sequence that plays the steps. The banner reports its end through sequenceFinished, which GoHome
 * also reads to cut it short. A later answer comes in through FireMatchResultUpdated, which
 * refreshes gains and pages without running Init again. The stars won are added by a coroutine
 * that runs on beside the sequence.
 */
#include "game/UI/MatchResult/MatchSummaryController.h"

#include "engine/base/Replace.h"
#include "engine/graphics/VirtualCamera.h"
#include "engine/motion/TransformTweens.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Match/LastRival.h"
#include "game/Core/Match/SquadPower.h"
#include "game/Core/Match/TutorialMatch.h"
#include "game/Kit/Shine.h"
#include "game/Kit/Sides/Amounts.h"
#include "game/Kit/StarToggle.h"

namespace tindlewick::results {

DATA_ASSET(MatchResultReasonLocalizationConfig, SingleAsset)
COMPONENT(MatchResultElement, Component)
COMPONENT(MatchResultStep1Controller, kit::UISequenceStep)
COMPONENT(MatchResultStep2Controller, kit::UISequenceStep)
COMPONENT(MatchSummaryController, hud::MatchWidget)

using wire::MatchResultType, wire::Rank;

std::string MatchResultReasonLocalizationConfig::GetText(wire::MatchResultReason reason, MatchResultType type) const {
    // Whatever is neither a win nor a loss takes the draw texts. A reason without an entry gives
    // an empty string, so the caller needs no check.
    auto& texts = type == MatchResultType::Win    ? _matchResultReasonsWin
                  : type == MatchResultType::Lose ? _matchResultReasonsLose
                                                  : _matchResultReasonsDraw;
    auto* text = texts.find(reason);
    return text ? text->GetValue() : "";
}

void MatchResultElement::Init(MatchResultType result) {
    // A draw takes the losing sprite. An element without a sprite for the outcome is switched off,
    // so a picture meant just for winners leaves its other field empty.
    auto sprite = result == MatchResultType::Win ? _winSprite : _loseSprite;
    find<Image>()->setSprite(sprite);
    object().setActive(bool(sprite));
}

// ---- the banner ---------------------------------------------------------------------------------------------------
void MatchResultStep1Controller::Init(MatchResultType result) {
    _isWon = result == MatchResultType::Win;
    for (auto* element : object().findAllBelow<MatchResultElement>()) element->Init(result);
    // Start grows the portrait and the decoration from the scale they have, so both must be at
    // zero before it runs. The particles and flags stay off until their turn in the banner.
    _commanderPortrait->transform().setLocalScale(vec3(0));
    _decoration->transform().setLocalScale(vec3(0));
    _particles->setActive(false);
    for (auto& flag : _flags) flag->object().setActive(false);
}

Task<> MatchResultStep1Controller::Start() {
    // Builds a tween from one settings block: its target value on three axes, its duration and its
    // easing. The delay is not read here; Start adds the one it needs as an interval.
    auto scale = [](Rect& rect, const kit::AnimationSettingsFloat& settings) {
        return tweenLocalScale(rect.transform(), vec3(settings.targetValue), settings.duration).ease(settings.easing);
    };
    // Append puts a step after what is there, Join runs it beside the step appended last. So the
    // portrait comes in, the particles start if the match was won, the delay passes, and then
    // portrait and decoration move together.
    Sequence banner;
    banner.Append(scale(*_commanderPortrait, _startupInAnimation));
    banner.AppendCallback([this] { _particles->setActive(_isWon); });
    banner.AppendInterval(_startupOutAnimation.delay);
    banner.Append(scale(*_commanderPortrait, _startupOutAnimation));
    banner.Join(scale(*_decoration, _decorationAnimation));
    bool isFirst = true;
    for (auto& flag : _flags) {
        // The full height is read now, before the setter overwrites it, and becomes the end of the
        // unrolling. The flag is switched on by the setter, so it stays hidden until its tween
        // begins to run.
        float height = flag->height();
        auto unroll = tweenTo([] { return 0.f; },
                              [flag](float height) {
                                  flag->object().setActive(true);
                                  flag->setHeight(height);
                              },
                              height, _flagsAnimation.duration)
                          .ease(_flagsAnimation.easing);
        // std::exchange yields true for the first flag and false from then on. With three flags
        // that makes one Append and two Joins, so they unroll together once the portrait is done.
        std::exchange(isFirst, false) ? banner.Append(unroll) : banner.Join(unroll);
    }
    banner.onComplete([this] {
        sequenceFinished = true;
        _pulseAnimator->Animate();
    });
    banner.target(this);
    // Returns at once and does not wait for the banner; sequenceFinished tells when it has ended.
    return {};
}

void MatchResultStep1Controller::End() {
    // The flag is read before the base call, and an End that comes while the banner still moves
    // leaves it set. GoHome relies on this when it calls End twice.
    bool wasFinished = sequenceFinished;
    UISequenceStep::End();
    if (!wasFinished) sequenceFinished = true;
}

// ---- the pages ----------------------------------------------------------------------------------------------------
void MatchResultStep2Controller::Show() {
    UISequenceStep::Show();
    _matchResultContentController->Next();
}

// ---- the whole ----------------------------------------------------------------------------------------------------
void MatchSummaryController::Init(const wire::MatchResultResponse& matchResult) {
    auto type = matchResult.GetMatchResultType(match().player(), match().opponent());
    bool isWon = type == MatchResultType::Win;
    _step1Controller->object().setActive(true);
    _step2Controller->object().setActive(true);
    _step1Controller->Init(type);
    _step2Controller->Init(matchResult);

    audio::AudioController::PlayEffect(isWon ? _winFanfare : _loseFanfare);
    _titleText->SetRef(isWon ? _winHeaderText : type == MatchResultType::Lose ? _loseHeaderText : _drawHeaderText);
    // A draw has a header of its own but shares the colour of a loss.
    _titleText->setColor(isWon ? _winColor : _loseColor);
    _titleReasonText->setText(reasonOf(matchResult, type));
    // Null unless this is a tutorial match. A skipped one replaces the header and the reason
    // written just above, so this has to come after them.
    const auto* lessons = _matchSubsystem->GetMatch<match::TutorialMatch>();
    const bool isSkipped = lessons && lessons->Skipped();
    if (isSkipped) {
        _titleText->SetRef(_skippedHeaderText);
        _titleReasonText->SetRef(_skippedText);
    }
    // Order matters from here: the lesson is hidden first, showLesson may bring it back, and
    // showGains then looks at whether it is active to choose the continue text.
    _lesson->object().setActive(false);
    if (type == MatchResultType::Lose) showLesson(matchResult);
    auto* own = resultOf(match().player(), matchResult);
    showPlayer(isWon);
    if (auto best = Application::current().get<match::PawnDeeds>().Best(match(), match().player()); best && isWon)
        _gains->Honour(best->first, best->second);
    if (own) showGains(*own);
    // Nothing waits for the stars: Init goes on while they come in one by one.
    if (isWon && own && own->starChange > 0) addStars(own->starChange).forget();
    // A draw gets neither petals nor ashes, and a skipped tutorial gets no petals even if it
    // counts as won.
    _petals->setActive(isWon && !isSkipped);
    _ashes->setActive(type == MatchResultType::Lose);
    _wayHome->Init(matchResult);
    _uiSequence->StartSequence();
    Ref<Camera> camera = gameplay().Cameras.Camera;
    // Without a camera, or without a brain on it, the blur is left out. Otherwise it rises from
    // the present value to _blur.
    if (Ref<CameraBrain> sight = camera ? camera->find<CameraBrain>() : nullptr)
        tweenTo([sight] { return sight->outOfFocus; }, [sight](float now) { sight->outOfFocus = now; }, _blur,
                _blurDuration)
            .target(sight.get());
}

// With what the winner had left: who was near it plays again.
std::string MatchSummaryController::reasonOf(const wire::MatchResultResponse& matchResult, MatchResultType type) const {
    // What is left is measured for the winning side, whichever that is. The draw check keeps the
    // prefix for a close match away where nobody won.
    const auto left = match::Remains::Of(match(), matchResult.winningPlayer);
    const bool isClose = type != MatchResultType::Draw && left.areFew(matchResult.reason);
    return (isClose ? _close.GetValue() + " " : "")
           + filled(_reasonConfig->GetText(matchResult.reason, type),
                    {{"{left}", hud::grouped(left.hitpoints)}, {"{heroes}", std::to_string(left.heroes)}});
}

// Only where heroes decided it, and only what the match itself tells.
void MatchSummaryController::showLesson(const wire::MatchResultResponse& matchResult) {
    using enum wire::MatchResultReason;
    if (matchResult.reason != KingSlayed && matchResult.reason != LastKnightKilled) return;
    // Counts the kills made by one side. The opponent's kills are therefore the player's losses,
    // which is why the two calls below look crossed.
    auto felled = [&](wire::Player side) {
        auto& score = side == wire::Player::A ? matchResult.matchScorePlayerA : matchResult.matchScorePlayerB;
        return std::ranges::count(score.actions, wire::MatchActionType::Kills, &wire::MatchAction::type);
    };
    // How far the opponent's army is ahead; negative when the player had the stronger one.
    const int own = match::ArmyPower(match(), match().player()),
              more = match::ArmyPower(match(), match().opponent()) - own;
    const auto losses = felled(match().opponent()), kills = felled(match().player());
    _lesson->SetSubstitution("{amount}", std::to_string(more));
    _lesson->SetSubstitution("{theirs}", std::to_string(losses));
    _lesson->SetSubstitution("{own}", std::to_string(kills));
    // The first lesson that fits wins. With _muchPower at 0.1 and an own power of 1000, a lead of
    // 150 picks the power lesson and one of 50 does not; an own power of zero rules it out. Next,
    // 5 losses against 3 kills pass, as 5 > 4, but 4 against 3 do not. If the last knight fell and
    // neither fits, the lesson stays hidden.
    if (own > 0 && float(more) > _muchPower * float(own)) _lesson->SetRef(_lessonPower);
    else if (losses > kills + 1) _lesson->SetRef(_lessonTogether);
    else if (matchResult.reason == KingSlayed) _lesson->SetRef(_lessonFlames);
    else return;
    _lesson->object().setActive(true);
    auto* result = resultOf(match().player(), matchResult);
    if (result && std::ranges::any_of(result->heroXPChange, [](auto& change) { return change.xp > 0; }))
        _continueText->SetRef(_toTheHeroes);    // what they have learnt comes next
}

void MatchSummaryController::showGains(const wire::PlayerMatchResult& own) {
    _gains->Show(own);
    // A visible lesson keeps its continue text, also when an update calls this again.
    if (own.lootDrop && !_lesson->isActive()) _continueText->SetRef(_toTheLoot);
}

void MatchSummaryController::FireMatchResultUpdated(const wire::MatchResultResponse& response) {
    // The own view and the pages are brought up to date before the event goes out, so listeners
    // find them already changed.
    if (auto* own = resultOf(match().player(), response)) showGains(*own);
    _step2Controller->HandleMatchResultUpdated(response);
    onMatchResultUpdated(response);
}

void MatchSummaryController::GoHome() {
    _step2Controller->LeaveOut();
    // If the banner still moves, the first End marks it finished, so the one below is always
    // entered with sequenceFinished set.
    if (!_step1Controller->sequenceFinished) _step1Controller->End();
    _step1Controller->End();
}

// One after the other, beside those that he had.
Task<> MatchSummaryController::addStars(int won) {
    co_await scope.join();
    co_await Pause(_starDelay);
    auto stars = _rankStars->object().findAllBelow<kit::StarToggle>();
    // Finds the new stars by comparing before and after: those already lit are dropped, Init
    // lights the row with the won stars added, and those still dark are dropped too. With 2 of 5
    // lit and 1 won, three remain and then one. It relies on the profile still holding the count
    // from before the match.
    std::erase_if(stars, [](kit::StarToggle* star) { return star->find<Toggle>()->isOn(); });
    auto& profile = match().profiles().player;
    _rankStars->Init(profile.currentRank, profile.rankingStars + won);
    std::erase_if(stars, [](kit::StarToggle* star) { return !star->find<Toggle>()->isOn(); });
    // Init has lit the new stars at once, so they are cleared again before each is animated in
    // turn.
    for (auto* star : stars) star->Clear();
    for (auto* star : stars) {
        co_await star->AnimateIn();
        star->object().child("Halo")->setActive(true);
        star->object().child("Won")->setActive(true);
    }
    _way->Show(profile.currentRank, *_rankStars);
}

void MatchSummaryController::showPlayer(bool isWon) {
    auto& profile = match().profiles().player;
    const auto commander = match().GetPlayerInfo(match().player())->commander.type;
    // White leaves colours as they are when multiplied. A draw is tinted like a loss.
    const auto light = isWon ? Color{1, 1, 1, 1} : _loseTint;
    // Without an appearance the sprites stay as they were, but the tint below is still applied.
    if (auto look = _commanderConfig->GetAppearance(commander)) {
        _commanderImage->setSprite(isWon ? look->victory : look->defeat);
        _commanderBackground->setColor(look->backgroundColor * light);
        for (auto& flag : _commanderFlags) flag->setSprite(look->bannerImage);
    }
    _commanderImage->setColor(light);
    if (auto* ribbon = _titleText->object().parent()->find<Image>()) ribbon->setColor(light);
    for (auto& flag : _commanderFlags) flag->setColor(light);
    if (auto look = _ranksConfig->GetAppearance(profile.currentRank)) _rankText->SetRef(look->name);
    _rankIcon->Init(profile.currentRank);
    // With the rank that he had: another page leads to the next one.
    _rankStars->Init(profile.currentRank, profile.rankingStars);
    _way->Show(profile.currentRank, *_rankStars);
    // The multiplier's parent is switched so that what stands around the number goes with it;
    // either that or the plain coins are shown.
    _rankGoldMultiplier->object().parent()->setActive(isWon);
    _plainCoins->setActive(!isWon);
    auto& ranks = _configSubsystem->server().rankInformation;
    auto *own = ranks.find(profile.currentRank), *lowest = ranks.find(Rank::PeasantI);
    // The multiplier is relative to the lowest rank: 200 against 100 gives "x2". The check on the
    // lowest value prevents a division by zero, and without it the text is left alone.
    if (own && lowest && lowest->tokenPercentage > 0)
        _rankGoldMultiplier->setText("x" + culture().format(own->tokenPercentage / lowest->tokenPercentage, "0.##"));
}

}
