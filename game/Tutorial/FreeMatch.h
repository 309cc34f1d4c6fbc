#pragma once

#include "game/Core/Match/TutorialMatch.h"
#include "game/Flow/TurnStates.h"
#include "game/Tutorial/GuideService.h"
#include "game/Tutorial/LessonBook.h"

// What follows the lessons: the same match goes on by the rules, against the computer, and nobody points at anything.
namespace tindlewick::tutorial {

using match::TutorialStateId;

ENUM(TutorialMatchStateId, std::int32_t, None = 0, Setup, PlayerTurn, OpponentTurn)

/// Hands the match over to the rules engine on this device.
class SetupState : public flow::MatchState<TutorialMatchStateId> {
public:
    TutorialMatchStateId GetId() const override { return TutorialMatchStateId::Setup; }
    void Enter(State* prev) override;

private:
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    FIELDS(_communicationSubsystem)
};

/// The same machines as in any match play the turns.
template <class TTurnId> class TurnState : public fsm::NestedStateMachineState<TutorialMatchStateId, TTurnId> {
public:
    using State = fsm::State<TutorialMatchStateId>;
    void Enter(State* prev) override;
    fsm::StateMachine<TTurnId>& GetNestedStateMachine() const override { return *_turnStateMachine; }

private:
    void HandleTurnChanged();
    Asset<fsm::StateMachine<TTurnId>> _turnStateMachine;
    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_turnStateMachine, _matchSubsystem)
};
class PlayerTurnState : public TurnState<flow::PlayerTurnStateId> {
public:
    TutorialMatchStateId GetId() const override { return TutorialMatchStateId::PlayerTurn; }
};
class OpponentTurnState : public TurnState<flow::OpponentTurnStateId> {
public:
    TutorialMatchStateId GetId() const override { return TutorialMatchStateId::OpponentTurn; }
};

class TutorialGameplayMatchStateMachine : public fsm::StateMachine<TutorialMatchStateId> {
private:
    TutorialMatchStateId GetDefaultState() const override { return TutorialMatchStateId::Setup; }
    std::vector<State*> GetStates() override { return {&*_setup, &*_playerTurn, &*_opponentTurn}; }

    Asset<SetupState> _setup;
    Asset<PlayerTurnState> _playerTurn;
    Asset<OpponentTurnState> _opponentTurn;
    FIELDS(_setup, _playerTurn, _opponentTurn)
};

/// The player wins by himself: the other commander has few hit points left. It begins with what the lessons have left
/// him of his turn. Whoever doesn't find out how to win within some turns sees the opponent give up.
class MatchState : public fsm::NestedStateMachineState<TutorialStateId, TutorialMatchStateId> {
public:
    using State = fsm::State<TutorialStateId>;
    struct End {
        wire::Player winner{};
        wire::MatchResultReason reason{};
    };

    std::int32_t playerTurns = 4;    ///< until the opponent gives up; 0: he never does

    TutorialStateId GetId() const override { return TutorialStateId::Match; }
    void Enter(State* prev) override;
    fsm::StateMachine<TutorialMatchStateId>& GetNestedStateMachine() const override {
        return *_tutorialGameplayMatchStateMachine;
    }

private:
    match::TutorialMatch* match() const { return _matchSubsystem->GetMatch<match::TutorialMatch>(); }
    void HandleTimerUpdated(int timer, int tick);
    Task<> HandleTurnChanged();
    Task<> HandleCommandExecuting(Ref<commands::ICommand> command);
    std::optional<End> CheckForEndOfMatch(const commands::ICommand& command) const;
    /// Nobody's time runs while he reads.
    Task<> Explain(Saying saying, Ref<Rect> framed, Ref<Rect> target, vec2 offset,
                   std::vector<Substitution> substitutions = {});
    Task<> ExplainOpponent(Saying saying);
    Task<> ExplainRestOfTurn();
    int opponentHitpoints() const;

    Asset<TutorialGameplayMatchStateMachine> _tutorialGameplayMatchStateMachine;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<input::InputSubsystem> _inputSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<GuideService> _guideService;
    Asset<LessonBook> _book;
    std::int32_t _explainAt = 55;     // seconds left
    std::int32_t _patience = 8000;    ///< milliseconds for what the player is to see before he is told that he won
    FIELDS(playerTurns, _tutorialGameplayMatchStateMachine, _matchSubsystem, _inputSubsystem, _configSubsystem,
           _guideService, _book, _explainAt, _patience)

    bool _explainedTurnTimer = false;
    int _playedTurns = 0;
};

}
