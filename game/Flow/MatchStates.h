#pragma once

#include "engine/graphics/VirtualCamera.h"
#include "game/Flow/TurnStates.h"

// The course of a match on the screen:
//
//     Start → Intro → Picking → ChoosePlayer → PlayerTurn or OpponentTurn → ChoosePlayer …     End, from everywhere
//
// Pause stands before it, and whenever the match is fetched anew from the server.
namespace tindlewick::flow {

using GameplayState = MatchState<GameplayStateId>;

// ---- the states that any course of a match has, whatever enumeration names its states

/// Builds the board. The next states begin while it grows.
template <class TId> class StartState : public MatchState<TId> {
public:
    using State = fsm::State<TId>;
    TId GetId() const override { return TId::Start; }
    void Enter(State* prev) override;

private:
    Task<> Generate();
    Task<bool> Grow();    ///< false if the match began anew meanwhile
    Latest _generating;
};

/// From the loading screen over the board to the match: both sides see each other, and say that they are ready.
template <class TId> class IntroState : public MatchState<TId> {
public:
    using State = fsm::State<TId>;
    TId GetId() const override { return TId::Intro; }
    void Enter(State* prev) override;

private:
    Task<> Play();
    float _cameraTransitionBlendDuration = 2;
    BlendStyle _cameraTransitionBlendStyle = BlendStyle::EaseInOut;
    FIELDS(_cameraTransitionBlendDuration, _cameraTransitionBlendStyle)
};

/// Nobody may act: the arena loads, or the match is being fetched from the server.
template <class TId> class PauseState : public MatchState<TId> {
public:
    using State = fsm::State<TId>;
    TId GetId() const override { return TId::Pause; }
    void Enter(State* prev) override;
    void Leave(State* next) override;
};

template <class TId> class EndState : public MatchState<TId> {
public:
    using State = fsm::State<TId>;
    TId GetId() const override { return TId::End; }
    void Enter(State* prev) override;
};

// ---- those of a match between two sides

class PickingState : public GameplayState {
public:
    GameplayStateId GetId() const override { return GameplayStateId::Picking; }
    void Enter(State* prev) override;

private:
    Task<> Pick();
    Task<> End(int countdown);
    Task<> HandlePhaseChanged(wire::MatchPhase phase);
    Task<> HandleAutoPickingClicked();
    std::int32_t _countdownToBattle = 5;    // seconds
    FIELDS(_countdownToBattle)
    Busy _autoPicking;
};

class ChoosePlayerState : public GameplayState {
public:
    GameplayStateId GetId() const override { return GameplayStateId::ChoosePlayer; }
    void Enter(State* prev) override;
};

/// A turn runs a machine of its own, which begins anew with every turn.
template <class TTurnId> class TurnState : public fsm::NestedStateMachineState<GameplayStateId, TTurnId> {
public:
    using State = fsm::State<GameplayStateId>;
    void Enter(State* prev) override;
    fsm::StateMachine<TTurnId>& GetNestedStateMachine() const override { return *_turnStateMachine; }

private:
    void HandleTurnChanged() { this->Machine->Set(GameplayStateId::ChoosePlayer); }
    Asset<fsm::StateMachine<TTurnId>> _turnStateMachine;
    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_turnStateMachine, _matchSubsystem)
};
class PlayerTurnState : public TurnState<PlayerTurnStateId> {
public:
    GameplayStateId GetId() const override { return GameplayStateId::PlayerTurn; }
};
class OpponentTurnState : public TurnState<OpponentTurnStateId> {
public:
    GameplayStateId GetId() const override { return GameplayStateId::OpponentTurn; }
};

class GameplayStateMachine : public match::GameplayFlow {
public:
    void Setup() override;
    void Update() override;
    void Dispose() override;

private:
    GameplayStateId GetDefaultState() const override { return GameplayStateId::Pause; }
    std::vector<State*> GetStates() override;
    void follow(match::Match* match);

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<StartState<GameplayStateId>> _start;
    Asset<IntroState<GameplayStateId>> _intro;
    Asset<PickingState> _picking;
    Asset<ChoosePlayerState> _choosePlayer;
    Asset<PlayerTurnState> _playerTurn;
    Asset<OpponentTurnState> _opponentTurn;
    Asset<PauseState<GameplayStateId>> _pause;
    Asset<EndState<GameplayStateId>> _end;
    FIELDS(_matchSubsystem, _start, _intro, _picking, _choosePlayer, _playerTurn, _opponentTurn, _pause, _end)

    Ref<match::Match> _followed;
    Scope _matchEvents;
};

}
