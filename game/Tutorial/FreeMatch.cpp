/*
 * Plays the match that follows the lessons, as state machines within each other: MatchState is one
 * state of the tutorial and holds the machine of setup and turns, whose turn states each hold the
 * machine that plays the turn. SetupState starts the match and picks the first turn; after that
 * each change of turn picks the next. Meanwhile MatchState listens to the clock, the turns and the
 * commands, stops the match to explain something, and leaves for End when a command decides the
 * match or the opponent gives up.
 */
#include "game/Tutorial/FreeMatch.h"

#include "game/Board/Arena/MovableCamera.h"
#include "game/Core/Player/Analytics.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Sides/Amounts.h"
#include "game/Tutorial/TutorialStates.h"

namespace tindlewick::tutorial {

// The second name is the base. For the nested states it is the plain fsm::State, with the
// NestedStateMachineState between them passed over.
DATA_ASSET(fsm::State<TutorialMatchStateId>, SingleAsset)
DATA_ASSET(flow::MatchState<TutorialMatchStateId>, fsm::State<TutorialMatchStateId>)
DATA_ASSET(SetupState, flow::MatchState<TutorialMatchStateId>)
DATA_ASSET(TurnState<flow::PlayerTurnStateId>, fsm::State<TutorialMatchStateId>)
DATA_ASSET(TurnState<flow::OpponentTurnStateId>, fsm::State<TutorialMatchStateId>)
DATA_ASSET(PlayerTurnState, TurnState<flow::PlayerTurnStateId>)
DATA_ASSET(OpponentTurnState, TurnState<flow::OpponentTurnStateId>)
DATA_ASSET(fsm::StateMachine<TutorialMatchStateId>, ScriptableObjectSubsystem)
DATA_ASSET(TutorialGameplayMatchStateMachine, fsm::StateMachine<TutorialMatchStateId>)
DATA_ASSET(MatchState, fsm::State<TutorialStateId>)

static TutorialMatchStateId turnOf(const match::Match& match) {
    return match.isPlayerTurn() ? TutorialMatchStateId::PlayerTurn : TutorialMatchStateId::OpponentTurn;
}

// Null while there is no instancer, so callers have to check.
static Ref<Tutorial> layer() {
    auto* instancer = ui::UIInstancer::Instance();
    return instancer ? instancer->Tutorial() : nullptr;
}

// ---- its turns -----------------------------------------------------------------------------------------------------
void SetupState::Enter(State* prev) {
    flow::MatchState<TutorialMatchStateId>::Enter(prev);
    auto& match = *_matchSubsystem->GetMatch<match::TutorialMatch>();
    match.SetCommunicator(_communicationSubsystem->local());
    match.SetAIActive(true);
    match.Start();
    analytics::LogEvent("start_tutorial_ai_match",
                        {{"duration", std::chrono::duration<double>(match.Duration()).count()}});
    if (!_inputSubsystem->IsGameplayInputActive()) _inputSubsystem->SetGameplayInputActive(true);
    if (Ref<scenes::MovableCamera> camera = _matchSubsystem->gameplay().Cameras.MovableCamera)
        camera->setCanNavigate(true);
    // Comes last because it leaves this state; input and camera are ready by then.
    Machine->Set(turnOf(match));
}

template <class TTurnId> void TurnState<TTurnId>::Enter(State* prev) {
    fsm::NestedStateMachineState<TutorialMatchStateId, TTurnId>::Enter(prev);
    // Entering the nested machine comes first, and if this state is no longer active afterwards,
    // it must not listen for turns any more.
    if (this->Active)
        this->inState.on(_matchSubsystem->match()->events().Gameplay.OnTurnChanged, this,
                         &TurnState::HandleTurnChanged);
}
template <class TTurnId> void TurnState<TTurnId>::HandleTurnChanged() {
    // Reads whose turn it is from the match instead of switching over, so a repeated event can't
    // put the states out of step with it.
    this->Machine->Set(turnOf(*_matchSubsystem->match()));
}
// The bodies stand here and not in the header, so a further kind of turn needs its own line.
template class TurnState<flow::PlayerTurnStateId>;
template class TurnState<flow::OpponentTurnStateId>;

// ---- the whole -----------------------------------------------------------------------------------------------------
void MatchState::Enter(State* prev) {
    if (auto layer = tutorial::layer()) layer->Deactivate(true).forget();
    _explainedTurnTimer = playerTurns > 0;    // the words before his own turn say it
    _playedTurns = 0;
    // The two values above are set before this, since the nested machine starts the match from
    // here.
    fsm::NestedStateMachineState<TutorialStateId, TutorialMatchStateId>::Enter(prev);
    inState.on(match()->events().Commands.OnCommandExecuting, this, &MatchState::HandleCommandExecuting);
    inState.on(match()->events().Gameplay.OnTimeUpdated, this, &MatchState::HandleTimerUpdated);
    inState.on(match()->events().Gameplay.OnTurnChanged, this, &MatchState::HandleTurnChanged);
    if (match()->isPlayerTurn() && playerTurns > 0) ExplainRestOfTurn().forget();
}

void MatchState::HandleTimerUpdated(int timer, int /*tick*/) {
    // The mark is exchanged last, so it is set only when the words really come. With _explainAt at
    // 55, second 56 returns and leaves it unset, 55 sets it and explains, and 54 returns because
    // it is set.
    if (!match()->isPlayerTurn() || timer > _explainAt || std::exchange(_explainedTurnTimer, true)) return;
    auto& turn = _matchSubsystem->gameplay().HUD.as<hud::HeadUpDisplay>()->turn();
    Explain(_book->turnTimer, turn.find<Rect>(), turn.timer().find<Rect>(), {0, 0.5f}).forget();
}

Task<> MatchState::HandleTurnChanged() {
    co_await inState.join();
    if (!match()->isPlayerTurn() || playerTurns == 0 || opponentHitpoints() <= 0) co_return;
    // With playerTurns at 4, the first change to the player brings freeTurn, the second to fourth
    // bring freeTurnAgain, and at the fifth the opponent gives up. The turn he has left from the
    // lessons isn't counted.
    if (_playedTurns++ < playerTurns)
        co_return co_await ExplainOpponent(_playedTurns == 1 ? _book->freeTurn : _book->freeTurnAgain);
    co_await ExplainOpponent(_book->opponentGivesUp);
    match()->SetAIActive(false);    // its result is that of the lessons
    Machine->Set(TutorialStateId::End);
}

int MatchState::opponentHitpoints() const {
    for (auto& pawn : match()->state().Pawns())
        if (pawn->type == wire::PawnType::Commander && pawn->player == match()->opponent())
            return pawn->attributes.hitpoints();
    // No commander on the board counts as one without hit points, and HandleTurnChanged then says
    // nothing more.
    return 0;
}

// Not a coroutine itself: the hit points are read when it is called, not when the words appear.
Task<> MatchState::ExplainOpponent(Saying saying) {
    auto* opponent = _matchSubsystem->gameplay().HUD.as<hud::HeadUpDisplay>()->opponent().find<Rect>();
    return Explain(std::move(saying), opponent, opponent, {0, -0.5f},
                   {{"{hp}", hud::grouped(opponentHitpoints()), {}}});
}

Task<> MatchState::ExplainRestOfTurn() {
    auto& turn = _matchSubsystem->gameplay().HUD.as<hud::HeadUpDisplay>()->turn();
    return Explain(_book->restOfTurn, turn.find<Rect>(), turn.stamina().find<Rect>(), {0, 0.5f},
                   {{"{rest}", std::to_string(match()->stamina()), {}}});
}

Task<> MatchState::Explain(Saying saying, Ref<Rect> framed, Ref<Rect> target, vec2 offset,
                           std::vector<Substitution> substitutions) {
    co_await inState.join();
    const auto layer = tutorial::layer();
    // Held in a Ref of its own, so that the match paused below is also the one resumed at the end,
    // whatever the subsystem holds by then.
    const Ref<match::TutorialMatch> match = this->match();
    // Returns before anything is stopped; past this point everything switched off has to be
    // switched on again.
    if (!layer) co_return;
    auto& camera = *_matchSubsystem->gameplay().Cameras.MovableCamera.as<scenes::MovableCamera>();
    match->Pause();
    camera.setCanNavigate(false);
    _inputSubsystem->SetGameplayInputActive(false);
    layer->Activate();
    layer->ClickBlocker().SetActive(true);
    // The words wait until the display has announced the current turn, so that the two don't cover
    // each other. The match is already paused by then, so waiting costs nobody time.
    const auto announced = Until(
        [&] { return _matchSubsystem->gameplay().HUD.as<hud::HeadUpDisplay>()->announcedTurn() == match->turns(); }, 0);
    co_await announced;
    const Held showing(_guideService->Show(framed, target,
                                           {.localized = saying.text,
                                            .substitutions = std::move(substitutions),
                                            .position = saying.position,
                                            .offset = saying.offset},
                                           offset, true));
    co_await showing;
    // Undone in the reverse order of the start: layer, input, camera and, last of all, the clock.
    // Time runs again only once the player can act.
    co_await layer->Deactivate(true);
    _inputSubsystem->SetGameplayInputActive(true);
    camera.setCanNavigate(true);
    match->Resume();
}

std::optional<MatchState::End> MatchState::CheckForEndOfMatch(const commands::ICommand& command) const {
    if (auto* attack = dynamic_cast<const commands::Command<wire::AttackResponse>*>(&command)) {
        const bool isKill = std::ranges::count(attack->Metadata().attack.hits, wire::HitType::Kill, &wire::Hit::type);
        const auto pawns = match()->state().Pawns();
        const auto loser = wire::Opponent(match()->activePlayer());
        // Counted while the command is still being carried out, so whoever falls is still among
        // them. A kill with 1 left ends the match; a kill with 2 left, one of them hit, leaves one
        // standing.
        const auto left = std::ranges::count(pawns, loser, [](auto& pawn) { return pawn->player; });
        if (isKill && left == 1) return End{match()->activePlayer(), wire::MatchResultReason::LastKnightKilled};
    }
    // Here the hit points come from the command and not from the pawn. The winner follows from
    // whose commander it is, so this holds for both sides.
    if (auto* hit = dynamic_cast<const commands::Command<wire::CommanderHitPayload>*>(&command))
        if (auto* commander =
                _matchSubsystem->gameplay().Board.as<board::Board>()->views().Pawns.Get(hit->Metadata().target);
            commander && hit->Metadata().hitpoints <= 0)
            return End{wire::Opponent(commander->player()), wire::MatchResultReason::KingSlayed};
    return {};
}

Task<> MatchState::HandleCommandExecuting(Ref<commands::ICommand> command) {
    co_await inState.join();
    const auto end = CheckForEndOfMatch(*command);
    // A match that has already ended isn't ended a second time.
    if (!end || match()->ended()) co_return;
    co_await WaitFor::Frames(1);
    const bool didWin = end->winner == match()->player();
    // Asked for before the words and awaited only after them, so that the reward can be on its way
    // while the player reads.
    auto claiming = library().single<EndState>().Claim(didWin);
    if (didWin) {
        match()->Pause();    // he who has lost doesn't go on
        auto seen = match()->events().Commands.WaitForCommandExecuted([=](auto& played) { return played == command; });
        // Waits until this very command has been played, but no longer than _patience, 8000
        // milliseconds by default, so that a signal that fails to come can't hold up the end.
        co_await Race({seen, Delay(_patience)});
        co_await ExplainOpponent(_book->won);
    }
    const auto reward = co_await claiming;
    auto result = ResultOf(*match(), _configSubsystem->gameplay().scoringConstants, reward);
    // Reason and winner come from the command that was found to decide the match, and replace what
    // ResultOf has put there.
    result.reason = end->reason;
    result.winningPlayer = end->winner;
    // The score opposite the winner: if A wins, B's loses any Win modifier it was given.
    auto& loser = end->winner == wire::Player::A ? result.matchScorePlayerB : result.matchScorePlayerA;
    std::erase_if(loser.modifiers, [](auto& one) { return one.type == wire::MatchScoreModifierType::Win; });
    match()->SetAIActive(false);    // its result is that of the lessons
    co_await match()->End(std::move(result), false);
    Machine->Set(TutorialStateId::End);
}

}
