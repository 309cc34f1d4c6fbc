/*
 * Reads and writes moments as ISO 8601 text, and asks the system for the steady, the UTC and the
 * local time. Parsing eats the text from the front through the two `take` helpers, which shorten
 * it only when they succeed. The result is assigned after the last check, so a failed parse leaves
 * the caller's moment alone.
 */
#include "engine/base/Clock.h"

#include <charconv>
#include <ctime>
#include <fmt/format.h>

namespace tindlewick {
namespace {

// Digits from the front of the text; false when there aren't as many.
bool take(std::string_view& text, std::size_t count, int& value) {
    if (text.size() < count) return false;
    auto* end = text.data() + count;
    // A number that stops early, like the "1:" of a one-digit hour, doesn't reach `end` and fails.
    if (std::from_chars(text.data(), end, value).ptr != end) return false;
    text.remove_prefix(count);
    return true;
}
bool take(std::string_view& text, char expected) {
    if (text.empty() || text[0] != expected) return false;
    text.remove_prefix(1);
    return true;
}

}

bool DateTime::parse(std::string_view text, DateTime& moment) {
    int year, month, day, hour, minute, second, milliseconds = 0, offset = 0;
    if (!take(text, 4, year) || !take(text, '-') || !take(text, 2, month) || !take(text, '-') || !take(text, 2, day)
        || !(take(text, 'T') || take(text, ' ')) || !take(text, 2, hour) || !take(text, ':') || !take(text, 2, minute)
        || !take(text, ':') || !take(text, 2, second))
        return false;
    std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                     std::chrono::day(unsigned(day))};
    // The calendar check refuses days such as 30 February. Second 60 passes for leap seconds and
    // runs over into the next minute in the sum below.
    if (!date.ok() || hour > 23 || minute > 59 || second > 60) return false;
    if (take(text, '.'))
        for (int digit, unit = 100; !text.empty() && text[0] >= '0' && text[0] <= '9'; unit /= 10) {
            // ".5" gives 5 * 100 = 500 milliseconds. From the fourth digit on `unit` is 0, so
            // further digits are eaten without effect.
            take(text, 1, digit);
            milliseconds += digit * unit;
        }
    if (bool ahead = text.starts_with('+'); ahead || text.starts_with('-')) {
        int hours, minutes;
        text.remove_prefix(1);
        if (!take(text, 2, hours) || !take(text, ':') || !take(text, 2, minutes)) return false;
        offset = (hours * 60 + minutes) * (ahead ? 1 : -1);
    } else take(text, 'Z');
    // The Z may be missing, and the time then counts as UTC. Whatever else is left makes the text
    // invalid.
    if (!text.empty()) return false;
    // The offset is taken away to get UTC: 14:30+02:00 has an offset of 120, and 14 hours plus 30
    // - 120 minutes is 12:30.
    moment.time = std::chrono::sys_days(date) + std::chrono::hours(hour) + std::chrono::minutes(minute - offset)
                  + std::chrono::seconds(second) + std::chrono::milliseconds(milliseconds);
    return true;
}

void DateTime::print(std::string& out) const {
    // Rounds down before 1970 too, so the time within the day is never negative.
    auto day = std::chrono::floor<std::chrono::days>(time);
    std::chrono::year_month_day date(day);
    std::chrono::hh_mm_ss clock(time - day);
    fmt::format_to(std::back_inserter(out), "{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:03}Z", int(date.year()),
                   unsigned(date.month()), unsigned(date.day()), clock.hours().count(), clock.minutes().count(),
                   clock.seconds().count(), clock.subseconds().count());
}

double SystemClock::steadySeconds() const {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count();
}
UtcTime SystemClock::utcNow() const {
    return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
}
LocalTime SystemClock::localNow() const {
    auto now = utcNow();
    auto seconds = std::chrono::system_clock::to_time_t(now);
    std::tm local{};
    localtime_r(&seconds, &local);
    // `tm_gmtoff` is the distance from UTC in seconds at this very moment, with summer time in it.
    return LocalTime{now.time_since_epoch() + std::chrono::seconds(local.tm_gmtoff)};
}

}
