/*
 * Estimates what a side would lose if its opponent moved next. The constructor does the costly
 * part once: for each opposing hero, what a blow at each square costs in stamina and how much it
 * would hurt each hero of the side. After that, a caller may change where a hero stands through
 * heroes() and ask again, as the questions look up his present square in those tables. They share
 * the isLost marks, which losses() sets anew and worthOf() reads. The heroes point into the match
 * state, so it has to outlive this object.
 */
#include "rules/computer/Threats.h"

#include "rules/Combat.h"
#include "rules/LegalActions.h"
#include "rules/Paths.h"
#include "rules/Reach.h"

namespace tindlewick::gameplay::ai {

// What stands between a striker and his target is left out: it changes less than looking at it would cost.
Threats::Threats(const rules::Rules& rules, const rules::MatchState& state, wire::Player side)
    : _columns(state.layout->boardSize.column), _stamina(rules.gameplay.staminaConstants.pointsPerTurn) {
    // An opponent who hasn't played yet will have the bonus points as well.
    if (state.player(wire::Opponent(side)).played == 0) _stamina += rules.gameplay.staminaConstants.bonusPoints;
    constexpr float luck = 1.25f;    // the dice may be with him
    const auto size = state.layout->boardSize.AddRows(2);
    auto& costs = rules.gameplay.staminaConstants;
    // The heroes come first: each striker's damage is listed in their order, and costToFell() uses
    // one index for both.
    for (auto& pawn : state.pawns)
        if (pawn->player() == side && !pawn->isCommander()) _heroes.push_back({&*pawn, pawn->coordinates});
    for (auto& pawn : state.pawns) {
        if (pawn->player() == side || pawn->isCommander()) continue;
        Striker striker{.costs = std::vector<std::int8_t>(std::size_t(size.row * size.column))};
        const auto shape = board::attackSpace(pawn->type()).GetCoordinates({});
        // The first cost written to a square stays. Blows from where he stands are entered first,
        // as they cost no steps; with 1 for a move and 2 for an attack, a blow after three steps
        // costs 5.
        auto strikeFrom = [&](Square from, int steps) {
            for (auto offset : shape)
                if (auto at = from + offset;
                    at.row >= 0 && at.row < size.row && at.column >= 0 && at.column < size.column)
                    if (auto& cost = striker.costs[index(at)]; !cost)
                        cost = std::int8_t(steps * costs.moveCost + costs.attackCost);
        };
        strikeFrom(pawn->coordinates, 0);
        auto blocked = obstructions(state, *pawn);
        std::erase_if(blocked, [&](Square at) {    // his friends make room for him
            auto* other = state.pawnAt(at);
            return other && !other->isCommander() && other->player() != side;
        });
        board::DistanceField way(size, blocked, pawn->coordinates, pawn->ref->maxRange);
        for (auto from : way.reached()) strikeFrom(from, way.steps(from));
        for (auto& hero : _heroes)
            striker.damage.push_back(int(luck * float(estimatedDamage(rules, *pawn, *hero.pawn).amount)));
        _strikers.push_back(std::move(striker));
    }
}

// Takes the strongest striker who can reach the hero and be paid for, until no hit points are
// left. With 10 hit points, blows of 7, 5 and 4 at a cost of 3 each and 6 stamina, the first two
// fell him for 6. The bits in strikers say who may still strike; used returns who did, and means
// something only if there is a result.
std::optional<int> Threats::costToFell(std::size_t hero, int stamina, unsigned strikers, unsigned& used) const {
    auto& [pawn, at, isLost] = _heroes[hero];
    int left = pawn->hitpoints, cost = 0;
    used = 0;
    while (left > 0) {
        std::size_t best = _strikers.size();
        for (std::size_t i = 0; i < _strikers.size(); ++i)
            if ((strikers & ~used) >> i & 1 && _strikers[i].costs[index(at)]
                && cost + _strikers[i].costs[index(at)] <= stamina
                && (best == _strikers.size() || _strikers[i].damage[hero] > _strikers[best].damage[hero]))
                best = i;
        if (best == _strikers.size()) return {};
        used |= 1u << best, cost += _strikers[best].costs[index(at)], left -= _strikers[best].damage[hero];
    }
    return cost;
}

// Friends are told apart by address, so the hero has to be an element of _heroes, not a copy.
// Those already lost are no company: whoever falls makes his neighbours worth more.
float Threats::worthOf(const Hero& hero) const {
    constexpr int company = 3, last = 3;
    constexpr float shares[] = {6, 1.6f, 0.6f, 0.2f};    // with nobody near him who can strike back, one, two or more
    constexpr float ofTheLast = 0.4f, ofTheWounded = 1.4f;
    const auto friends = std::ranges::count_if(_heroes, [&](auto& other) {
        return &other != &hero && !other.isLost && other.at.Distance(hero.at) <= company;
    });
    const float worth = _heroes.size() <= last ? ofTheLast    // they go where they must
                                               : shares[std::min<std::ptrdiff_t>(friends, std::ssize(shares) - 1)];
    // Below half his hit points he counts at least 1.4: with two friends near, 4 of 10 raise him
    // from 0.6 to 1.4, while one who is alone keeps his 6.
    return hero.pawn->hitpoints * 2 < hero.pawn->ref->maxHitpoints ? std::max(worth, ofTheWounded) : worth;
}

// losses() has to run first, since it marks who is lost; those are already counted in full and are
// skipped here.
float Threats::peril() {
    constexpr float share = 0.3f;
    float sum = losses();
    for (std::size_t i = 0; i < _heroes.size(); ++i)
        if (!_heroes[i].isLost) sum += share * dangerOf(i);
    return sum;
}

// In each round the hero who costs least falls, and the stamina and strikers spent on him are gone
// for the next. With 7 stamina and heroes at 3 and 5, the first falls and the 4 left don't suffice
// for the second.
float Threats::losses() {
    for (auto& hero : _heroes) hero.isLost = false;
    float sum = 0;
    int stamina = _stamina;
    for (unsigned strikers = (1u << _strikers.size()) - 1;;) {    // the cheapest first
        int least = stamina + 1;
        unsigned theirs = 0;
        Hero* next = nullptr;
        for (std::size_t i = 0; i < _heroes.size(); ++i)
            if (unsigned used = 0; !_heroes[i].isLost)
                if (auto cost = costToFell(i, stamina, strikers, used); cost && *cost < least)
                    least = *cost, theirs = used, next = &_heroes[i];
        if (!next) return sum;
        next->isLost = true;
        sum += worthOf(*next);
        stamina -= least, strikers &= ~theirs;
    }
}

// Has all the stamina and all strikers to itself, but the worth still depends on the isLost marks
// left by the last losses().
float Threats::dangerOf(std::size_t hero) const {
    unsigned used = 0;
    return costToFell(hero, _stamina, (1u << _strikers.size()) - 1, used) ? worthOf(_heroes[hero]) : 0;
}

// Stamina isn't asked about, only whether a blow can land there. The square must be on the grid,
// as the index isn't checked.
int Threats::strikersAt(Square square) const {
    return int(std::ranges::count_if(_strikers, [&](auto& striker) { return striker.costs[index(square)] > 0; }));
}

}
