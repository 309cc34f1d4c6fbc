#pragma once

#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::flow {

using actions::ActionPtr, actions::ActionType, actions::BoardCoordinates;

/// The one road by which what the player decides reaches the match. States plan while the player looks around, and
/// execute what was confirmed. It knows no rules: the action tells whether it makes sense, the match what comes of it.
class ActionService : public SingleAsset {
public:
    void Plan(ActionPtr action);    ///< in place of what was planned; told by the match's events
    void Cancel();
    void Confirm(ActionPtr action);
    bool IsPlanned(ActionType type, BoardCoordinates origin, std::optional<BoardCoordinates> target) const;

    /// Ends when the board has shown the answer. False when the match didn't do it: it makes no sense any more, was
    /// sent already, was refused, or the match went on without it.
    Task<bool> Execute(ActionPtr action);

    const ActionPtr& planned() const { return _planned; }
    const ActionPtr& executing() const { return _executing; }
    bool isActing(const Guid& pawn) const { return std::ranges::find(_acting, pawn) != _acting.end(); }

private:
    using Accepts = std::function<bool(const commands::ICommand&)>;
    Task<bool> Send(ActionPtr action);
    Task<bool> Play(ActionPtr action, Accepts isAnswer, std::function<Task<>()> request);
    Task<bool> Surrender(ActionPtr action);
    bool mayAct(const actions::Action& action) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<commands::CommandsSubsystem> _commandsSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    FIELDS(_matchSubsystem, _commandsSubsystem, _profileSubsystem, _communicationSubsystem)

    ActionPtr _planned, _executing;
    std::vector<Guid> _acting;    // whose requests are on their way or being shown
};

}
