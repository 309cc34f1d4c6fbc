#pragma once

#include "game/Core/Match/Match.h"
#include "rules/SquadPower.h"

namespace tindlewick::match {

int ArmyPower(Match& match, Player player);    ///< of all heroes that he brought, without the reserve
/// What the rank of a player allows and demands; none for a rank that the server doesn't know.
const wire::RankingInformation* GetRankInformation(Match& match, Player player);
/// The same for a squad of this match. Only ranked ones have limits.
rules::PowerLimits GetPowerLimits(Match& match, Player player);

struct SquadPower : rules::SquadPower {
    SquadPower(Match& match, Player player);
};

/// The squad that is being picked from the armory.
SquadPower PickedSquad(Match& match, Player player);

}
