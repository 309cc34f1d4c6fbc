/*
 * Holds the messages about a player's assets: the asset itself, with optional metadata for
 * energies, consumables and currencies, and the requests and responses for reading, using, buying
 * and claiming them, ads included. The structs carry data only and check nothing. FIELDS lists
 * what is carried, under the name in `as` where there is one. Enums marked `byName` go by their
 * member's name, so renaming a member changes the messages.
 */
#pragma once

#include "protocol/Rewards.h"

// What a player has that is no item: currencies, consumables, energies.
namespace tindlewick::assets {

struct EnergyMetadata {
    EnergyType energyType{};
    std::int64_t refreshRateInMs = 0;    ///< for one unit
    std::int32_t max = 0;
    std::int64_t lastRefresh = 0;    ///< milliseconds since 1970
    // A snapshot that belongs to lastRefresh, not the energy of this moment. Being a float, it can
    // hold a part of a unit.
    float energyAtRefresh = 0;
    Map<std::string, std::int32_t> costs;    ///< by what it is spent for: "ranked"
    FIELDS((energyType, as("type", byName)), refreshRateInMs, (max, as("Max")), lastRefresh, energyAtRefresh, costs)
};
struct ConsumableMetadata {
    std::vector<wire::RewardDefinition> rewards;
    FIELDS(rewards)
};
struct CurrencyMetadata {
    std::int32_t decimals = 0, displayDecimals = 0;
    // Text keeps every digit, while the float amount of the asset holds whole numbers exactly only
    // up to 16,777,216.
    std::string rawAmount;
    FIELDS(decimals, displayDecimals, rawAmount)
};

struct NakamaAsset {
    std::string identifier;
    AssetType type{};
    AssetCategory category{};
    float amount = 0;
    // Each of the three may be absent, so test it before reading, whatever the category says.
    std::optional<EnergyMetadata> energyMetadata;
    std::optional<ConsumableMetadata> consumableMetadata;
    std::optional<CurrencyMetadata> currencyMetadata;
    bool useAbstractPrice = false;
    FIELDS(identifier, type, category, amount, energyMetadata, consumableMetadata, currencyMetadata,
           (useAbstractPrice, as("UseAbstractPrice")))
};

}

namespace tindlewick::wire {

ENUM(AdClaimRewardType, std::int32_t, None = 0, ShopSoulbound, DailyBooster)
ENUM(ClaimableEnergyType, std::int32_t, None = 0, Free, Ad, Other)
ENUM(DateTimeUnit, std::int32_t, Year = 0, Quarter, Month, Week, Day, Hour, Minute, Second, Millisecond)

struct AssetsReadAllResponse {
    std::vector<assets::NakamaAsset> assets;
    // The capital letter belongs to the name, as in "Max" and "UseAbstractPrice" above.
    FIELDS((assets, as("Assets")))
};

struct AssetsUseConsumableRequest {
    std::string id, amount;    ///< a number, as text
    FIELDS(id, amount)
};
struct AssetsClaimEnergyRequest {
    assets::EnergyType type{};
    std::string id;
    FIELDS((type, byName), id)
};
struct AssetsBuyEnergyRequest {
    assets::EnergyType type{};
    std::int32_t amount = 0, price = 0;
    FIELDS((type, byName), amount, price)
};
struct EnergyInfoRequest {
    assets::EnergyType type{};
    FIELDS((type, byName))
};

struct ClaimableEnergy {
    std::string id;
    std::int32_t amount = 0;
    // DateTimeUnit has no None: a time frame that was never set reads as Year.
    DateTimeUnit timeFrame{};    ///< in which it can be claimed once
    std::string time;
    ClaimableEnergyType type{};
    std::int64_t nextReset = 0;
    FIELDS(id, amount, (timeFrame, as("timeframe", byName)), time, (type, byName), nextReset)
};
using ClaimedEnergy = ClaimableEnergy;
struct PriceConfig {
    std::int32_t energyAmount = 0, basePrice = 0;    ///< the first: for one purchase
    DateTimeUnit timeFrame{};
    std::vector<std::int32_t> explicitPrices;
    std::int32_t maxPurchasesPerTimeframe = 0;
    std::int64_t nextReset = 0;
    FIELDS(energyAmount, basePrice, (timeFrame, as("timeframe", byName)), explicitPrices, maxPurchasesPerTimeframe,
           nextReset)
};
struct CalculatedEnergy {
    // Narrower than the 64 bits of refreshRateInMs in EnergyMetadata, so a large rate doesn't fit
    // when copied over.
    std::int32_t refreshRate = 0, max = 0;
    float current = 0;
    std::int64_t lastRefresh = 0;
    float energyAtRefresh = 0;
    std::int32_t boughtEnergy = 0;    ///< purchases in this time frame
    FIELDS(refreshRate, max, current, lastRefresh, energyAtRefresh, boughtEnergy)
};
struct EnergyInfoResponse {
    // Both lists have the same element type, as ClaimedEnergy is only an alias. The compiler won't
    // notice if they are swapped.
    std::vector<ClaimedEnergy> claimedEnergy;
    std::vector<ClaimableEnergy> claimableEnergy;
    std::optional<PriceConfig> priceConfig;    ///< none when it isn't for sale
    std::int32_t price = 0;                    ///< in premium currency
    CalculatedEnergy calculatedEnergy;
    FIELDS(claimedEnergy, claimableEnergy, priceConfig, price, calculatedEnergy)
};

struct AdRewardDefinition {
    AdClaimRewardType type{};
    // Definitions nest: an entry can hold further entries of its own type, each with its own time
    // frame, claim state and claimed rewards. A reader that needs them all has to descend.
    std::vector<AdRewardDefinition> rewards;
    DateTimeUnit timeFrame{};
    RewardClaimState claimable{};
    // Absent as long as there is no reward to report, which differs from a reward that is empty.
    std::optional<ReceivedReward> claimedRewards;
    std::int64_t time = 0, nextReset = 0;
    FIELDS((type, byName), rewards, (timeFrame, byName), (claimable, byName), claimedRewards, time, nextReset)
};
struct AdGetRewardsResponse {
    Map<AdClaimRewardType, AdRewardDefinition> adRewards;
    FIELDS((adRewards, as("ads")))
};
struct AdClaimExtraLootdropResponse {
    ReceivedReward rewards;
    FIELDS(rewards)
};
struct AdClaimRewardRequest {
    AdClaimRewardType identifier{};
    FIELDS((identifier, byName))
};
struct AddEnergyInfoResponse {
    assets::NakamaAsset dailyEnergy;
    FIELDS((dailyEnergy, as("DailyEnergy")))
};

}
