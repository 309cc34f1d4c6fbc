#pragma once

#include "game/Core/Match/Match.h"

namespace tindlewick::match {

/// What the rank of a player allows and demands; none for a rank that the server doesn't know.
const wire::RankingInformation* GetRankInformation(Match& match, Player player);

/// Whether a pawn still has a place in a squad that may be neither stronger nor weaker than its owner's rank says.
class SquadPower {
public:
    SquadPower(Match& match, Player player);
    void Add(int ancientPower) { _power += ancientPower, ++_size; }    ///< one who is in the squad already
    void AddRest(const wire::GameplayPawn& pawn) { _rest.push_back({pawn.id, pawn.ancientPower}); }    ///< who may join

    /// Even with the weakest of the rest the squad would be too strong.
    bool IsOverpowered(const wire::GameplayPawn& pawn) const { return completed(pawn, false) > _most; }
    /// Even with the strongest of the rest it would be too weak.
    bool IsUnderpowered(const wire::GameplayPawn& pawn) const { return completed(pawn, true) < _least; }

private:
    long completed(const wire::GameplayPawn& pawn, bool byStrongest) const;
    int _least = std::numeric_limits<int>::min(), _most = std::numeric_limits<int>::max();
    int _power = 0, _size = 0, _fullSize = 0;
    std::vector<std::pair<Guid, int>> _rest;
};

/// The squad that is being picked from the armory.
SquadPower PickedSquad(Match& match, Player player);

}
