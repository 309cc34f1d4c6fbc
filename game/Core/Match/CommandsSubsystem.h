#pragma once

#include "engine/scene/Subsystem.h"
#include "game/Core/Match/Command.h"

namespace tindlewick::commands {

/// The queue through which every answer of the match is shown. A command begins at once unless an earlier one touches
/// the same entities; what fails is logged and counts as played, so that nothing waits for it for ever.
class CommandsSubsystem : public ScriptableObjectSubsystem {
public:
    using Predicate = std::function<bool(const ICommand&)>;

    void Plan(Pin<ICommand> command);
    void Plan(std::vector<Pin<ICommand>> commands);
    void Clear();    ///< the match is another one

    bool IsExecuting() const { return !_commands.empty(); }
    bool HasByInstigator(const Guid& id, const Predicate& predicate = {}) const;
    bool HasByInvolvement(const Guid& id, const Predicate& predicate = {}) const;
    ICommand* GetExecutingByInstigator(const Guid& id, const Predicate& predicate = {}) const;
    ICommand* GetExecutingByInvolvement(const Guid& id, const Predicate& predicate = {}) const;

    // They end at once when it has happened to a queued command already, or when none is queued that it could happen
    // to.
    Promise<> WaitForPlanned(Predicate predicate);
    Promise<> WaitForExecuting(Predicate predicate);
    Promise<> WaitForExecuted(Predicate predicate);

    void Setup() override;
    void Dispose() override;

    Event<Ref<ICommand>> OnCommandPlanned, OnCommandExecuting, OnCommandExecuted;

private:
    Task<> Process(Pin<ICommand> command);
    void release();
    Promise<> next(Event<Ref<ICommand>>& event, Predicate predicate);

    std::vector<Pin<ICommand>> _commands;    // in the order of planning
};

}
