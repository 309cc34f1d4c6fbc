#pragma once

#include "engine/services/LocalNotices.h"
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
/// it.
class LocalNotificationSubsystem : public ScriptableObjectSubsystem {
public:
    void SendNotification(const LocalNotificationTemplate& notificationTemplate);
    void CancelNotification(const LocalNotificationTemplate& notificationTemplate);
    void RescheduleNotification(const LocalNotificationTemplate& notificationTemplate);

    void Start() override;
    void Dispose() override;

private:
    void HandleSettingsChanged();

    Asset<settings::SettingsSubsystem> _settingsSubsystem;
    bool _notificationsEnabled = true;
    Color _androidNotificationColor;
    std::vector<LocalNotificationChannel> _channels;
    std::vector<LocalNotificationTemplate> _startupNotifications;
    FIELDS(_settingsSubsystem, _notificationsEnabled, _androidNotificationColor, _channels, _startupNotifications)

    Scope _listening;
};

}
