#pragma once

#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Communication/PlayerStore.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Items/NotificationRewards.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Season/SeasonSubsystem.h"
#include "protocol/RewardData.h"

namespace tindlewick::rewards {

using wire::AdClaimRewardType, wire::DailyLoginReward;

/// The streak of daily logins, and what watching an advertisement brings. It also hears of all that the player is
/// given, shows it, and has the stores that it changes load again.
class RewardsSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData(bool withEvent);    ///< shows why it failed

    std::vector<DailyLoginReward> GetDailyLoginRewards() const;    ///< by day
    int GetCurrentStreakDay() const { return _streak.currentDay; }
    int LateLoginCosts() const { return _streak.dailyLoginPremiumClaimCost; }    ///< of one missed day, in premium
    UtcTime NextReset() const { return UtcTime(std::chrono::milliseconds(_streak.nextReset)); }
    bool IsUnclaimed() const;    ///< a day can be claimed now; missed ones don't count
    std::optional<wire::AdRewardDefinition> GetAdRewardByType(AdClaimRewardType type) const;

    Task<> ClaimReward(bool lateSignIn);                                        ///< late: a missed day, for premium
    Task<wire::ClaimRewardsResponse> ClaimAdRewards(AdClaimRewardType type);    ///< an empty one when it failed

    // ---- what the data of a promised reward says. Throws when it is no JSON; none at all is an empty record.
    static NFTRewardData GetNFTRewardData(const std::string& rewardData);
    static VirtualItemRewardData GetVirtualItemRewardData(const std::string& rewardData);
    static DustRewardData GetDustRewardData(const std::string& rewardData);
    static BoosterRewardData GetBoosterRewardData(const std::string& rewardData);
    static EnergyRewardData GetEnergyRewardData(const std::string& rewardData);
    static ChestRewardData GetChestRewardData(const std::string& rewardData);
    static items::Rarity GetRarity(wire::RewardType rewardType, const std::string& rewardData);
    static wire::NFTRewardType GetNFTRewardType(wire::RewardType rewardType, const std::string& rewardData);
    static wire::BoosterType GetBoosterType(wire::RewardType rewardType, const std::string& rewardData);

    Event<> OnClaimStart, OnClaimCompleted;    ///< around each claim of a day, however it ends
    Event<> OnDailyLoginRewardsClaimed, OnClaimRewardsFailed;
    Event<> OnAdRewardsClaimed, OnAdRewardsFailed;
    Event<> OnLoaded;

    void Setup() override;

private:
    Task<> Read() override;
    void TellLoaded() override { OnLoaded(); }
    void CleanUp() override;
    Task<> HandleRewardsReceived(wire::RewardReceivedNotification notification);

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<assets::AssetsSubsystem> _assetSubsystem;
    Asset<seasons::SeasonSubsystem> _seasonSubsystem;
    FIELDS(_itemSubsystem, _profileSubsystem, _assetSubsystem, _seasonSubsystem)

    wire::GetDailyLoginRewardsResponse _streak;
    Map<AdClaimRewardType, wire::AdRewardDefinition> _adRewardDefinitions;
};

}
