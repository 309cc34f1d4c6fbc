/*
 * Plans notices on the device from templates and withdraws them again. Start registers the
 * channels, plans the startup templates anew and subscribes to settings and quests. From then on
 * Update and the quest event call RescheduleQuestNotifications, which lets Follow bring the two
 * quest reminders in line with the quests. What is planned passes through SendNotification, where
 * the template's flag and the player's settings decide whether it goes out.
 */
#include "game/Core/Services/LocalNotificationSubsystem.h"

#include "engine/localization/LocalizationSettings.h"

namespace tindlewick::notifications {

DATA_ASSET(LocalNotificationSubsystem, ScriptableObjectSubsystem)

using namespace std::chrono;

namespace {
services::LocalNotices& device() { return Application::current().get<services::LocalNotices>(); }
}

// An unset part counts as zero: day 1 and hour 12 give 36 hours.
seconds LocalNotificationDuration::ToTimeSpan() const {
    return days(365) * year.value_or(0) + days(30) * month.value_or(0) + days(1) * day.value_or(0)
           + hours(hour.value_or(0)) + minutes(minute.value_or(0)) + seconds(second.value_or(0));
}

// Searches forward from the second after the given one and, at the first part that doesn't fit,
// jumps to the start of the next day, hour, minute or second. An unset part fits any value: hour 9
// alone, asked at 10:30:00, steps through 11:00:00 and on past midnight to 09:00:00 the next day;
// asked at 09:15:20 it gives 09:15:21.
LocalTime LocalNotificationDuration::NextOccurrence(LocalTime after) const {
    auto isSo = [](const std::optional<std::int32_t>& wanted, auto value) { return !wanted || *wanted == int(value); };
    auto next = floor<seconds>(after) + seconds(1);
    const auto limit = next + days(366 * 8);    // the 29th of February may be that far away
    while (next < limit) {
        auto date = floor<days>(next);
        year_month_day parts(date);
        hh_mm_ss time(next - date);
        if (!isSo(month, unsigned(parts.month())) || !isSo(day, unsigned(parts.day()))) next = date + days(1);
        else if (!isSo(hour, time.hours().count())) next = floor<hours>(next) + hours(1);
        else if (!isSo(minute, time.minutes().count())) next = floor<minutes>(next) + minutes(1);
        else if (!isSo(second, time.seconds().count())) next += seconds(1);
        else return next;
    }
    throw std::invalid_argument("a notification is planned for a moment that never comes");
}

void LocalNotificationSubsystem::Start() {
    auto& notices = device();
    if (!notices.isOffered()) return;
    // A channel's id is its group's number as text, "100" for Quests. SendNotification builds the
    // same text, so the two must stay alike.
    for (auto& channel : _channels)
        notices.registerChannel(std::to_string(int(channel.group)), channel.title.GetValue(),
                                channel.description.GetValue());
    for (auto& each : _startupNotifications)
        _notificationsEnabled ? RescheduleNotification(each) : CancelNotification(each);
    _listening.end();
    // Returning before the subscriptions keeps the quest reminders cancelled, including those an
    // earlier run had planned.
    if (!_notificationsEnabled) {
        CancelNotification(_unclaimedQuestNotificationTemplate);
        return CancelNotification(_unfinishedQuestNotificationTemplate);
    }
    _listening.on(_settingsSubsystem->OnSettingsChanged, this, &LocalNotificationSubsystem::HandleSettingsChanged);
    _listening.on(_questSubsystem->OnQuestsLoaded, this, &LocalNotificationSubsystem::RescheduleQuestNotifications);
}

void LocalNotificationSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _listening.end();
}

void LocalNotificationSubsystem::HandleSettingsChanged() {
    for (auto& each : _startupNotifications) RescheduleNotification(each);
    _unclaimed = _unfinished = {};    // what was planned may be unwanted now, and the other way round
    // With the state back at Unknown, Follow cancels both reminders and plans those still wanted.
    RescheduleQuestNotifications();
}

// ---- quests ------------------------------------------------------------------------------------------------------
void LocalNotificationSubsystem::Update() {
    // The timer starts at 0, so the first update with time passed checks at once, and later checks
    // wait for the timeout.
    _questRescheduleTimer -= Application::current().deltaTime();
    if (_questRescheduleTimer >= 0) return;
    _questRescheduleTimer = float(_questRescheduleTimeout);
    RescheduleQuestNotifications();
}

void LocalNotificationSubsystem::RescheduleQuestNotifications() {
    if (!_notificationsEnabled || !device().isOffered()) return;
    Follow(_unclaimed, _unclaimedQuestNotificationTemplate, _questSubsystem->HasClaimableQuests(), true);
    Follow(_unfinished, _unfinishedQuestNotificationTemplate,
           _questSubsystem->HasUnfinishedQuest(quests::QuestInterval::Daily), false);
}

void LocalNotificationSubsystem::Plan(Reminder& reminder, const LocalNotificationTemplate& notificationTemplate) {
    // Marked before sending, so a notice that fails or is switched off isn't tried again at the
    // very next check. The count of tries starts at 0 again.
    reminder = {NotificationState::Planned};
    guarded([&] { SendNotification(notificationTemplate); });
}

void LocalNotificationSubsystem::Follow(Reminder& reminder, const LocalNotificationTemplate& notificationTemplate,
                                        bool isWanted, bool repeats) {
    constexpr int patience = 20;
    if (reminder.state == NotificationState::Planned && isWanted) {
        // The old count is compared: checks 1 to 21 after planning see 0 to 20 and do nothing, the
        // 22nd sees 21 and plans again.
        if (repeats && reminder.tries++ > patience) Plan(reminder, notificationTemplate);
        return;
    }
    // Unknown is cancelled as well, because a reminder from an earlier run may still be planned.
    if (reminder.state != NotificationState::Cancelled) CancelNotification(notificationTemplate);
    reminder = {NotificationState::Cancelled};
    if (isWanted) Plan(reminder, notificationTemplate);
}

void LocalNotificationSubsystem::RescheduleNotification(const LocalNotificationTemplate& notificationTemplate) {
    CancelNotification(notificationTemplate);
    guarded([&] { SendNotification(notificationTemplate); });    // a wrong rule costs only its own notice
}

void LocalNotificationSubsystem::CancelNotification(const LocalNotificationTemplate& notificationTemplate) {
    if (notificationTemplate.notificationId) device().cancel(*notificationTemplate.notificationId);
}

void LocalNotificationSubsystem::SendNotification(const LocalNotificationTemplate& notificationTemplate) {
    // Binds by position, so this list must follow the order of the template's fields; swapping two
    // of the same type would go unnoticed by the compiler.
    auto& [enabled, id, type, group, title, description, schedule, duration, repeating] = notificationTemplate;
    if (!enabled || !_settingsSubsystem->settings().IsNotificationTypeEnabled(type)) return;
    auto now = Application::current().clock().localNow();
    services::LocalNotice notice{.channel = std::to_string(int(group)),
                                 .title = title.GetValue(),
                                 .text = description.GetValue(),
                                 .smallIcon = "small",
                                 .color = _androidNotificationColor};
    notice.fireTime =
        schedule == LocalNotificationSchedule::Offset ? now + duration.ToTimeSpan() : duration.NextOccurrence(now);
    // A repeating rule with no parts set adds up to zero, and the notice then carries no interval.
    if (auto interval = repeating.ToTimeSpan(); interval > seconds(0)) notice.repeatInterval = interval;
    device().send(notice, id);
}

}
