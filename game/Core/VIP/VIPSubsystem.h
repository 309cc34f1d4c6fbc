#pragma once

#include "game/Core/Communication/PlayerStore.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::vip {

using wire::VipLevel;

/// The levels that spending and playing lead up to, each with rewards and privileges. Without a load there are none.
class VIPSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData();    ///< shows why it failed

    const wire::VipSystemConfig& Config() const { return _vipSystem.config; }
    int CurrentXP() const { return _vipSystem.xp; }
    std::optional<VipLevel> GetLevel(int level) const;    ///< beyond the last one: the last one
    std::optional<VipLevel> CurrentLevel() const { return GetLevel(_vipSystem.vipLevel); }
    std::optional<VipLevel> NextLevel() const { return GetLevel(_vipSystem.vipLevel + 1); }    ///< at the top the same
    std::optional<VipLevel> FirstLevel() const;
    std::optional<VipLevel> MaxLevel() const;
    bool HasClaimableLevelRewards() const;
    static std::string_view GetFeatureIdentifierFromVipFeatureType(wire::VipFeatureType featureType) {
        return wire::GetFeatureIdentifierFromVipFeatureType(featureType);
    }

    Task<> ClaimLevelRewards(int level);    ///< shows why it failed
    Task<> FireLevelUp();                   ///< the toast has shown it: loads what the new level brings

    Event<> OnVipSystemUpdate, OnVipLevelUp;

    void Setup() override;

private:
    Task<> Read() override;
    void TellLoaded() override { OnVipSystemUpdate(); }
    void CleanUp() override { _vipSystem = {}; }
    void HandleVipXpReceived(int addedXp);

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_profileSubsystem)

    wire::GetVipSystemResponse _vipSystem;
};

}
