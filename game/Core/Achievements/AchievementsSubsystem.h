#pragma once

#include "engine/localization/LocalizedReference.h"
#include "game/Core/Communication/PlayerStore.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::achievements {

using wire::AchievementProgressNotification;

/// What the player has achieved, step by step. Progress is told one after the other, so that each can be read; during a
/// match only what was reached, and nothing from its end until the hub is there.
class AchievementsSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData(bool invokeEvent);

    std::vector<Achievement> GetAchievements(AchievementCategory category, AchievementGroup type) const;
    std::vector<Achievement> GetAchievementsByCategory(AchievementCategory category) const;    ///< the nearest first
    std::vector<AchievementCategory> GetClaimableCategories() const;
    bool HasClaimableAchievements() const { return CountClaimable() > 0; }
    std::ptrdiff_t CountClaimable() const { return std::ranges::count_if(_achievements, &Achievement::isClaimable); }
    std::optional<Achievement> FirstClaimable() const;
    std::string GetCategoryName(AchievementCategory category) const;

    Task<> ClaimAchievement(Achievement achievement);

    void OpenNotificationQueue();                        ///< everything is told
    void CloseNotificationQueue(bool allowCompleted);    ///< only what was reached, or nothing at all

    Event<> OnAchievementsLoaded;
    Event<Achievement, AchievementProgressNotification> OnAchievementsProgressed;

    void Setup() override;

private:
    Task<> Read() override;
    void TellLoaded() override { OnAchievementsLoaded(); }
    void CleanUp() override;
    void HandleAchievementProgress(const AchievementProgressNotification& notification);
    void HandleMatchStart(const wire::MatchStartResponse& /*response*/) { CloseNotificationQueue(true); }
    void HandleMatchPreEnd() { CloseNotificationQueue(false); }
    Task<> ProcessQueue();

    Asset<match::MatchSubsystem> _matchSubsystem;
    Map<AchievementCategory, LocalizedString> _achievementCategories;
    std::int32_t _queueDelay = 500;    // milliseconds between two
    FIELDS(_matchSubsystem, _achievementCategories, _queueDelay)

    std::vector<Achievement> _achievements;
    std::deque<AchievementProgressNotification> _notificationQueue;
    bool _queueClosed = false, _allowCompleted = true;
    Busy _processing;
};

}
