#include "server/Catalogue.h"

#include "engine/base/Files.h"

namespace tindlewick::server {
namespace {

struct CatalogueFile {
    EquipmentTable equipment;
    float typeBonus = 1;
    std::vector<AuthoredChest> chests;
    Map<items::Rarity, float> gemBoosts;
    std::vector<heroes::HeroDefinition> heroes;
    FIELDS(equipment, typeBonus, chests, gemBoosts, heroes)
};

template <class T> T load(const std::filesystem::path& file) {
    try {
        return fromJson<T>(readFile(file));
    } catch (const JsonError& error) { throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what())); }
}

// Of chests, pets and gems the code says less than of equipment.
items::ItemType specialType(items::NftType type) {
    auto code = std::uint32_t(type);
    if (code >> 28 == 0xC) return {{type}, items::Rarity(code >> 24 & 15), items::Category::Gems, wire::PawnType::None};
    auto name = enumeratorsOf<items::NftType>().name(code);
    auto rarity = items::Rarity::Common;
    for (auto& one : enumeratorsOf<items::Rarity>().declared)
        if (name.find(one.name) != name.npos) rarity = items::Rarity(one.value);
    return {{type}, rarity, code >> 28 == 0xA ? items::Category::Chests : items::Category::Pets, wire::PawnType::None};
}

// The last digit counts the items of one kind.
int variantOf(items::NftType type) {
    auto name = enumeratorsOf<items::NftType>().name(std::int64_t(type));
    return name.empty() || name.back() < '1' || name.back() > '9' ? 0 : name.back() - '1';
}

}

Catalogue::Catalogue(const std::filesystem::path& content, const std::filesystem::path& assets)
    : server(load<wire::GetServerConfigurationResponse>(assets / "Configuration/Server.json")),
      gameplay(load<wire::GetGameplayConfigurationResponse>(assets / "Configuration/Gameplay.json")),
      battleTower(load<wire::GetBattleTowerConfigResponse>(assets / "Configuration/BattleTower.json")),
      rewards(load<RewardTables>(content / "rewards.json")),
      players(load<PlayerTables>(content / "players.json")),
      shop(load<Shop>(content / "shop.json")) {
    auto file = load<CatalogueFile>(content / "catalogue.json");
    _equipment = std::move(file.equipment);
    typeBonus = file.typeBonus;
    chests = std::move(file.chests);
    heroes = std::move(file.heroes);
    addItemTypes(file.gemBoosts);
    for (auto& product : shop.products)
        for (auto& variant : product.variants)
            if (auto* rewards = shop.contents.find(variant.identifier))
                for (auto& reward : *rewards) variant.rewards.push_back(reward.definition());
}

void Catalogue::addItemTypes(const Map<items::Rarity, float>& gemBoosts) {
    using items::Level;
    auto add = [&](const items::ItemType& type) -> wire::NakamaItemType& {
        _byIdentifier.emplace(type.identifier, itemTypes.size());
        itemTypes.push_back({.nftType = type.identifier.type,
                             .level = type.identifier.level,
                             .category = type.category,
                             .pawnType = type.pawnType,
                             .rarity = type.rarity});
        return itemTypes.back();
    };
    for (auto& one : enumeratorsOf<items::NftType>().declared) {
        auto nft = items::NftType(one.value);
        if (nft == items::NftType::None) continue;
        if (std::uint32_t(nft) >> 28 >= 0xA) {
            auto& type = add(specialType(nft));
            if (items::IsPet(nft)) type.petData.emplace();
            if (type.category == items::Category::Gems) {
                auto attribute = items::GemAttribute(int(std::uint32_t(nft) & 15) + 1);
                auto* boost = gemBoosts.find(type.rarity);
                type.gemData = wire::GemData{attribute, boost ? *boost : 0};
            }
            for (auto& chest : chests)
                if (chest.nftType == nft)
                    type.chestData = wire::ChestData{chest.collection, chest.nonce, chest.itemAmount, chest.price,
                                                     chest.rarities,   chest.slots, chest.classes};
            continue;
        }
        bool isStarter = items::GetRarity(nft) == items::Rarity::Common;
        for (auto level : {Level::One, Level::Two, Level::Three, Level::Four, Level::Five}) {
            auto type = items::ItemType::From(nft, level);
            add(type).equipmentData = equipmentOf(type);
            if (isStarter) break;
        }
    }
}

wire::EquipmentData Catalogue::equipmentOf(const items::ItemType& type) const {
    auto& slot = *_equipment.slots.find(type.category);
    auto& class_ = classOf(type.pawnType);
    float strength = *_equipment.rarities.find(type.rarity) * *_equipment.levels.find(type.identifier.level);
    int variant = variantOf(type.identifier.type);
    bool isStarter = type.rarity == items::Rarity::Common;
    if (isStarter) strength *= 1 + float(variant) * 0.15f;    // the improved one
    float lean = isStarter ? 0 : _equipment.variant * float(variant) * (variant % 2 ? 1.f : -1.f);

    auto whole = [&](std::int32_t base, float factor) {
        return std::int32_t(std::lround(float(base) * strength * factor));
    };
    wire::EquipmentData data;
    data.ancientPower = whole(slot.ancientPower, 1);
    data.attack = whole(slot.attack, class_.attack * (1 + lean));
    data.defense = whole(slot.defense, class_.defense * (1 - lean));
    data.hitpoints = whole(slot.hitpoints, class_.hitpoints * (1 - lean));
    if (type.category == items::Category::Chest) data.selfHeal = whole(class_.selfHeal, 1);
    if (type.category == items::Category::Weapon) data.lifeSteal = class_.lifeSteal;
    data.accuracy = slot.accuracy;
    data.critical = slot.critical * strength;
    return data;
}

const wire::NakamaItemType* Catalogue::find(items::NftType type, items::Level level) const {
    auto found = _byIdentifier.find({type, level});
    return found == _byIdentifier.end() ? nullptr : &itemTypes[found->second];
}
const heroes::HeroDefinition& Catalogue::hero(heroes::HeroType type) const {
    for (auto& hero : heroes)
        if (hero.heroType == type) return hero;
    throw std::runtime_error("there are no heroes of this kind");
}
const ClassNumbers& Catalogue::classOf(wire::PawnType type) const {
    static const ClassNumbers none;
    auto* found = _equipment.classes.find(type);
    return found ? *found : none;
}

}
