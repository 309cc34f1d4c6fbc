#include "engine/graphics/Camera.h"
#include "game/Board/Aiming.h"
#include "game/Board/Entities/Callouts.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Glimpses.h"
#include "game/Flow/TurnStates.h"

namespace tindlewick::flow {

DATA_ASSET(PlanningState, PlayerState)

using namespace actions;

void PlanningState::Enter(State* prev) {
    PlayerState::Enter(prev);
    _path.reset();
    _unhealed = _striker = nullptr;
    inState.on(_inputSubsystem->Gameplay().OnClickOrTouch, this, &PlanningState::HandleClickOrTouch);
    auto& events = match()->events().Actions;
    inState.on(events.OnPlanningStarted, this, &PlanningState::HandleActionPlanningStarted);
    inState.on(events.OnConfirmed, this, &PlanningState::HandleActionConfirmed);
    inState.on(match()->events().Pawns.OnDeselected, this, [this](Ref<Pawn> pawn) {    // for another, by his card
        auto planned = _actionService->planned();
        if (!pawn || !planned || !planned->target || planned->origin != pawn->coordinates()) return;
        clearPreview();
        _actionService->Cancel();
    });
    inState.on(match()->events().Pawns.OnSkillSelected, this, &PlanningState::HandleSkillSelected);
    inState.on(match()->events().Pawns.OnSkillDeselected, this, &PlanningState::HandleSkillDeselected);
    inState.on(match()->events().Gameplay.OnStaminaUpdated, this, &PlanningState::HandleStaminaUpdated);
    if (board())
        board()->meantAt = [this](vec2 place) {
            const auto meant = FindMeant(input::ClickOrTouchContext::Click(place));
            return meant.IsFinished() && meant.outcome()->value ? meant.outcome()->value->result.tile.get() : nullptr;
        };
}

void PlanningState::Leave(State* next) {
    PlayerState::Leave(next);
    clearPreview();
    if (board()) board()->meantAt = nullptr;
    if (!match()) return;
    deselectObstacle();
    if (auto* pawn = selectedPawn()) {
        bool isOwnIdle = pawn->isPlayerOwned() && !isCommander(*pawn) && !pawn->isExecutingAction();
        const bool isAsked = isCommander(*pawn) && dynamic_cast<PlayerSurrenderState*>(next);
        if (isOwnIdle || (match()->type() == match::MatchType::Local && !isAsked)) pawn->Deselect();
    }
    _actionService->Plan(std::make_shared<NoopAction>());
}

void PlanningState::clearPreview() {
    if (_ghost) _ghost->Destroy();
    _ghost = nullptr;
    _path.reset();
}
void PlanningState::untarget() const {
    if (!board()) return;
    if (auto& obstacle = board()->targetedObstacle) obstacle->Untarget();
    if (auto& pawn = board()->targetedPawn) pawn->Untarget();
}
void PlanningState::deselectObstacle() const {
    if (board() && board()->selectedObstacle) board()->selectedObstacle->Deselect();
}
bool PlanningState::mayAct(const Pawn* pawn) const {
    return pawn && pawn->isPlayerOwned() && !pawn->isMoving() && !pawn->isExecutingAction();
}

static void refuse(const Pawn* pawn) {
    if (auto* voice = pawn ? pawn->find<entities::Callouts>() : nullptr) voice->Refuse();
}

// Who taps the target of a plan once more wants it done.
void PlanningState::confirm() const {
    if (auto planned = _actionService->planned(); planned && mayAct(selectedPawn()))
        match()->events().Actions.OnConfirmed(planned);
}

// The ghost stands for the way alone: who taps it hasn't asked for the blow that was to follow.
void PlanningState::confirmWalk() const {
    const auto planned = _actionService->planned();
    if (!planned || aimOf(planned) == planned) return confirm();
    untarget();
    _actionService->Cancel();
    _actionService->Plan(std::make_shared<MoveAction>(static_cast<const MoveAction&>(*planned).path));
}

bool PlanningState::canStillAct(const Pawn& pawn) const {
    return pawn.canStillAct() || std::ranges::any_of(pawn.skills().states(), [&](auto& skill) {
               return pawn.CanExecSKill(skill.type)
                      && !skills::GetTargetableCoordinates(*match(), pawn.id(), skill.type).empty();
           });
}

/// The chosen pawn, as long as a tap that leads nowhere shouldn't cost the player his choice.
Pawn* PlanningState::stayingPawn() const {
    auto* pawn = selectedPawn();
    return mayAct(pawn) && !isCommander(*pawn) && canStillAct(*pawn) ? pawn : nullptr;
}

// ---- a tap ---------------------------------------------------------------------------------------------------------
Task<> PlanningState::HandleClickOrTouch(input::ClickOrTouchContext context) {
    co_await inState.join();
    if (!Active || match()->ended()) co_return;
    if (_raycastService->CheckForUI(context)) co_return;
    // Who taps a hero twice doesn't send him to the square behind his back.
    const double now = Application::current().time();
    const auto chosen = std::exchange(_choice, {});
    if (now - chosen.time < 0.4 && glm::distance(context.Position, chosen.place) < 16) co_return;
    auto meant = co_await FindMeant(context);
    auto& [result, click] = meant;
    co_await _tapped.newest();
    if (Ref<Pawn> pawn = whoHasToStand(meant)) {
        const Ref<Pawn> own = selectedPawn();
        while (isBusy(pawn.get())) co_await WaitFor::Frames(1);
        co_await WaitFor::Frames(1);
        if (!Active || !match() || match()->ended() || (selectedPawn() && own != selectedPawn())) co_return;
        meant = co_await FindMeant(context);
    }
    if (isOnGhost(result, context.Position)) co_return confirmWalk();
    switch (click) {
    case Click::Move: co_return co_await HandleMoveClick(result.tile);
    case Click::Attack: co_return HandleAttackClick(*result.tile);
    case Click::Heal: co_return HandleHealClick(*result.tile->pawn());
    case Click::Skill: co_return HandleSkillClick(*selectedPawn(), *result.tile);
    case Click::Unit: {
        const Ref<Pawn> pawn = result.tile->pawn();
        HandleUnitClick(pawn.get());
        if (pawn && pawn->isPlayerOwned() && pawn.get() == selectedPawn()) _choice = {context.Position, now};
        co_return;
    }
    case Click::Obstacle: co_return HandleObstacleClick(result.tile->obstacle());
    default:
        if (!refuseWalk(result.tile.get())) HandleVoidClick();
    }
}

bool PlanningState::isBusy(const Pawn* pawn) const {
    return pawn && (pawn->isMoving() || pawn->isExecutingAction() || _actionService->isActing(pawn->id()));
}

// What the chosen one shall do next may be said while he still walks. An enemy who ends his turn is looked at once he
// stands.
Pawn* PlanningState::whoHasToStand(const Meant& meant) const {
    auto* chosen = selectedPawn();
    if (meant.click != Click::Unit) return chosen && chosen->isPlayerOwned() && chosen->isMoving() ? chosen : nullptr;
    auto* other = meant.result.tile->pawn();
    return other->isOpponentOwned() && isBusy(other) ? other : nullptr;
}

// The head of the one who shall go there covers the near edge of the square behind. Beside it that square is meant.
bool PlanningState::isOnGhost(const RaycastResult& result, vec2 place) const {
    auto* tile = _ghost ? _ghost->pawn()->tile() : nullptr;
    const auto planned = _actionService->planned();
    if (tile && tile == result.tile.get() && planned && planned->type == ActionType::Move) return true;
    auto* camera = Camera::main();
    if (!camera || !tile || !result.tile || result.isFigure || result.behind >= _ghostsHead
        || board()->GetBefore(*result.tile) != tile)
        return false;
    const auto feet = tile->transform().position();
    const auto seen = [&](vec3 point) { return vec2(camera->worldToScreen(point)); };
    const float square = glm::distance(seen(feet), seen(feet + camera->transform().rotation() * vec3(1, 0, 0)));
    return std::abs(place.x - seen(feet + vec3(0, 1, 0)).x) < _ghostsWidth * square;
}

bool PlanningState::refuseWalk(board::Tile* tile) const {
    auto* pawn = stayingPawn();
    if (!tile || tile->pawn() || !pawn || pawn->plannedAction() || pawn->selectedSkill() != wire::SkillType::None)
        return false;
    _clickService->Explain(Refusal::Walk, *pawn, tile);
    return true;
}

// What is seen under the finger counts: the sign of a hidden square, whoever is drawn there, or the square. A tap on
// the chosen one, who needs no choosing, goes on to whoever stands behind him. What can't be struck gives way to a
// square behind it to which the chosen one can go.
Task<PlanningState::Meant> PlanningState::FindMeant(input::ClickOrTouchContext context) const {
    if (auto* hidden = board() ? board()->find<board::Glimpses>()->at(context.Position) : nullptr) {
        const auto offered = RaycastResult::From(hidden);
        co_return Meant{offered, co_await Classify(offered)};
    }
    const auto found = _raycastService->CastThrough(context);
    Meant front;
    if (!found.empty()) front = {found.front(), co_await Classify(found.front())};
    if (front.result.isFigure) {
        if (const auto behind = co_await FindBehindHats(found); behind.click == Click::Move) co_return behind;
        auto* pawn = front.result.tile->pawn();
        const bool isChosen = pawn && pawn == selectedPawn() && !pawn->plannedAction();
        if (isChosen && found.size() > 1 && found[1].isFigure && found[1].tile->pawn())
            co_return Meant{found[1], co_await Classify(found[1])};
        if (!pawn && found.size() == 2 && (front.click == Click::Obstacle || front.click == Click::Void))
            if (const Meant ground{found[1], co_await Classify(found[1])}; ground.click == Click::Move)
                co_return ground;
        co_return front;
    }

    // A sign is small and floats over other squares: where one of them is lit, that is meant, unless the sign is a
    // target's, or an enemy's: nobody walks because the player wanted to know more of him.
    if (const auto sign = _raycastService->CastOnSigns(context); sign.tile) {
        const Meant bearer{sign, co_await Classify(sign)};
        const bool isTarget = bearer.click != Click::Unit && bearer.click != Click::Void;
        if (isTarget || front.click == Click::Void || sign.tile->pawn()->isOpponentOwned()) co_return bearer;
    }
    if (front.click == Click::Void)
        if (const auto beside = _raycastService->CastBeside(context); beside.tile)
            co_return Meant{beside, co_await Classify(beside)};
    co_return front;
}

// The tip of a hat covers the middle of the square behind it. Where the chosen one can go there, that is meant, unless
// he can do something to one of those who are drawn there, or has planned more than a walk.
Task<PlanningState::Meant> PlanningState::FindBehindHats(std::vector<RaycastResult> found) const {
    auto* chosen = selectedPawn();
    const auto& ground = found.back();
    const auto planned = chosen ? chosen->plannedAction() : nullptr;
    if (!chosen || ground.isFigure || ground.behind < _hatsTip || (planned && planned->type != ActionType::Move))
        co_return Meant();
    for (auto& one : found) {
        auto* pawn = one.isFigure ? one.tile->pawn() : nullptr;
        if (one.isFigure && (!pawn || !pawn->isPlayerOwned() || co_await Classify(one) != Click::Unit))
            co_return Meant();
    }
    co_return Meant{ground, co_await Classify(ground)};
}

Task<Click> PlanningState::Classify(RaycastResult result) const {
    if (_clickService->IsVoid(result)) co_return Click::Void;
    auto* pawn = selectedPawn();
    if (pawn && pawn->isPlayerOwned() && pawn != _striker) {
        const bool hasSkill = pawn->selectedSkill() != wire::SkillType::None;
        if (_clickService->IsSkill(pawn, result)) co_return Click::Skill;
        if (!hasSkill && _clickService->IsAttack(pawn, result)) co_return Click::Attack;
        const bool isUnhealed = _unhealed && result.tile->pawn() == _unhealed.get();
        if (!hasSkill && !isUnhealed && _clickService->IsHeal(pawn, result)) co_return Click::Heal;
        if (co_await _clickService->IsMove(pawn, result)) co_return Click::Move;
    }
    if (_clickService->IsUnit(result)) co_return Click::Unit;
    co_return _clickService->IsObstacle(result) ? Click::Obstacle : Click::Void;
}

// It takes back one thing at a time: first the plan, then the skill, then the selection. A skill for the pawn's own
// square, which waited behind a planned move, is offered again. Whoever was to be healed is chosen by the next tap.
void PlanningState::HandleVoidClick() {
    clearPreview();
    deselectObstacle();
    auto* healed = board() ? board()->targetedPawn.get() : nullptr;
    _unhealed = healed && healed->isPlayerOwned() ? healed : nullptr;
    untarget();
    if (auto* pawn = selectedPawn()) {
        const auto skill = pawn->selectedSkill();
        if (auto planned = pawn->plannedAction()) {
            _actionService->Cancel();
            if (planned->type == ActionType::Move) OfferOwnSkill(*pawn);
            else if (planned->type == ActionType::Skill
                     && (skills::IsDirectMove(skill) || skills::IsSelfTargeting(skill)))
                match()->events().Pawns.OnSkillDeselected(pawn, skill);
            return;
        }
        if (skill != wire::SkillType::None) return match()->events().Pawns.OnSkillDeselected(pawn, skill);
        pawn->Deselect();
    }
    _actionService->Plan(std::make_shared<NoopAction>());
}

void PlanningState::HandleUnitClick(Pawn* pawn) {
    if (!pawn || !pawn->selectable().isSelectable) return;
    if (pawn == selectedPawn()) {
        auto planned = pawn->plannedAction();
        if (planned && planned->type == ActionType::Skill && planned->target == pawn->coordinates()) confirm();
        else if (planned && planned->target) HandleVoidClick();
        return;
    }
    auto server = pawn->server();
    if (!server || server->Killed()) return;
    if (auto* own = selectedPawn(); mayAct(own) && !isCommander(*own) && pawn->isOpponentOwned()) {
        if (isApproachTo(pawn->tile())) return confirm();
        auto* stand = _clickService->FindStand(*own, *pawn->tile());
        _clickService->Explain(stand ? _clickService->HowFrom(*own, *pawn, *stand)
                                     : _clickService->WhyNoAttack(*own, *pawn),
                               *pawn, stand);
        if (stand) return Approach(stand, pawn->tile()).forget();
        if (stayingPawn()) return look(*pawn);
    } else if (mayAct(own) && own != _striker && !isCommander(*own) && pawn != _unhealed) {
        if (isApproachTo(pawn->tile())) return confirm();
        if (auto* stand = _clickService->FindStand(*own, *pawn->tile())) return Approach(stand, pawn->tile()).forget();
        if (!own->plannedAction()) _clickService->Explain(_clickService->WhyNoHeal(*own, *pawn), *pawn);
    }
    choose(*pawn);
}

void PlanningState::choose(Pawn& pawn) {
    clearPreview();
    untarget();
    _actionService->Cancel();
    deselectObstacle();
    deselectPawn();
    _unhealed = nullptr;
    pawn.Select();
    offerSurrender(pawn);
}

bool PlanningState::isApproachTo(const board::Tile* target) const {
    const auto plan = _actionService->planned();
    return plan && target && aimOf(plan) != plan && aimOf(plan)->target == target->coordinates();
}

// The walk and the deed are one plan, and one more tap does both.
Task<> PlanningState::Approach(Ref<board::Tile> stand, Ref<board::Tile> target) {
    co_await inState.join();
    Ref<Pawn> pawn = selectedPawn();
    const auto way = co_await _clickService->FindWay(pawn, stand->coordinates());
    auto* unit = target ? target->pawn() : nullptr;
    auto* obstacle = target ? target->obstacle() : nullptr;
    if (way.steps.empty() || !pawn || !(unit || obstacle) || pawn != selectedPawn()) co_return;
    const auto skill = pawn->selectedSkill();
    const auto from = stand->coordinates(), to = target->coordinates();
    ActionPtr deed;
    if (skill != wire::SkillType::None)
        deed = std::make_shared<SkillAction>(from, to, skill, skills::EffectFlags(skill));
    else if (unit && unit->isPlayerOwned()) deed = std::make_shared<HealAction>(from, to);
    else deed = std::make_shared<AttackAction>(from, to, unit ? wire::TargetType::Pawn : wire::TargetType::Obstacle);
    planWalk(*pawn, way, std::move(deed));
    if (unit) unit->Target().forget();
    else obstacle->Target().forget();
}

void PlanningState::planWalk(Pawn& pawn, const board::Path& way, ActionPtr then) {
    untarget();
    clearPreview();
    _path = way;
    _ghost = pawn.CreateGhost(board()->GetTile(*way.destination()));
    _ghost->find<entities::Ghostable>()->StandFirm(true);
    _actionService->Plan(std::make_shared<MoveAction>(way, std::move(then)));
}

// Beside the chosen pawn, who stays so.
void PlanningState::look(Pawn& pawn) {
    clearPreview();
    untarget();
    _actionService->Cancel();
    pawn.Target().forget();
}

void PlanningState::HandleObstacleClick(entities::Obstacle* obstacle) {
    auto* selectable = obstacle && obstacle->destructible() ? obstacle->find<entities::Selectable>() : nullptr;
    auto server = obstacle ? obstacle->server() : std::nullopt;
    if (!selectable || !selectable->isSelectable || !server) return;
    if (!server->behaviours.destructible || server->behaviours.destructible->destroyed()) return;
    if (auto* own = selectedPawn(); mayAct(own) && own != _striker && !isCommander(*own)) {
        if (isApproachTo(obstacle->tile())) return confirm();
        if (auto* stand = _clickService->FindStand(*own, *obstacle->tile()))
            return Approach(stand, obstacle->tile()).forget();
    }
    clearPreview();
    deselectObstacle();
    deselectPawn();
    _actionService->Cancel();
    obstacle->Select();
}

Task<> PlanningState::HandleMoveClick(Ref<board::Tile> tile) {
    Ref<Pawn> pawn = selectedPawn();
    if (!mayAct(pawn.get()) || !pawn->canMove()) {
        refuse(pawn.get());
        co_return HandleVoidClick();
    }
    if (_actionService->IsPlanned(ActionType::Move, pawn->coordinates(), tile->coordinates())) co_return confirmWalk();
    auto way = co_await _clickService->FindWay(pawn, tile->coordinates());
    if (way.steps.empty() || (_path && _path->steps == way.steps)) co_return;
    planWalk(*pawn, way);
}

void PlanningState::HandleAttackClick(board::Tile& tile) {
    auto* pawn = selectedPawn();
    auto target = tile.coordinates();
    auto* unit = tile.pawn();
    auto* obstacle = tile.obstacle();
    if (_actionService->IsPlanned(ActionType::Attack, pawn->coordinates(), target)) return confirm();

    auto server = unit ? unit->server() : nullptr;
    auto wall = obstacle ? obstacle->server() : std::nullopt;
    bool isTarget = obstacle ? wall && wall->behaviours.destructible.has_value()
                             : server && !server->Killed() && unit->targetable().isTargetable;
    if (!isTarget || !mayAct(pawn) || !pawn->canAttack() || pawn->inactive()) {
        if (isTarget) refuse(pawn);
        return HandleVoidClick();
    }

    untarget();
    clearPreview();
    if (obstacle) obstacle->Target().forget();
    if (unit) unit->Target().forget();
    _actionService->Plan(std::make_shared<AttackAction>(
        pawn->coordinates(), target, obstacle ? wire::TargetType::Obstacle : wire::TargetType::Pawn));
}

void PlanningState::HandleHealClick(Pawn& target) {
    auto* pawn = selectedPawn();
    if (_actionService->IsPlanned(ActionType::Heal, pawn->coordinates(), target.coordinates())) return confirm();
    auto server = target.server();
    bool isTarget = server && !server->Killed() && target.targetable().isTargetable;
    if (!isTarget || !mayAct(pawn) || !pawn->canHeal() || pawn->inactive()) return HandleVoidClick();
    untarget();
    clearPreview();
    target.Target().forget();
    _actionService->Plan(std::make_shared<HealAction>(pawn->coordinates(), target.coordinates()));
}

// ---- skills --------------------------------------------------------------------------------------------------------
// One that is meant for its own pawn needs no further tap. Any other is aimed anew, whoever a blow was meant for: the
// next tap on him would do what the player only wants to look at.
void PlanningState::HandleSkillSelected(Ref<Pawn> pawn, wire::SkillType skill) {
    if (!mayAct(pawn.get())) return;
    auto before = pawn->plannedAction();
    // What it reaches from there is shown instead; only a skill that is a way of its own takes the planned one back.
    if (before && before->type == ActionType::Move && before->target && !skills::IsDirectMove(skill))
        return _actionService->Plan(std::make_shared<MoveAction>(static_cast<const MoveAction&>(*before).path));
    clearPreview();
    untarget();
    if (before) _actionService->Cancel();
    OfferOwnSkill(*pawn);
}

void PlanningState::OfferOwnSkill(const Pawn& pawn) {
    const auto skill = pawn.selectedSkill();
    if (skills::IsSelfTargeting(skill) && mayAct(&pawn) && pawn.CanExecSKill(skill))
        _actionService->Plan(skills::Plan(*match(), pawn.id(), skill, pawn.coordinates()));
}

bool PlanningState::Aim(Pawn& pawn, wire::SkillType skill, board::Tile& tile) {
    auto action = skills::Plan(*match(), pawn.id(), skill, tile.coordinates());
    if (!action) return false;
    auto* target = tile.pawn();
    auto* obstacle = tile.obstacle();
    if (target && target != &pawn) target->Target().forget();
    if (obstacle) obstacle->Target().forget();
    if (skills::IsDirectMove(skill)) {
        _ghost = pawn.CreateGhost(&tile);
        _ghost->Colorize(_jumpColor1, _jumpColor2);
    }
    _actionService->Plan(action);
    return true;
}

// What was planned with it goes too, unless another skill or the confirmation has taken its place.
Task<> PlanningState::HandleSkillDeselected(Ref<Pawn> pawn, wire::SkillType skill) {
    co_await inState.join();
    co_await WaitFor::Frames(1);
    auto planned = pawn && pawn == selectedPawn() ? aimOf(pawn->plannedAction()) : nullptr;
    if (!planned || planned->type != ActionType::Skill || static_cast<SkillAction&>(*planned).skill != skill) co_return;
    clearPreview();
    untarget();
    _actionService->Cancel();
}

// Another pawn may have used up meanwhile what the skill costs.
void PlanningState::HandleStaminaUpdated(int /*previous*/, int /*updated*/) {
    auto* pawn = selectedPawn();
    if (pawn && pawn->selectedSkill() != wire::SkillType::None && !pawn->CanExecSKill(pawn->selectedSkill()))
        match()->events().Pawns.OnSkillDeselected(pawn, pawn->selectedSkill());
}

void PlanningState::HandleSkillClick(Pawn& pawn, board::Tile& tile) {
    if (_actionService->IsPlanned(ActionType::Skill, pawn.coordinates(), tile.coordinates())) return confirm();
    untarget();
    clearPreview();
    if (!mayAct(&pawn) || !Aim(pawn, pawn.selectedSkill(), tile)) HandleVoidClick();
}

// ---- what is confirmed ---------------------------------------------------------------------------------------------
void PlanningState::HandleActionPlanningStarted(ActionPtr action) {
    auto* pawn = selectedPawn();
    if (!Active || match()->ended() || !pawn || pawn->isOpponentOwned()) return;
    _actionService->Plan(action);
    if (action->type == ActionType::Surrender && isCommander(*pawn)) Machine->Set(PlayerTurnStateId::Surrender);
}

Task<> PlanningState::HandleActionConfirmed(ActionPtr action) {
    if (!Active || match()->ended() || !action) co_return;
    if (action->type == ActionType::Surrender) co_return Machine->Set(PlayerTurnStateId::Surrender);

    Ref<Pawn> actor = board()->views().Pawns.At(action->origin);
    if (actor.get() == selectedPawn()) clearPreview();    // the ghost gives way to the real move
    if (actor && action->type == ActionType::Skill)
        match()->events().Pawns.OnSkillDeselected(actor, static_cast<SkillAction&>(*action).skill);
    const auto next = aimOf(action);
    if (next->type != ActionType::Move) _striker = actor;
    bool done = co_await _actionService->Execute(action);
    if (_striker == actor) _striker = nullptr;
    if (!done && Active && match())
        match()->events().Actions.OnExecutionFinished(action);    // he can do something else
    if (done && Active && actor && next != action) co_return GoOn(next);
    if (done && Active && actor && actor.get() == selectedPawn() && action->type == ActionType::Move)
        OfferOwnSkill(*actor);
    // Whoever has only walked stays chosen, whatever he can still do: the next tap on an enemy strikes, or says why
    // not.
    const bool hasStruck = action->type == ActionType::Attack || action->type == ActionType::Heal;
    if (!done || !actor || actor.get() != selectedPawn()) co_return;
    if (!hasStruck && (!Active || action->type == ActionType::Move || canStillAct(*actor))) co_return;
    if (Active) HandleVoidClick();
    else actor->Deselect();
}

// On the way the plan may have lost its sense. Somebody else may have been chosen meanwhile, and keeps his own.
void PlanningState::GoOn(ActionPtr next) {
    auto* actor = board()->views().Pawns.At(next->origin);
    const auto target = RaycastResult::From(board()->GetTile(*next->target));
    if (match()->ended() || _clickService->IsVoid(target)) return;
    auto* skill = dynamic_cast<SkillAction*>(next.get());
    if (skill ? !actor || !actor->CanExecSKill(skill->skill)
                    || !skills::Plan(*match(), actor->id(), skill->skill, *next->target)
        : next->type == ActionType::Heal ? !_clickService->IsHeal(actor, target)
                                         : !_clickService->IsAttack(actor, target))
        return;
    const auto planned = _actionService->planned();
    match()->events().Actions.OnConfirmed(next);
    if (planned && planned->target && planned->origin != next->origin) _actionService->Plan(planned);
}

}
