/*
 * Carries the player's decisions into the match. Planning only remembers one action and tells the
 * match's events; Execute checks it, marks its pawn as acting and hands it to Send, which picks
 * the request and the command that will answer it. Play then sends the request and waits until the
 * board has played that command, so several pawns may be under way at once, but no pawn twice. An
 * action that isn't carried out comes back as false, with exceptions logged in Execute.
 */
#include "game/Flow/ActionService.h"

#include <fmt/chrono.h>

namespace tindlewick::flow {

DATA_ASSET(ActionService, SingleAsset)

using namespace actions;

namespace {

void log(const char* event, const ActionPtr& action) {
    if (action && action->type != ActionType::None) analytics::LogEvent(event, action->Params());
}
template <class T> bool is(const commands::ICommand& command) {
    return dynamic_cast<const commands::Command<T>*>(&command);
}

}

// Planning the same type, origin and target again replaces the action without a cancel, so
// listeners hear OnPlanned twice in a row and no OnCanceled between.
void ActionService::Plan(ActionPtr action) {
    if (_planned && !IsPlanned(action->type, action->origin, action->target)) Cancel();
    _planned = action;
    if (auto* match = _matchSubsystem->match()) match->events().Actions.OnPlanned(action);
    log("gameplay_plan_action", action);
}

void ActionService::Cancel() {
    if (!_planned) return;
    auto planned = _planned;
    if (auto* match = _matchSubsystem->match()) match->events().Actions.OnCanceled(planned);
    log("gameplay_cancel_action", planned);
    // A listener of OnCanceled may have planned something else by now; that newer plan stays.
    if (_planned == planned) _planned = nullptr;
}

void ActionService::Confirm(ActionPtr action) {
    // Cleared first, so whoever hears OnConfirmed finds nothing planned. Nothing is sent here;
    // that is up to Execute.
    _planned = nullptr;
    if (auto* match = _matchSubsystem->match()) match->events().Actions.OnConfirmed(action);
}

bool ActionService::IsPlanned(ActionType type, BoardCoordinates origin, std::optional<BoardCoordinates> target) const {
    return _planned && _planned->type == type && _planned->origin == origin && _planned->target == target;
}

// The mirror already knows whose turn it is while the board still shows the last one.
bool ActionService::mayAct(const Action& action) const {
    auto* match = _matchSubsystem->match();
    if (!match || match->paused() || match->ended()) return false;
    auto& state = match->state();
    bool isOwnTurn = state.ActivePlayer() == match->player();
    // Surrender and None pass outside the player's own turn, but IsValid below still has its say.
    if (action.type != ActionType::Surrender && action.type != ActionType::None && !isOwnTurn) return false;
    return action.IsValid(state);
}

Task<bool> ActionService::Execute(ActionPtr action) {
    if (!mayAct(*action)) co_return false;
    // Place and Remove carry their pawn with them; for the others it is the one on the origin
    // square. Where there is none, the Guid stays empty and no second call is held back.
    Guid actor;
    if (auto* place = dynamic_cast<PlaceAction*>(action.get())) actor = place->pawn.id;
    else if (auto* remove = dynamic_cast<RemoveAction*>(action.get())) actor = remove->pawn.id;
    else if (auto pawn = _matchSubsystem->match()->state().GetPawnAt(action->origin)) actor = pawn->id;
    // A second tap on the button comes before the answer does.
    if (actor && isActing(actor)) co_return false;

    _planned = nullptr;
    _executing = action;
    log("gameplay_exec_action", action);
    if (actor) _acting.push_back(actor);
    bool done = false;
    try {
        done = co_await Send(action);
    } catch (...) { logFailure(std::current_exception()); }
    std::erase(_acting, actor);
    // Another pawn's action may have begun while this one was awaited; then _executing is that
    // one's and stays.
    if (_executing == action) _executing = nullptr;
    co_return done;
}

Task<bool> ActionService::Send(ActionPtr action) {
    Ref<match::Match> match = _matchSubsystem->match();
    auto& state = match->state();
    auto pawn = state.GetPawnAt(action->origin);
    // An answer is known by its kind and its pawn together, so another pawn's move that is played
    // meanwhile doesn't end this wait.
    auto by = [](auto isKind, Guid id) -> Accepts {
        return [isKind, id](auto& command) { return isKind(command) && command.Instigator() == id; };
    };
    // Ghost commands are matched by whom they involve, not by who gave rise to them.
    auto touching = [](auto isKind, Guid id) -> Accepts {
        return [isKind, id](auto& command) {
            return isKind(command) && std::ranges::find(command.Involved(), id) != command.Involved().end();
        };
    };

    switch (action->type) {
    case ActionType::None: co_return true;
    case ActionType::Surrender: co_return co_await Surrender(action);
    case ActionType::Wait:
        match->events().Actions.OnExecutionStarted(action);
        co_await match->EndTurn();
        match->events().Actions.OnExecutionFinished(action);
        co_return true;
    case ActionType::Place: {
        if (!match->isInPlacingPhase()) co_return false;
        auto id = static_cast<PlaceAction&>(*action).pawn.id;
        co_return co_await Play(action, touching(is<wire::GhostPlacedResponse>, id),
                                [=] { return match->PlaceGhost(id, *action->target); });
    }
    case ActionType::Remove: {
        if (!match->isInPlacingPhase()) co_return false;
        auto id = static_cast<RemoveAction&>(*action).pawn.id;
        co_return co_await Play(action, touching(is<wire::GhostRemovedResponse>, id),
                                [=] { return match->RemoveGhost(id); });
    }
    case ActionType::Move:
        co_return co_await Play(action, by(is<wire::MovePawnResponse>, pawn->id),
                                [=] { return match->Move(pawn->id, static_cast<MoveAction&>(*action).path); });
    case ActionType::Attack: {
        auto type = static_cast<AttackAction&>(*action).targetType;
        auto target = type == wire::TargetType::Obstacle ? state.GetObstacleAt(*action->target)->id
                                                         : state.GetPawnAt(*action->target)->id;
        co_return co_await Play(action, by(is<wire::AttackResponse>, pawn->id),
                                [=] { return match->Attack(pawn->id, target, type); });
    }
    case ActionType::Heal: {
        auto target = state.GetPawnAt(*action->target)->id;
        // A heal is answered by an AttackResponse too, with the healer as its instigator.
        co_return co_await Play(action, by(is<wire::AttackResponse>, pawn->id),
                                [=] { return match->Heal(pawn->id, target); });
    }
    case ActionType::Skill:
        co_return co_await Play(action, by(is<wire::ExecSkillResponse>, pawn->id), [=] {
            return match->ExecSkill(pawn->id, *action->target, static_cast<SkillAction&>(*action).skill);
        });
    }
    co_return false;
}

// An answer may have been played before the request returns, so the watch begins first. Until the answer is there, a
// refusal or the next turn ends it; from then on only the command itself, or a match that begins anew.
Task<bool> ActionService::Play(ActionPtr action, Accepts isAnswer, std::function<Task<>()> request) {
    Ref<match::Match> match = _matchSubsystem->match();
    auto& events = match->events();
    Promise<bool> begun(match->course);
    Promise<> played(match->course);
    // Shared because the listeners below capture by value: the one for OnCommandPlanned sets it
    // and giveUp reads it.
    auto isAnswered = std::make_shared<bool>(false);
    Scope watch;
    watch.atEnd(events.Commands.OnCommandPlanned.add(this, [=](const Ref<commands::ICommand>& command) {
        if (isAnswer(*command)) *isAnswered = true;
    }));
    watch.atEnd(events.Commands.OnCommandExecuting.add(this, [=](const Ref<commands::ICommand>& command) {
        if (isAnswer(*command)) begun.Resolve(true);
    }));
    watch.atEnd(events.Commands.OnCommandExecuted.add(this, [=](const Ref<commands::ICommand>& command) {
        if (isAnswer(*command)) played.Resolve();
    }));
    auto giveUp = [=](auto&&...) {
        if (!*isAnswered) begun.Resolve(false);
    };
    watch.atEnd(events.Errors.OnCommunicationError.add(this, giveUp));
    watch.atEnd(events.Gameplay.OnTurnChanged.add(this, giveUp));

    try {
        // A request that throws anything but Ended leaves Play here; Execute logs it and returns
        // false, and watch takes the listeners off.
        co_await request();
        if (!co_await begun) co_return false;
        co_await WaitFor::Frames(1);
        match->events().Actions.OnExecutionStarted(action);
        // The command may have been played to its end during that one frame; then this wait ends
        // at once.
        co_await played;
    } catch (const Ended&) { co_return false; }
    match->events().Actions.OnExecutionFinished(action);
    co_return true;
}

Task<bool> ActionService::Surrender(ActionPtr action) {
    Ref<match::Match> match = _matchSubsystem->match();
    match->events().Actions.OnExecutionStarted(action);
    co_await match->Surrender();
    match->events().Actions.OnExecutionFinished(action);
    // Only an online match leaves a trace in the profile; the others are done here.
    if (match->type() != match::MatchType::Online) co_return true;
    // Server time, so the device's clock doesn't matter. Without the floor, %S would write
    // fractions of a second: 14:05:09.73 becomes 14:05:09, and the offset follows it as fixed
    // text.
    auto now = std::chrono::floor<std::chrono::seconds>(_communicationSubsystem->GetServerTimeCached());
    co_await _profileSubsystem->prefs().SetString(match::Match::LAST_SURRENDER_KEY,
                                                  fmt::format("{:%m/%d/%Y %H:%M:%S} +00:00", now));
    co_return true;
}

}
