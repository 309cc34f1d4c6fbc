#pragma once

#include "game/Core/Communication/PlayerStore.h"

namespace tindlewick::assets {

/// A stock of the player that is no item, as widgets hold it.
class PlayerAsset : public Object {
public:
    explicit PlayerAsset(NakamaAsset data) : data(std::move(data)) {}
    void FireAssetClicked() { OnAssetClicked(Ref(this)); }
    Event<Ref<PlayerAsset>> OnAssetClicked;
    const NakamaAsset data;
};

/// Currencies, consumables and energies of the player. Energies grow by themselves: every question counts them anew
/// from the server's last word. Whoever changes a balance refreshes the profile, and then they are loaded again.
class AssetsSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData(bool invokeEvent);
    const std::vector<Pin<PlayerAsset>>& GetAssets() const { return _assets; }
    PlayerAsset* GetAsset(AssetType type) const;
    PlayerAsset* GetAssetByEnergyType(EnergyType type) const;
    static AssetType GetAssetTypeByEnergyType(EnergyType type);

    std::string GetEnergyBalance(EnergyType type) const;    ///< "7/10"
    int GetEnergyBalanceNumeric(EnergyType type) const;
    int GetEnergyCost(EnergyType type, const std::string& usage) const;    ///< "ranked"
    /// When the next one is there; none when there is nothing to wait for.
    std::optional<UtcTime> NextEnergy(EnergyType type) const;
    /// When there is enough for that again; none while there is.
    std::optional<UtcTime> EnoughEnergyAt(EnergyType type, const std::string& usage) const;
    static std::string GetAssetAmount(const NakamaAsset& asset);

    Task<> AssetsClaimEnergy(EnergyType energyType, std::string id);
    Task<> AssetsBuyEnergy(EnergyType type, int amount, int price);
    Task<wire::EnergyInfoResponse> GetEnergyInfo(EnergyType energyType);

    static int CalculateLimitedResource(float startValue, int maxValue, std::int64_t startTime,
                                        std::int64_t refreshRate, UtcTime now);
    static std::chrono::milliseconds CalculateRefreshTime(float startValue, int maxValue, std::int64_t startTime,
                                                          std::int64_t refreshRate, UtcTime now);

    Event<> OnAssetsUpdated;

    void Setup() override;

private:
    Task<> Read() override;
    void TellLoaded() override { OnAssetsUpdated(); }
    void CleanUp() override { _assets.clear(); }
    const EnergyMetadata* energy(EnergyType type) const;

    std::vector<Pin<PlayerAsset>> _assets;
};

}
