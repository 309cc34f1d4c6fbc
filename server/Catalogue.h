#pragma once

#include "engine/base/Json.h"
#include "protocol/Assets.h"
#include "protocol/Configuration.h"
#include "protocol/Heroes.h"
#include "protocol/ItemTables.h"
#include "protocol/Purchases.h"
#include "protocol/Quests.h"
#include "protocol/Vip.h"

#include <filesystem>

namespace tindlewick::server {

// ---- as authored in server/data ----------------------------------------------------------------------------------
/// A reward whose data stands there as an object, not as text.
struct AuthoredReward {
    wire::RewardType type{};
    std::int32_t amount = 1;
    RawJson data{""};
    FIELDS((type, byName), amount, data)
    wire::RewardDefinition definition() const { return {type, amount, data.text}; }
};

struct AuthoredChest {
    items::NftType nftType{};
    std::string collection, nonce;
    std::int32_t itemAmount = 0;
    std::string price;
    std::vector<float> rarities, slots, classes;    ///< the chances from Uncommon, Weapon and Knight on
    FIELDS(nftType, collection, nonce, itemAmount, price, rarities, slots, classes)
};

/// Several items of one level become one, of a better rarity where there is one.
struct AuthoredTradeUp {
    std::int32_t items = 0, qualitySpread = 0;    ///< around their average
    FIELDS(items, qualitySpread)
};

struct AuthoredSeasonLevel {
    std::int32_t xp = 0;
    AuthoredReward free, premium;
    FIELDS(xp, free, premium)
};
struct AuthoredVipLevel {
    std::int32_t level = 0, xp = 0;
    std::vector<AuthoredReward> rewards;
    std::vector<wire::VipLevelFeature> features;
    FIELDS(level, xp, rewards, features)
};
struct AuthoredVipConfig {    ///< what brings VIP experience
    std::int32_t dailyQuestCompleteXp = 0, weeklyQuestCompleteXp = 0;
    Decimal purchaseXpModifier;                ///< for a dollar
    std::int32_t vipXpPurchaseMultiple = 1;    ///< to which that of a purchase is rounded up
    float marketplaceXpModifier = 0;           ///< for a ZELT spent on the market
    FIELDS(dailyQuestCompleteXp, weeklyQuestCompleteXp, purchaseXpModifier, vipXpPurchaseMultiple,
           marketplaceXpModifier)
};
struct AuthoredTrial {
    std::int32_t requiredMatchesPlayed = 0;
    AuthoredReward reward;
    FIELDS(requiredMatchesPlayed, reward)
};
struct AuthoredQuest {
    wire::QuestGroup group{};
    wire::QuestInterval interval{};
    std::int32_t maxCompletion = 0, points = 0;
    FIELDS(group, interval, maxCompletion, points)
};
struct AuthoredAchievement {
    std::string id;
    achievements::AchievementGroup type{};
    achievements::AchievementCategory category{};
    std::int32_t threshold = 0;
    std::vector<AuthoredReward> rewards;
    FIELDS(id, type, category, threshold, rewards)
};
struct AuthoredAd {
    wire::AdClaimRewardType type{};
    AuthoredReward reward;
    FIELDS(type, reward)
};
struct AuthoredDrop {
    std::int32_t weight = 0;
    bool isLucky = false;
    AuthoredReward reward;
    FIELDS(weight, isLucky, reward)
};
struct AuthoredSpoils {    ///< what a match brings to one side; a defeat brings some of it too
    std::int32_t heroXp = 0, seasonXp = 0, points = 0;
    float lootChance = 0;
    FIELDS(heroXp, seasonXp, points, lootChance)
};
struct AuthoredMatch {
    AuthoredSpoils won, lost;
    float restedShare = 1;    ///< of the season's experience, once the matches with more of it are used up
    BigInteger zelt;          ///< for a ranked victory, before what the rank makes of it
    std::vector<AuthoredDrop> loot;
    FIELDS(won, lost, restedShare, zelt, loot)
};
struct AuthoredCode {    ///< in capitals, as the game sends them
    std::string code;
    std::vector<AuthoredReward> rewards;
    std::int64_t until = 0;         ///< seconds since 1970; 0: always
    std::int32_t maxUses = 0;       ///< of all players together; 0: any number
    std::int32_t maxDaysOld = 0;    ///< the account; 0: any age
    FIELDS(code, rewards, until, maxUses, maxDaysOld)
};
struct AuthoredEnergy {
    std::int32_t max = 0;
    float hours = 1;                       ///< until one more is there
    bool daily = false;                    ///< instead of that: all come back at once, at midnight
    std::int32_t amount = 0, price = 0;    ///< of one claim or purchase
    Map<std::string, std::int32_t> costs;
    FIELDS(max, hours, daily, amount, price, costs)
    std::int64_t refreshRate() const { return std::int64_t(hours * 3'600'000); }
};
struct RewardTables {
    std::vector<AuthoredReward> dailyLogin;
    std::int32_t dailyLoginPremiumCost = 0;
    std::vector<AuthoredReward> tutorial;    ///< for who has taken all lessons
    std::vector<AuthoredSeasonLevel> season;
    std::vector<AuthoredVipLevel> vip;
    AuthoredVipConfig vipConfig;
    std::vector<AuthoredTrial> beginnersTrial;
    std::vector<AuthoredQuest> quests;
    std::int32_t dailyQuests = 0, weeklyQuests = 0;
    std::vector<AuthoredAchievement> achievements;
    AuthoredMatch match;
    std::vector<AuthoredAd> ads;
    std::vector<AuthoredCode> codes;
    Map<assets::EnergyType, AuthoredEnergy> energies;
    FIELDS(dailyLogin, dailyLoginPremiumCost, tutorial, season, vip, vipConfig, beginnersTrial, quests, dailyQuests,
           weeklyQuests, achievements, match, ads, codes, energies)
};

/// What a new player gets.
struct Outfit {
    std::vector<wire::PawnType> army;    ///< each led by a hero; the first eight are the core
    std::int32_t spareHeroes = 0, heroLevel = 1;
    std::int32_t premium = 0, runestones = 0;
    std::string zelt = "0", lockedZelt;    ///< of the second chests can be bought, and nothing else
    std::int64_t points = 0;
    Map<items::Rarity, std::int32_t> dust;
    std::int32_t items = 0, gems = 0, pets = 0, chests = 0;
    std::int32_t sockets = 0;    ///< so many of the items have some, with gems beside the loose ones
    bool tradable = false;       ///< what everybody starts with isn't
    items::Rarity bestRarity{};
    items::Level bestLevel{};
    wire::Rank rank{};
    std::int32_t matches = 0, seasonXp = 0, vipXp = 0;
    bool isRival = false;    ///< whose heroes nobody takes for his own: they have other names
    FIELDS(army, spareHeroes, heroLevel, premium, runestones, zelt, lockedZelt, points, dust, items, gems, pets, chests,
           sockets, tradable, bestRarity, bestLevel, rank, matches, seasonXp, vipXp)
};
struct Rival {
    std::string name;
    wire::Rank rank{};
    wire::CommanderType commander{};
    std::string style;    ///< of its army
    FIELDS(name, rank, commander, style)
};
struct PlayerTables {
    Outfit fresh, week, rich;    ///< of somebody new, after a week, and with something of everything
    Map<std::string, std::vector<wire::PawnType>> styles;
    std::vector<std::string> heroNames;    ///< none of them fights in the tutorial for the player
    Map<wire::PawnType, std::vector<std::string>> rivalHeroNames;    ///< a name tells the class, also there
    std::vector<Rival> rivals;
    FIELDS(fresh, week, rich, styles, heroNames, rivalHeroNames, rivals)
};

struct MarketTables {
    std::int32_t open = 0;           ///< offers of the world's own players
    std::vector<float> hoursOpen;    ///< at least and at most, as with the next
    std::vector<float> asked;        ///< in shares of what a thing is worth
    std::int32_t purchasesPerDay = 0;
    float paidAtMost = 0;                               ///< as a share of the worth
    Map<items::Category, float> shares;                 ///< of other things than equipment
    Map<items::Rarity, float> equipment, gems, pets;    ///< the worth in ZELT
    Map<items::Level, float> levels;                    ///< and how it grows
    std::vector<float> qualities;
    FIELDS(open, hoursOpen, asked, purchasesPerDay, paidAtMost, shares, equipment, gems, pets, levels, qualities)
};

struct Shop {
    std::vector<iap::Product> products;
    Map<std::string, std::vector<AuthoredReward>> contents;    ///< by the variant's identifier
    Map<std::string, Map<std::string, std::string>> titles;    ///< likewise, by language: for the checkout page
    std::vector<wire::PurchaseProvider> providers;
    std::vector<wire::Country> countries;
    FIELDS(products, contents, titles, providers, countries)
};

// ---- as the game asks for it -------------------------------------------------------------------------------------
/// All that is authored and never changes while the server runs.
class Catalogue {
public:
    /// Throws with the name of the file that can't be read.
    Catalogue(const std::filesystem::path& content, const std::filesystem::path& assets);

    wire::GetServerConfigurationResponse server;
    wire::GetGameplayConfigurationResponse gameplay;
    wire::GetBattleTowerConfigResponse battleTower;

    std::vector<wire::NakamaItemType> itemTypes;
    const wire::NakamaItemType* find(items::NftType type, items::Level level) const;
    std::vector<heroes::HeroDefinition> heroes;
    const heroes::HeroDefinition& hero(heroes::HeroType type) const;
    const items::ClassNumbers& classOf(wire::PawnType type) const { return _items.classOf(type); }
    float typeBonus = 1;

    std::vector<AuthoredChest> chests;
    AuthoredTradeUp tradeUp;
    BigInteger zeltPerPoint;
    wire::SftBalance promotion;    ///< items for each new rank of its own name, by the chest from which they come
    BigInteger promotionZelt;      ///< locked, and once for each such rank
    RewardTables rewards;
    PlayerTables players;
    Shop shop;
    std::vector<std::string> words;    ///< of seed phrases
    MarketTables market;

private:
    items::ItemTables _items;
    std::unordered_map<items::ItemTypeIdentifier, std::size_t> _byIdentifier;
};

}
