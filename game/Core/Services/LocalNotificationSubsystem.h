#pragma once

#include "engine/services/LocalNotices.h"
#include "game/Core/Quests/QuestSubsystem.h"
#include "game/Core/Settings/SettingsSubsystem.h"

namespace tindlewick::notifications {

using settings::LocalNotificationType;

ENUM(LocalNotificationGroup, std::int32_t, Quests = 100, Reminder, Seasons)
ENUM(LocalNotificationSchedule, std::int32_t, Calendar = 0, Offset)

/// A span of time, or a rule for the calendar: every moment at which the given parts are so.
struct LocalNotificationDuration {
    std::optional<std::int32_t> year, month, day, hour, minute, second;
    FIELDS(year, month, day, hour, minute, second)

    std::chrono::seconds ToTimeSpan() const;            ///< a year has 365 days, a month 30
    LocalTime NextOccurrence(LocalTime after) const;    ///< throws when the calendar has no such day
};

struct LocalNotificationTemplate {
    bool enabled = true;
    std::optional<std::int32_t> notificationId;    ///< without one it can't be cancelled
    LocalNotificationType type{};
    LocalNotificationGroup group{};
    LocalizedString title, description;
    LocalNotificationSchedule schedule{};
    LocalNotificationDuration duration, repeating;
    FIELDS(enabled, notificationId, type, group, title, description, schedule, duration, repeating)
};

struct LocalNotificationChannel {
    LocalNotificationGroup group{};
    LocalizedString title, description;
    FIELDS(group, title, description)
};

/// Plans with every start what the device reminds the player of while the game is closed, as far as the player wants
/// it. Two reminders follow the player's quests.
class LocalNotificationSubsystem : public ScriptableObjectSubsystem {
public:
    void SendNotification(const LocalNotificationTemplate& notificationTemplate);
    void CancelNotification(const LocalNotificationTemplate& notificationTemplate);
    void RescheduleNotification(const LocalNotificationTemplate& notificationTemplate);

    void Start() override;
    void Update() override;
    void Dispose() override;

private:
    enum class NotificationState { Unknown, Cancelled, Planned };
    struct Reminder {
        NotificationState state{};
        int tries = 0;    // checks since it was planned
    };
    void HandleSettingsChanged();
    void RescheduleQuestNotifications();
    void Plan(Reminder& reminder, const LocalNotificationTemplate& notificationTemplate);
    void Follow(Reminder& reminder, const LocalNotificationTemplate& notificationTemplate, bool isWanted, bool repeats);

    Asset<quests::QuestSubsystem> _questSubsystem;
    Asset<settings::SettingsSubsystem> _settingsSubsystem;
    bool _notificationsEnabled = true;
    Color _androidNotificationColor;
    std::vector<LocalNotificationChannel> _channels;
    std::vector<LocalNotificationTemplate> _startupNotifications;
    std::int32_t _questRescheduleTimeout = 60;    // seconds
    LocalNotificationTemplate _unclaimedQuestNotificationTemplate, _unfinishedQuestNotificationTemplate;
    FIELDS(_questSubsystem, _settingsSubsystem, _notificationsEnabled, _androidNotificationColor, _channels,
           _startupNotifications, _questRescheduleTimeout, _unclaimedQuestNotificationTemplate,
           _unfinishedQuestNotificationTemplate)

    Reminder _unclaimed, _unfinished;
    float _questRescheduleTimer = 0;

    Scope _listening;
};

}
