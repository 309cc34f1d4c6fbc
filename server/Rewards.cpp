/*
 * Gives players their rewards and keeps their balances, boosters, energies and claims. grant
 * passes each reward to give, which applies most kinds at once but only adds up dust, premium
 * currency and runestones in the ReceivedReward; grant then books those sums and sends one
 * notification about everything. Balances change through the add functions, which refuse to go
 * below zero, enter the amount in the account's turnover and tell the client. Boosters and
 * energies run on the world's clock and are worked out when they are asked for, so no timer has to
 * touch them.
 */
#include "server/Rewards.h"

#include "engine/base/Guid.h"
#include "protocol/RewardData.h"
#include "server/Catalogue.h"
#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Vip.h"

namespace tindlewick::server {
namespace {

using items::Rarity;

struct FeatureData {
    std::string identifier;
    FIELDS(identifier)
};

// Empty data is allowed and gives a default T, so callers have to supply what its open fields
// mean.
template <class T> T dataOf(const wire::RewardDefinition& reward) {
    return reward.rewardData.empty() ? T{} : fromJson<T>(reward.rewardData);
}

// Companions have no levels.
items::Level firstLevelOf(const World& world, items::NftType type) {
    return world.catalogue().find(type, items::Level::None) ? items::Level::None : items::Level::One;
}

// What the reward leaves open is drawn.
wire::NakamaItem itemFor(World& world, const std::string& userId, const rewards::NFTRewardData& wanted) {
    using enum wire::NFTRewardType;
    auto& random = world.random;
    auto make = [&] {
        // A type that is named outright beats everything else in the data. Without one, pets and
        // gems are drawn from the catalogue below, and all other kinds come from randomItem.
        if (wanted.nftType)
            return newItem(world, userId, *wanted.nftType, firstLevelOf(world, *wanted.nftType), random.range(0, 256));
        if (wanted.rewardType != Pet && wanted.rewardType != Gem)
            return drawnFor(world, userId, {}, [&] {
                return randomItem(world, userId, wanted.rarity.value_or(Rarity::Uncommon), wanted.class_,
                                  wanted.category);
            });
        auto category = wanted.rewardType == Pet ? items::Category::Pets : items::Category::Gems;
        std::vector<const wire::NakamaItemType*> fitting;
        for (auto& type : world.catalogue().itemTypes)
            if (type.category == category && type.level <= items::Level::One
                && type.rarity == wanted.rarity.value_or(type.rarity)
                && (!wanted.gemAttribute || (type.gemData && type.gemData->attribute == *wanted.gemAttribute)))
                fitting.push_back(&type);
        if (fitting.empty()) throw Refusal(wire::ErrorCode::InvalidItem, "There is no such item");
        // The upper end of range is left out, so the index stays within the list. An empty list
        // was refused above.
        auto& type = *fitting[std::size_t(random.range(0, int(fitting.size())))];
        return newItem(world, userId, type.nftType, type.level, random.range(0, 256));
    };
    auto item = make();
    // Without a maximum the item keeps the quality that it was made with. Otherwise both ends are
    // possible, hence the + 1: from 50 to 60 includes 60.
    if (wanted.maxQuality > 0) item.quality = random.range(wanted.minQuality, wanted.maxQuality + 1);
    return item;
}

// One of the same kind waits for the one that runs, or makes it longer.
void addBooster(World& world, Account& account, const wire::BoosterReward& reward) {
    auto now = world.milliseconds();
    // Boosters that are over go first, so the loop below meets only those that run or wait.
    std::erase_if(account.boosters, [&](auto& booster) { return booster.end <= now; });
    auto start = now;
    for (auto& booster : account.boosters) {
        if (booster.type != reward.boosterType) continue;
        start = std::max(start, booster.end);
        if (booster.value != reward.value || booster.end != start) continue;
        booster.end += reward.duration;
        booster.duration += float(reward.duration);
        return;
    }
    account.boosters.push_back({reward.boosterType, float(reward.duration), reward.value,
                                Guid::random(world.random).text(), start, start + reward.duration});
}

// Consumables of one identifier share an entry. If there is one already, only its amount grows,
// and the other fields of the new one are dropped.
void addConsumable(Account& account, wire::Consumable consumable) {
    auto owned = std::ranges::find(account.consumables, consumable.identifier, &wire::Consumable::identifier);
    if (owned == account.consumables.end()) account.consumables.push_back(std::move(consumable));
    else owned->amount += consumable.amount;
}

// How much experience is missing to the level that lies so many levels higher. With levels at 100,
// 200 and 300, an account at 120 that gets 2 levels goes to 200 and then 300, so the answer is
// 180. It needs the catalogue's levels in rising order, and beyond the last one nothing more is
// added.
std::int32_t xpForLevels(const World& world, const Account& account, int levels) {
    auto xp = account.seasonXp;
    // levels is counted down only for levels that aren't reached yet, because && doesn't look at
    // its right side otherwise.
    for (auto& level : world.catalogue().rewards.season)
        if (level.xp > xp && levels-- > 0) xp = level.xp;
    return xp - account.seasonXp;
}

void changeSeasonXp(World& world, const std::string& userId, std::int32_t amount) {
    auto& account = world.accounts.change(userId);
    auto before = std::exchange(account.seasonXp, account.seasonXp + amount);
    // A level counts as passed if it lies above the old value and not above the new one. From 90
    // to 210 passes 100 and 200, and a level that was reached exactly isn't counted again next
    // time.
    auto passed = std::ranges::count_if(world.catalogue().rewards.season,
                                        [&](auto& level) { return level.xp > before && level.xp <= account.seasonXp; });
    count(world, userId, achievements::AchievementGroup::CompleteSeasonPassLevels, std::int32_t(passed));
}

// The dust currencies stand in the order of the rarities, beginning with Uncommon; balanceOf
// counts the same way back. Common has no dust, and addDust refuses it before it gets here.
Currency dustOf(Rarity rarity) { return Currency(int(Currency::DustUncommon) + int(rarity) - int(Rarity::Uncommon)); }

void book(Account& account, Currency currency, const BigInteger& amount) {
    auto& turnover = account.turnover.slot(currency);
    // Both sides grow as positive sums: an amount of -30 adds 30 to what was spent.
    if (amount < BigInteger()) turnover.spent -= amount;
    else turnover.received += amount;
}
void tellBalance(World& world, const std::string& userId, std::string balance) {
    world.notify(userId, wire::NotificationCode::BalanceUpdate, wire::BalanceUpdateNotification{std::move(balance)});
}
// A balance that is told as a 32-bit number never runs over its end.
void changeCounter(World& world, const std::string& userId, std::int32_t& balance, Currency currency,
                   std::int32_t amount, const char* refusal) {
    // The sum is made in 64 bits, so it can't overflow before it is checked, and a refusal leaves
    // the balance as it was.
    if (balance + std::int64_t(amount) < 0) throw Refusal(wire::ErrorCode::Generic, refusal);
    // Only what fits is added, and the same shortened amount is booked, so that turnover and
    // balance agree: 10 below the limit, a gift of 50 counts as 10.
    amount = std::int32_t(std::min<std::int64_t>(amount, INT32_MAX - balance));
    balance += amount;
    book(world.accounts.change(userId), currency, BigInteger(amount));
    tellBalance(world, userId, std::to_string(balance));
}

// Applies one reward and enters it in received. Dust, premium currency and runestones are only
// entered: grant adds their sums after the last reward, so adding them here as well would give
// them twice.
void give(World& world, const std::string& userId, const wire::RewardDefinition& reward, wire::RewardSourceType source,
          const std::string& sourceId, wire::ReceivedReward& received) {
    auto& account = world.accounts.change(userId);
    switch (reward.type) {
    case wire::RewardType::Virtual:
    case wire::RewardType::NFT: {
        bool isVirtual = reward.type == wire::RewardType::Virtual;
        // Each piece is drawn on its own, so an amount of 3 can bring three different items.
        for (int i = 0; i < reward.amount; ++i) {
            auto item = itemFor(world, userId, dataOf<rewards::NFTRewardData>(reward));
            item.nonNft = isVirtual;
            if (isVirtual) received.mintedVirtualItems.push_back(item);
            else received.items.push_back({item.type, item.level, item.quality});
            // The item is moved away here, so its entry in received has to be made before.
            addItems(world, userId, {std::move(item)});
        }
        return;
    }
    case wire::RewardType::Dust:
        // Dust without a rarity is Uncommon, and several rewards of one rarity end up in one sum.
        received.dust.slot(dataOf<rewards::NFTRewardData>(reward).rarity.value_or(Rarity::Uncommon)) += reward.amount;
        return;
    case wire::RewardType::Chest: {
        auto type = dataOf<rewards::NFTRewardData>(reward).nftType.value_or(items::NftType::MiscChestSftBasic);
        // openChests stores the chest and adds its items itself; here it is only entered for the
        // notification.
        received.pendingChests.push_back(openChests(world, userId, type, reward.amount));
        return;
    }
    case wire::RewardType::Booster:
        for (int i = 0; i < reward.amount; ++i) {
            received.boosters.push_back(dataOf<wire::BoosterReward>(reward));
            addBooster(world, account, received.boosters.back());
        }
        return;
    case wire::RewardType::MarketplaceTicket: account.marketTickets += reward.amount; return;
    case wire::RewardType::VipXp: return addVipXp(world, userId, reward.amount, source, sourceId);
    // The bonuses are part of what is returned, so the player is told what he really got.
    case wire::RewardType::SeasonPassXp: received.seasonPassXP += addSeasonXp(world, userId, reward.amount); return;
    case wire::RewardType::SeasonPass: received.seasonPassPremium = account.seasonPremium = true; return;
    case wire::RewardType::SeasonPassLevel: {
        // Whole levels get exactly the experience that they need. They go past addSeasonXp,
        // because its bonuses would carry the player further than the reward says.
        auto xp = xpForLevels(world, account, reward.amount);
        received.seasonPassXP += xp;
        return changeSeasonXp(world, userId, xp);
    }
    case wire::RewardType::UnlockFeature:
        if (auto feature = dataOf<FeatureData>(reward).identifier;
            std::ranges::find(account.unlocked, feature) == account.unlocked.end())
            account.unlocked.push_back(feature);
        return tellBalance(world, userId,
                           std::to_string(account.profile.premiumBalance));    // the profile is read anew
    case wire::RewardType::ArmorySlot:
        received.armorySlots += reward.amount;
        account.extraSupport += reward.amount;
        return;
    case wire::RewardType::PremiumCurrency: received.premiumCurrency += reward.amount; return;
    case wire::RewardType::Runestones: received.runestones += reward.amount; return;
    case wire::RewardType::Energy: {
        auto type = dataOf<wire::Energy>(reward).type;
        received.energies.push_back({type, reward.amount});
        return changeEnergy(world, userId, type, float(reward.amount));
    }
    case wire::RewardType::Consumable: {
        auto consumable = dataOf<wire::Consumable>(reward);
        // The data says how much one reward holds, and an amount that is missing or below 1 counts
        // as 1: 3 in the data and a reward amount of 2 make 6.
        consumable.amount = std::max(consumable.amount, 1) * reward.amount;
        received.consumables.push_back(consumable);
        return addConsumable(account, std::move(consumable));
    }
    case wire::RewardType::None: return;
    }
}

}

// The collected sums are booked once for all rewards, so each of these currencies is told once.
// The notification comes last, when the account already holds everything that it lists.
wire::ReceivedReward grant(World& world, const std::string& userId, const std::vector<wire::RewardDefinition>& rewards,
                           wire::RewardSourceType source, const std::string& sourceId) {
    wire::ReceivedReward received;
    for (auto& reward : rewards) give(world, userId, reward, source, sourceId, received);
    if (!received.dust.empty()) addDust(world, userId, received.dust);
    if (received.premiumCurrency) addPremium(world, userId, received.premiumCurrency);
    if (received.runestones) addRunestones(world, userId, received.runestones);
    world.notify(userId, wire::NotificationCode::RewardReceived,
                 wire::RewardReceivedNotification{source, sourceId, received});
    return received;
}

// Draws the items and gives them at once. The pending chest that stays in the account is a record
// of what came out, finished from the start.
wire::PendingChest openChests(World& world, const std::string& userId, items::NftType type, std::int32_t amount) {
    auto& chests = world.catalogue().chests;
    auto chest = std::ranges::find(chests, type, &AuthoredChest::nftType);
    if (chest == chests.end()) throw Refusal(wire::ErrorCode::InvalidItem, "There is no such chest");
    wire::PendingChest pending{.nftId = chest->collection + "-" + chest->nonce,
                               .transactionId = Guid::random(world.random).text(),
                               .nftType = type,
                               .finished = true,
                               .packageSize = chest->itemAmount};
    // The items of all chests go into one record, so packageSize is that of a single chest, while
    // estimatedItems counts everything.
    for (int i = 0; i < amount; ++i)
        std::ranges::move(chestItems(world, userId, *chest), std::back_inserter(pending.items));
    pending.estimatedItems = std::int32_t(pending.items.size());
    world.accounts.change(userId).pendingChests.push_back(pending);
    addItems(world, userId, pending.items);
    count(world, userId, achievements::AchievementGroup::OpenChests, amount);
    countForQuests(world, userId, "OpenChest", amount);
    return pending;
}

// ---- currencies ----------------------------------------------------------------------------------------------------
void addPremium(World& world, const std::string& userId, std::int32_t amount) {
    changeCounter(world, userId, world.accounts.change(userId).profile.premiumBalance, Currency::PremiumCurrency,
                  amount, "Not enough premium currency");
}
void payPremium(World& world, const std::string& userId, std::int32_t amount) {
    // addPremium gets the negated amount, so a negative price would pay the player instead.
    if (amount < 0) throw Refusal(wire::ErrorCode::Generic, "There is no such price");
    addPremium(world, userId, -amount);
}
void addRunestones(World& world, const std::string& userId, std::int32_t amount) {
    changeCounter(world, userId, world.accounts.change(userId).profile.runestoneBalance, Currency::Runestones, amount,
                  "Not enough runestones");
}
void addZelt(World& world, const std::string& userId, const BigInteger& amount) {
    auto& account = world.accounts.change(userId);
    auto& balance = account.profile.tokenBalance;
    if (balance + amount < BigInteger()) throw Refusal(wire::ErrorCode::Generic, "Not enough ZELT");
    balance += amount;
    book(account, Currency::ZELT, amount);
    tellBalance(world, userId, balance.text());
}
// Locked tokens are kept as one balance with a fixed collection and nonce, apart from
// tokenBalance.
void addLockedZelt(World& world, const std::string& userId, const BigInteger& amount) {
    changeBalance(world.accounts.change(userId).profile.lockedBalance, "ZELT-LOCKED", "1", amount);
    addZelt(world, userId, {});    // the total has changed
}
void addPoints(World& world, const std::string& userId, std::int64_t amount) {
    auto& account = world.accounts.change(userId);
    auto& balance = account.profile.pointBalance;
    if (balance + amount < 0) throw Refusal(wire::ErrorCode::Generic, "Not enough points");
    balance += amount;
    book(account, Currency::Points, BigInteger(amount));
    tellBalance(world, userId, std::to_string(balance));
}
void addDust(World& world, const std::string& userId, const Map<Rarity, std::int32_t>& dust) {
    auto& account = world.accounts.change(userId);
    wire::DustUpdateNotification update;
    for (auto& [rarity, amount] : dust) {
        if (rarity == Rarity::Common) throw Refusal(wire::ErrorCode::Generic, "There is no such dust");
        auto& has = account.dust.slot(rarity);
        if (has + amount < 0) throw Refusal(wire::ErrorCode::Generic, "Not enough dust");
        has += amount;
        book(account, dustOf(rarity), BigInteger(amount));
    }
    // The client gets the whole stock of dust and not just what changed, so it can replace its own
    // numbers.
    for (auto& [rarity, amount] : account.dust) update.dust.set(rarity, BigInteger(amount));
    world.notify(userId, wire::NotificationCode::DustUpdate, update);
}

// Rounds to the places that the client displays, halves upwards. With 4 places of which 2 are
// shown, least is 100: 12350 becomes 12400 and 12349 becomes 12300. If all places are shown, least
// is 1 and the amount stays as it is.
BigInteger asSeen(const World& world, const BigInteger& zelt) {
    auto& server = world.catalogue().server;
    BigInteger least(1);
    for (int places = server.tokenDecimalPlacesDisplay; places < server.tokenDecimalPlaces; ++places)
        least = least * BigInteger(10);
    return (zelt + least / BigInteger(2)) / least * least;
}
// Counts the characters in decimal, so the largest amount that fits is 10^40 - 1.
bool fitsAPurse(const BigInteger& amount) { return amount.text().size() <= 40; }

BigInteger claimableZelt(const World& world, const Account& account) {
    BigInteger total;
    for (auto& [match, tokens] : account.unclaimedZelt) total += tokens;
    // The share becomes a whole number of percent, so that the tokens can be reckoned in integers:
    // 0.25 becomes 25, and 1000 unclaimed tokens give 1000 * 25 / 100 = 250. Multiplying comes
    // first, or small totals would be lost in the division. Only this part is rounded by asSeen;
    // what is owed is added as it stands.
    const BigInteger share(std::int64_t(world.catalogue().server.lateTokenShare * 100));
    return account.owedZelt + asSeen(world, total * share / BigInteger(100));
}
BigInteger balanceOf(const Account& account, Currency currency) {
    auto& profile = account.profile;
    switch (currency) {
    case Currency::ZELT: return profile.tokenBalance;
    case Currency::PremiumCurrency: return profile.premiumBalance;
    case Currency::Runestones: return profile.runestoneBalance;
    case Currency::Points: return profile.pointBalance;
    // What remains is dust, found by undoing the step of dustOf. A rarity that the account never
    // had is 0.
    default: {
        auto* dust = account.dust.find(Rarity(int(currency) - int(Currency::DustUncommon) + int(Rarity::Uncommon)));
        return dust ? *dust : 0;
    }
    }
}
// Starts the turnover afresh from the balances held now, for every declared currency, so that book
// goes on from there.
void openBooks(Account& account) {
    account.turnover.clear();
    for (auto& currency : enumeratorsOf<Currency>().declared)
        account.turnover.set(Currency(currency.value), {balanceOf(account, Currency(currency.value)), {}});
}

void addItems(World& world, const std::string& userId, std::vector<wire::NakamaItem> items) {
    exchange(world, userId, {}, {std::move(items)});
}

// The bonus is a fraction, 0.2 for a fifth more. Boosters that still wait are passed over, and the
// end isn't part of the time, so one that starts when another ends takes over without both
// counting. The first that runs decides.
float boosterBonus(const World& world, const Account& account, wire::BoosterType type) {
    auto now = world.milliseconds();
    for (auto& booster : account.boosters)
        if (booster.type == type && booster.start <= now && booster.end > now) return booster.value;
    return 0;
}
std::int32_t addSeasonXp(World& world, const std::string& userId, std::int32_t amount) {
    auto& account = world.account(userId);
    // The VIP bonus comes in percent and is brought to the booster's scale; the two are added and
    // not multiplied. A booster of 0.5 and 25 percent make 0.75, so 100 becomes 175.
    auto bonus = boosterBonus(world, account, wire::BoosterType::SeasonPassXp)
                 + float(vipBonus(world, account, wire::VipFeatureType::SeasonpassXPRewardBonus)) / 100;
    amount += std::int32_t(float(amount) * bonus);
    changeSeasonXp(world, userId, amount);
    return amount;
}

// Can be called at any time: it does nothing until the player has called and has enough points,
// and nothing after the pet was given. The points are only looked at, not taken.
void bringDoz(World& world, const std::string& userId) {
    const std::string name = "doz";
    auto& account = world.account(userId);
    auto* hasCalled = account.profile.userValues.bools.find(wire::CLAIMED_DOZ);
    if (!hasCalled || !*hasCalled || isClaimed(account, name)) return;
    if (account.profile.pointBalance < wire::POINTS_FOR_DOZ) return;
    claimOnce(world, userId, name);
    rewards::NFTRewardData doz;
    doz.nftType = items::NftType::PetDoz;
    grant(world, userId, {{wire::RewardType::NFT, 1, toJson(doz)}}, wire::RewardSourceType::Achievements, name);
}

// ---- energies ------------------------------------------------------------------------------------------------------
// One that is newer than the account is full.
EnergyState energyState(const World& world, const Account& account, assets::EnergyType type) {
    if (auto* known = account.energies.find(type)) return *known;
    auto* table = world.catalogue().rewards.energies.find(type);
    return {table ? float(table->max) : 0, world.milliseconds()};
}
// Works out the energy from the last stored amount and its time, without storing anything. An
// energy that the catalogue doesn't know is 0.
float energyNow(const World& world, const Account& account, assets::EnergyType type) {
    auto* table = world.catalogue().rewards.energies.find(type);
    if (!table) return 0;
    auto state = energyState(world, account, type);
    if (state.amount >= float(table->max)) return state.amount;    // what was bought stays above
    // A daily energy is full again once the day has changed since it was stored, and doesn't grow
    // in between.
    if (table->daily) return state.at / 86'400'000 < world.day() ? float(table->max) : state.amount;
    // refreshRate is the milliseconds for one point. With 2 stored and a rate of 600'000,
    // 1'500'000 ms later 2.5 have grown, which makes 4.5. A stored time that lies ahead of the
    // clock grows nothing.
    auto grown = float(double(world.milliseconds() - state.at) / double(table->refreshRate()));
    return std::min(state.amount + std::max(grown, 0.f), float(table->max));
}
void changeEnergy(World& world, const std::string& userId, assets::EnergyType type, float difference) {
    // It starts from what has grown until now and not from the stored amount. Since the time is
    // set anew below, that growth would be lost otherwise, fractions included.
    float amount = energyNow(world, world.account(userId), type) + difference;
    if (amount < 0) throw Refusal(wire::ErrorCode::Generic, "Not enough energy");
    world.accounts.change(userId).energies.set(type, {amount, world.milliseconds()});
}

bool isClaimed(const Account& account, const std::string& name) { return account.claimed.contains(name); }
// Throws if the name was claimed before. Calling it ahead of the gift, as bringDoz does, means
// that a refusal gives nothing.
void claimOnce(World& world, const std::string& userId, const std::string& name) {
    auto& account = world.accounts.change(userId);
    if (isClaimed(account, name)) throw Refusal(wire::ErrorCode::Generic, "This reward was claimed already");
    account.claimed.set(name, world.milliseconds());
}

}
