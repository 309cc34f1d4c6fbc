/*
 * Works out what a click on the board means: which tile lies under the pointer, what that square
 * is, what the chosen pawn could do there, and if nothing, why not. RaycastService turns a screen
 * position into tiles, and ClickService judges such a result by the match and the pawn's
 * navigator. The tests for move, attack, heal and skill expect a result that has a tile.
 * WhyNoAttack and WhyNoHeal take a refusal as given and only look for its reason, while FindStand
 * seeks a square from which the deed would work after a walk.
 */
#include "game/Flow/Clicks.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Silhouette.h"
#include "engine/physics/Collider.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Aiming.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Core/Match/LocalMatch.h"
#include "rules/Combat.h"
#include "rules/LegalActions.h"
#include "rules/Paths.h"
#include "rules/Reach.h"

namespace tindlewick::flow {

DATA_ASSET(RaycastService, SingleAsset)
DATA_ASSET(ClickService, SingleAsset)

// ---- what lies under the pointer ----------------------------------------------------------------------------------
Camera* RaycastService::camera() const {
    auto* camera = _matchSubsystem->gameplay().Cameras.Camera.as<Camera>().get();
    return camera ? camera : Camera::main();
}

RaycastResult RaycastService::Cast(input::ClickOrTouchContext context) const {
    return CheckForUI(context) ? RaycastResult::UI() : CastOnBoard(context);
}

RaycastResult RaycastService::CastOnBoard(input::ClickOrTouchContext context) const {
    auto found = CastThrough(context);
    return found.empty() ? RaycastResult::Void() : found.front();
}

// While ghosts are being placed, their pawns count as figures too, so a tap can hit them like
// those on the board. Without a board there are none.
std::vector<Pawn*> RaycastService::figures() const {
    auto* board = _matchSubsystem->gameplay().Board.as<board::Board>().get();
    if (!board) return {};
    auto figures = board->views().Pawns.All();
    if (auto* match = _matchSubsystem->match(); match && match->isInPlacingPhase())
        for (auto* ghost : board->views().Ghosts.All()) figures.push_back(ghost->pawn());
    return figures;
}

// The results run from best to least: figures hit squarely, then those only brushed, then the
// ground tile. The same tile may be there twice, once for its figure and once for itself.
std::vector<RaycastResult> RaycastService::CastThrough(input::ClickOrTouchContext context) const {
    auto* camera = this->camera();
    if (!camera) return {};
    auto ray = camera->screenToRay(context.Position);
    const auto eye = ray.origin, forward = camera->transform().forward();
    // How far beyond the tile's middle the pointer meets the ground, along the camera's view;
    // positive is farther off. From a height of 10, a ray that falls 0.5 per unit meets a tile at
    // height 0 after 20 units. A ray that hardly falls would meet it very far away or never, so
    // the middle is taken and the result is 0.
    auto behind = [&](const board::Tile& tile) {    // as the camera sees it
        const auto middle = tile.transform().position();
        const auto ground =
            ray.direction.y < -0.01f ? eye + ray.direction * ((middle.y - eye.y) / ray.direction.y) : middle;
        const vec2 away(forward.x, forward.z);
        return glm::dot(vec2(ground.x - middle.x, ground.z - middle.z), away) / std::max(0.01f, glm::length(away));
    };
    struct Seen {
        bool isBeside;     // within the edge around a figure: whoever is really there counts before him
        float distance;    // before the camera
        RaycastResult result;
    };
    std::vector<Seen> found;
    // A share of the picture's height, so the edge looks equally wide at each resolution: 0.01 of
    // 1080 pixels is about 11.
    const float edge = _edge * float(camera->pixels().y);
    for (auto* pawn : figures())
        if (auto* tile = pawn->tile())
            if (auto seen = sightingAt(pawn->object(), *camera, context.Position, edge))
                found.push_back({seen->aside > 0, seen->distance, {tile, Clicked::Tile, true, behind(*tile)}});
    if (auto* board = _matchSubsystem->gameplay().Board.as<board::Board>().get())
        for (auto* obstacle : board->views().Obstacles.All())
            if (auto* tile = obstacle->tile())
                if (auto seen = sightingAt(obstacle->object(), *camera, context.Position, edge))
                    found.push_back({seen->aside > 0, seen->distance, {tile, Clicked::Tile, true, behind(*tile)}});
    // False sorts before true: a figure hit squarely at distance 12 comes before one brushed at 8.
    // Equal ones keep their order, pawns before obstacles.
    std::ranges::stable_sort(found, {}, [](auto& one) { return std::pair(one.isBeside, one.distance); });
    std::vector<RaycastResult> results;
    for (auto& one : found) results.push_back(one.result);
    const Collider* passed = nullptr;
    // Colliders without a tile are passed one by one; the first tile ends the search, so at most
    // one ground tile is added.
    while (auto hit = Raycast(ray.origin, ray.direction, _distance, _layer, passed)) {
        if (auto* tile = hit->object()->find<board::Tile>()) {
            results.push_back({tile, Clicked::Tile, false, behind(*tile)});
            break;
        }
        passed = hit->collider.get();
        ray.origin = hit->point;    // who stands before it is behind the ray by then
    }
    return results;
}

RaycastResult RaycastService::CastOnSigns(input::ClickOrTouchContext context) const {
    // Goes by the order of the figures, not by depth: the first whose sign is there wins.
    for (auto* pawn : figures())
        if (pawn->tile() && pawn->ui() && pawn->ui()->isSignAt(context.Position))
            return {pawn->tile(), Clicked::Tile, true};
    return {};
}

RaycastResult RaycastService::CastBeside(input::ClickOrTouchContext context) const {
    auto* camera = this->camera();
    RaycastResult nearest;
    float aside = std::numeric_limits<float>::max();
    if (!camera) return nearest;
    for (auto* pawn : figures()) {
        const auto feet = pawn->transform().position();
        // The length on screen of one world unit at his feet, so the catch area shrinks with
        // distance as the figure does. At 80 pixels and a _beside of 0.5 it reaches 40 pixels.
        const float square = glm::distance(vec2(camera->worldToScreen(feet)),
                                           vec2(camera->worldToScreen(feet + camera->transform().right())));
        const auto seen = sightingAt(pawn->object(), *camera, context.Position, square * _beside);
        if (!pawn->tile() || !seen || seen->aside >= aside) continue;
        aside = seen->aside;
        nearest = {pawn->tile(), Clicked::Tile, true};
    }
    return nearest;
}

// A press that a widget took belongs to it, wherever it is let go. A finger that is up already has only its place left.
bool RaycastService::CheckForUI(input::ClickOrTouchContext context) const {
    auto& interface = Interface::current();
    return interface.hit(context.Position)
           || interface.isPointerOver(context.IsTouch ? context.FingerId : InputEvent::mouse);
}

// ---- what a square is ----------------------------------------------------------------------------------------------
bool ClickService::IsVoid(const RaycastResult& result) const {
    // An empty square isn't void, nor is one with an obstacle that can't be destroyed. A dead pawn
    // or a destroyed obstacle makes it void only once nothing there can be selected or targeted.
    if (result.clicked != Clicked::Tile || !result.tile) return true;
    if (auto* pawn = result.tile->pawn()) {
        bool isReachable = pawn->selectable().isSelectable || pawn->targetable().isTargetable;
        auto server = pawn->server();
        return !isReachable && (!server || server->Killed());
    }
    auto* obstacle = result.tile->obstacle();
    if (!obstacle || !obstacle->destructible()) return false;
    auto* selectable = obstacle->find<entities::Selectable>();
    auto* targetable = obstacle->find<entities::Targetable>();
    if ((selectable && selectable->isSelectable) || (targetable && targetable->isTargetable)) return false;
    auto server = obstacle->server();
    return !server || (server->behaviours.destructible && server->behaviours.destructible->destroyed());
}

bool ClickService::IsZone(const RaycastResult& result, wire::Player player) const {
    // Obstacles aren't asked about; only a pawn or a ghost makes a square of the zone count as
    // taken.
    if (!result.tile || result.tile->pawn() || result.tile->ghost()) return false;
    auto zone = _matchSubsystem->match()->layout().GetZone(player);
    return std::ranges::find(zone, result.tile->coordinates()) != zone.end();
}

bool ClickService::IsUnit(const RaycastResult& result) const {
    auto* pawn = result.tile ? result.tile->pawn() : nullptr;
    return pawn && pawn->server();
}
bool ClickService::IsGhost(const RaycastResult& result) const { return result.tile && result.tile->ghost(); }
bool ClickService::IsObstacle(const RaycastResult& result) const {
    auto* obstacle = result.tile ? result.tile->obstacle() : nullptr;
    return obstacle && obstacle->server();
}

// ---- what a pawn can do there --------------------------------------------------------------------------------------
// What was worked out for showing the pawn's reach is at hand, so a tap is answered at once.
Task<board::Path> ClickService::FindWay(Ref<Pawn> pawn, BoardCoordinates target) const {
    auto wayAmong = [target](const std::vector<board::Path>& paths) {
        auto found = std::ranges::find_if(paths, [&](auto& path) { return path.destination() == target; });
        return found == paths.end() ? board::Path{} : *found;
    };
    auto& known = pawn->navigator().movablePaths();
    // The first path speaks for the whole list. If it starts elsewhere, the list belongs to
    // another square and the paths are worked out anew.
    if (!known.empty() && known[0].origin == pawn->coordinates()) co_return wayAmong(known);
    int steps = std::min(pawn->attributes().range(), _matchSubsystem->match()->state().stamina);
    co_return wayAmong(co_await pawn->navigator().ComputeMovablePaths(pawn->coordinates(), steps));
}

Task<bool> ClickService::IsMove(Ref<Pawn> pawn, RaycastResult result) const {
    if (!pawn || !pawn->server() || pawn->inactive() || !pawn->canMove()) co_return false;
    if (IsUnit(result)) co_return false;
    auto way = co_await FindWay(pawn, result.tile->coordinates());
    co_return !way.steps.empty();
}

// Reach is measured from where the match has him, not from where the board shows him. Of what
// stands there only an own unit is ruled out here; the rest is up to GetAttackCoordinates.
bool ClickService::IsAttack(const Pawn* pawn, const RaycastResult& result) const {
    auto server = pawn ? pawn->server() : nullptr;
    if (!server || pawn->inactive() || !pawn->canAttack()) return false;
    if (IsUnit(result) && result.tile->pawn()->isPlayerOwned()) return false;
    auto reach = pawn->navigator().GetAttackCoordinates(server->coordinates);
    return std::ranges::find(reach, result.tile->coordinates()) != reach.end();
}

// Unlike an attack, this needs somebody on the square: hurt, and not the opponent's.
bool ClickService::IsHeal(const Pawn* pawn, const RaycastResult& result) const {
    auto server = pawn ? pawn->server() : nullptr;
    if (!server || pawn->inactive() || !pawn->canHeal()) return false;
    auto* healed = result.tile->pawn();
    if (!healed || healed->isOpponentOwned() || healed->attributes().fullHealth()) return false;
    auto reach = pawn->navigator().GetHealCoordinates(server->coordinates);
    return std::ranges::find(reach, result.tile->coordinates()) != reach.end();
}

bool ClickService::IsSkill(const Pawn* pawn, const RaycastResult& result) const {
    const auto skill = pawn ? pawn->selectedSkill() : wire::SkillType::None;
    // A skill that targets its user needs no square, so no tap on the board counts as aiming it.
    if (skill == wire::SkillType::None || skills::IsSelfTargeting(skill) || !pawn->CanExecSKill(skill)) return false;
    auto squares = skills::GetTargetableCoordinates(*_matchSubsystem->match(), pawn->id(), skill);
    return std::ranges::find(squares, result.tile->coordinates()) != squares.end();
}

/// Why a walk doesn't bring him near enough to strike there: this turn's stamina, what stands in the way, or the way
/// itself.
static Refusal whyNoWay(match::Match& match, const Pawn& pawn, BoardCoordinates target) {
    auto& costs = library().single<config::ConfigSubsystem>().gameplay().staminaConstants;
    auto state = match::ruledStateOf(match);
    auto* mover = state.pawn(pawn.id());
    if (!pawn.canMove() || !mover) return Refusal::Far;
    const auto size = state.layout->boardSize.AddRows(2);
    const int range = pawn.attributes().range();
    // Steps that still leave stamina for the strike: with 6 left, a strike of 2 and steps of 2 he
    // can afford 2, even if his range is 4. The max keeps a step cost of zero from dividing.
    const int affordable = std::min(range, (match.stamina() - costs.attackCost) / std::max(1, costs.moveCost));
    const board::DistanceField ways(size, rules::obstructions(state, *mover), mover->coordinates, range);
    // First with the obstacles standing and his full range. If a square 4 steps away would do but
    // he can afford 2, he is FarTired; if he can afford it, the answer is plain Far, for a walk
    // would help.
    for (auto& square : ways.reached())
        if (std::ranges::count(pawn.navigator().GetAttackCoordinates(square), target))
            return ways.steps(square) > affordable ? Refusal::FarTired : Refusal::Far;
    // Then once more without obstacles and only as far as stamina allows, so that Blocked isn't
    // said of a way he couldn't pay for anyway.
    state.obstacles.clear();
    const board::DistanceField open(size, rules::obstructions(state, *mover), mover->coordinates, affordable);
    auto& space = board::attackSpace(pawn.type());
    return std::ranges::any_of(open.reached(), [&](auto& square) { return space.IsValid(square, target); })
               ? Refusal::Blocked
               : Refusal::Far;
}

// ---- why it can't --------------------------------------------------------------------------------------------------
Refusal ClickService::WhyNoAttack(const Pawn& pawn, const Pawn& target) const {
    // Expects that the attack has been refused already: a target that IsValid accepts is taken as
    // Hidden without a look at what is between. The first reason found wins, so those that hold at
    // any distance come before distance itself.
    if (target.commander()) return Refusal::Commander;
    if (pawn.hasActed()) return Refusal::Struck;
    if (!pawn.canPerformAction()) return Refusal::Held;
    const auto from = pawn.coordinates(), to = target.coordinates();
    // The same direction at twice the distance: from row 2 to row 3 gives row 4. If that square
    // would be valid and the target's isn't, he stands too near.
    const BoardCoordinates farther{2 * to.row - from.row, 2 * to.column - from.column};    // bows need some way
    if (const auto skill = pawn.selectedSkill(); skill != wire::SkillType::None) {    // whatever a plain blow could do
        auto& space = board::skillSpace(skill);
        return space.IsValid(from, to)        ? Refusal::SkillHidden
               : space.IsValid(from, farther) ? Refusal::SkillNear
                                              : Refusal::Skill;
    }
    if (!pawn.canAttack()) return Refusal::Tired;
    auto& space = board::attackSpace(pawn.type());
    if (space.IsValid(from, to)) return Refusal::Hidden;
    const bool isResting = std::ranges::any_of(pawn.skills().states(), [&](auto& skill) {
        if (skill.canUse()) return false;
        auto squares = skills::GetTargetableCoordinates(*_matchSubsystem->match(), pawn.id(), skill.type);
        return std::ranges::find(squares, to) != squares.end();
    });
    if (isResting) return Refusal::Resting;    // whoever has that skill in mind would look for another reason
    return space.IsValid(from, farther) ? Refusal::Near : whyNoWay(*_matchSubsystem->match(), pawn, to);
}

Refusal ClickService::WhyNoHeal(const Pawn& pawn, const Pawn& target) const {
    // None means that there is nothing to say about healing: he is no cleric, the target has no
    // need of it, or something other than distance and stamina forbids it.
    if (pawn.type() != wire::PawnType::Cleric || target.commander() || target.attributes().fullHealth()
        || !pawn.canPerformAction() || pawn.hasActed() || pawn.selectedSkill() != wire::SkillType::None)
        return Refusal::None;
    return pawn.canHeal() ? Refusal::HealFar : Refusal::HealTired;
}

/// How many could strike him there from where they stand.
static int dangerAt(rules::MatchState state, const Pawn& pawn, BoardCoordinates square) {
    auto* there = state.pawn(pawn.id());
    if (!there) return 0;
    // He is put there first, so the foes' targets are those after his walk. A foe counts once,
    // however many targets he has, and commanders don't count.
    there->coordinates = square;
    return int(std::ranges::count_if(state.pawns, [&](auto& foe) {
        return foe->player() != pawn.player() && !foe->isCommander()
               && std::ranges::any_of(rules::attackTargets(state, *foe, foe->coordinates),
                                      [&](auto& target) { return target.coordinates == square; });
    }));
}

/// How many of his own he would strike from there: a mage on the way, others with a skill.
static int friendsStruck(match::Match& match, const rules::MatchState& constState, const Pawn& pawn,
                         BoardCoordinates from, BoardCoordinates to) {
    auto state = constState;
    const auto skill = pawn.selectedSkill();
    if (skill == wire::SkillType::ShootThrough || skill == wire::SkillType::MightySlash)
        return int(
            std::ranges::count_if(skills::GetTargetCoordinates(match, pawn.id(), skill, to, from), [&](auto& square) {
                // The state still has him where he stands now, and a stroke from the new square
                // may cross that one; he mustn't count as his own victim.
                auto* struck = state.pawnAt(square);
                return struck && struck->player() == pawn.player() && struck->id != pawn.id();
            }));
    if (pawn.type() != wire::PawnType::Mage || skill != wire::SkillType::None) return 0;
    return int(std::ranges::count_if(rules::lineTo(state, from, to), [&](auto& struck) {
        return struck.isPawnOf(pawn.player()) && struck.pawn->id != pawn.id();
    }));
}

// Where he is to go already, if that is near enough. Else the nearest one: steps are dear. Of those as near, where
// fewest can strike back; any way is worth it to spare a friend.
board::Tile* ClickService::FindStand(const Pawn& pawn, const board::Tile& target) const {
    const auto skill = pawn.selectedSkill();
    const bool isPlain = skill == wire::SkillType::None;
    auto* unit = target.pawn();
    const bool heals = unit && unit->isPlayerOwned();
    // A friend on the square means healing, and that only with no skill chosen. Direct moves and
    // skills that target their user get no stand.
    const bool canDoIt =
        heals     ? isPlain && pawn.canHeal() && !unit->attributes().fullHealth()
        : isPlain ? pawn.canAttack()
                  : pawn.CanExecSKill(skill) && !skills::IsDirectMove(skill) && !skills::IsSelfTargeting(skill);
    if (!pawn.canMove() || !canDoIt || pawn.inactive() || (unit && unit->commander())) return nullptr;
    auto& costs = _configSubsystem->gameplay().staminaConstants;
    const int deed = heals     ? costs.healCost
                     : isPlain ? costs.attackCost
                               : _configSubsystem->gameplay().skillConstants.GetSkillStaminaCost(skill);
    const auto state = match::ruledStateOf(*_matchSubsystem->match());
    // A step weighs more than danger, which is capped at 3, so danger only decides between ways of
    // equal length: 2 steps under 3 foes cost 11, 3 steps under none cost 12. A friend struck
    // costs 100, as much as 25 steps.
    constexpr int eachStep = 4;
    const auto& planned = pawn.plannedAction();
    std::optional<board::Path> best;
    int bestPrice = 0;
    // Only paths already worked out are looked at; while there are none, there is no stand.
    for (auto& way : pawn.navigator().movablePaths()) {
        const int steps = int(way.steps.size());
        const bool isPlanned =
            planned && planned->type == actions::ActionType::Move && planned->target == way.destination();
        // If the steps alone cost as much as the best way, reach and danger needn't be worked out.
        // Walk and deed must fit the stamina together: 3 steps of 1 and a deed of 2 need 5.
        if (way.origin != pawn.coordinates() || (best && !isPlanned && eachStep * steps >= bestPrice)
            || steps * costs.moveCost + deed > _matchSubsystem->match()->stamina())
            continue;
        if (!way.destination()) continue;
        const auto reach = heals     ? pawn.navigator().GetHealCoordinates(way.destination())
                           : isPlain ? pawn.navigator().GetAttackCoordinates(way.destination())
                                     : skills::GetTargetableCoordinates(*_matchSubsystem->match(), pawn.id(), skill,
                                                                        way.destination());
        if (!std::ranges::count(reach, target.coordinates())) continue;
        const int price =
            eachStep * steps + std::min(dangerAt(state, pawn, *way.destination()), eachStep - 1)
            + 100 * friendsStruck(*_matchSubsystem->match(), state, pawn, *way.destination(), target.coordinates());
        // The planned move wins over all others, even if a friend is struck from there; its price
        // of 0 makes the test above skip whatever follows.
        if (isPlanned || !best || price < bestPrice) best = way, bestPrice = isPlanned ? 0 : price;
    }
    auto* board = _matchSubsystem->gameplay().Board.as<board::Board>().get();
    return best && board ? board->GetTile(*best->destination()) : nullptr;
}

Refusal ClickService::HowFrom(const Pawn& pawn, const Pawn& target, const board::Tile& stand) const {
    // FindStand may settle on a square from which a friend is struck, if it was planned or no
    // better one is left; this tells of it.
    const auto state = match::ruledStateOf(*_matchSubsystem->match());
    return friendsStruck(*_matchSubsystem->match(), state, pawn, stand.coordinates(), target.coordinates())
               ? Refusal::ApproachHarm
               : Refusal::None;
}

void ClickService::Explain(Refusal refusal, const Pawn& target, board::Tile* place) const {
    // A refusal that has no text in _refusals stays silent, and so does a target without feedback.
    auto* text = _refusals.find(refusal);
    if (text && target.feedback()) target.feedback()->Say(text->GetValue(), place ? &place->object() : nullptr);
}

}
