#pragma once

#include "game/Core/Match/CommandsSubsystem.h"

#include "protocol/MatchResponses.h"

// What the answers of a match do. Each first corrects the mirror and then plans the command that shows it, so that the
// mirror already holds the outcome while the board still plays it.
namespace tindlewick::match {

class Match;
class MatchSubsystem;

template <class T> using CommandTemplate = Asset<commands::Command<T>>;

class AnswerHandler : public SingleAsset {
protected:
    Match* match() const;    ///< the running one
    void plan(std::vector<Pin<commands::ICommand>> commands) const { _commandsSubsystem->Plan(std::move(commands)); }
    template <class T> void plan(const CommandTemplate<T>& command, const T& answer) const {
        if (command) _commandsSubsystem->Plan(command->From(answer));    // without a board nothing is shown
    }

    Asset<MatchSubsystem> _matchSubsystem;
    Asset<commands::CommandsSubsystem> _commandsSubsystem;
    FIELDS(_matchSubsystem, _commandsSubsystem)
};

class PickingHandler : public AnswerHandler {
public:
    void Handle(const wire::PickingResponse& response);
};

class TimerUpdateHandler : public AnswerHandler {
public:
    void Handle(const wire::TimerUpdateResponse& response);
};

class GhostPlacedHandler : public AnswerHandler {
public:
    void Handle(const wire::GhostPlacedResponse& response);
    void Handle(const wire::MultiGhostPlacedResponse& response);

private:
    CommandTemplate<wire::GhostPlacedResponse> _singleCommand;
    CommandTemplate<wire::MultiGhostPlacedResponse> _multiCommand;
    FIELDS(_singleCommand, _multiCommand)
};

class GhostRemovedHandler : public AnswerHandler {
public:
    void Handle(const wire::GhostRemovedResponse& response);

private:
    CommandTemplate<wire::GhostRemovedResponse> _command;
    FIELDS(_command)
};

class SummonHandler : public AnswerHandler {
public:
    void Handle(const wire::SummonResponse& response);

private:
    CommandTemplate<wire::SummonResponse> _command;
    FIELDS(_command)
};

class MoveHandler : public AnswerHandler {
public:
    void Handle(const wire::MovePawnResponse& response);

private:
    CommandTemplate<wire::MovePawnResponse> _command;
    FIELDS(_command)
};

class AttackHandler : public AnswerHandler {
public:
    void Handle(const wire::AttackResponse& response);

private:
    CommandTemplate<wire::AttackResponse> _command;
    FIELDS(_command)
};

class ExecSkillHandler : public AnswerHandler {
public:
    void Handle(const wire::ExecSkillResponse& response);

private:
    CommandTemplate<wire::ExecSkillResponse> _command;
    FIELDS(_command)
};

/// A turn change waits for a summoning that is still to be seen. What its actions do reaches the mirror at once.
class TurnChangeHandler : public AnswerHandler {
public:
    Task<> Handle(wire::TurnChangedResponse response);

private:
    struct Commands {
        std::vector<Pin<commands::ICommand>> start, end;
    };
    Commands ActionsToCommands(const wire::TurnChangedResponse& response);

    CommandTemplate<wire::Healing> _selfhealCommand;
    CommandTemplate<wire::PointCapture> _capturePointCommand;
    CommandTemplate<wire::Hit> _passiveHitCommand;
    CommandTemplate<wire::CommanderHitPayload> _commanderHitCommand;
    FIELDS(_selfhealCommand, _capturePointCommand, _passiveHitCommand, _commanderHitCommand)
};

}
