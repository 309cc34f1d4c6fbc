/*
 * Sums the power a squad would have with the given pawn in it and its free places filled from the
 * rest, strongest or weakest first.
 */
#include "rules/SquadPower.h"

#include <numeric>

namespace tindlewick::rules {

long SquadPower::completed(const wire::GameplayPawn& pawn, bool byStrongest) const {
    std::vector<int> others;
    for (auto& [id, power] : _rest)
        if (id != pawn.id) others.push_back(power);
    if (byStrongest) std::ranges::sort(others, std::greater{});
    else std::ranges::sort(others);
    // With a full size of 5 and 3 in the squad, the pawn takes the fourth place and one other
    // counts.
    others.resize(std::clamp<std::size_t>(std::max(0, _fullSize - _size - 1), 0, others.size()));
    return std::accumulate(others.begin(), others.end(), long(_power) + pawn.ancientPower);
}

}
