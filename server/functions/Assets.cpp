/*
 * Lists what a player has as assets of one form, and lets them use consumables and claim or buy
 * energy. Claims and purchases have no counter: each leaves a name with the day in it on the
 * account, so the next day opens them again without any clearing. Whatever a request gives goes
 * through grant(), after the request has been checked and its price or claim dealt with.
 */
#include "engine/base/Enums.h"
#include "server/Functions.h"

#include <charconv>

namespace tindlewick::server {
namespace {

using assets::AssetCategory, assets::AssetType, assets::EnergyType;
using wire::ErrorCode;

constexpr int purchasesPerDay = 5;
// The text is both the id that the client sends and a part of the claim's name, so changing it
// would reopen claims already made today.
constexpr std::pair<std::string_view, wire::ClaimableEnergyType> claims[] = {
    {"free", wire::ClaimableEnergyType::Free}, {"ad", wire::ClaimableEnergyType::Ad}};    // each once a day

AssetType assetOf(EnergyType type) {
    switch (type) {
    case EnergyType::BattleTowerAttempt: return AssetType::BattleTowerAttempts;
    case EnergyType::BattleTowerReroll: return AssetType::BattleTowerRerolls;
    case EnergyType::CashGames: return AssetType::Cashgames;
    case EnergyType::XpGames: return AssetType::XPGames;
    // Any type without a case of its own is shown as stamina, including one that is added later.
    default: return AssetType::Stamina;
    }
}

const AuthoredEnergy& tableOf(Call& call, EnergyType type) {
    // The type comes from the request, so it may have no table.
    auto* table = call.catalogue().rewards.energies.find(type);
    if (!table) throw Refusal(ErrorCode::Generic, "There is no such energy");
    return *table;
}

wire::AssetsReadAllResponse AssetsReadAll(Call& call, const Nothing&) {
    wire::AssetsReadAllResponse answer;
    auto& profile = call.me().profile;
    auto currency = [&](AssetType type, const BigInteger& raw, int decimals) {
        // A raw 12345 with 2 decimals becomes 123.45. The float may round large balances, so the
        // exact raw number goes along as text.
        float amount = float(raw.approximate() / std::pow(10, decimals));
        answer.assets.push_back({.identifier = std::string(nameOf(type)),
                                 .type = type,
                                 .category = AssetCategory::Currency,
                                 .amount = amount,
                                 .currencyMetadata = assets::CurrencyMetadata{decimals, decimals ? 2 : 0, raw.text()}});
    };
    currency(AssetType::PremiumCurrency, BigInteger(profile.premiumBalance), 0);
    currency(AssetType::Runestones, BigInteger(profile.runestoneBalance), 0);
    currency(AssetType::ZELT, profile.tokenBalance, call.catalogue().server.tokenDecimalPlaces);
    auto consumable = [&](AssetType type, std::string identifier, std::int32_t amount,
                          std::vector<wire::RewardDefinition> rewards = {}) {
        answer.assets.push_back({.identifier = std::move(identifier),
                                 .type = type,
                                 .category = AssetCategory::Consumable,
                                 .amount = float(amount),
                                 .consumableMetadata = assets::ConsumableMetadata{std::move(rewards)}});
    };
    for (auto& [rarity, amount] : call.me().dust) {
        // Counts on both enums listing the rarities in the same order without gaps: one step above
        // Uncommon is one step above DustUncommon.
        auto type = AssetType(int(AssetType::DustUncommon) + int(rarity) - int(items::Rarity::Uncommon));
        consumable(type, std::string(nameOf(type)), amount);
    }
    for (auto& booster : call.me().boosters)
        if (booster.end > call.world.milliseconds())
            consumable(booster.type == wire::BoosterType::ZELT ? AssetType::ZELTBooster : AssetType::XPBooster,
                       booster.id, 1);
    for (auto& owned : call.me().consumables) consumable(owned.type, owned.identifier, owned.amount, owned.rewards);
    // Goes by the catalogue and not by the account, so an energy the player has never touched is
    // listed too.
    for (auto& [type, table] : call.catalogue().rewards.energies) {
        auto state = energyState(call.world, call.me(), type);
        auto now = energyNow(call.world, call.me(), type);
        answer.assets.push_back({.identifier = std::string(nameOf(type)),
                                 .type = assetOf(type),
                                 .category = AssetCategory::Energy,
                                 .amount = now,
                                 .energyMetadata = assets::EnergyMetadata{type, table.refreshRate(), table.max,
                                                                          state.at, state.amount, table.costs}});
        if (!table.daily) continue;
        // At 18:00 UTC the refresh time becomes six hours, or 21,600,000 ms, counted from now.
        auto& daily = *answer.assets.back().energyMetadata;    // the next one is there at midnight, and no part before
        daily.lastRefresh = call.world.milliseconds(), daily.energyAtRefresh = now;
        daily.refreshRateInMs = (call.world.day() + 1) * 86'400'000 - daily.lastRefresh;
    }
    return answer;
}

std::string claimName(Call& call, EnergyType type, std::string_view kind, int number = 0) {
    // Type 1, "bought", number 2 on day 20000 give "energy-1-bought-2-20000". The day at the end
    // is what makes the claim new each day, and the number tells several purchases of one day
    // apart.
    return fmt::format("energy-{}-{}-{}-{}", int(type), kind, number, call.world.day());
}
int boughtToday(Call& call, EnergyType type) {
    int bought = 0;
    while (bought < purchasesPerDay && isClaimed(call.me(), claimName(call, type, "bought", bought))) ++bought;
    return bought;
}

wire::EnergyInfoResponse AssetsGetEnergyInfo(Call& call, const wire::EnergyInfoRequest& request) {
    auto& table = tableOf(call, request.type);
    // The next midnight in UTC, when the day in the claim names changes.
    auto reset = (call.world.day() + 1) * 86'400'000;
    wire::EnergyInfoResponse answer{.price = table.price};
    for (auto& [id, kind] : claims) {
        // Must build the name just as AssetsClaimEnergy() does, or a claim already made would be
        // offered again.
        bool isTaken = isClaimed(call.me(), claimName(call, request.type, id));
        (isTaken ? answer.claimedEnergy : answer.claimableEnergy)
            .push_back({std::string(id), table.amount, wire::DateTimeUnit::Day, "", kind, reset});
    }
    answer.priceConfig =
        wire::PriceConfig{table.amount, table.price, wire::DateTimeUnit::Day, {}, purchasesPerDay, reset};
    auto state = energyState(call.world, call.me(), request.type);
    answer.calculatedEnergy = {std::int32_t(table.refreshRate()),
                               table.max,
                               energyNow(call.world, call.me(), request.type),
                               state.at,
                               state.amount,
                               boughtToday(call, request.type)};
    return answer;
}
void AssetsUseConsumable(Call& call, const wire::AssetsUseConsumableRequest& request) {
    auto& owned = call.changeMe().consumables;
    auto used = std::ranges::find(owned, request.id, &wire::Consumable::identifier);
    // Zero matters here: for an empty text or a number too large for an int, from_chars leaves it
    // as it is, and the check for less than 1 refuses. Text after the number, as in "3x", is
    // caught by the end pointer.
    int amount = 0;
    auto end = request.amount.data() + request.amount.size();
    if (std::from_chars(request.amount.data(), end, amount).ptr != end || amount < 1 || used == owned.end()
        || used->amount < amount)
        throw Refusal(ErrorCode::Generic, "You don't have that many");
    std::vector<wire::RewardDefinition> rewards;
    // Copied out before the entry may be erased, which ends the iterator. Three uses of something
    // with two rewards give six.
    for (int i = 0; i < amount; ++i) rewards.insert(rewards.end(), used->rewards.begin(), used->rewards.end());
    used->amount -= amount;
    // A used-up entry goes at once, so it isn't listed with an amount of 0.
    if (!used->amount) owned.erase(used);
    grant(call.world, call.userId, rewards, wire::RewardSourceType::Consumable, request.id);
}
void giveEnergy(Call& call, EnergyType type, std::int32_t amount, wire::RewardSourceType source) {
    // Doubled braces stand for single ones in the format: type 2 gives {"type":2}.
    auto data = fmt::format(R"({{"type":{}}})", int(type));
    grant(call.world, call.userId, {{wire::RewardType::Energy, amount, data}}, source);
}
void AssetsClaimEnergy(Call& call, const wire::AssetsClaimEnergyRequest& request) {
    auto& table = tableOf(call, request.type);
    // Without this check any made-up id would form an unused claim name and bring energy, and
    // "bought" would use up a purchase.
    if (std::ranges::none_of(claims, [&](auto& claim) { return claim.first == request.id; }))
        throw Refusal(ErrorCode::Generic, "There is no such claim");
    claimOnce(call.world, call.userId, claimName(call, request.type, request.id));
    giveEnergy(call, request.type, table.amount, wire::RewardSourceType::EnergyClaim);
}
void AssetsBuyEnergy(Call& call, const wire::AssetsBuyEnergyRequest& request) {
    auto& table = tableOf(call, request.type);
    int bought = boughtToday(call, request.type);
    // After 3 purchases today, up to 2 more are accepted. Checking the amount first also keeps the
    // product in the next check small.
    if (request.amount < 1 || request.amount > purchasesPerDay - bought)
        throw Refusal(ErrorCode::Generic, "Sold out until tomorrow");
    // The client sends the total it has shown: at 50 each, two must come with 100.
    if (request.price != table.price * request.amount) throw Refusal(ErrorCode::Generic, "The price has changed");
    // Payment comes before the claims, so if it throws, no purchase of the day is used up.
    payPremium(call.world, call.userId, request.price);
    for (int i = 0; i < request.amount; ++i)
        claimOnce(call.world, call.userId, claimName(call, request.type, "bought", bought + i));
    giveEnergy(call, request.type, table.amount * request.amount, wire::RewardSourceType::EnergyBuy);
}

}

// Ties each request code to its handler; the handlers are local to this file, so they are reached
// through these entries.
void Functions::addAssets() {
    add(Code::AssetsReadAll, AssetsReadAll);
    add(Code::AssetsGetEnergyInfo, AssetsGetEnergyInfo);
    add(Code::AssetsUseConsumable, AssetsUseConsumable);
    add(Code::AssetsClaimEnergy, AssetsClaimEnergy);
    add(Code::AssetsBuyEnergy, AssetsBuyEnergy);
}

}
