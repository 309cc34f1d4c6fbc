#include "game/Core/Armory/ArmorySubsystem.h"

#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::armory {

DATA_ASSET(ArmorySubsystem, ScriptableObjectSubsystem)

void ArmorySubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _armies.clear();
}

// ---- loading. A refusal is shown, and what was there stays.
Task<> ArmorySubsystem::LoadData() {
    try {
        auto ranked = co_await rpc().ReadAllArmoryPawns(ArmoryType::Ranked);
        auto tower = co_await rpc().ReadAllArmoryPawns(ArmoryType::BattleTowerAttack);
        Store(ArmoryType::Ranked, std::move(ranked));
        Store(ArmoryType::BattleTowerAttack, std::move(tower));
    } catch (const wire::RpcException&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
}

Task<> ArmorySubsystem::LoadData(ArmoryType armoryType) {
    try {
        Store(armoryType, co_await rpc().ReadAllArmoryPawns(armoryType));
    } catch (const wire::RpcException&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
}

void ArmorySubsystem::Store(ArmoryType armoryType, wire::ReadAllPawnsResponse army) {
    std::ranges::stable_sort(army.errors, {}, &ArmoryMessage::messageType);
    _armies.set(armoryType, std::move(army));
}

// ---- what is asked about them
const wire::ReadAllPawnsResponse& ArmorySubsystem::armyOf(ArmoryType armoryType) const {
    static const wire::ReadAllPawnsResponse none;
    auto* army = _armies.find(armoryType);
    return army ? *army : none;
}

bool ArmorySubsystem::HasErrors(ArmoryType armoryType) const {
    auto& messages = GetMessages(armoryType);
    return std::ranges::find(messages, wire::ArmoryMessageType::Error, &ArmoryMessage::messageType) != messages.end();
}

const ArmoryPawn* ArmorySubsystem::GetArmoryPawnByHeroId(const std::string& heroId, ArmoryType armoryType) const {
    auto& pawns = GetPawns(armoryType);
    auto found = std::ranges::find(pawns, heroId, &ArmoryPawn::heroId);
    return found != pawns.end() ? &*found : nullptr;
}

std::vector<ArmoryType> ArmorySubsystem::GetArmoryTypesByHero(const std::string& heroId) const {
    std::vector<ArmoryType> types;
    for (auto type : _armoryTypes)
        if (GetArmoryPawnByHeroId(heroId, type)) types.push_back(type);
    return types;
}

std::vector<std::string> ArmorySubsystem::GetEquippedItems() const {
    std::vector<std::string> items;
    for (auto& pawn : pawns())
        for (auto& [slot, item] : pawn.equipment)
            if (!item.empty() && item != "+") items.push_back(item);
    return items;
}
bool ArmorySubsystem::ItemIsEquipped(const std::string& nftId) const {
    return std::ranges::count(GetEquippedItems(), nftId) > 0;
}

// ---- what they may have
int ArmorySubsystem::count(bool isCore) const { return int(std::ranges::count(pawns(), isCore, &ArmoryPawn::isCore)); }
bool ArmorySubsystem::IsSupportFull() const {
    return count(false) == _configSubsystem->gameplay().maxPawnsInArmory + extraSupportSlots();
}

const wire::RankingInformation& ArmorySubsystem::rank() const {
    static const wire::RankingInformation none;
    auto* rank = _configSubsystem->server().rankInformation.find(_profileSubsystem->profile().currentRank);
    return rank ? *rank : none;
}
int ArmorySubsystem::GetAncientPowerCap() const { return rank().maxAncientPower; }
int ArmorySubsystem::GetAncientPowerMinimum() const { return rank().minAncientPower; }

}
