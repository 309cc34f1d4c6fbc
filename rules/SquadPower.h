#pragma once

#include "protocol/MatchRecords.h"

namespace tindlewick::rules {

/// What a rank demands of a squad and allows it, in ancient power. Without a rank anything goes.
struct PowerLimits {
    std::int32_t least = INT32_MIN, most = INT32_MAX;
};

/// Whether a pawn still has a place in a squad that may be neither stronger nor weaker than its owner's rank says.
class SquadPower {
public:
    SquadPower(PowerLimits limits, int fullSize) : _limits(limits), _fullSize(fullSize) {}
    void Add(int ancientPower) { _power += ancientPower, ++_size; }    ///< one who is in the squad already
    void AddRest(const wire::GameplayPawn& pawn) { _rest.push_back({pawn.id, pawn.ancientPower}); }    ///< who may join

    /// Even with the weakest of the rest the squad would be too strong.
    bool IsOverpowered(const wire::GameplayPawn& pawn) const { return completed(pawn, false) > _limits.most; }
    /// Even with the strongest of the rest it would be too weak.
    bool IsUnderpowered(const wire::GameplayPawn& pawn) const { return completed(pawn, true) < _limits.least; }
    bool HasPlaceFor(const wire::GameplayPawn& pawn) const { return !IsOverpowered(pawn) && !IsUnderpowered(pawn); }

private:
    long completed(const wire::GameplayPawn& pawn, bool byStrongest) const;
    PowerLimits _limits;
    int _power = 0, _size = 0, _fullSize;
    std::vector<std::pair<Guid, int>> _rest;
};

}
