#pragma once

#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Communication/PlayerStore.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::battletower {

using wire::BattleTowerHistoryEntry, wire::BattleTowerLeaderboardEntry;

/// The tower that players climb by attacking each other's armies, and the crystals that a place in it earns. What grows
/// by itself is counted anew with every question, from what the server told last. No operation fails: it shows why.
class BattleTowerSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData(bool withRefresh);

    const std::optional<wire::GetBattleTowerProfileResponse>& Profile() const { return _battleTowerProfile; }
    const std::vector<BattleTowerLeaderboardEntry>& leaderboard() const { return _leaderboardEntries; }
    std::vector<BattleTowerHistoryEntry> GetRecentBattles() const;    ///< the last three
    bool IsLaunched() const;

    Task<std::vector<BattleTowerLeaderboardEntry>> GetChallenges();    ///< whom the player may attack now
    Task<std::vector<BattleTowerLeaderboardEntry>> GetLeaderboardEntries();
    Task<std::vector<BattleTowerHistoryEntry>> GetHistory();

    Task<> RegisterBattleTower();
    Task<> RerollChallenges();
    Task<> AddBattleTowerTicket();    ///< buys one attempt
    Task<> ClaimCrystalRewards();

    static int CalculateLimitedResource(float startValue, int maxValue, std::int64_t startTime,
                                        std::int64_t refreshRate, UtcTime now);
    static std::chrono::milliseconds CalculateRefreshTime(float startValue, int maxValue, std::int64_t startTime,
                                                          std::int64_t refreshRate, UtcTime now);
    int GetProducedBattleTowerRewards(UtcTime now) const;    ///< crystals that can be claimed
    static int CalculateProducedRewards(const wire::GetBattleTowerProfileResponse& profile,
                                        std::int64_t rewardStartDate, UtcTime now);

    Event<> OnChallengeTicketAdded, OnChallengeRerolled, OnRefreshed, OnCrystalRewardClaimed;

    void Setup() override;

private:
    template <class T> Task<std::vector<T>> Ask(Task<std::vector<T>> question);
    UtcTime newest() const;
    using Measure = int (*)(const wire::GetBattleTowerProfileResponse& own, UtcTime now);
    enum class Crystals { Stay, Move };
    Task<> Do(Task<> operation, Measure raised, Crystals moves, Event<>* done);
    void HandlePositionUpdate(const wire::BattleTowerPositionUpdateNotification& update);
    Task<> Read() override;
    void TellLoaded() override { OnRefreshed(); }
    void CleanUp() override;

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    FIELDS(_profileSubsystem, _configSubsystem)

    std::optional<wire::GetBattleTowerProfileResponse> _battleTowerProfile;
    std::vector<BattleTowerLeaderboardEntry> _leaderboardEntries;
    std::vector<BattleTowerHistoryEntry> _history;
};

}
