/*
 * Brings the answers of a match into its mirror and plans the commands that show them. A handler
 * looks up the running match, drops the answer if there is none, changes the ServerState and hands
 * the answer to the command template it was given. Most of this is done in one go; a turn change
 * is a coroutine that first waits for the course of the match and perhaps for a summoning. Its
 * actions reach the mirror in the order they come, but are shown in two groups, so the hit points
 * in the commands are reckoned anew to fit the order on the screen.
 */
#include "game/Core/Match/Handlers.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Match/PawnDeeds.h"
#include "game/Core/Match/TurnLosses.h"

namespace tindlewick::commands {

// Instances of a template are distinct types, so a payload that is to be shown needs its own entry
// here.
DATA_ASSET(Command<wire::GhostPlacedResponse>, ICommand)
DATA_ASSET(Command<wire::MultiGhostPlacedResponse>, ICommand)
DATA_ASSET(Command<wire::GhostRemovedResponse>, ICommand)
DATA_ASSET(Command<wire::SummonResponse>, ICommand)
DATA_ASSET(Command<wire::MovePawnResponse>, ICommand)
DATA_ASSET(Command<wire::AttackResponse>, ICommand)
DATA_ASSET(Command<wire::ExecSkillResponse>, ICommand)
DATA_ASSET(Command<wire::Healing>, ICommand)
DATA_ASSET(Command<wire::PointCapture>, ICommand)
DATA_ASSET(Command<wire::Hit>, ICommand)
DATA_ASSET(Command<wire::CommanderHitPayload>, ICommand)

}

namespace tindlewick::match {

DATA_ASSET(AnswerHandler, SingleAsset)
DATA_ASSET(PickingHandler, AnswerHandler)
DATA_ASSET(TimerUpdateHandler, AnswerHandler)
DATA_ASSET(GhostPlacedHandler, AnswerHandler)
DATA_ASSET(GhostRemovedHandler, AnswerHandler)
DATA_ASSET(SummonHandler, AnswerHandler)
DATA_ASSET(MoveHandler, AnswerHandler)
DATA_ASSET(AttackHandler, AnswerHandler)
DATA_ASSET(ExecSkillHandler, AnswerHandler)
DATA_ASSET(TurnChangeHandler, AnswerHandler)

namespace {

void set(ServerState& state, const wire::StatusEffects& effects) {
    for (auto& [id, list] : effects) state.SetStatusEffects(id, list);
}
void set(ServerState& state, const wire::SkillStates& skills) {
    for (auto& [id, list] : skills) state.SetSkillStates(id, list);
}
// Has to come before ApplyHitpoints: both tallies are given the match while its mirror still holds
// the hit points from before the attack.
void remember(Match& match, const wire::Attack& attack) {
    Application::current().get<PawnDeeds>().Count(match, attack);
    Application::current().get<TurnLosses>().Count(match, attack);
}

}

Match* AnswerHandler::match() const { return _matchSubsystem->match(); }

void PickingHandler::Handle(const wire::PickingResponse& response) {
    auto* running = match();
    if (!running) return;
    for (auto& [player, slots] : response.slots) running->state().SetPickingSlots(player, slots);
    // Raised once, after the slots of the whole answer are in, so a listener doesn't read one side
    // new and the other old.
    running->events().Picking.OnUpdate();
}

void TimerUpdateHandler::Handle(const wire::TimerUpdateResponse& response) {
    if (auto* running = match()) running->events().Gameplay.OnTimeUpdated(response.timer, response.tick);
}

void GhostPlacedHandler::Handle(const wire::GhostPlacedResponse& response) {
    auto* running = match();
    if (!running) return;
    running->state().AddGhosts({response.ghost});
    plan(_singleCommand, response);
}
void GhostPlacedHandler::Handle(const wire::MultiGhostPlacedResponse& response) {
    auto* running = match();
    if (!running) return;
    running->state().AddGhosts(response.ghosts);
    plan(_multiCommand, response);
}

void GhostRemovedHandler::Handle(const wire::GhostRemovedResponse& response) {
    auto* running = match();
    if (!running) return;
    running->state().RemoveGhosts({response.ghost});
    plan(_command, response);
}

void SummonHandler::Handle(const wire::SummonResponse& response) {
    auto* running = match();
    if (!running) return;
    // The same list serves twice: the ghosts of these pawns leave the mirror before the pawns
    // themselves enter it.
    running->state().RemoveGhosts(response.pawns);
    running->state().AddPawns(response.pawns);
    plan(_command, response);
}

void MoveHandler::Handle(const wire::MovePawnResponse& response) {
    auto* running = match();
    // Without steps there is no last square to take below, so such an answer changes nothing, not
    // even the stamina.
    if (!running || response.steps.empty()) return;
    auto& state = running->state();
    state.stamina = response.stamina;
    state.Reposition(response.mover, response.steps.back(), response.range);
    set(state, response.statusEffects);
    plan(_command, response);
}

void AttackHandler::Handle(const wire::AttackResponse& response) {
    auto* running = match();
    if (!running) return;
    auto& state = running->state();
    state.stamina = response.stamina;
    state.SetInactive(response.attack.attacker, response.inactive);
    remember(*running, response.attack);
    state.ApplyHitpoints(response.attack);
    set(state, response.statusEffects);
    plan(_command, response);
}

void ExecSkillHandler::Handle(const wire::ExecSkillResponse& response) {
    auto* running = match();
    if (!running) return;
    auto& state = running->state();
    state.stamina = response.stamina;
    state.SetInactive(response.executer, response.inactive);
    for (auto& [id, square] : response.destinations) {
        auto pawn = state.GetPawn(id);
        // A pawn the mirror doesn't know, or a square off the board, is passed over, and the other
        // destinations still count.
        if (!pawn || !square.Within(running->layout().boardSize)) continue;
        // The answer carries a range for the executer alone; whoever else is moved keeps the range
        // he has.
        state.Reposition(id, square, id == response.executer ? response.range : pawn->attributes.range());
    }
    if (response.attack) {
        remember(*running, *response.attack);
        state.ApplyHitpoints(*response.attack);
    }
    set(state, response.skillStates);
    set(state, response.statusEffects);
    plan(_command, response);
}

// What starts the new turn is shown first, but it happened last. A pawn that burned and then healed itself keeps what
// the healing left it, and the board, where it heals before it burns, comes to the same.
TurnChangeHandler::Commands TurnChangeHandler::ActionsToCommands(const wire::TurnChangedResponse& response) {
    // Needs a running match, which Handle has looked up before it calls this.
    auto& state = match()->state();
    Commands commands;
    bool start = false;
    // Reads start when it is called, not when it is made, so the flag must be set before an action
    // is visited. A template that isn't there shows nothing, while the mirror is changed all the
    // same.
    auto show = [&](auto& command, auto& data) {
        if (command) (start ? commands.start : commands.end).push_back(command->From(data));
    };
    std::vector<wire::Hit> lastHits;    // of what is shown
    struct {
        ServerState& state;
        TurnChangeHandler& own;
        decltype(show)& show;
        const bool& start;
        std::vector<wire::Hit>& lastHits;
        void operator()(const wire::SelfHealPayload& payload) {
            for (auto healing : payload.healings) {
                // The mirror takes the true outcome; only the copy that is shown gets the damage
                // of the held-back hits added. A pawn at 10 burns for 4 and heals 3: the mirror
                // goes to 6 and then 9, the healing is shown first and up to 13, and the burn then
                // brings it down to 9.
                state.SetHitpoints(healing.target, wire::TargetType::Pawn, healing.hitpoints);
                for (auto& hit : lastHits) healing.hitpoints += hit.Damage(healing.target).amount.value_or(0);
                show(own._selfhealCommand, healing);
            }
        }
        void operator()(const wire::PointCapturePayload& payload) {
            for (auto& capture : payload.captures) {
                state.CapturePoint(capture.coordinates, capture.capturedBy);
                show(own._capturePointCommand, capture);
            }
        }
        void operator()(const wire::PassiveHitPayload& payload) {
            for (auto& hit : payload.hits) {
                // Counted before the hit points are set, as with an attack.
                Application::current().get<TurnLosses>().Count(*own.match(), hit);
                state.SetHitpoints(hit.target, hit.targetType, hit.Hitpoints(hit.target));
                // A hit at the start of the turn can be shown as it is. One from the end is held
                // back, since its hit points depend on what the later actions do to the pawn.
                if (start) show(own._passiveHitCommand, hit);
                else lastHits.push_back(hit);
            }
        }
        void operator()(const wire::CommanderHitPayload& payload) {
            state.SetHitpoints(payload.target, wire::TargetType::Pawn, payload.hitpoints);
            show(own._commanderHitCommand, payload);
        }
        void operator()(std::monostate) {
            logError("{}: Error on casting unknown action.", LogAssistant::Prefix("TurnChangedHandlerService"));
        }
    } handle{state, *this, show, start, lastHits};
    for (auto& action : response.actions) {
        // Set before the visit, because the handler and show both hold this flag by reference.
        start = action.start;
        std::visit(handle, action.data);
    }

    // The held-back hits belong to the end, whatever the last action was.
    start = false;
    // Goes from the last damage back to the first, beginning with what the mirror now has for the
    // pawn. If he ends at 5 after hits of 2 and 3, the hit of 3 is given 5, and the hit of 2 is
    // given 5 + 3 = 8. Played forwards they read 8, then 5.
    Map<Guid, int> left;
    for (auto& hit : std::views::reverse(lastHits))
        for (auto& effect : std::views::reverse(hit.effects))
            if (auto pawn = state.GetPawn(effect.target); pawn && effect.type == wire::HitEffectType::Damage) {
                if (!left.contains(pawn->id)) left.set(pawn->id, pawn->attributes.hitpoints());
                effect.hitpoints = left.slot(pawn->id);
                left.slot(pawn->id) += effect.value;
            }
    for (auto& hit : lastHits) show(_passiveHitCommand, hit);
    return commands;
}

// The answer is taken by value, because the coroutine still reads it after it has been suspended.
Task<> TurnChangeHandler::Handle(wire::TurnChangedResponse response) {
    auto* running = match();
    if (!running) co_return;
    // Nothing of the new turn touches the mirror until the course so far has run out.
    co_await running->course.join();
    auto& state = running->state();
    state.ChangeTurn(response.player, response.stamina);
    set(state, response.statusEffects);
    set(state, response.skillStates);
    // Comes before the actions are gone through, so the passive hits counted there fall into the
    // new turn.
    Application::current().get<TurnLosses>().BeginTurn(*running, response.player);
    auto commands = ActionsToCommands(response);

    if (response.phase == MatchPhase::Playing) {
        co_await WaitFor::Frames(1);
        // The cast gives null for other commands, so only a summoning is accepted here.
        co_await _commandsSubsystem->WaitForExecuted(
            [](auto& command) { return dynamic_cast<const commands::Command<wire::SummonResponse>*>(&command); });
    }
    // The mirror has had these since before the wait; the board gets them only now, when the
    // summoning has been seen.
    if (auto* board = _matchSubsystem->sceneBoard()) {
        board->ShowStatusEffects(response.statusEffects);
        board->ShowSkillStates(response.skillStates);
    }
    // The start is planned before the end, with the change of turn between them. The hit points
    // worked out in ActionsToCommands hold for this order only.
    plan(std::move(commands.start));
    running->ChangeTurn(response);
    plan(std::move(commands.end));
}

}
