#include "server/Catalogue.h"

#include "engine/base/Files.h"

namespace tindlewick::server {
namespace {

struct CatalogueFile {
    float typeBonus = 1;
    std::vector<AuthoredChest> chests;
    std::vector<heroes::HeroDefinition> heroes;
    FIELDS(typeBonus, chests, heroes)
};

template <class T> T load(const std::filesystem::path& file) {
    try {
        return fromJson<T>(readFile(file));
    } catch (const JsonError& error) { throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what())); }
}

}

Catalogue::Catalogue(const std::filesystem::path& content, const std::filesystem::path& assets)
    : server(load<wire::GetServerConfigurationResponse>(assets / "Configuration/Server.json")),
      gameplay(load<wire::GetGameplayConfigurationResponse>(assets / "Configuration/Gameplay.json")),
      battleTower(load<wire::GetBattleTowerConfigResponse>(assets / "Configuration/BattleTower.json")),
      rewards(load<RewardTables>(content / "rewards.json")),
      players(load<PlayerTables>(content / "players.json")),
      shop(load<Shop>(content / "shop.json")),
      _items(load<items::ItemTables>(assets / "Configuration/Items.json")) {
    auto file = load<CatalogueFile>(content / "catalogue.json");
    typeBonus = file.typeBonus;
    chests = std::move(file.chests);
    heroes = std::move(file.heroes);
    itemTypes = _items.types();
    for (std::size_t i = 0; i < itemTypes.size(); ++i) {
        auto& type = itemTypes[i];
        _byIdentifier.emplace(items::ItemTypeIdentifier::From(type), i);
        for (auto& chest : chests)
            if (chest.nftType == type.nftType)
                type.chestData = wire::ChestData{chest.collection, chest.nonce, chest.itemAmount, chest.price,
                                                 chest.rarities,   chest.slots, chest.classes};
    }
    for (auto& product : shop.products)
        for (auto& variant : product.variants)
            if (auto* rewards = shop.contents.find(variant.identifier))
                for (auto& reward : *rewards) variant.rewards.push_back(reward.definition());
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

}
