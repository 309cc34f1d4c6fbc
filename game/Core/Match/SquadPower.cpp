#include "game/Core/Match/SquadPower.h"

#include "game/Core/Communication/Config/ConfigSubsystem.h"

#include <numeric>

namespace tindlewick::match {

static config::ConfigSubsystem& configuration() { return library().single<config::ConfigSubsystem>(); }

const wire::RankingInformation* GetRankInformation(Match& match, Player player) {
    auto* info = match.GetPlayerInfo(player);
    return info ? configuration().server().rankInformation.find(info->profile.currentRank) : nullptr;
}

SquadPower::SquadPower(Match& match, Player player) {
    auto& gameplay = configuration().gameplay();
    _fullSize = gameplay.maxPawnsInFormation;
    if (match.mode() == GameMode::BattleTower || match.mode() == GameMode::Training) return;
    if (auto* rank = GetRankInformation(match, player)) {
        _most = rank->maxAncientPower;
        _least = rank->minAncientPower - gameplay.minAncientPowerSubtrahend;
    }
}

long SquadPower::completed(const wire::GameplayPawn& pawn, bool byStrongest) const {
    std::vector<int> others;
    for (auto& [id, power] : _rest)
        if (id != pawn.id) others.push_back(power);
    if (byStrongest) std::ranges::sort(others, std::greater{});
    else std::ranges::sort(others);
    others.resize(std::clamp<std::size_t>(std::max(0, _fullSize - _size - 1), 0, others.size()));
    return std::accumulate(others.begin(), others.end(), long(_power) + pawn.ancientPower);
}

SquadPower PickedSquad(Match& match, Player player) {
    SquadPower squad(match, player);
    auto slots = match.state().GetPickingSlots(player);
    for (auto& pawn : match.GetPlayerInfo(player)->armory)
        if (std::ranges::find(slots, pawn.id, &wire::PickingSlot::id) != slots.end()) squad.Add(pawn.ancientPower);
        else squad.AddRest(pawn);
    return squad;
}

}
