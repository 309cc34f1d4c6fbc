/*
 * Works out what the side on turn may do, and turns away requests that do not fit. legalActions
 * lists the actions of the current phase, and LegalAction::request makes a message of one of them.
 * refusal goes the other way: it takes a message and tests phase, placing limit and zone, and
 * whether the pawn is able to do it and reaches its target. What the functions in
 * rules/Functions.cpp check themselves, such as a foreign pawn, is left to them. List and check
 * share helpers like skillTargets and canAct, so a change there changes both. The state is only
 * read.
 */
#include "rules/LegalActions.h"

#include "rules/Paths.h"
#include "rules/Reach.h"

namespace tindlewick::rules {
namespace {
using enum wire::ErrorCode;
using board::Alignment, board::ObstacleBehaviourType;
using wire::RequestCode;

// Without a behaviour all obstacles count. Asking for NonDestructible leaves out the others, so
// that they can be aimed at without being in their own way.
std::vector<BoardCoordinates> squaresOf(const MatchState& state, std::optional<ObstacleBehaviourType> behaviour = {}) {
    std::vector<BoardCoordinates> squares;
    for (auto& obstacle : state.obstacles)
        if (!behaviour || obstacle.HasBehaviour(*behaviour)) squares.push_back(obstacle.coordinates);
    return squares;
}

// Obstacles of every kind block the view, breakable ones too; pawns do not.
bool inSight(const MatchState& state, BoardCoordinates from, BoardCoordinates to) {
    return std::ranges::none_of(
        state.obstacles, [&](auto& obstacle) { return obstacle.coordinates.IsBetween(from, to, Alignment::All); });
}

// Of several effects one that allows it is enough.
bool allowed(const PawnState& pawn, bool wire::StatusEffect::* what) {
    // The test for empty is needed: any_of over nothing is false, which would hold a pawn that has
    // no effects at all.
    return pawn.statusEffects.empty() || std::ranges::any_of(pawn.statusEffects, what);
}

const wire::SkillState* stateOf(const PawnState& pawn, SkillType skill) {
    // The result points into the pawn's own list and is null for a skill it does not have.
    auto found = std::ranges::find(pawn.skillStates, skill, &wire::SkillState::type);
    return found == pawn.skillStates.end() ? nullptr : &*found;
}

bool breaks(const ObstacleState& obstacle) {
    return obstacle.behaviours.destructible && !obstacle.behaviours.destructible->destroyed();
}

/// Everything that a shape reaches of what a blow can be aimed at.
std::vector<Target> targetsWithin(const MatchState& constState, Player player, const board::CoordinateSpace& space,
                                  BoardCoordinates from, bool needsSight) {
    auto& state = const_cast<MatchState&>(constState);       // a target can be hit; here nobody does
    std::optional<std::vector<BoardCoordinates>> blocked;    // most are too far away for it to matter
    auto reaches = [&](BoardCoordinates c) {
        // The test without obstacles is the cheap one and comes first. The blocking squares are
        // gathered once, for the first candidate that passes it.
        if (!space.IsValid(from, c)) return false;
        if (!blocked) blocked = squaresOf(state, ObstacleBehaviourType::NonDestructible);
        return space.IsValid(from, c, *blocked) && (!needsSight || inSight(state, from, c));
    };
    std::vector<Target> targets;
    // Commanders are left out here, just as HitAll never hits one.
    for (auto& pawn : state.pawns)
        if (pawn->player() != player && !pawn->isCommander() && reaches(pawn->coordinates)) targets.emplace_back(*pawn);
    for (auto& obstacle : state.obstacles)
        if (breaks(obstacle) && reaches(obstacle.coordinates)) targets.emplace_back(obstacle);
    return targets;
}

bool affectsAnybody(const MatchState& state, const PawnState& pawn, SkillType skill) {
    // The shape is laid around the pawn's own square. Obstacles block HealingNova; the other skill
    // gets an empty list, so none stands in its way.
    auto squares = board::skillSpace(skill).GetTargetCoordinates(
        pawn.coordinates, pawn.coordinates,
        skill == SkillType::HealingNova ? squaresOf(state) : std::vector<BoardCoordinates>{});
    return std::ranges::any_of(squares, [&](auto c) {
        auto* other = state.pawnAt(c);
        if (!other || other->isCommander()) return false;
        // An enemy is reason enough for either nova. A pawn of the own side counts only for
        // HealingNova and only when wounded, the caster included if the shape holds its square.
        return other->player() != pawn.player() || (skill == SkillType::HealingNova && !other->fullHealth());
    });
}
}

// Being inactive rules out both moving and acting. Beyond that they ask the effects for different
// flags, so a pawn may be held in place and still act.
bool canMove(const PawnState& pawn) { return !pawn.inactive() && allowed(pawn, &wire::StatusEffect::canMove); }
bool canAct(const PawnState& pawn) { return !pawn.inactive() && allowed(pawn, &wire::StatusEffect::canPerformAction); }

// The squares a path may not enter. The mover is told apart by address, so it has to be the
// state's own pawn: with a copy, its own square would be blocked.
std::vector<BoardCoordinates> obstructions(const MatchState& state, const PawnState& mover) {
    auto blocked = squaresOf(state);
    for (auto& pawn : state.pawns)
        if (&*pawn != &mover) blocked.push_back(pawn->coordinates);
    // Closes the row before and the row after the playing rows. With 8 rows these are 0 and 9,
    // which leaves 1 to 8. The path searches use a grid with two rows more, so without this a way
    // could lead through them.
    for (int column = 0; column < state.layout->boardSize.column; ++column) {
        blocked.push_back({0, column});
        blocked.push_back({state.layout->boardSize.row + 1, column});
    }
    return blocked;
}

// The square may be one the attacker does not stand on; the pawn itself gives only its side and
// its type.
std::vector<Target> attackTargets(const MatchState& state, const PawnState& attacker, BoardCoordinates from) {
    return targetsWithin(state, attacker.player(), board::attackSpace(attacker.type()), from, true);
}

std::vector<Target> healTargets(const MatchState& constState, const PawnState& healer, BoardCoordinates from) {
    auto& state = const_cast<MatchState&>(constState);
    std::vector<Target> targets;
    // Other types cannot heal, so for them the list is empty.
    if (healer.type() != PawnType::Cleric) return targets;
    // Every obstacle blocks a heal in the shape test, while for an attack only the NonDestructible
    // ones do.
    auto blocked = squaresOf(state);
    for (auto& pawn : state.pawns)
        if (pawn->player() == healer.player() && &*pawn != &healer && !pawn->isCommander() && !pawn->fullHealth()
            && board::healSpace(healer.type()).IsValid(from, pawn->coordinates, blocked))
            targets.emplace_back(*pawn);
    return targets;
}

// These two skip the sight test, but the shape test in targetsWithin still counts NonDestructible
// obstacles against them.
bool needsSight(SkillType skill) { return skill != SkillType::MightySlash && skill != SkillType::HighShot; }

// The squares where the skill would have some use from where the pawn stands. Cooldown and stamina
// are not looked at, so the callers have to see to them.
std::vector<BoardCoordinates> skillTargets(const MatchState& state, const PawnState& pawn, SkillType skill) {
    auto from = pawn.coordinates;
    std::vector<BoardCoordinates> squares;
    switch (skill) {
    case SkillType::ProtectingShield:
        if (!pawn.has(StatusEffectType::Defiance)) squares.push_back(from);
        return squares;
    case SkillType::Frostnova:
    case SkillType::HealingNova:
        // A nova spreads from the pawn, so its own square stands for the whole skill, and only
        // when somebody would be affected.
        if (affectsAnybody(state, pawn, skill)) squares.push_back(from);
        return squares;
    case SkillType::Blink:
        // A frozen pawn cannot change its place by a skill, neither with Blink nor with Charge
        // below.
        if (pawn.has(StatusEffectType::Freeze)) return squares;
        // Runs over a diamond where the row and column offsets together stay within the range.
        // With range 2, a row offset of 1 allows columns -1 to 1 and an offset of 2 only column 0,
        // 13 squares in all. The pawn's own square drops out because pawnAt finds the pawn there.
        for (int row = -pawn.range; row <= pawn.range; ++row)
            for (int column = std::abs(row) - pawn.range; column <= pawn.range - std::abs(row); ++column)
                if (auto c = from + BoardCoordinates{row, column};
                    state.onBoard(c) && !state.pawnAt(c) && !state.obstacleAt(c))
                    squares.push_back(c);
        return squares;
    case SkillType::Cleanse:
        // No distance is measured, and the pawn itself counts too. One that has nothing but Stun
        // is skipped; Stun together with another effect is enough to be listed.
        for (auto& other : state.pawns)
            if (other->player() == pawn.player() && !other->isCommander()
                && std::ranges::any_of(other->statusEffects,
                                       [](auto& effect) { return effect.type != StatusEffectType::Stun; }))
                squares.push_back(other->coordinates);
        return squares;
    case SkillType::Curse: {
        // Obstacles of every kind block a Curse, breakable ones included, and obstacles themselves
        // are no target for it.
        auto blocked = squaresOf(state);
        for (auto& other : state.pawns)
            if (other->player() != pawn.player() && !other->isCommander()
                && board::skillSpace(skill).IsValid(from, other->coordinates, blocked))
                squares.push_back(other->coordinates);
        return squares;
    }
    case SkillType::Charge:
        if (pawn.has(StatusEffectType::Freeze)) return squares;
        break;
    default: break;
    }

    // The skills that did not return above aim at enemy pawns and breakable obstacles.
    for (auto& target : targetsWithin(state, pawn.player(), board::skillSpace(skill), from, needsSight(skill))) {
        // Charge also needs a free way: a pawn of either side between start and target rules the
        // target out. Obstacles in between are covered by the sight test.
        bool free = skill != SkillType::Charge || std::ranges::none_of(state.pawns, [&](auto& other) {
                        return other->coordinates.IsBetween(from, target.coordinates, Alignment::All);
                    });
        if (free) squares.push_back(target.coordinates);
    }
    return squares;
}

// ---- the list ----------------------------------------------------------------------------------------------------
std::vector<LegalAction> legalActions(const Rules& rules, const MatchState& state) {
    std::vector<LegalAction> actions;
    // Before the match begins not even EndTurn is offered. In the other phases it closes the list,
    // which is therefore never empty there.
    if (state.phase == MatchPhase::Preparation) return actions;
    auto& player = state.player(state.currentPlayer);
    auto& costs = rules.gameplay.staminaConstants;

    if (state.phase == MatchPhase::Picking) {
        // A locked slot does not count as open, even when nothing is in it.
        if (std::ranges::any_of(player.pickingSlots, [](auto& slot) { return !slot.locked && !slot.id; }))
            for (auto& pawn : *player.armory)
                if (!player.picked(pawn.id)) actions.push_back({.code = RequestCode::Pick, .actor = pawn.id});
    }
    if (state.phase == MatchPhase::Placing) {
        // Ghosts that already stand count against the limit, so once it is reached no further
        // placing is offered.
        if (std::ssize(state.ghosts) < state.placings)
            for (auto& slot : player.pickingSlots) {
                // Compares with the id in the slot. Empty slots are skipped before it is asked,
                // and a pawn that already stands as ghost or pawn is not offered again.
                auto isIt = [&](auto& pawn) { return pawn->id == slot.id; };
                if (!slot.id || std::ranges::any_of(state.pawns, isIt) || std::ranges::any_of(state.ghosts, isIt))
                    continue;
                for (auto c : state.layout->GetZone(state.currentPlayer))
                    if (!state.pawnAt(c) && !state.ghostAt(c) && !state.obstacleAt(c))
                        actions.push_back({.code = RequestCode::PlaceGhost, .actor = slot.id, .square = c});
            }
    }
    if (state.phase == MatchPhase::Playing)
        for (auto& pawn : state.pawns) {
            if (pawn->player() != state.currentPlayer || pawn->isCommander()) continue;
            // Both range and stamina limit the steps: range 4 with 5 stamina at 2 a step gives
            // min(4, 2) = 2. A moveCost of 0 must not be divided by, so then the range alone
            // counts.
            int reach = costs.moveCost > 0 ? std::min(pawn->range, state.staminaPoints / costs.moveCost) : pawn->range;
            if (reach > 0 && canMove(*pawn)) {
                // The two extra rows make room for the ones that obstructions closes. There is one
                // action for a reached square, however many ways lead to it.
                board::DistanceField field(state.layout->boardSize.AddRows(2), obstructions(state, *pawn),
                                           pawn->coordinates, reach);
                for (auto c : field.reached())
                    actions.push_back({.code = RequestCode::MovePawn, .actor = pawn->id, .square = c});
            }
            // Asked apart from moving, since a pawn that cannot move or has no steps left may
            // still attack or use a skill.
            if (!canAct(*pawn)) continue;

            // Attacks and heals share one code and differ here only in their targets and their
            // cost.
            auto add = [&](const std::vector<Target>& targets, int cost) {
                for (auto& target : targets)
                    if (state.staminaPoints >= cost)
                        actions.push_back({.code = RequestCode::AttackPawn,
                                           .actor = pawn->id,
                                           .square = target.coordinates,
                                           .target = target.id,
                                           .targetType = target.type});
            };
            add(attackTargets(state, *pawn, pawn->coordinates), costs.attackCost);
            add(healTargets(state, *pawn, pawn->coordinates), costs.healCost);
            // Cooldown and stamina are tested before the search for targets, which is the costly
            // part.
            for (auto& skill : pawn->skillStates)
                if (skill.canUse()
                    && state.staminaPoints >= rules.gameplay.skillConstants.GetSkillStaminaCost(skill.type))
                    for (auto c : skillTargets(state, *pawn, skill.type))
                        actions.push_back(
                            {.code = RequestCode::ExecSkill, .actor = pawn->id, .square = c, .skill = skill.type});
        }
    // Unpick, RemoveGhost, Surrender and the multi requests are never listed, though refusal knows
    // them as well.
    actions.push_back({.code = RequestCode::EndTurn});
    return actions;
}

// Reads only the fields that go with the code. EndTurn has no payload of its own and gets the
// empty request.
wire::MatchRequest LegalAction::request(const MatchState& state) const {
    switch (code) {
    case RequestCode::Pick: return wire::PickingRequest{actor};
    case RequestCode::PlaceGhost: return wire::PlaceGhostRequest{actor, square};
    case RequestCode::AttackPawn: return wire::AttackRequest{actor, target, targetType};
    case RequestCode::ExecSkill: return wire::ExecSkillRequest{actor, square, skill};
    case RequestCode::MovePawn: {
        // The pawn is dereferenced without a test, so the state has to be one where the actor
        // still stands. The action keeps only the last square, so the path is searched here, on
        // the same grid and with the same obstructions as in legalActions.
        auto& mover = *state.pawn(actor);
        return wire::MovePawnRequest{actor, board::AStar::Find(state.layout->boardSize.AddRows(2),
                                                               obstructions(state, mover), mover.coordinates, square)
                                                .steps};
    }
    default: return {};
    }
}

// ---- what comes from outside -------------------------------------------------------------------------------------
namespace {
std::optional<Error> refuse(wire::ErrorCode code, const char* why) { return Error{code, why}; }

std::optional<Error> refusePlacing(const MatchState& state, std::span<const wire::PlaceGhostRequest> placements) {
    auto& player = state.player(state.currentPlayer);
    auto zone = state.layout->GetZone(state.currentPlayer);
    // Counts the ghosts that stand and the new ones together: with 2 placings and 1 ghost, a
    // request for two more makes 3 and is refused as a whole.
    if (std::ssize(state.ghosts) + std::ssize(placements) > state.placings)
        return refuse(InvalidFormation, "No more placings this turn");
    for (auto& [id, square] : placements) {
        // PlaceGhost asks only whether the pawn is in the armory, so the pick has to be tested
        // here. Occupied tiles and repeated ids are left to it.
        if (!player.picked(id)) return refuse(InvalidFormation, "Placing a pawn that was not picked");
        if (std::ranges::find(zone, square) == zone.end()) return refuse(InvalidFormation, "Placing outside your zone");
    }
    return {};
}

std::optional<Error> refuseSkill(const MatchState& state, const PawnState& pawn,
                                 const wire::ExecSkillRequest& request) {
    auto* skill = stateOf(pawn, request.skill);
    if (!skill) return refuse(Generic, "Not a skill of this pawn");
    if (!skill->canUse()) return refuse(AlreadyMoved, "The skill is on cooldown");
    if (!canAct(pawn)) return refuse(Generic, "Inactive pawn");

    // What has no use is still a player's right.
    bool onItself = request.skill == SkillType::ProtectingShield || request.skill == SkillType::Frostnova
                    || request.skill == SkillType::HealingNova;
    auto* target = state.pawnAt(request.target);
    // A skill on itself passes when aimed at the pawn, even where skillTargets would list nothing,
    // such as ProtectingShield under Defiance. Aimed elsewhere it fails below, as its list holds
    // at most the pawn's own square. Curse on a commander needs its own case because skillTargets
    // never lists one.
    if (onItself ? target == &pawn : request.skill == SkillType::Curse && target && target->isCommander()) return {};
    auto squares = skillTargets(state, pawn, request.skill);
    if (std::ranges::find(squares, request.target) == squares.end()) return refuse(NotEnoughRange, "Out of reach");
    return {};
}

std::optional<Error> refuseAttack(const MatchState& state, const PawnState& pawn, const wire::AttackRequest& request) {
    if (!canAct(pawn)) return refuse(Generic, "Inactive pawn");
    auto* target = request.type == TargetType::Pawn ? state.pawn(request.target) : nullptr;
    auto* obstacle = request.type == TargetType::Obstacle ? state.obstacle(request.target) : nullptr;
    if (obstacle && !breaks(*obstacle)) return refuse(NoPawn, "Nothing can break this obstacle");
    // An id that matches nothing is not refused here but left to the attack itself.
    if (!target && !obstacle) return {};
    auto square = target ? target->coordinates : obstacle->coordinates;
    // The side of the target decides: a blow at one's own pawn is a heal, while an obstacle is
    // always attacked.
    bool heals = target && target->player() == pawn.player();
    if (heals && target == &pawn) return refuse(NotEnoughRange, "Can't heal itself");
    if (heals && target->fullHealth()) return refuse(NoPawn, "Nothing to heal");
    if (target && target->isCommander()) return refuse(NoPawn, "Only points hurt a commander");
    // Every obstacle stands in the way of a heal. For an attack the shape test counts only the
    // NonDestructible ones, and the sight test below adds the rest.
    auto blocked = heals ? squaresOf(state) : squaresOf(state, ObstacleBehaviourType::NonDestructible);
    if (!board::attackSpace(pawn.type()).IsValid(pawn.coordinates, square, blocked)
        || (!heals && !inSight(state, pawn.coordinates, square)))
        return refuse(NotEnoughRange, "Out of reach");
    return {};
}
}

std::optional<Error> refusal(const Rules&, const MatchState& state, RequestCode code,
                             const wire::MatchRequest& message) {
    // Codes without a case of their own, such as moves, attacks and skills, belong to the playing
    // phase.
    auto phaseOf = [](RequestCode code) {
        switch (code) {
        case RequestCode::Pick:
        case RequestCode::Unpick:
        case RequestCode::MultiPick: return MatchPhase::Picking;
        case RequestCode::PlaceGhost:
        case RequestCode::MultiPlaceGhost:
        case RequestCode::RemoveGhost: return MatchPhase::Placing;
        default: return MatchPhase::Playing;
        }
    };
    // These two fit into every phase once the match has begun, so they are settled before the
    // phases are compared.
    if (code == RequestCode::EndTurn || code == RequestCode::Surrender) {
        if (state.phase == MatchPhase::Preparation) return refuse(NotYourTurn, "The match has not begun");
        return {};
    }
    // A choice that comes a moment too late is nobody's fault: this code costs the client no new start.
    if (state.phase != phaseOf(code))
        return phaseOf(code) == MatchPhase::Playing ? refuse(NotYourTurn, "The match is not being played")
                                                    : refuse(AlreadySelectedFormation, "Too late to choose");

    // Pick and Unpick carry the same payload type, so the code has to tell them apart. A pick in a
    // locked slot stays; an id that no slot holds goes on to Unpick, which refuses it.
    if (auto* request = std::get_if<wire::PickingRequest>(&message); request && code == RequestCode::Unpick) {
        auto& slots = state.player(state.currentPlayer).pickingSlots;
        auto slot = std::ranges::find(slots, request->id, &wire::PickingSlot::id);
        if (slot != slots.end() && slot->locked) return refuse(AlreadySelectedFormation, "Too late to choose");
    }
    // A single placement is looked at as a span of one, so both requests go through the same
    // check.
    if (auto* request = std::get_if<wire::PlaceGhostRequest>(&message)) return refusePlacing(state, {request, 1});
    if (auto* request = std::get_if<wire::MultiPlaceGhostRequest>(&message))
        return refusePlacing(state, request->placements);

    // Whose pawn it is and whether it lives, the rules ask themselves.
    auto own = [&](const Guid& id) {
        // Null means no refusal from here: Move, for one, has its own errors for a missing pawn, a
        // foreign one and a commander.
        auto* pawn = state.pawn(id);
        return pawn && pawn->player() == state.currentPlayer && !pawn->isCommander() ? pawn : nullptr;
    };
    if (auto* request = std::get_if<wire::MovePawnRequest>(&message))
        if (auto* pawn = own(request->mover)) {
            if (pawn->acted) return refuse(AlreadyMoved, "This pawn has acted");
            if (!canMove(*pawn)) return refuse(InvalidMovement, "This pawn can't move");
            // Move tests adjacency, obstacles and pawns but not the edge of the board, so a path
            // is kept on the board here.
            if (!std::ranges::all_of(request->steps, [&](auto step) { return state.onBoard(step); }))
                return refuse(InvalidMovement, "Moving off the board");
        }
    if (auto* request = std::get_if<wire::AttackRequest>(&message))
        if (auto* pawn = own(request->attacker)) return refuseAttack(state, *pawn, *request);
    // The payload type alone is not enough: a preview can carry a skill too and is not held to
    // this check.
    if (auto* request = std::get_if<wire::ExecSkillRequest>(&message); request && code == RequestCode::ExecSkill)
        if (auto* pawn = own(request->executor)) return refuseSkill(state, *pawn, *request);
    return {};
}

}
