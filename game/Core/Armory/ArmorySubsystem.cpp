#include "game/Core/Armory/ArmorySubsystem.h"

#include "game/Core/Items/MatchItems.h"
#include "game/Core/Player/Analytics.h"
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
        for (auto [name, type] :
             {std::pair("ranked_ap", ArmoryType::Ranked), {"battle_tower_ap", ArmoryType::BattleTowerAttack}})
            analytics::SetUserProperty(name, std::to_string(GetCurrentArmoryAp(type, false)));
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

// ---- changing
Task<> ArmorySubsystem::SavePawns(std::vector<ArmoryPawn> pawns) {
    try {
        co_await rpc().SavePawns(std::move(pawns), _armoryType);
        co_await LoadData();
    } catch (const wire::RpcException&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
}

static ArmoryPawn newPawn(const heroes::Hero& hero) {
    using enum items::Category;
    ArmoryPawn pawn{.id = Guid::random(Application::current().random()), .heroId = hero.id, .type = hero.type};
    for (auto slot : {Head, Chest, Legs, Feet, Weapon}) pawn.equipment.set(slot, "");
    return pawn;
}

Task<> ArmorySubsystem::PutInOrder() {
    auto army = pawns();
    std::ranges::stable_partition(army, &ArmoryPawn::isCore);
    army.resize(std::min(army.size(), std::size_t(CORE_SIZE + maxSupport())));
    for (auto& hero : _heroesSubsystem->GetHeroes())
        if (army.size() < CORE_SIZE && !std::ranges::count(army, hero->id, &ArmoryPawn::heroId))
            army.push_back(newPawn(*hero));
    while (army.size() < CORE_SIZE)
        army.push_back(newPawn(co_await rpc().RecruitMercenary(heroes::HeroType(1 + army.size() % 4))));
    co_await _heroesSubsystem->LoadData();
    for (auto& pawn : army) pawn.isCore = &pawn - army.data() < CORE_SIZE;
    co_await SavePawns(std::move(army));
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

// ---- how strong they are
int ArmorySubsystem::GetAncientPower(const ArmoryPawn& pawn) const {
    auto worn = items::AggregateAttributes(items::GetItems(pawn, *_itemSubsystem), *_itemSubsystem);
    auto hero = _heroesSubsystem->GetHeroById(pawn.heroId);
    return worn.values.ancientPower + (hero && hero->definition ? hero->GetAttributes().numbers().ancientPower : 0);
}
int ArmorySubsystem::GetCurrentArmoryAp(ArmoryType armoryType, bool includeSupport) const {
    int sum = 0;
    for (auto& pawn : GetPawns(armoryType))
        if (pawn.isCore || includeSupport) sum += GetAncientPower(pawn);
    return sum;
}

// ---- what they may have
int ArmorySubsystem::count(bool isCore) const { return int(std::ranges::count(pawns(), isCore, &ArmoryPawn::isCore)); }
bool ArmorySubsystem::IsSupportFull() const { return count(false) == maxSupport(); }
int ArmorySubsystem::maxSupport() const { return _configSubsystem->gameplay().maxPawnsInArmory + extraSupportSlots(); }

const wire::RankingInformation& ArmorySubsystem::rank() const {
    static const wire::RankingInformation none;
    auto* rank = _configSubsystem->server().rankInformation.find(_profileSubsystem->profile().currentRank);
    return rank ? *rank : none;
}
int ArmorySubsystem::GetAncientPowerCap() const { return rank().maxAncientPower; }
int ArmorySubsystem::GetAncientPowerMinimum() const { return rank().minAncientPower; }

}
