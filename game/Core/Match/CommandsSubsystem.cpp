/*
 * Queues commands and plays them, side by side where they touch different entities. Plan appends a
 * command and starts it if nothing queued shares an entity with it; Process then takes it from
 * Planned through Executing to Executed, raises the events on the way, removes it and calls
 * release to start waiting ones. Clear empties the queue and sets the states to None, by which a
 * running Process notices that it no longer belongs there. The queries and the WaitFor methods
 * read the same queue, and the latter fall back on the events.
 */
#include "game/Core/Match/CommandsSubsystem.h"

namespace tindlewick::commands {

DATA_ASSET(ICommand, SingleAsset)
DATA_ASSET(CommandsSubsystem, ScriptableObjectSubsystem)

Task<> ICommand::Execute() {
    // A command that doesn't fit returns as if played, so Process finishes it in the usual way.
    if (IsValid()) co_await Implementation();
}

static bool share(const ICommand& a, const ICommand& b) {
    // A command that involves nobody shares with none, so it neither waits nor holds others up.
    return std::ranges::any_of(a.Involved(),
                               [&](auto& id) { return std::ranges::find(b.Involved(), id) != b.Involved().end(); });
}
static bool passes(const CommandsSubsystem::Predicate& predicate, const ICommand& command) {
    // An empty predicate accepts everything; calling an empty std::function would throw.
    return !predicate || predicate(command);
}

void CommandsSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _commands.clear();
}
void CommandsSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    Clear();
    OnCommandPlanned.clear();
    OnCommandExecuting.clear();
    OnCommandExecuted.clear();
}

void CommandsSubsystem::Plan(Pin<ICommand> command) {
    if (!command) return;
    // Worked out before the command is queued, or it would be in conflict with itself. Both
    // waiting and executing commands count.
    bool conflict = std::ranges::any_of(_commands, [&](auto& queued) { return share(*queued, *command); });
    _commands.push_back(command);
    command->state = State::Planned;
    OnCommandPlanned(command.get());
    if (!conflict) Process(command).forget();
}
void CommandsSubsystem::Plan(std::vector<Pin<ICommand>> commands) {
    // One after another, so a command waits for an earlier one of the same list that shares an
    // entity.
    for (auto& command : commands) Plan(command);
}

void CommandsSubsystem::Clear() {
    // The queue is already empty when the states change, and the exchanged vector keeps the
    // commands alive for the loop.
    for (auto& command : std::exchange(_commands, {})) command->state = State::None;
}

// The pin is held by value, so the command outlives its removal from the queue while this runs.
Task<> CommandsSubsystem::Process(Pin<ICommand> command) {
    // A listener to the planned event may have cleared the queue before this begins.
    if (command->state != State::Planned) co_return;
    command->state = State::Executing;
    OnCommandExecuting(command.get());
    co_await WaitFor::Frames(1);
    // An exception that escaped here would skip the erase and release below, and the command would
    // stay queued.
    try {
        co_await command->Execute();
    } catch (const std::exception& error) {
        logError("{} was not played to its end: {}", command->info().name, error.what());
    }
    co_await WaitFor::Frames(1);
    // Raised after a failure or a Clear too, so those waiting for the end are still told. The
    // command is then not yet marked Executed.
    OnCommandExecuted(command.get());
    if (command->state == State::None) co_return;    // the queue was cleared meanwhile
    command->state = State::Executed;
    std::erase_if(_commands, [&](auto& queued) { return queued.get() == command.get(); });
    release();
}

// A command that waits may begin when no earlier waiting one shares an entity with it.
void CommandsSubsystem::release() {
    std::vector<Pin<ICommand>> ready, waiting;
    for (auto& command : _commands) {
        if (command->state != State::Planned) continue;
        if (std::ranges::none_of(waiting, [&](auto& earlier) { return share(*earlier, *command); }))
            ready.push_back(command);
        // Ready ones are added as well, so a later command can't overtake them. If three wait for
        // x, for x and y, and for y, just the first is ready: the second shares x with it, and the
        // third shares y with the second.
        waiting.push_back(command);
    }
    // Started after the loop, because Process raises an event whose listeners may plan or clear
    // and so change _commands.
    for (auto& command : ready) Process(command).forget();
}

bool CommandsSubsystem::HasByInstigator(const Guid& id, const Predicate& predicate) const {
    // Looks at queued commands in whatever state, unlike GetExecutingByInstigator.
    return std::ranges::any_of(_commands, [&](auto& c) { return c->Instigator() == id && passes(predicate, *c); });
}
bool CommandsSubsystem::HasByInvolvement(const Guid& id, const Predicate& predicate) const {
    return std::ranges::any_of(_commands, [&](auto& c) {
        return std::ranges::find(c->Involved(), id) != c->Involved().end() && passes(predicate, *c);
    });
}
// Gives the earliest planned match or null. The pointer does not keep the command alive, so pin it
// to hold it across a co_await.
ICommand* CommandsSubsystem::GetExecutingByInstigator(const Guid& id, const Predicate& predicate) const {
    for (auto& command : _commands)
        if (command->state == State::Executing && command->Instigator() == id && passes(predicate, *command))
            return command.get();
    return nullptr;
}
ICommand* CommandsSubsystem::GetExecutingByInvolvement(const Guid& id, const Predicate& predicate) const {
    for (auto& command : _commands)
        if (command->state == State::Executing
            && std::ranges::find(command->Involved(), id) != command->Involved().end() && passes(predicate, *command))
            return command.get();
    return nullptr;
}

Promise<> CommandsSubsystem::next(Event<Ref<ICommand>>& event, Predicate predicate) {
    Promise<> promise;
    // The handler has to remove itself, but its undo exists only after add returns. The shared
    // pointer is captured first and filled afterwards.
    auto undo = std::make_shared<Event<Ref<ICommand>>::Undo>();
    *undo = event.add(this, [promise, predicate, undo](Ref<ICommand> command) {
        if (promise.IsFinished() || !passes(predicate, *command)) return;
        if (auto remove = std::exchange(*undo, nullptr)) remove();
        promise.Resolve();
    });
    return promise;
}

Promise<> CommandsSubsystem::WaitForPlanned(Predicate predicate) {
    // Whatever is queued has been planned, so a match of any state will do.
    for (auto& command : _commands)
        if (passes(predicate, *command)) return Promise<>::Resolved();
    return next(OnCommandPlanned, std::move(predicate));
}
Promise<> CommandsSubsystem::WaitForExecuting(Predicate predicate) {
    bool waiting = false;
    for (auto& command : _commands) {
        if (!passes(predicate, *command)) continue;
        // Relies on the order of State's numbers: Executing (2) and Executed (4) lie above Planned
        // (1).
        if (command->state > State::Planned) return Promise<>::Resolved();
        waiting = true;
    }
    return waiting ? next(OnCommandExecuting, std::move(predicate)) : Promise<>::Resolved();
}
Promise<> CommandsSubsystem::WaitForExecuted(Predicate predicate) {
    bool waiting =
        std::ranges::any_of(_commands, [&](auto& c) { return c->state != State::Executed && passes(predicate, *c); });
    // Ends with the first matching command that finishes; if two match, the second may still be
    // playing.
    return waiting ? next(OnCommandExecuted, std::move(predicate)) : Promise<>::Resolved();
}

}
