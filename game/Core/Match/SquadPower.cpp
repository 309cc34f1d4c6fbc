/*
 * Works out how strong a player's heroes are and which bounds his rank sets, from the match's
 * player info and the server's ranking table. PickedSquad starts from those limits and fills a
 * squad from the armory.
 */
#include "game/Core/Match/SquadPower.h"

#include "game/Core/Communication/ConfigSubsystem.h"

namespace tindlewick::match {

static config::ConfigSubsystem& configuration() { return library().single<config::ConfigSubsystem>(); }

int ArmyPower(Match& match, Player player) {
    int power = 0;
    if (auto* info = match.GetPlayerInfo(player))
        for (auto& pawn : info->armory)
            if (pawn.isCore) power += pawn.ancientPower;
    return power;
}

const wire::RankingInformation* GetRankInformation(Match& match, Player player) {
    auto* info = match.GetPlayerInfo(player);
    return info ? configuration().server().rankInformation.find(info->profile.currentRank) : nullptr;
}

rules::PowerLimits GetPowerLimits(Match& match, Player player) {
    auto* rank = match.mode() == GameMode::Ranked ? GetRankInformation(match, player) : nullptr;
    if (!rank) return {};
    // A rank minimum of 3000 with a subtrahend of 200 gives a lower limit of 2800; the maximum is
    // taken as it is.
    return {rank->minAncientPower - configuration().gameplay().minAncientPowerSubtrahend, rank->maxAncientPower};
}

SquadPower::SquadPower(Match& match, Player player)
    : rules::SquadPower(GetPowerLimits(match, player), configuration().gameplay().maxPawnsInFormation) {}

SquadPower PickedSquad(Match& match, Player player) {
    SquadPower squad(match, player);
    auto slots = match.state().GetPickingSlots(player);
    // The player's info must exist here, unlike in the functions above, which answer with 0 or
    // nothing without it.
    for (auto& pawn : match.GetPlayerInfo(player)->armory)
        if (std::ranges::find(slots, pawn.id, &wire::PickingSlot::id) != slots.end()) squad.Add(pawn.ancientPower);
        else squad.AddRest(pawn);
    return squad;
}

}
