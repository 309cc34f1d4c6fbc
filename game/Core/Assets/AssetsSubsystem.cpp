/*
 * Holds the player's assets as the server last gave them and works out from those records how much
 * of each energy there is now. The balance isn't stored: it is counted from the amount and time of
 * the last refresh, the rate and the limit, against the cached server time. Claiming or buying
 * therefore ends in a reload, which replaces the records and raises OnAssetsUpdated. A refreshed
 * profile also sets off a reload, once there is something loaded.
 */
#include "game/Core/Assets/AssetsSubsystem.h"

namespace tindlewick::assets {

DATA_ASSET(AssetsSubsystem, communication::PlayerStore)

void AssetsSubsystem::Setup() {
    PlayerStore::Setup();
    _listening.atEnd(_eventHub->OnProfileRefreshed.add(this, [this] {
        if (!_assets.empty()) KeepUp().forget();    // they come for the first time when the hub wants them
    }));
}

Task<> AssetsSubsystem::LoadData(bool invokeEvent) {
    // Calls Read directly and raises the event itself, so a caller can load silently by passing
    // false.
    co_await Read();
    if (invokeEvent) TellLoaded();
}

// What was there holds until then: whoever has enough stamina isn't offered some because a load is on its way.
Task<> AssetsSubsystem::Read() {
    auto records = co_await Newest([this] { return rpc().AssetsReadAll(); });
    // Every load builds new PlayerAsset objects, so a raw pointer from GetAsset shouldn't be kept
    // across a load; ask again instead.
    _assets.clear();
    for (auto& record : records) _assets.push_back(Create<PlayerAsset>(std::move(record)));
}

PlayerAsset* AssetsSubsystem::GetAsset(AssetType type) const {
    for (auto& asset : _assets)
        if (asset->data.type == type) return asset.get();
    return nullptr;
}
PlayerAsset* AssetsSubsystem::GetAssetByEnergyType(EnergyType type) const {
    for (auto& asset : _assets)
        if (asset->data.energyMetadata && asset->data.energyMetadata->energyType == type) return asset.get();
    return nullptr;
}
const EnergyMetadata* AssetsSubsystem::energy(EnergyType type) const {
    auto* asset = GetAssetByEnergyType(type);
    // Reading the optional is fine here, since the search matches only assets that have energy
    // metadata. The pointer leads into the asset and shares its lifetime.
    return asset ? &*asset->data.energyMetadata : nullptr;
}

AssetType AssetsSubsystem::GetAssetTypeByEnergyType(EnergyType type) {
    switch (type) {
    case EnergyType::BattleTowerAttempt: return AssetType::BattleTowerAttempts;
    case EnergyType::BattleTowerReroll: return AssetType::BattleTowerRerolls;
    case EnergyType::CashGames: return AssetType::Cashgames;
    case EnergyType::XpGames: return AssetType::XPGames;
    case EnergyType::Stamina: return AssetType::Stamina;
    default: return AssetType::None;
    }
}

// ---- energies grow by one for each span of their rate, up to their limit; what is above it stays
static double grown(float startValue, int maxValue, std::int64_t startTime, std::int64_t refreshRate, UtcTime now) {
    // The start time has to use the epoch and tick of UtcTime, and the rate the same unit.
    const double elapsed = double(now.time_since_epoch().count() - startTime);
    const double gained = refreshRate > 0 ? elapsed / double(refreshRate) : 0;
    // With start 3, limit 10, a rate of 600000 and 1500000 elapsed, 2.5 are gained, which makes
    // 5.5. With start 12 and limit 10 the room is -2, and the outer max turns that into no gain,
    // so 12 stays. It also keeps a clock that is behind the start time from taking energy away.
    return startValue + std::max(std::min(double(float(maxValue) - startValue), gained), 0.);
}

int AssetsSubsystem::CalculateLimitedResource(float startValue, int maxValue, std::int64_t startTime,
                                              std::int64_t refreshRate, UtcTime now) {
    // The fraction is cut off, since a part of an energy can't be spent: 5.5 counts as 5.
    return int(grown(startValue, maxValue, startTime, refreshRate, now));
}
std::chrono::milliseconds AssetsSubsystem::CalculateRefreshTime(float startValue, int maxValue, std::int64_t startTime,
                                                                std::int64_t refreshRate, UtcTime now) {
    const double value = grown(startValue, maxValue, startTime, refreshRate, now);
    // The missing part of the next whole one, times the rate: at 5.5 and a rate of 600000 that is
    // 300000 ms. A value that is exactly whole gives a full span, even at the limit, so callers
    // check for the limit first.
    return std::chrono::milliseconds(std::int64_t((1 - (value - std::trunc(value))) * double(refreshRate)));
}

int AssetsSubsystem::GetEnergyBalanceNumeric(EnergyType type) const {
    auto* it = energy(type);
    return it ? CalculateLimitedResource(it->energyAtRefresh, it->max, it->lastRefresh, it->refreshRateInMs,
                                         _communicationSubsystem->GetServerTimeCached())
              : 0;
}
std::string AssetsSubsystem::GetEnergyBalance(EnergyType type) const {
    auto* it = energy(type);
    // A negative balance is shown as 0, and an energy that isn't loaded as "0/0".
    return fmt::format("{}/{}", std::max(GetEnergyBalanceNumeric(type), 0), it ? it->max : 0);
}
int AssetsSubsystem::GetEnergyCost(EnergyType type, const std::string& usage) const {
    auto* it = energy(type);
    auto* cost = it ? it->costs.find(usage) : nullptr;
    // An unknown usage costs 0, just like an energy that isn't loaded.
    return cost ? *cost : 0;
}
std::optional<UtcTime> AssetsSubsystem::NextEnergy(EnergyType type) const {
    auto* it = energy(type);
    // At or above the limit nothing grows, so there is no time to give.
    if (!it || GetEnergyBalanceNumeric(type) >= it->max) return {};
    auto now = _communicationSubsystem->GetServerTimeCached();
    return now + CalculateRefreshTime(it->energyAtRefresh, it->max, it->lastRefresh, it->refreshRateInMs, now);
}
std::optional<UtcTime> AssetsSubsystem::EnoughEnergyAt(EnergyType type, const std::string& usage) const {
    const int missing = GetEnergyCost(type, usage) - GetEnergyBalanceNumeric(type);
    const auto next = NextEnergy(type);
    if (missing <= 0 || !next) return {};
    // The first missing one comes at next, and each further one a full span later. With cost 8,
    // balance 5 and a rate of ten minutes, 3 are missing: if the next is five minutes away, it
    // takes 5 + 2 * 10 = 25 minutes. NextEnergy gave a time, so the energy exists. The product is
    // counted in 64 bits, as many long spans would overflow an int.
    return *next + std::chrono::milliseconds((missing - 1) * std::int64_t(energy(type)->refreshRateInMs));
}

std::string AssetsSubsystem::GetAssetAmount(const NakamaAsset& asset) {
    return asset.useAbstractPrice && asset.type == AssetType::ZELT ? "" : culture().format(asset.amount, "N0");
}

// ---- what is done with them. Balances are counted from the last load, so each is followed by one.
Task<> AssetsSubsystem::AssetsClaimEnergy(EnergyType energyType, std::string id) {
    // A failed call throws to the caller before the reload, so the old balances stay and no event
    // is raised.
    co_await Tell(rpc().AssetsClaimEnergy(energyType, std::move(id)));
    co_await LoadData(true);
}
Task<> AssetsSubsystem::AssetsBuyEnergy(EnergyType type, int amount, int price) {
    co_await Tell(rpc().AssetsBuyEnergy(type, amount, price));
    co_await LoadData(true);
}
Task<wire::EnergyInfoResponse> AssetsSubsystem::GetEnergyInfo(EnergyType energyType) {
    return rpc().GetEnergyInfo(energyType);
}

}
