#include "server/Rewards.h"

#include "engine/base/Guid.h"
#include "server/Catalogue.h"
#include "server/Items.h"
#include "server/NewPlayers.h"

namespace tindlewick::server {
namespace {

using items::Rarity;

struct RewardData {
    std::optional<Rarity> rarity;
    std::optional<items::Category> slot;
    std::optional<wire::PawnType> class_;
    std::optional<items::NftType> nftType;
    std::string nonce, type;
    std::int64_t duration = 0;
    float value = 0;
    FIELDS(rarity, slot, class_, nftType, nonce, type, duration, value)
};

template <class E> E named(const std::string& name) {
    auto* one = enumeratorsOf<E>().find(name);
    return one ? E(one->value) : E{};
}

void addChests(World& world, const std::string& userId, items::NftType type, std::int32_t amount,
               wire::ReceivedReward& received) {
    auto& catalogue = world.catalogue();
    for (auto& chest : catalogue.chests) {
        if (chest.nftType != type) continue;
        wire::PendingChest pending{
            .transactionId = Guid::random(world.random).text(), .nftType = type, .finished = true};
        for (int i = 0; i < amount; ++i)
            std::ranges::move(chestItems(world, userId, chest), std::back_inserter(pending.items));
        pending.estimatedItems = std::int32_t(pending.items.size());
        pending.packageSize = chest.itemAmount;
        world.accounts.change(userId).pendingChests.push_back(pending);
        addItems(world, userId, pending.items);
        received.pendingChests.push_back(std::move(pending));
    }
}

void give(World& world, const std::string& userId, const wire::RewardDefinition& reward,
          wire::ReceivedReward& received) {
    auto data = reward.rewardData.empty() ? RewardData() : fromJson<RewardData>(reward.rewardData);
    auto& account = world.accounts.change(userId);
    switch (reward.type) {
    case wire::RewardType::Virtual:
    case wire::RewardType::NFT:
        for (int i = 0; i < reward.amount; ++i) {
            received.mintedVirtualItems.push_back(
                data.nftType
                    ? newItem(world, userId, *data.nftType, items::Level::One, world.random.range(0, 256))
                    : randomItem(world, userId, data.rarity.value_or(Rarity::Uncommon), data.class_, data.slot));
            received.mintedVirtualItems.back().nonNft = reward.type == wire::RewardType::Virtual;
        }
        return;
    case wire::RewardType::Dust: received.dust.slot(data.rarity.value_or(Rarity::Uncommon)) += reward.amount; return;
    case wire::RewardType::Chest:
        return addChests(world, userId, data.nftType.value_or(items::NftType::MiscChestSftBasic), reward.amount,
                         received);
    case wire::RewardType::Booster: {
        auto type = named<wire::BoosterType>(data.type);
        auto start = world.milliseconds();
        received.boosters.push_back({type, data.duration, data.value});
        account.boosters.push_back(
            {type, float(data.duration), data.value, Guid::random(world.random).text(), start, start + data.duration});
        return;
    }
    case wire::RewardType::VipXp: account.vipXp += reward.amount; return;
    case wire::RewardType::SeasonPassXp: received.seasonPassXP += reward.amount; return;
    case wire::RewardType::SeasonPass: received.seasonPassPremium = account.seasonPremium = true; return;
    case wire::RewardType::PremiumCurrency: received.premiumCurrency += reward.amount; return;
    case wire::RewardType::Runestones:
        received.runestones += reward.amount;
        account.profile.runestoneBalance += reward.amount;
        return;
    case wire::RewardType::Energy: {
        auto type = named<assets::EnergyType>(data.type);
        received.energies.push_back({type, reward.amount});
        return changeEnergy(world, userId, type, float(reward.amount));
    }
    default: return;
    }
}

}

wire::ReceivedReward grant(World& world, const std::string& userId, const std::vector<wire::RewardDefinition>& rewards,
                           wire::RewardSourceType source, const std::string& sourceId) {
    wire::ReceivedReward received;
    for (auto& reward : rewards) give(world, userId, reward, received);
    if (!received.mintedVirtualItems.empty()) addItems(world, userId, received.mintedVirtualItems);
    if (!received.dust.empty()) addDust(world, userId, received.dust);
    if (received.premiumCurrency) addPremium(world, userId, received.premiumCurrency);
    if (received.seasonPassXP) addSeasonXp(world, userId, received.seasonPassXP);
    world.notify(userId, wire::NotificationCode::RewardReceived,
                 wire::RewardReceivedNotification{source, sourceId, received});
    return received;
}

void addPremium(World& world, const std::string& userId, std::int32_t amount) {
    auto& balance = world.accounts.change(userId).profile.premiumBalance;
    balance += amount;
    world.notify(userId, wire::NotificationCode::BalanceUpdate,
                 wire::BalanceUpdateNotification{std::to_string(balance)});
}
void payPremium(World& world, const std::string& userId, std::int32_t amount) {
    if (amount < 0 || world.account(userId).profile.premiumBalance < amount)
        throw Refusal(wire::ErrorCode::Generic, "Not enough premium currency");
    addPremium(world, userId, -amount);
}
void addZelt(World& world, const std::string& userId, const BigInteger& amount) {
    auto& profile = world.accounts.change(userId).profile;
    if (profile.tokenBalance + amount < BigInteger()) throw Refusal(wire::ErrorCode::Generic, "Not enough ZELT");
    profile.tokenBalance += amount;
    world.notify(userId, wire::NotificationCode::BalanceUpdate,
                 wire::BalanceUpdateNotification{profile.tokenBalance.text()});
}

void addDust(World& world, const std::string& userId, const Map<Rarity, std::int32_t>& dust) {
    auto& account = world.accounts.change(userId);
    wire::DustUpdateNotification update;
    for (auto& [rarity, amount] : dust) {
        auto& has = account.dust.slot(rarity);
        if (has + amount < 0) throw Refusal(wire::ErrorCode::Generic, "Not enough dust");
        has += amount;
    }
    for (auto& [rarity, amount] : account.dust) update.dust.set(rarity, BigInteger(amount));
    world.notify(userId, wire::NotificationCode::DustUpdate, update);
}

void addItems(World& world, const std::string& userId, std::vector<wire::NakamaItem> items) {
    exchange(world, userId, {}, {std::move(items)});
}

void addSeasonXp(World& world, const std::string& userId, std::int32_t amount) {
    auto& account = world.accounts.change(userId);
    for (auto& booster : account.boosters)
        if (booster.type == wire::BoosterType::SeasonPassXp && booster.end > world.milliseconds())
            amount += std::int32_t(float(amount) * booster.value);
    account.seasonXp += amount;
}

// One that is newer than the account is full.
EnergyState energyState(const World& world, const Account& account, assets::EnergyType type) {
    if (auto* known = account.energies.find(type)) return *known;
    auto* table = world.catalogue().rewards.energies.find(type);
    return {table ? float(table->max) : 0, world.milliseconds()};
}
float energyNow(const World& world, const Account& account, assets::EnergyType type) {
    auto* table = world.catalogue().rewards.energies.find(type);
    if (!table) return 0;
    auto state = energyState(world, account, type);
    if (state.amount >= float(table->max)) return state.amount;    // what was bought stays above
    auto grown = float(double(world.milliseconds() - state.at) / double(table->refreshRate()));
    return std::min(state.amount + std::max(grown, 0.f), float(table->max));
}
void changeEnergy(World& world, const std::string& userId, assets::EnergyType type, float difference) {
    float amount = energyNow(world, world.account(userId), type) + difference;
    if (amount < 0) throw Refusal(wire::ErrorCode::Generic, "Not enough energy");
    world.accounts.change(userId).energies.set(type, {amount, world.milliseconds()});
}

void count(World& world, const std::string& userId, achievements::AchievementGroup what, std::int32_t amount) {
    if (amount <= 0) return;
    auto& counted = world.accounts.change(userId).counts.slot(what);
    auto before = std::exchange(counted, counted + amount);
    for (auto& achievement : world.catalogue().rewards.achievements)
        if (achievement.type == what && before < achievement.threshold)
            world.notify(userId, wire::NotificationCode::AchievementProgress,
                         wire::AchievementProgressNotification{what, achievement.id, before, before + amount,
                                                               before + amount >= achievement.threshold});
}

void renewQuests(World& world, const std::string& userId) {
    auto today = world.day();
    if (world.account(userId).questDay == today) return;
    auto& account = world.accounts.change(userId);
    account.questDay = today;
    std::erase_if(account.quests, [&](auto& quest) { return quest.timeLimit <= world.seconds(); });

    auto& tables = world.catalogue().rewards;
    auto fill = [&](wire::QuestInterval interval, int wanted, std::int64_t end) {
        auto has = int(std::ranges::count(account.quests, interval, &wire::NakamaQuest::interval));
        std::vector<const AuthoredQuest*> open;
        for (auto& quest : tables.quests)
            if (quest.interval == interval
                && std::ranges::find(account.quests, quest.group, &wire::NakamaQuest::group) == account.quests.end())
                open.push_back(&quest);
        for (; has < wanted && !open.empty(); ++has) {
            auto chosen = open.begin() + world.random.range(0, int(open.size()));
            account.quests.push_back(newQuest(world, **chosen, end));
            open.erase(chosen);
        }
    };
    fill(wire::QuestInterval::Daily, tables.dailyQuests, (today + 1) * 86400);
    fill(wire::QuestInterval::Weekly, tables.weeklyQuests, (today / 7 + 1) * 7 * 86400);
}
wire::NakamaQuest newQuest(World& world, const AuthoredQuest& quest, std::int64_t end) {
    return {.type = quest.interval == wire::QuestInterval::Daily ? wire::QuestType::LeaderboardDaily
                                                                 : wire::QuestType::LeaderboardWeekly,
            .interval = quest.interval,
            .id = Guid::random(world.random).text(),
            .maxCompletion = quest.maxCompletion,
            .timeLimit = end,
            .points = quest.points,
            .group = quest.group};
}
void countForQuests(World& world, const std::string& userId, const std::string& what, std::int32_t amount) {
    renewQuests(world, userId);
    for (auto& quest : world.accounts.change(userId).quests) {
        auto name = enumeratorsOf<wire::QuestGroup>().name(std::int64_t(quest.group));
        if (name == what + "Daily" || name == what + "Weekly")
            quest.completion = std::min(quest.completion + amount, quest.maxCompletion);
    }
}

bool isClaimed(const Account& account, const std::string& name) { return account.claimed.contains(name); }
void claimOnce(World& world, const std::string& userId, const std::string& name) {
    auto& account = world.accounts.change(userId);
    if (isClaimed(account, name)) throw Refusal(wire::ErrorCode::Generic, "This reward was claimed already");
    account.claimed.set(name, world.milliseconds());
}

}
