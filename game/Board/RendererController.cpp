/*
 * Chooses what the board marks while a match runs: where a pawn may be put down, where the
 * selected one could go, whom it could strike, heal or reach with a skill, and what a planned
 * action would hit. Match events lead either straight to a Render method or to Refresh, which
 * waits for things to settle and then picks one by selection, plan and phase. The Render methods
 * fill a builder and hand it to Draw, which first adjusts the overheads and rings of the pawns and
 * then passes the same context on to the tile renderer. Paths and outlines go to the path
 * renderer, which Draw leaves alone, so it has to be cleared apart. What is being placed or held
 * is remembered between calls, as later refreshes draw from it.
 */
#include "game/Board/RendererController.h"

#include "game/Board/Aiming.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Explosive.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Entities/PlayerIndicator.h"
#include "game/Board/PathRenderer.h"
#include "game/Board/TileRenderer.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "rules/Paths.h"

namespace tindlewick::board {

COMPONENT(RendererController, Component)

using Builder = TileRendererContextBuilder;
using actions::Action, actions::ActionPtr;

namespace {

// Keeps the order of the list and any square that occurs twice; the pointers must not be null, as
// each is followed.
template <class T> Coordinates squaresOf(const std::vector<T*>& all) {
    Coordinates squares;
    for (auto* one : all) squares.push_back(one->coordinates());
    return squares;
}

bool contains(const Coordinates& all, BoardCoordinates one) { return std::ranges::find(all, one) != all.end(); }

// An empty answer means that nothing blows up: there is no explosive, or its type has no shape
// here. Callers test for that before they ask for neighbours.
std::optional<Adjacency> blastOf(const entities::Explosive* explosive) {
    if (!explosive) return {};
    switch (explosive->type()) {
    case ObstacleExplosiveType::Circle: return Adjacency::Surround;
    case ObstacleExplosiveType::Cross: return Adjacency::Orthogonal;
    case ObstacleExplosiveType::X: return Adjacency::Diagonal;
    default: return {};
    }
}

}

// ---- when -----------------------------------------------------------------------------------------------------------
Task<> RendererController::Start() {
    co_await scope.join();
    // The events belong to the match, so there is nothing to listen to before it exists.
    co_await Until([this] { return match(); });
    auto& events = match()->events();
    events.Gameplay.OnStarted.add(this, &RendererController::Clear);
    events.Gameplay.OnEnded.add(this, [this](const wire::MatchResultResponse&) { Clear(); });
    events.Actions.OnPlanned.add(this, &RendererController::HandlePlanned);
    events.Obstacles.OnSelected.add(this,
                                    [this](const Ref<entities::Obstacle>& one) { RenderObstaclePreview(one.get()); });
    // A selection is drawn at once, whereas a deselection goes through Refresh, which first lets
    // the other listeners finish.
    events.Pawns.OnSelected.add(this, [this](const Ref<Pawn>& pawn) { RenderPawnPreview(pawn.get()); });

    // The answers of the match, whoever asked for them, change what is possible twice: when the mirror knows them, and
    // when they have been seen.
    auto refresh = [this](auto&&...) { Refresh().forget(); };
    // The placing is dropped before the refresh, or Refresh would find it still set and draw the
    // zone again for a plan that is over.
    auto forgetPlan = [this, refresh](auto&&...) { _placing = nullptr, refresh(); };
    events.Commands.OnCommandPlanned.add(this, refresh);
    events.Commands.OnCommandExecuting.add(this, refresh);
    events.Commands.OnCommandExecuted.add(this, refresh);
    events.Gameplay.OnStaminaUpdated.add(this, refresh);
    events.Gameplay.OnTurnChanged.add(this, forgetPlan);
    events.Actions.OnCanceled.add(this, forgetPlan);
    events.Actions.OnConfirmed.add(this, forgetPlan);
    events.Actions.OnExecutionStarted.add(this, refresh);
    events.Actions.OnExecutionFinished.add(this, refresh);
    events.Tiles.OnOccupantAdded.add(this, refresh);
    events.Tiles.OnOccupantRemoved.add(this, refresh);
    events.Obstacles.OnDeselected.add(this, refresh);
    events.Pawns.OnDeselected.add(this, refresh);
    events.Pawns.OnSkillSelected.add(this, refresh);
    events.Pawns.OnSkillDeselected.add(this, refresh);
    // No event need come for the state that is there already, so it is drawn once by hand.
    Clear();
}

// Whom the player puts onto the board isn't there to be chosen.
void RendererController::HandlePlanned(ActionPtr action) {
    // A null action, or one of another type, also ends an earlier placing, so _placing can't
    // outlive the plan that set it.
    const bool isPlacing = action && (action->type == ActionType::Place || action->type == ActionType::Remove);
    _placing = isPlacing ? action : nullptr;
    RenderAction(action);
}

// It waits for everyone else who hears the same event; a pawn itself waits a frame before it forgets its skill.
Task<> RendererController::Refresh() {
    co_await scope.join();
    co_await _refreshing.newest();
    co_await WaitFor::Frames(2);
    // The match may have gone during the waits above. The selection is read after them too, so
    // that what is drawn fits the present and not the moment of the event.
    if (!match()) co_return;
    auto* pawn = selectedPawn();
    auto* obstacle = find<Board>()->selectedObstacle.get();
    auto server = pawn ? pawn->server() : nullptr;
    // The order of these cases matters. A selected obstacle counts while no pawn is selected, a
    // remembered placing comes after it, and a pawn's plan goes before its walking. So a pawn that
    // walks with a further plan shows that plan, and one without shows its reach from the square
    // where the match already has it.
    if (!pawn && obstacle) RenderObstaclePreview(obstacle);
    else if (!pawn && _placing && match()->isInPlacingPhase()) RenderAction(_placing);
    else if (!pawn) Clear();
    else if (pawn->plannedAction()) RenderAction(pawn->plannedAction());
    // While it walks, the board shows what it will reach from where it arrives.
    else if (server && pawn->isPlayerOwned() && match()->isPlayerTurn() && pawn->isMoving())
        RenderMove(actions::MoveAction(server->coordinates));
    else RenderPawnPreview(pawn);
}

// ---- the simple ones ------------------------------------------------------------------------------------------------
void RendererController::Draw(const Builder& builder) {
    // Built once and used for the pawns and the tiles alike, so that both tell the same.
    const auto context = builder.Build();
    const auto* chosen = selectedPawn();
    for (auto* pawn : find<Board>()->views().Pawns.All()) {
        const auto square = pawn->coordinates();
        const bool isInReach =
            context.IsActionableFor(ActionType::Attack, square) || context.IsActionableFor(ActionType::Skill, square);
        // A skill may have friends in its reach as well; they aren't marked as open to a blow.
        const bool isOpen = isInReach && pawn->isOpponentOwned();
        // Stepping aside belongs to aiming: without an aim in the context nobody does, however far
        // from the action he stands.
        const bool isAside = context.isAim && !context.IsConcerned(square);
        if (auto* overhead = pawn->ui()) {
            overhead->setInReach(isOpen);
            overhead->setAside(isAside);
        }
        // Neither the chosen one nor anybody whom he could strike, heal or mean with a skill. With
        // nobody chosen this holds for no one, and the rings stay as they are.
        const bool isBeside =
            chosen && pawn != chosen && !isInReach && !context.IsActionableFor(ActionType::Heal, square);
        const auto plan = pawn == chosen ? pawn->plannedAction() : nullptr;
        const bool isLeaving = plan && plan->type == ActionType::Move;    // his ghost stands where he will
        if (auto* ring = pawn->indicator()) {
            // The first case that fits wins. A chosen pawn with a planned move gets _leavingShare
            // even where the aim would set him aside; a bystander of an aim gets the full 1;
            // _besideShare is for the rest while nobody aims.
            ring->setAside(isLeaving ? _leavingShare : isAside ? 1 : isBeside && !context.isAim ? _besideShare : 0);
            ring->setInReach(isOpen);
        }
    }
    _tileRenderer->Draw(context);
}

void RendererController::Clear() {
    // Clearing doesn't always leave the board empty. On the player's turn it falls back to what he
    // can do next: choose a pawn while playing, or fill his zone while somebody is still missing.
    // Callers may use it without a match, too.
    if (match() && match()->isPlayerTurn()) {
        if (match()->isInPlayingPhase()) return RenderSelectables();
        if (match()->isInPlacingPhase() && IsSomebodyMissing()) return RenderZone({match()->player()});
    }
    _pathRenderer->Clear();
    Draw({});
}

void RendererController::RenderSelectables() {
    _pathRenderer->Clear();
    Coordinates selectable;
    // Pawns that can do nothing more this turn are left unmarked, though they can still be
    // standing among the marked ones.
    for (auto* pawn : find<Board>()->views().Pawns.For(match()->player()))
        if (pawn->canStillAct()) selectable.push_back(pawn->coordinates());
    Draw(Builder().Selectable(selectable).Exclude(Ghosts()).Obstacles(Obstacles()));
}

void RendererController::RenderZone(const std::vector<Player>& players) {
    Coordinates zone, free;
    // Obstacles must stay first, as taken[0] is handed to the builder below as the obstacles.
    const Coordinates taken[] = {Obstacles(), Pawns(), Ghosts()};
    auto isTaken = [&](auto& one) { return std::ranges::any_of(taken, [&](auto& all) { return contains(all, one); }); };
    for (auto player : players) std::ranges::copy(match()->layout().GetZone(player), std::back_inserter(zone));
    // The whole zone is outlined, but its free squares alone can be chosen: of 10 squares with an
    // obstacle and two pawns on them, 7 remain.
    std::ranges::copy_if(zone, std::back_inserter(free), std::not_fn(isTaken));
    _pathRenderer->Clear();
    Builder builder;
    builder.Actionables(ActionType::Place, free).Obstacles(taken[0]);
    if (!_held) {
        _pathRenderer->Outline(zone, _zoneLine, 0.06f);
        return Draw(builder);
    }
    // Lines are enough for what he would reach: the field is for where he may stand.
    const auto reach = ReachOfHeld();
    // Works on a copy, since the lists are needed whole afterwards; what lies in the zone is cut
    // away because the zone has an outline of its own.
    auto beyond = [&](Coordinates squares) {
        std::erase_if(squares, [&](auto& one) { return contains(zone, one); });
        return squares;
    };
    // Begins with the squares he can walk to and the one he is held over, and then takes in those
    // he can strike. So the outer line runs around the inner one instead of crossing it.
    auto struck = reach.from;
    struck.push_back(_heldOver);
    _pathRenderer->Outline(beyond(struck), _moveLine, 0.055f);
    std::ranges::copy(reach.met, std::back_inserter(struck));
    for (auto& all : taken)    // whatever stands there makes no dent
        for (auto& one : all) {
            const auto isWithin = [&](auto& beside) { return contains(struck, beside); };
            // An occupied square is in neither list and would leave a notch in the line. It is
            // filled in when at least three of its orthogonal neighbours are within: with two it
            // stays out, as it then lies at a corner or in a gap. A square filled in here counts
            // as a neighbour for those that come after it.
            if (!contains(struck, one) && std::ranges::count_if(one.Adjacent(Adjacency::Orthogonal), isWithin) > 2)
                struck.push_back(one);
        }
    _pathRenderer->Outline(beyond(struck), _strikeLine, 0.055f);
    _pathRenderer->Outline(zone, _zoneLine, 0.06f);
    _pathRenderer->Outline({_heldOver}, {1, 1, 1, 1}, 0.09f);
    builder.ExtendedActionables(ActionType::Move, beyond(reach.from)).ExtendedActionables(ActionType::Attack, struck);
    Draw(builder.Target(ActionType::Place, _heldOver));
}

// Counts the ghosts in the state of the match, not the figures on the board: with 3 placements and
// 2 ghosts of this player somebody is missing, with 3 nobody is.
bool RendererController::IsSomebodyMissing() const {
    auto ghosts = match()->state().Ghosts();
    return std::ranges::count(ghosts, match()->player(), [](auto& ghost) { return ghost->player; })
           < match()->placements();
}

/// Where he would come in a turn, and what he would strike from there.
RendererController::Approach RendererController::ReachOfHeld() const {
    const auto size = match()->layout().boardSize.AddRows(2);
    // Kept apart from what blocks the way, because the attack space is asked with the obstacles
    // alone, while pawns and ghosts stop a walk as well.
    const auto obstacles = Obstacles();
    auto blocked = obstacles;
    for (auto& taken : {Pawns(), Ghosts()}) std::ranges::copy(taken, std::back_inserter(blocked));
    // The size was widened by two rows for these, so they are the first and the last: a board of 8
    // rows becomes 10, and rows 0 and 9 are closed to walking and, further down, to the strike
    // marks.
    for (int column = 0; column < size.column; ++column)    // the commanders' rows
        blocked.insert(blocked.end(), {{0, column}, {size.row - 1, column}});
    auto& costs = _configSubsystem->gameplay().staminaConstants;
    // The limit is merely an upper bound on the steps; whether the points also suffice for a blow
    // is checked for each square below.
    const DistanceField field(size, blocked, _heldOver, std::min(_held->attributes().maxRange(), costs.pointsPerTurn));
    Approach reach{{}, field.reached()};
    // His own square joins the starting points here but not reach.from, so RenderZone has to add
    // it again for its outline.
    auto from = reach.from;
    from.push_back(_heldOver);
    for (auto& square : from) {
        // The walk and the blow must fit into one turn together. With 5 points, 1 for a step and 2
        // for an attack, a square 3 steps away still counts (3 + 2 = 5), and one 4 steps away
        // doesn't (6).
        if (field.steps(square) * costs.moveCost + costs.attackCost > costs.pointsPerTurn) continue;
        for (auto& one : attackSpace(_held->type()).GetCoordinates(square, obstacles))
            if (one.column >= 0 && one.column < size.column && !contains(reach.met, one) && !contains(from, one)
                && !contains(blocked, one))
                reach.met.push_back(one);
    }
    return reach;
}

void RendererController::RenderHeld(const Pawn* pawn, BoardCoordinates square) {
    // While he is dragged about within one square nothing changes, and the search for his reach
    // isn't run again.
    if (_held == pawn && _heldOver == square) return;
    _held = pawn, _heldOver = square;
    // RenderAction doesn't draw for a pawn that is put down already, nor is it called without a
    // placing, so the outlines of the held one have to be taken away here.
    if (!pawn) _pathRenderer->Clear();
    if (_placing && match() && match()->isInPlacingPhase()) RenderAction(_placing);
}

void RendererController::RenderRemove(const actions::RemoveAction& remove) {
    Draw(Builder().Target(ActionType::Place, remove.origin).Exclude(Pawns()).Obstacles(Obstacles()));
}

void RendererController::RenderObstaclePreview(entities::Obstacle* obstacle) {
    auto blast = obstacle ? blastOf(obstacle->explosive()) : std::nullopt;
    // An obstacle that doesn't explode has nothing to preview; the board then shows what it would
    // with nothing selected.
    if (!blast) return Clear();
    _pathRenderer->Clear();
    const auto square = obstacle->coordinates();
    Draw(Builder().Origin(square).Actionables(ActionType::Attack, square.Adjacent(*blast)).Obstacles(Obstacles()));
}

void RendererController::RenderAction(const ActionPtr& action) {
    if (!action) return;
    // The casts below are unchecked and rest on the type alone: an action must be of the class
    // that its type names.
    switch (action->type) {
    case ActionType::None:
    case ActionType::Wait: return Clear();
    case ActionType::Place:
        // Put down already, its ghost shows where.
        if (action->origin == BoardCoordinates::Invalid)
            RenderZone({static_cast<const actions::PlaceAction&>(*action).pawn.player});
        return;
    case ActionType::Remove: return RenderRemove(static_cast<const actions::RemoveAction&>(*action));
    case ActionType::Move: return RenderMove(static_cast<const actions::MoveAction&>(*action));
    case ActionType::Attack:
    case ActionType::Heal: return RenderAttackOrHeal(*action);
    case ActionType::Skill:
        // If nobody is found at the origin, the last drawing stays.
        if (auto* pawn = ActingPawn(action->origin))
            RenderSkill(*pawn, static_cast<const actions::SkillAction&>(*action).skill, action->target);
        return;
    default: return;
    }
}

// ---- what a pawn could do -------------------------------------------------------------------------------------------
void RendererController::RenderPawnPreview(Pawn* pawn) {
    if (!pawn) return Clear();
    // A plan has its own picture, drawn by RenderAction, and the preview must not paint over it.
    if (pawn->plannedAction()) return;
    if (pawn->selectedSkill() != wire::SkillType::None) return RenderSkill(*pawn, pawn->selectedSkill(), {});
    _pathRenderer->Clear();
    // Has to come before the squares and paths below are asked for, as they are read from what it
    // computes with this stamina.
    pawn->navigator().PreComputeCoordinates(GetStamina(*pawn)).forget();
    // While one's own pawn is acting or walking, its square and flags are still drawn but no
    // reach, for that would change under way.
    const bool isBusy = pawn->isPlayerOwned() && match()->isPlayerTurn()
                        && (pawn->executingAction() || pawn->isMoving() || pawn->isExecutingAction());
    const bool canAttack = pawn->canAttack(), canHeal = pawn->canHeal();
    Builder builder;
    builder.Pawn(pawn->type()).Origin(pawn->coordinates()).Obstacles(Obstacles());
    builder.ActionFlag(ActionType::Attack, canAttack).ActionFlag(ActionType::Heal, canHeal);
    if (!isBusy) {
        auto& navigator = pawn->navigator();
        if (canAttack) builder.Actionables(ActionType::Attack, navigator.GetPreComputedCoordinates(ActionType::Attack));
        if (canHeal) builder.Actionables(ActionType::Heal, navigator.GetPreComputedCoordinates(ActionType::Heal));
        if (pawn->canMove()) builder.Actionables(ActionType::Move, MoveSquares(*pawn));
        // Adds what lies beyond the direct reach: whom it could meet after a walk, with the cost
        // of the walk counted. The squares to strike from become vantages; those to heal from
        // don't.
        for (auto type : {ActionType::Attack, ActionType::Heal})
            if ((type == ActionType::Attack ? canAttack : canHeal) && pawn->canMove()) {
                const auto approach = AfterAWalk(type, *pawn);
                builder.ExtendedActionables(type, approach.met);
                if (type == ActionType::Attack) builder.Vantages(approach.from);
            }
        // The space is handed over only if there is somebody to meet from here or after a move.
        if (MayMeet(ActionType::Attack, *pawn)) builder.Space(ActionType::Attack, &attackSpace(pawn->type()));
        if (MayMeet(ActionType::Heal, *pawn)) builder.Space(ActionType::Heal, &healSpace(pawn->type()));
    }
    // The preview of a pawn that the player can't command now is drawn paler, so that it isn't
    // taken for an offer.
    if (pawn->isOpponentOwned() || match()->isOpponentTurn())
        builder.OverallDesaturation(_selectedPawnTileDesaturation);
    Draw(builder);
}

void RendererController::RenderMove(const actions::MoveAction& move) {
    auto* pawn = ActingPawn(move.origin);
    auto server = pawn ? pawn->server() : nullptr;
    if (!server) return Clear();
    const auto destination = move.path.destination();
    // Without a destination the reach is shown from the square where the match has the pawn.
    // Refresh relies on this for a pawn that is still walking.
    const auto origin = destination.value_or(server->coordinates);
    auto& costs = _configSubsystem->gameplay().staminaConstants;
    // What is left after the walk decides what is offered at its end. With 6 stamina, 3 steps at 1
    // each leave 3: enough for an attack that costs 2, too little for a healing that costs 4.
    const int remaining = match()->state().stamina - int(move.path.steps.size()) * costs.moveCost;
    const auto skill = pawn->selectedSkill();
    const bool hasSkill = skill != wire::SkillType::None;
    // A selected skill takes the place of both, so they aren't offered beside it.
    const bool canAttack = !hasSkill && remaining >= costs.attackCost,
               canHeal = !hasSkill && remaining >= costs.healCost;

    pawn->navigator().PreComputeCoordinates(GetStamina(*pawn)).forget();
    Builder builder;
    // The square that it leaves is excluded, since the marks are those of its arrival.
    builder.Pawn(pawn->type()).Origin(origin).Exclude({pawn->coordinates()}).Obstacles(Obstacles());
    builder.ActionFlag(ActionType::Attack, canAttack).ActionFlag(ActionType::Heal, canHeal);
    if (canAttack) builder.Actionables(ActionType::Attack, pawn->navigator().GetAttackCoordinates(origin));
    if (canHeal) builder.Actionables(ActionType::Heal, pawn->navigator().GetHealCoordinates(origin));
    // Being able to use the skill isn't enough; it must also be affordable after the walk.
    if (hasSkill && pawn->skills().CanUse(skill)
        && remaining >= _configSubsystem->gameplay().skillConstants.GetSkillStaminaCost(skill)) {
        builder.ActionFlag(ActionType::Skill, true);
        // A skill that is aimed at its own user leaves no square to choose, so those whom it would
        // reach from the destination are shown as targets at once.
        if (skills::IsSelfTargeting(skill))
            for (auto& one : skills::GetTargetCoordinates(*match(), pawn->id(), skill, origin, origin))
                builder.Target(ActionType::Skill, one);
        else
            builder.Actionables(ActionType::Skill,
                                skills::GetTargetableCoordinates(*match(), pawn->id(), skill, origin));
    }
    // As long as it stands, the player may still choose another way, so the other squares stay on
    // offer next to the planned one.
    if (!pawn->isMoving()) {
        builder.Actionables(ActionType::Move, MoveSquares(*pawn));
        if (!hasSkill && pawn->canAttack()) builder.Vantages(AfterAWalk(ActionType::Attack, *pawn).from);
        if (destination) builder.Target(ActionType::Move, *destination);
        if (hasSkill) builder.Space(ActionType::Skill, &skillSpace(skill), skills::NeedsSight(skill));
        else
            builder.Space(ActionType::Attack, &attackSpace(pawn->type()))
                .Space(ActionType::Heal, &healSpace(pawn->type()));
    }
    Draw(builder);
    if (!destination) return _pathRenderer->Clear();
    _pathRenderer->Draw(move.path);
    // The aim of the following action is drawn if it agrees with the selection: a skill with a
    // skill selected, anything else with none. That action must have a target, which is read
    // unchecked.
    if (move.then && hasSkill == (move.then->type == ActionType::Skill))
        _pathRenderer->Aim(origin, *move.then->target, move.then->type);
}

void RendererController::RenderAttackOrHeal(const Action& action) {
    auto* pawn = ActingPawn(action.origin);
    auto server = pawn ? pawn->server() : nullptr;
    if (!server) return Clear();
    _pathRenderer->Clear();
    const bool attacks = action.type == ActionType::Attack;
    if (attacks ? !pawn->canAttack() : !pawn->canHeal()) return;

    auto& navigator = pawn->navigator();
    Coordinates aimed, blast;
    if (action.target) {
        // The navigator gives the squares that the action covers; those where it would do nothing
        // are sifted out.
        for (auto& one : navigator.GetTargetCoordinates(action.type, *action.target))
            if (IsValidTarget(action, one)) aimed.push_back(one);
        // A barrel at the target may go up and set off others. The squares of the blast are marked
        // as reached, and those with somebody or something to break on them are targets too.
        blast = GetExplosionActionables(*action.target);
        std::ranges::copy(Breakable(blast), std::back_inserter(aimed));
    }
    if (!pawn->isMoving()) navigator.PreComputeCoordinates(GetStamina(*pawn)).forget();    // he may think better of it
    Builder builder;
    builder.Pawn(pawn->type()).Origin(action.origin).Obstacles(Obstacles());
    builder.ActionFlag(action.type, true).Actionables(action.type, blast).Targets(action.type, aimed);
    Draw(builder.Aim());
    if (action.target) _pathRenderer->Aim(action.origin, *action.target, action.type);
}

void RendererController::RenderSkill(Pawn& pawn, wire::SkillType skill, std::optional<BoardCoordinates> target) {
    _pathRenderer->Clear();
    Builder builder;
    builder.Pawn(pawn.type()).Origin(pawn.coordinates()).Obstacles(Obstacles());
    builder.ActionFlag(ActionType::Skill, pawn.canPerformAction());
    // Without a target this reach is the whole preview; with one, the squares that are hit are
    // added to it.
    const auto reach = skills::GetTargetableCoordinates(*match(), pawn.id(), skill);
    builder.Actionables(ActionType::Skill, reach);
    if (target) {
        Coordinates blast;
        auto aimed = skills::GetTargetCoordinates(*match(), pawn.id(), skill, *target);
        for (auto& one : aimed) {    // the nova heals some and hurts others
            auto who = match()->state().GetPawnAt(one);
            const bool isHurt = skill == wire::SkillType::HealingNova && who && who->player != pawn.player();
            builder.Target(isHurt ? ActionType::Attack : ActionType::Skill, one);
        }
        // Barrels are set off by skills that attack, not by those that merely heal or move. What
        // the skill itself hits is kept out of the blast, so that it isn't marked twice.
        if (skills::EffectFlags(skill) & int(actions::SkillEffectFlag::Attack))
            for (auto& struck : aimed)
                for (auto& one : GetExplosionActionables(struck))
                    if (!contains(aimed, one) && !contains(blast, one)) blast.push_back(one);
        builder.Targets(ActionType::Attack, Breakable(blast)).Actionables(ActionType::Attack, blast);
        builder.Actionables(ActionType::Skill, aimed).Aim();
        if (!skills::IsDirectMove(skill)) _pathRenderer->Aim(pawn.coordinates(), *target, ActionType::Skill);
    } else if (!pawn.isMoving() && !skills::IsDirectMove(skill)) {
        builder.Space(ActionType::Skill, &skillSpace(skill), skills::NeedsSight(skill));
        if (pawn.canMove()) {
            pawn.navigator().PreComputeCoordinates(GetStamina(pawn)).forget();
            auto moves = MoveSquares(pawn);
            // Where he could both walk and use the skill, the square belongs to the skill, since
            // that is what he has selected.
            std::erase_if(moves, [&](auto& one) { return contains(reach, one); });
            builder.Actionables(ActionType::Move, moves);
        }
    }
    Draw(builder);
}

// ---- what the previews go by ----------------------------------------------------------------------------------------
Pawn* RendererController::selectedPawn() const { return find<Board>()->selectedPawn.get(); }

Pawn* RendererController::ActingPawn(BoardCoordinates origin) const {
    // The match is asked first, as its square may be ahead of the figure's: if the match has a
    // pawn at its destination while the figure is still on the way, it is found by its id. The
    // figures' own squares are the second resort.
    auto pawns = find<Board>()->views().Pawns;
    if (auto server = match()->state().GetPawnAt(origin)) return pawns.Get(server->id);
    return pawns.At(origin);
}

/// Whom one can't command now is shown with the whole of a turn.
int RendererController::GetStamina(const Pawn& pawn) const {
    // In the placing phase the whole turn counts for one's own pawns too, as nothing is being
    // spent yet.
    return !match()->isInPlacingPhase() && pawn.isPlayerOwned() && match()->isPlayerTurn()
               ? match()->state().stamina
               : _configSubsystem->gameplay().staminaConstants.pointsPerTurn;
}

/// Whether there is anybody whom it could strike or heal this turn; else its reach would be marked for nothing.
bool RendererController::MayMeet(ActionType type, Pawn& pawn) const {
    auto& navigator = pawn.navigator();
    auto from = pawn.canMove() ? MoveSquares(pawn) : Coordinates();
    // Its own square counts as well, or a pawn that can't move would never meet anybody. The move
    // squares must have been computed before. The cost of the walk isn't set against that of the
    // blow here; AfterAWalk does that.
    from.push_back(pawn.coordinates());
    auto isSomebody = [&](auto square) { return bool(match()->state().GetPawnAt(square)); };
    return std::ranges::any_of(from, [&](auto square) {
        return std::ranges::any_of(type == ActionType::Attack ? navigator.GetAttackCoordinates(square)
                                                              : navigator.GetHealCoordinates(square),
                                   isSomebody);
    });
}

/// Whom it could strike or heal from where it can go, with the stamina that is left then.
RendererController::Approach RendererController::AfterAWalk(ActionType type, const Pawn& pawn) const {
    const bool heals = type == ActionType::Heal;
    auto& costs = _configSubsystem->gameplay().staminaConstants;
    // The cost of the action is set aside first, and the walk must fit into the rest: of 6 stamina
    // with an attack at 2, 4 remain, so at 1 a step a way of 4 steps passes and one of 5 is
    // skipped. Below zero no way passes.
    const int stamina = GetStamina(pawn) - (heals ? costs.healCost : costs.attackCost);
    auto& navigator = pawn.navigator();
    Approach found;
    for (auto& way : navigator.movablePaths()) {
        if (int(way.steps.size()) * costs.moveCost > stamina) continue;
        const auto reach =
            heals ? navigator.GetHealCoordinates(way.destination()) : navigator.GetAttackCoordinates(way.destination());
        const auto before = found.from.size();
        for (auto& square : reach) {
            if (!match()->state().GetPawnAt(square)) continue;
            if (!contains(found.met, square)) found.met.push_back(square);
            // The size from before this way tells whether its end is noted already, so a square
            // from which three can be struck is still added once.
            if (found.from.size() == before) found.from.push_back(*way.destination());
        }
    }
    return found;
}

Coordinates RendererController::MoveSquares(Pawn& pawn) const {
    // Gives what the last PreComputeCoordinates found, so that has to run first whenever the
    // stamina or the position has changed.
    return pawn.navigator().GetPreComputedCoordinates(ActionType::Move);
}

bool RendererController::IsValidTarget(const Action& action, BoardCoordinates coordinates) const {
    auto views = find<Board>()->views();
    auto* actor = views.Pawns.At(action.origin);
    auto* pawn = views.Pawns.At(coordinates);
    auto* obstacle = views.Obstacles.At(coordinates);
    if (!actor) return false;
    // Healing is for one's own side and not for commanders. A blow may land on any pawn, friend or
    // foe, and on obstacles that can be destroyed.
    if (action.type == ActionType::Heal) return pawn && pawn->player() == actor->player() && !pawn->commander();
    return pawn || (obstacle && obstacle->HasBehaviour(ObstacleBehaviourType::Destructible));
}

/// What would go up with the obstacle there, if one more blow breaks it; each barrel sets off its neighbours once.
Coordinates RendererController::GetExplosionActionables(BoardCoordinates coordinates) const {
    auto obstacles = find<Board>()->views().Obstacles;
    Coordinates blast, waiting{coordinates}, exploded;
    // The list grows while it is walked through, hence the index: an iterator would be invalid
    // after a push. It ends because a barrel that has gone up is skipped when its square comes
    // again.
    for (std::size_t i = 0; i < waiting.size(); ++i) {
        auto* obstacle = obstacles.At(waiting[i]);
        auto server = obstacle ? obstacle->server() : std::nullopt;
        auto shape = obstacle ? blastOf(obstacle->explosive()) : std::nullopt;
        if (!server || !shape || contains(exploded, waiting[i])) continue;
        // One that would survive the blow stays out, and the chain stops there. Say two
        // cross-shaped barrels stand side by side at (2,2) and (2,3) with 1 hitpoint each: a blow
        // on the first marks its 4 neighbours, the second among them, whose own 4 follow, 8
        // squares in all. With 2 hitpoints on the second it remains at 4.
        if (auto& left = server->behaviours.destructible; !left || left->hitpoints != 1) continue;
        exploded.push_back(waiting[i]);
        for (auto& one : waiting[i].Adjacent(*shape)) {
            waiting.push_back(one);
            if (!contains(blast, one)) blast.push_back(one);
        }
    }
    return blast;
}

/// Those of them where a blast meets somebody, or something that it can break.
Coordinates RendererController::Breakable(const Coordinates& squares) const {
    auto views = find<Board>()->views();
    Coordinates found;
    for (auto& one : squares) {
        auto* obstacle = views.Obstacles.At(one);
        // Here the hitpoints don't matter: whatever can be damaged counts as met, even if it would
        // stand afterwards.
        if (views.Pawns.At(one) || (obstacle && obstacle->destructible())) found.push_back(one);
    }
    return found;
}

// These three go by the figures on the board, not by the state of the match, which may be a step
// ahead of them.
Coordinates RendererController::Obstacles() const { return squaresOf(find<Board>()->views().Obstacles.All()); }
Coordinates RendererController::Pawns() const { return squaresOf(find<Board>()->views().Pawns.All()); }
Coordinates RendererController::Ghosts() const { return squaresOf(find<Board>()->views().Ghosts.All()); }

}
