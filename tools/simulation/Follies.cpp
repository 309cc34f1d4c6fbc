/*
 * Counts what looks foolish in a side's turn by comparing the states before and after it. count()
 * gathers in a Turn who could strike whom at the start and who is threatened at the end, and each
 * check adds to its counters from that. Some follies show only in the others' answer: their pawns
 * and squares wait in _alone, _wounded, _arrived and _left until countLosses() gets the state
 * after that answer and empties the lists. So the two are called in turns, count() first.
 */
#include "tools/simulation/Follies.h"

#include "rules/Combat.h"
#include "rules/LegalActions.h"
#include "rules/Paths.h"
#include "rules/Reach.h"
#include "tools/simulation/Flames.h"

namespace tindlewick::simulation {
using rules::MatchState, rules::PawnState;

namespace {
struct Doomed {
    std::set<Guid> byOne, bySeveral;    ///< by one blow, or by those of several; its striker may have to walk first
    bool isAnyInReach = false;          ///< of a blow, whatever it does
    std::map<Guid, int> strikers;       ///< how many can strike each
};
// Finds whom the current player could fell. Each of his pawns is tried from its own square and
// from each square it may legally move to, and for each target the cheapest blow of each striker
// is kept.
Doomed doomed(const rules::Rules& rules, const MatchState& state) {
    auto& costs = rules.gameplay.staminaConstants;
    std::map<Guid, std::map<Guid, std::pair<int, int>>> blows;    // by target and striker: damage and the least stamina
    auto look = [&](const PawnState& pawn, board::BoardCoordinates from, int steps) {
        const int stamina = steps * costs.moveCost + costs.attackCost;
        if (state.staminaPoints < stamina || !canAct(pawn)) return;
        for (auto& target : attackTargets(state, pawn, from)) {
            if (!target.pawn) continue;
            // An entry that is already there stays, so its stamina can be compared with that of
            // the new square. The damage doesn't depend on the square, so writing it again changes
            // nothing.
            auto& blow = blows[target.id].try_emplace(pawn.id, 0, stamina).first->second;
            blow = {estimatedDamage(rules, pawn, *target.pawn).amount, std::min(blow.second, stamina)};
        }
    };
    for (auto& pawn : state.pawns)
        if (pawn->player() == state.currentPlayer && !pawn->isCommander()) look(*pawn, pawn->coordinates, 0);
    for (auto& action : legalActions(rules, state))
        if (action.code == wire::RequestCode::MovePawn) {
            auto& pawn = *state.pawn(action.actor);
            look(pawn, action.square, pawn.coordinates.Distance(action.square));
        }
    Doomed all{.isAnyInReach = !blows.empty()};
    for (auto& [target, strikers] : blows) {
        std::vector<std::pair<int, int>> sorted;
        for (auto& [striker, blow] : strikers) sorted.push_back(blow);
        all.strikers[target] = int(sorted.size());
        // The strongest blows go first, and one that is too dear is passed over for cheaper ones.
        // With 5 hitpoints, 6 stamina and blows of 4 for 3, 3 for 4 and 2 for 3, the first leaves
        // 1 hitpoint and 3 stamina, the second is skipped and the third fells.
        std::ranges::sort(sorted, std::greater{});
        int left = state.pawn(target)->hitpoints, stamina = state.staminaPoints;
        // Each blow listed is affordable by itself, so whoever is in byOne ends up in bySeveral
        // too.
        if (sorted[0].first >= left) all.byOne.insert(target);
        for (auto [damage, cost] : sorted)
            if (cost <= stamina) left -= damage, stamina -= cost;
        if (left < 1) all.bySeveral.insert(target);
    }
    return all;
}

/// Those with nobody on them that aren't his.
std::vector<board::BoardCoordinates> freeFlames(const MatchState& state) {
    std::vector<board::BoardCoordinates> free;
    for (auto& point : state.capturePoints)
        if (auto at = rules::square(point); at && point.capturedBy != state.currentPlayer && !state.pawnAt(*at))
            free.push_back(*at);
    return free;
}

/// As the others see it once his turn is over, with somebody elsewhere.
Doomed threatened(const rules::Rules& rules, MatchState state, const Guid& id = {}, board::BoardCoordinates at = {}) {
    // Works on its own copy of the state. With the player switched, the stamina filled up and
    // everybody rested, doomed() returns the pawns of the side that has just played. Without an id
    // nobody is moved.
    if (auto* pawn = id ? state.pawn(id) : nullptr) pawn->coordinates = at;
    state.currentPlayer = wire::Opponent(state.currentPlayer);
    state.staminaPoints = rules.gameplay.staminaConstants.pointsPerTurn;
    for (auto& pawn : state.pawns) (*pawn).acted = false, (*pawn).range = pawn->ref->maxRange;
    return doomed(rules, state);
}

/// Whether he could have struck somebody on a flame or beside one, had he not walked as he did.
bool couldStrikeAtFlame(const rules::Rules& rules, const PawnState& then, MatchState state) {
    auto& pawn = *state.pawn(then.id);
    // Gives back what his steps cost, and has to come before his range is reset: with 4 steps left
    // then and 1 now, three are refunded.
    state.staminaPoints += (then.range - pawn.range) * rules.gameplay.staminaConstants.moveCost;
    pawn.coordinates = then.coordinates, pawn.range = then.range;
    auto strikesFrom = [&](board::BoardCoordinates from, int stamina) {
        return stamina >= rules.gameplay.staminaConstants.attackCost
               && std::ranges::any_of(attackTargets(state, pawn, from), [&](auto& target) {
                      return target.pawn && std::ranges::any_of(state.capturePoints, [&](auto& point) {
                                 auto at = rules::square(point);
                                 return at && at->Distance(target.coordinates) <= 1;
                             });
                  });
    };
    if (strikesFrom(pawn.coordinates, state.staminaPoints)) return true;
    board::DistanceField field(state.layout->boardSize.AddRows(2), obstructions(state, pawn), pawn.coordinates,
                               pawn.range);
    return std::ranges::any_of(field.reached(), [&](auto from) {
        // Steps and blow are paid from the same stamina, so each step leaves less for the blow.
        return strikesFrom(from, state.staminaPoints - field.steps(from) * rules.gameplay.staminaConstants.moveCost);
    });
}

/// Whether he stands beside an opponent whom he can't strike from there.
bool isCornered(const MatchState& state, const PawnState& pawn) {
    // The Knight's attack space stands for being beside somebody, whatever type the opponent is.
    return std::ranges::any_of(state.pawns, [&](auto& other) {
        return other->player() != pawn.player() && !other->isCommander()
               && board::attackSpace(wire::PawnType::Knight).IsValid(other->coordinates, pawn.coordinates)
               && !board::attackSpace(pawn.type()).IsValid(pawn.coordinates, other->coordinates);
    });
}

// Counted straight across the board, past obstacles. The pawn must be the one inside this state,
// as it is left out by its address; a copy would find itself at distance 0. INT32_MAX means that
// nobody fits, which callers have to check.
int nearestTo(const MatchState& state, const PawnState& pawn, auto isMeant) {
    int nearest = INT32_MAX;
    for (auto& other : state.pawns)
        if (&*other != &pawn && !other->isCommander() && isMeant(*other))
            nearest = std::min(nearest, pawn.coordinates.Distance(other->coordinates));
    return nearest;
}

/// With what is left of the stamina; whoever has an opponent or a flame beside him is where he should be.
bool couldComeNearer(const MatchState& state, const PawnState& pawn) {
    if (!canMove(pawn) || state.staminaPoints < 1) return false;
    std::vector<board::BoardCoordinates> goals;
    for (auto& other : state.pawns)
        if (other->player() != pawn.player() && !other->isCommander()) goals.push_back(other->coordinates);
    for (auto at : flamesToWin(state, pawn.player()).first) goals.push_back(at);
    // The distance to a goal ignores pawns in the way, while the squares he can reach now respect
    // them. So a step counts as nearer even if somebody still blocks the rest of the way.
    const Flames ways(state, goals);
    const int steps = ways.steps(pawn.coordinates);
    board::DistanceField field(state.layout->boardSize.AddRows(2), obstructions(state, pawn), pawn.coordinates,
                               std::min(pawn.range, state.staminaPoints));
    constexpr int near = 2;
    return steps > near && steps != INT32_MAX
           && std::ranges::any_of(field.reached(), [&](auto square) { return ways.steps(square) < steps; });
}

bool contains(const std::vector<board::BoardCoordinates>& squares, board::BoardCoordinates one) {
    return std::ranges::find(squares, one) != squares.end();
}
}

// Made from its first three members; the others are worked out in the order they are declared and
// use those above them, so the order matters. It only refers to both states, which must outlive
// it. Some checks unpack all nine members by position and have to follow when one is added.
struct Follies::Turn {
    const rules::Rules& rules;
    const MatchState &before, &after;
    wire::Player side = before.currentPlayer;
    Doomed weak = doomed(rules, before), threats = threatened(rules, after);    ///< of the others, and of his own
    std::vector<board::BoardCoordinates> open = flamesToWin(after, side).first;
    // Compares numbers only: a flame gained and another lost in the same turn don't count as won.
    bool won = open.size() < flamesToWin(before, side).first.size();    ///< a flame
    bool felled =
        std::ranges::any_of(before.pawns, [this](auto& pawn) { return isOther(*pawn) && !after.pawn(pawn->id); });

    bool isOwn(const PawnState& pawn) const { return pawn.player() == side; }
    bool isOther(const PawnState& pawn) const { return pawn.player() != side; }
    auto own() const {
        return [this](const PawnState& pawn) { return isOwn(pawn); };
    }
    auto others() const {
        return [this](const PawnState& pawn) { return isOther(pawn); };
    }
};

// countMercies() empties _struck once it has used it. _hackers is still needed by countWalk() for
// each pawn and is cleared last, so that the next turn starts with neither.
void Follies::count(const rules::Rules& rules, const MatchState& before, const MatchState& after) {
    const Turn turn{rules, before, after};
    countMercies(turn);
    countFlamesSpurned(turn);
    countFlamesLeft(turn);
    countRest(turn);
    countRisks(turn);
    for (auto& pawn : after.pawns)
        if (turn.isOwn(*pawn) && !pawn->isCommander()) countWalk(turn, *pawn);
    _hackers.clear();
}

void Follies::countMercies(const Turn& turn) {
    // Nobody was felled, and not one of those who could have been was even struck. Striking
    // somebody who would have fallen only to several still counts as sparing those who would have
    // fallen to one blow.
    auto isLeftAlone = [&](const std::set<Guid>& all) {
        return !turn.felled && !all.empty()
               && std::ranges::none_of(all, [&](auto& id) { return _struck.contains(id); });
    };
    spared += isLeftAlone(turn.weak.byOne);
    scattered += isLeftAlone(turn.weak.bySeveral);
    _struck.clear();
}

void Follies::countFlamesSpurned(const Turn& turn) {
    auto& [rules, before, after, side, weak, threats, open, won, felled] = turn;
    // After the turn, somebody could still take one legal step onto a flame that his side doesn't
    // hold. Who stands on a flame already is left out.
    halted += std::ranges::any_of(legalActions(rules, after), [&](auto& action) {
        if (action.code != wire::RequestCode::MovePawn) return false;
        const auto from = after.pawn(action.actor)->coordinates;
        return from.Distance(action.square) == 1 && !isOnFlame(after, from) && contains(open, action.square);
    });
    const auto free = freeFlames(before);
    if (free.empty()) return;
    std::vector<rules::LegalAction> ways;    // to one of them, for who stands on none
    for (auto& action : legalActions(rules, before))
        if (action.code == wire::RequestCode::MovePawn && contains(free, action.square)
            && !isOnFlame(before, before.pawn(action.actor)->coordinates))
            ways.push_back(action);

    // Only while the side holds fewer flames than the other. Then somebody should have taken a
    // free flame if one was in reach, or at least have come nearer to one if none was.
    if (flamesToWin(before, side).second > 0) {
        const Flames flames(before, free);
        bool isTaken = false, isNearer = false;
        for (auto& pawn : after.pawns)
            if (auto* then = before.pawn(pawn->id); then && turn.isOwn(*pawn)) {
                isTaken |= contains(free, pawn->coordinates);
                isNearer |= flames.steps(pawn->coordinates) < flames.steps(then->coordinates);
            }
        resigned += !ways.empty() && !isTaken;
        distant += ways.empty() && !isNearer;
    }
    // A way counts only if its pawn is still there, its square is still empty and going there
    // would have cost nothing: either he can be felled where he is now anyway, or he couldn't be
    // on the flame.
    spurned += !won && std::ranges::any_of(ways, [&](auto& way) {
        if (!after.pawn(way.actor) || after.pawnAt(way.square)) return false;
        return threats.bySeveral.contains(way.actor)
               || !threatened(rules, after, way.actor, way.square).bySeveral.contains(way.actor);
    });
}

void Follies::countFlamesLeft(const Turn& turn) {
    auto& [rules, before, after, side, weak, threats, open, won, felled] = turn;
    // A flame that was captured and guarded at the start and is empty now. Whether that was a
    // folly shows when countLosses() finds an opponent on it.
    for (auto& point : before.capturePoints)
        if (auto at = rules::square(point); at && point.capturedBy == side && !after.pawnAt(*at))
            if (auto* then = before.pawnAt(*at); then && turn.isOwn(*then)) _left.push_back(*at);
    for (auto& pawn : before.pawns) {
        if (!turn.isOwn(*pawn) || !isOnFlame(before, pawn->coordinates) || !after.pawn(pawn->id)) continue;
        auto* now = after.pawnAt(pawn->coordinates);
        // An opponent is close enough to walk onto the flame, judged by his full range and the
        // straight distance.
        const bool isOpen = std::ranges::any_of(after.pawns, [&](auto& other) {
            return turn.isOther(*other) && !other->isCommander()
                   && other->coordinates.Distance(pawn->coordinates) <= other->ref->maxRange;
        });
        // Leaving is forgiven if the turn won a flame or felled somebody, or if another of the
        // side has taken the place.
        deserted += isOpen && !won && !felled && (!now || !turn.isOwn(*now));
    }
}

void Follies::countRest(const Turn& turn) {
    auto& [rules, before, after, side, weak, threats, open, won, felled] = turn;
    const bool isAnyFree = std::ranges::any_of(after.pawns, [&](auto& pawn) {
        return turn.isOwn(*pawn) && !pawn->isCommander() && !isOnFlame(after, pawn->coordinates);
    });
    // Every pawn of the side, its commander included, is where it was and hasn't acted. One that
    // came into play this turn has no earlier state and so counts as activity.
    asleep += isAnyFree && std::ranges::all_of(after.pawns, [&](auto& pawn) {
                  auto* then = before.pawn(pawn->id);
                  return !turn.isOwn(*pawn) || (then && then->coordinates == pawn->coordinates && !pawn->acted);
              });
    for (auto& cleric : after.pawns)
        if (turn.isOwn(*cleric) && cleric->type() == wire::PawnType::Cleric)
            for (auto& target : healTargets(after, *cleric, cleric->coordinates)) {
                auto* then = before.pawn(target.id);
                // Only for friends whom a single blow could fell, and not for those whose
                // hitpoints rose during the turn.
                if (!threats.byOne.contains(target.id) || (then && then->hitpoints < target.pawn->hitpoints)) continue;
                auto healed = after;
                auto& pawn = *healed.pawn(target.id);
                pawn.hitpoints = std::min(pawn.hitpoints + estimatedHeal(rules, *cleric, pawn), pawn.ref->maxHitpoints);
                // Tries the heal on a copy and counts only if it would have saved him. Against a
                // blow of 4, healing him from 3 to 5 hitpoints would; healing him to 4 wouldn't.
                neglected += !threatened(rules, std::move(healed)).byOne.contains(target.id);
            }
    const auto isHero = [&](auto& pawn) { return turn.isOwn(*pawn) && !pawn->isCommander(); };
    // The last pawn besides the commander had somebody in reach when the turn began, yet neither
    // moved nor used his action.
    if (std::ranges::count_if(after.pawns, isHero) == 1 && weak.isAnyInReach) {
        auto& last = **std::ranges::find_if(after.pawns, isHero);
        auto* then = before.pawn(last.id);
        frozen += then && then->coordinates == last.coordinates && canAct(last);
    }
}

void Follies::countWalk(const Turn& turn, const PawnState& pawn) {
    constexpr int crowd = 3, company = 3, near = 5;
    auto& after = turn.after;
    auto* then = turn.before.pawn(pawn.id);
    const bool isWalker = then && then->coordinates != pawn.coordinates, isHolder = isOnFlame(after, pawn.coordinates);
    auto& rest = _restful[pawn.id];
    // Counts turns in a row; walking, having acted or standing on a flame sets it back to 0. The
    // next line compares with exactly 3, so a long rest counts as idle once.
    rest = then && !isWalker && canAct(pawn) && !isHolder ? rest + 1 : 0;
    idle += rest == 3;
    dawdled += rest > 0 && couldComeNearer(after, pawn);
    // The origin is taken out even if the condition fails, so it lasts for one turn only. It is
    // stored again if he walks without acting and ends off a flame. Walking away and next turn
    // back to within one square of the start counts as returned.
    if (auto origin = _origins.extract(pawn.id); isWalker && canAct(pawn) && !isHolder) {
        returned += origin && origin.mapped().Distance(pawn.coordinates) <= 1;
        _origins[pawn.id] = then->coordinates;
    }
    // He walked onto a flame while his side isn't ahead in flames, and nobody was felled.
    // countLosses() counts it as wasted if he is gone after the answer.
    if (isWalker && isHolder && !turn.felled && flamesToWin(after, turn.side).second >= 0) _arrived.push_back(pawn.id);
    lured += then && !isHolder && isOnFlame(turn.before, then->coordinates) && _hackers.contains(pawn.id);
    if (!isWalker || isHolder) return;

    cornered += isCornered(after, pawn);
    shuffled += canAct(pawn) && couldStrikeAtFlame(turn.rules, *then, after);
    // Walked to where three or more can strike him, with the nearest friend more than three
    // squares away. Who can still act went astray; who has acted was rash. With no friend left the
    // distance is INT32_MAX, and nothing counts.
    const auto strikers = turn.threats.strikers.find(pawn.id);
    if (!turn.felled && strikers != turn.threats.strikers.end() && strikers->second >= crowd) {
        const int steps = nearestTo(after, pawn, turn.own());
        if (steps > company && steps != INT32_MAX) ++(canAct(pawn) ? stray : rash);
    }
    // From here on only Clerics matter, and Mages who haven't used their action.
    if (pawn.type() != wire::PawnType::Cleric && (pawn.type() != wire::PawnType::Mage || !canAct(pawn))) return;
    int friends = INT32_MAX;
    for (auto& other : after.pawns)
        if (turn.isOwn(*other) && !other->isCommander() && other->id != pawn.id)
            friends = std::min(friends, nearestTo(after, *other, turn.others()));
    const int steps = nearestTo(after, pawn, turn.others());
    // He is within five squares of an opponent and nearer to one than any friend is: 3 against 4
    // counts, 3 against 3 doesn't.
    exposed += steps <= near && friends != INT32_MAX && steps < friends;
}

/// Whether somebody who began his turn there could have ended it out of everybody's reach.
static bool couldLeave(const PawnState& then, const MatchState& after) {
    const auto size = after.layout->boardSize.AddRows(2);
    // Gathers each square that an opponent could strike after walking as far as his full range
    // allows. Squares may appear several times, which does no harm, as they are only searched.
    std::vector<board::BoardCoordinates> struck, things;
    for (auto& thing : after.obstacles) things.push_back(thing.coordinates);
    for (auto& other : after.pawns) {
        if (other->player() == then.player() || other->isCommander()) continue;
        board::DistanceField way(size, obstructions(after, *other), other->coordinates, other->ref->maxRange);
        auto squares = way.reached();
        squares.push_back(other->coordinates);
        for (auto from : squares)
            std::ranges::copy(board::attackSpace(other->type()).GetCoordinates(from, things),
                              std::back_inserter(struck));
    }
    // Starts from where he stood before the turn, with his full range, but among the pawns as they
    // stand now; a square that is taken offers no way out.
    board::DistanceField way(size, obstructions(after, then), then.coordinates, then.ref->maxRange);
    return std::ranges::any_of(way.reached(), [&](auto at) { return !contains(struck, at) && !after.pawnAt(at); });
}

void Follies::countRisks(const Turn& turn) {
    constexpr int opening = 3, crowd = 2, company = 3;
    auto& after = turn.after;
    // Done once, in the fourth turn counted: each pawn lost adds one and each opponent felled
    // takes one away, so two lost for one felled leave 1. More felled than lost gives 0 below.
    if (++_turns == opening + 1)    // those who felled them may have paid for it
        for (auto& pawn : after.fallen) early += pawn->isCommander() ? 0 : turn.isOwn(*pawn) ? 1 : -1;
    early = std::max(early, 0);
    for (auto& pawn : after.pawns) {
        const auto strikers = turn.threats.strikers.find(pawn->id);
        // Whoever nobody can strike is no risk, and a turn that felled somebody is forgiven
        // altogether.
        if (!turn.isOwn(*pawn) || pawn->isCommander() || turn.felled || strikers == turn.threats.strikers.end())
            continue;
        const int steps = nearestTo(after, *pawn, turn.own());
        if (strikers->second >= crowd && steps > company && steps != INT32_MAX) _alone.push_back(pawn->id);
        auto* then = turn.before.pawn(pawn->id);
        // He began with half his hitpoints or less, 5 of 10 for example, and could have gone out
        // of reach but ended where he can be struck. On a flame he has a reason to stay.
        if (then && then->hitpoints * 2 <= then->ref->maxHitpoints && !isOnFlame(after, pawn->coordinates)
            && couldLeave(*then, after))
            _wounded.push_back(pawn->id);
    }
}

// Needs the state at the end of the others' turn, while they are still the current player. Each
// list is emptied as it is read, so every risk is judged once; a pawn that can't be found any more
// has fallen.
void Follies::countLosses(const MatchState& after) {
    for (auto& id : std::exchange(_alone, {})) abandoned += !after.pawn(id);
    for (auto& id : std::exchange(_wounded, {})) lingered += !after.pawn(id);
    for (auto& id : std::exchange(_arrived, {})) wasted += !after.pawn(id);
    for (auto at : std::exchange(_left, {})) {
        auto* pawn = after.pawnAt(at);
        // The abandoned flame counts as handed over only if one of them stands on it now.
        handed += pawn && pawn->player() == after.currentPlayer;
    }
}

}
