/*
 * Measures how a side plays by setting what a turn offered against what came of it. Chances::of
 * looks at a state and notes which blows, heals and flames are within reach; Endings::count then
 * compares the states before and after the turn and adds pairs of chance and outcome to its
 * counters. Two things outlast a turn: the heroes who arrived on flames, kept until countArrivals
 * asks whether they survived, and the number of turns each has rested. The other count judges a
 * single state by what is still open in it.
 */
#include "tools/simulation/Habits.h"

#include "rules/Combat.h"
#include "rules/LegalActions.h"
#include "rules/Reach.h"
#include "tools/simulation/Flames.h"

namespace tindlewick::simulation {
using board::BoardCoordinates;
using rules::MatchState, rules::PawnState;
using wire::Player;
using wire::RequestCode;

namespace {
bool isCaster(const PawnState& pawn) {
    return pawn.type() == wire::PawnType::Mage || pawn.type() == wire::PawnType::Cleric;
}
}

// Tries every hero of the side to move where he stands, then on each square a legal move takes him
// to. The state itself is never changed: a walk is judged with the pawn still on his old square in
// it, and only the square and the stamina passed to look differ.
Chances Chances::of(const rules::Rules& rules, const MatchState& state) {
    Chances chances;
    const auto side = state.currentPlayer;
    auto& costs = rules.gameplay.staminaConstants;
    auto look = [&](const PawnState& pawn, BoardCoordinates from, int stamina) {
        // Heals are bound by the cost of an attack as well, since this return comes before both
        // loops.
        if (stamina < costs.attackCost || !canAct(pawn)) return;
        for (auto& target : attackTargets(state, pawn, from)) {
            // A target may be a thing without a pawn, hence the check before each use.
            chances.kill |= target.pawn && estimatedDamage(rules, pawn, *target.pawn).amount >= target.pawn->hitpoints;
            chances.siege |= target.pawn && isOnFlame(state, target.coordinates);
            chances.caster |= target.pawn && isCaster(*target.pawn);
        }
        // Only the badly hurt count: 10 of 20 hitpoints is a chance to heal, 11 of 20 is not.
        for (auto& target : healTargets(state, pawn, from))
            chances.heal |= target.pawn->hitpoints * 2 <= target.pawn->ref->maxHitpoints;
    };
    for (auto& pawn : state.pawns)
        if (pawn->player() == side && !pawn->isCommander()) look(*pawn, pawn->coordinates, state.staminaPoints);
    const auto open = flamesToWin(state, side).first;
    for (auto& action : legalActions(rules, state)) {
        if (action.code != RequestCode::MovePawn) continue;
        auto& pawn = *state.pawn(action.actor);
        // Looks at what is left after the walk: with 10 stamina and a move cost of 2, three
        // squares leave 4 for the blow.
        look(pawn, action.square, state.staminaPoints - pawn.coordinates.Distance(action.square) * costs.moveCost);
        // A hero who already stands on a flame is left out, because moving on to another would
        // leave his own.
        chances.flame |= std::ranges::find(open, action.square) != open.end() && !isOnFlame(state, pawn.coordinates);
    }
    return chances;
}

namespace {
// Astray means no friend within three squares and at least two opponents within six; commanders
// count for neither. Opponents at 5 and 6 with the nearest friend at 4 make him astray, a friend
// at 3 does not.
bool isAstray(const MatchState& state, const PawnState& pawn) {
    constexpr int far = 4, near = 6;
    if (pawn.isCommander()) return false;
    int friends = 0, opponents = 0;
    for (auto& other : state.pawns) {
        if (other->isCommander() || other->id == pawn.id) continue;
        int distance = pawn.coordinates.Distance(other->coordinates);
        if (other->player() == pawn.player()) friends += distance < far;
        else opponents += distance <= near;
    }
    return !friends && opponents > 1;
}

/// How many of a side the others' mages can catch with one blow in their next turn; none without a mage.
std::optional<int> mostInLine(const MatchState& state, Player side) {
    // Stays empty until a mage is found, so that a side facing no mage is told apart from one
    // whose mages catch nobody, which gives 0.
    std::optional<int> most;
    for (auto& mage : state.pawns) {
        if (mage->player() == side || mage->type() != wire::PawnType::Mage) continue;
        most = most.value_or(0);
        board::DistanceField field(state.layout->boardSize.AddRows(2), obstructions(state, *mage), mage->coordinates,
                                   mage->ref->maxRange);
        auto squares = field.reached();
        // He may also strike without a step, so his own square is added to those he can walk to.
        squares.push_back(mage->coordinates);
        for (auto from : squares)
            for (auto& target : attackTargets(state, *mage, from)) {
                int caught = 0;
                for (auto c : board::attackSpace(mage->type()).GetTargetCoordinates(from, target.coordinates))
                    if (auto* pawn = state.pawnAt(c)) caught += pawn->player() == side && !pawn->isCommander();
                most = std::max(*most, caught);
            }
    }
    return most;
}
}

// Expects the chances that the turn began with. Chances::of takes the side from the state it gets,
// so mercies counts his own missed kills only while after still names him as the current player.
void Endings::count(const rules::Rules& rules, const MatchState& before, const Chances& chances,
                    const MatchState& after) {
    const auto side = before.currentPlayer;
    auto others = [&](const MatchState& state) {
        return std::ranges::count_if(state.pawns, [&](auto& pawn) { return pawn->player() != side; });
    };
    kills.add(chances.kill, others(after) < others(before));
    mercies += Chances::of(rules, after).kill;
    // Counts an opponent who stood on a flame when the turn began and has since lost hitpoints or
    // is gone.
    sieges.add(chances.siege, std::ranges::any_of(before.pawns, [&](auto& pawn) {
                   auto* now = after.pawn(pawn->id);
                   return pawn->player() != side && isOnFlame(before, pawn->coordinates)
                          && (!now || now->hitpoints < pawn->hitpoints);
               }));
    casters.add(chances.caster, std::ranges::any_of(before.pawns, [&](auto& pawn) {
                    auto* now = after.pawn(pawn->id);
                    return pawn->player() != side && isCaster(*pawn) && (!now || now->hitpoints < pawn->hitpoints);
                }));
    // Adds nothing if the others have no mage, so such turns don't thin out the share.
    if (auto caught = mostInLine(after, side)) lines.add(true, *caught > 1);
    strayed +=
        std::ranges::any_of(after.pawns, [&](auto& pawn) { return pawn->player() == side && isAstray(after, *pawn); });
    // Judged in the state before, since the fallen can't be found in the one after.
    for (auto& pawn : before.pawns)
        if (pawn->player() != side && !after.pawn(pawn->id)) felled.add(true, isAstray(before, *pawn));
    bool isSomebodyIdle = false;
    for (auto& pawn : after.pawns) {
        if (pawn->player() != side || pawn->isCommander()) continue;
        auto* then = before.pawn(pawn->id);
        // Resting means the same square, off the flames, and still able to act at the end.
        bool rested =
            then && then->coordinates == pawn->coordinates && canAct(*pawn) && !isOnFlame(after, pawn->coordinates);
        rests.add(then && !isOnFlame(after, pawn->coordinates), rested);
        auto& turns = restful[pawn->id];
        // The third turn of rest in a row is the first to count, and a turn without rest sets the
        // number back to 0. idle grows by one a turn at most, however many heroes rest.
        isSomebodyIdle |= (turns = rested ? turns + 1 : 0) > 2;
    }
    idle += isSomebodyIdle;
    heals.add(chances.heal, std::ranges::any_of(after.pawns, [&](auto& pawn) {
                  auto* then = before.pawn(pawn->id);
                  return pawn->player() == side && then && then->hitpoints < pawn->hitpoints;
              }));
    // Compares only how many flames are left to win: from 3 to 2 is a gain, while taking one and
    // opening another leaves 3 and is none.
    const bool won = flamesToWin(after, side).first.size() < flamesToWin(before, side).first.size();
    flames.add(chances.flame, won);
    if (std::ranges::count_if(before.pawns, [&](auto& pawn) { return pawn->player() == side; }) < 4)
        lastFlames.add(chances.flame, won);    // one is the commander
    // Distances for both ends of a walk are measured to the flames that were open before it, so a
    // flame won during the turn doesn't shift the measure. A walk from 4 steps away to 4 or 5 is
    // marked, one to 3 is not.
    const Flames goals(before, flamesToWin(before, side).first);
    if (std::ranges::count_if(after.pawns, [&](auto& pawn) { return pawn->player() == side; }) < 4)
        for (auto& pawn : after.pawns)
            if (auto* then = before.pawn(pawn->id);
                then && pawn->player() == side && then->coordinates != pawn->coordinates)
                lastWalks.add(true, canAct(*pawn) && !isOnFlame(after, pawn->coordinates)
                                        && goals.steps(pawn->coordinates) >= goals.steps(then->coordinates));
    for (auto& pawn : after.pawns)
        if (auto* then = before.pawn(pawn->id); then && pawn->player() == side && isOnFlame(after, pawn->coordinates)
                                                && !isOnFlame(before, then->coordinates))
            arrived.push_back(pawn->id);
    // A post counts as given up only if no friend stands there now, an opponent has it in range,
    // and the turn neither won a flame nor felled anybody.
    for (auto& pawn : before.pawns)
        if (pawn->player() == side && isOnFlame(before, pawn->coordinates)) {
            auto* now = after.pawnAt(pawn->coordinates);
            bool isOpen = std::ranges::any_of(after.pawns, [&](auto& other) {
                return other->player() != side && !other->isCommander()
                       && other->coordinates.Distance(pawn->coordinates) <= other->ref->maxRange;
            });
            posts.add(true, isOpen && !won && (!now || now->player() != side) && others(after) == others(before));
        }
}

// Belongs after the opponents' turn. The exchange empties the list, so each arrival is counted
// once.
void Endings::countArrivals(const MatchState& after) {
    for (auto& id : std::exchange(arrived, {})) arrivals.add(true, !after.pawn(id));
}

// Needs the state from before the blow, as it compares the hitpoints that the choice was made by.
// A blow at a thing has no pawn as its target and is left out.
void Endings::countBlow(const MatchState& state, const wire::AttackRequest& blow) {
    auto *attacker = state.pawn(blow.attacker), *target = state.pawn(blow.target);
    if (!attacker || !target) return;
    // A share rather than hitpoints: striking one with 6 of 10 while another has 8 of 20 is
    // marked, as 0.4 is less than 0.6.
    auto share = [](const PawnState& pawn) { return float(pawn.hitpoints) / float(pawn.ref->maxHitpoints); };
    int choice = 0;
    bool isWorse = false;
    for (auto& other : attackTargets(state, *attacker, attacker->coordinates))
        if (other.pawn && !other.pawn->isCommander()) ++choice, isWorse |= share(*other.pawn) < share(*target);
    // The target is among those counted, so more than 1 means there was somebody else to strike.
    blows.add(choice > 1, isWorse);
}

// Meant for a state in which a turn ends. Each counter grows by one at most, however many actions
// were still open.
void Endings::count(const rules::Rules& rules, const MatchState& state) {
    ++turns;
    auto [open, behind] = flamesToWin(state, state.currentPlayer);
    Flames flames(state, open);
    bool strikes = false, approaches = false;
    for (auto& action : legalActions(rules, state)) {
        strikes |= action.code == RequestCode::AttackPawn && action.targetType == wire::TargetType::Pawn
                   && state.pawn(action.target)->player() != state.currentPlayer;
        // Walking nearer to a flame matters only to a side that is behind, so the moves of others
        // are passed over.
        if (behind <= 0 || action.code != RequestCode::MovePawn) continue;
        auto from = state.pawn(action.actor)->coordinates;
        approaches |= !isOnFlame(state, from) && flames.steps(action.square) < flames.steps(from);
    }
    spared += strikes;
    // Somebody has a pawn to strike from where he stands, yet no blow at an opponent is legal. A
    // turn counted as spared is never counted here too.
    tired += !strikes && std::ranges::any_of(state.pawns, [&](auto& pawn) {
        return pawn->player() == state.currentPlayer && !pawn->isCommander() && canAct(*pawn)
               && std::ranges::any_of(attackTargets(state, *pawn, pawn->coordinates),
                                      [](auto& target) { return target.pawn != nullptr; });
    });
    stoodBack += approaches;
}

}
