#pragma once

#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Flow/MatchStates.h"
#include "game/Tutorial/FreeMatch.h"
#include "game/Tutorial/PickingState.h"
#include "game/Tutorial/PlacingState.h"
#include "game/Tutorial/PlayingState.h"

// The course of a new player's first match. It is the real match on the real screen; lessons take the place of turns.
//
//     Start → Intro → Picking → Placing → Playing → Match → End
//
// Who skips the rest goes to End from anywhere.
namespace tindlewick::tutorial {

class StartState : public flow::StartState<TutorialStateId> {
public:
    void Enter(State* prev) override;

private:
    Task<> Remember();
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_profileSubsystem)
};

class IntroState : public flow::IntroState<TutorialStateId> {};

class PauseState : public flow::PauseState<TutorialStateId> {
public:
    void Enter(State* prev) override;
    void Leave(State* next) override;
};

/// The match ends as if the opponent had given up, and the server hears that the player knows how to play.
class EndState : public flow::EndState<TutorialStateId> {
public:
    void Enter(State* prev) override;
    /// What the player gets for it; nothing when the server says no. Loot waits for the hub.
    Task<wire::TutorialMatchResultResponse> Claim(bool didWin);

private:
    Task<> Finish();
    Task<> ShowMatchResult();
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    int _patience = 4000;    // milliseconds that the result waits for its reward
    FIELDS(_configSubsystem, _profileSubsystem, _patience)
};

class TutorialGameplayStateMachine : public match::TutorialFlow {
public:
    void Setup() override;
    void Dispose() override;

private:
    TutorialStateId GetDefaultState() const override { return TutorialStateId::Pause; }
    std::vector<State*> GetStates() override;
    Task<> FollowSettings();

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<StartState> _start;
    Asset<IntroState> _intro;
    Asset<PickingState> _picking;
    Asset<PlacingState> _placing;
    Asset<PlayingState> _playing;
    Asset<MatchState> _match;
    Asset<PauseState> _pause;
    Asset<EndState> _end;
    FIELDS(_matchSubsystem, _start, _intro, _picking, _placing, _playing, _match, _pause, _end)
    Scope _inScene;
};

/// What both sides of a tutorial match have done, and what that counts. The opponent has given up.
wire::MatchResultResponse ResultOf(match::TutorialMatch& match, const wire::ScoringConstants& scoring,
                                   const wire::TutorialMatchResultResponse& reward);

}
