/*
 * Loads the authored tables and the configuration into one Catalogue and links them, so that later
 * lookups need no files. Amounts written in ZELT become whole numbers of smallest parts while
 * still text, before the JSON is parsed. The constructor then indexes the item types, gives chest
 * types their chest data and fills the shop's variants with rewards and prices. The server
 * configuration must be read first, as its decimal places govern that conversion.
 */
#include "server/Catalogue.h"

#include "engine/base/Files.h"
#include "protocol/RewardData.h"

#include <sstream>

namespace tindlewick::server {
namespace {

struct ExchangeFile {
    float typeBonus = 1;
    AuthoredTradeUp tradeUp;
    BigInteger zeltPerPoint;
    wire::SftBalance promotion;
    BigInteger promotionZelt;
    FIELDS(typeBonus, tradeUp, zeltPerPoint, promotion, promotionZelt)
};

/// The files say "2.5 ZELT", as people do; all else counts its smallest parts.
std::string inParts(std::string text, int places) {
    constexpr std::string_view unit = " ZELT\"";
    // With 3 places, "2.5 ZELT" has one known decimal: "2" and "5" join to "25", two zeros follow,
    // and "2500" stays between the quotes. An amount may have no more decimals than places.
    for (auto end = text.find(unit); end != text.npos; end = text.find(unit, end)) {
        const auto from = text.rfind('"', end) + 1;
        // A dot found beyond the unit belongs to later text, so a whole number ends at the unit.
        const auto whole = std::min(text.find('.', from), end);
        const auto known = whole == end ? 0 : end - whole - 1;
        auto amount = text.substr(from, whole - from) + text.substr(end - known, known);
        amount.append(std::size_t(places) - known, '0');
        // "0.05 ZELT" gives "0050" and then "50"; of nothing but zeros the last one stays.
        amount.erase(0, std::min(amount.find_first_not_of('0'), amount.size() - 1));
        text.replace(from, end + unit.size() - 1 - from, amount);
        end = from;
    }
    return text;
}
template <class T> T readTable(const std::filesystem::path& file, const wire::GetServerConfigurationResponse& server) {
    try {
        // A parse error alone says nothing of where it arose, so the file's path is put before it.
        return fromJson<T>(inParts(readFile(file), server.tokenDecimalPlaces));
    } catch (const JsonError& error) { throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what())); }
}

// What a chest costs in ZELT stands with the chest alone.
std::string priceOf(const std::vector<AuthoredChest>& chests, const AuthoredReward& reward) {
    auto chest = std::ranges::find(chests, fromJson<rewards::ChestRewardData>(reward.data.text).nftType,
                                   &AuthoredChest::nftType);
    // The price is already in smallest parts, since the chests went through the same conversion.
    return chest == chests.end() ? "0" : chest->price;
}

}

Catalogue::Catalogue(const std::filesystem::path& content, const std::filesystem::path& assets)
    : server(readRecord<wire::GetServerConfigurationResponse>(assets / "Configuration/Server.json")),
      gameplay(readRecord<wire::GetGameplayConfigurationResponse>(assets / "Configuration/Gameplay.json")),
      battleTower(readRecord<wire::GetBattleTowerConfigResponse>(assets / "Configuration/BattleTower.json")),
      rewards(readTable<RewardTables>(content / "rewards.json", server)),
      players(readTable<PlayerTables>(content / "players.json", server)),
      shop(readRecord<Shop>(content / "shop.json")),
      market(readRecord<MarketTables>(content / "market.json")),
      _items(readRecord<items::ItemTables>(assets / "Configuration/Items.json")) {
    auto file = readTable<ExchangeFile>(content / "exchange.json", server);
    std::istringstream list(readFile(content / "words.txt"));
    for (std::string word; list >> word;) words.push_back(word);
    typeBonus = file.typeBonus;
    // Must come before both loops below, which take chest data and prices from here.
    chests = readTable<std::vector<AuthoredChest>>(content / "chests.json", server);
    tradeUp = file.tradeUp;
    zeltPerPoint = file.zeltPerPoint;
    promotion = file.promotion;
    promotionZelt = file.promotionZelt;
    heroes = readTable<std::vector<heroes::HeroDefinition>>(content / "heroes.json", server);
    itemTypes = _items.types();
    for (std::size_t i = 0; i < itemTypes.size(); ++i) {
        auto& type = itemTypes[i];
        // Keeps positions in itemTypes, so that list must not be reordered afterwards. Of two
        // types with the same identifier the first is found.
        _byIdentifier.emplace(items::ItemTypeIdentifier::From(type), i);
        for (auto& chest : chests)
            if (chest.nftType == type.nftType)
                type.chestData = wire::ChestData{chest.collection, chest.nonce, chest.itemAmount, chest.price,
                                                 chest.rarities,   chest.slots, chest.classes};
    }
    for (auto& product : shop.products)
        for (auto& variant : product.variants)
            if (auto* rewards = shop.contents.find(variant.identifier))
                for (auto& reward : *rewards) {
                    variant.rewards.push_back(reward.definition());
                    // Other kinds of price keep what the shop file says.
                    if (reward.type == wire::RewardType::Chest && variant.price.type == iap::PriceType::Token)
                        variant.price.amount = variant.price.tokenAmount = priceOf(chests, reward);
                }
}

const wire::NakamaItemType* Catalogue::find(items::NftType type, items::Level level) const {
    auto found = _byIdentifier.find({type, level});
    // Null means that there is no such type at this level; callers must check for it.
    return found == _byIdentifier.end() ? nullptr : &itemTypes[found->second];
}
const heroes::HeroDefinition& Catalogue::hero(heroes::HeroType type) const {
    for (auto& hero : heroes)
        if (hero.heroType == type) return hero;
    // A reference can't say "none", so unlike find this throws.
    throw std::runtime_error("there are no heroes of this kind");
}

}
