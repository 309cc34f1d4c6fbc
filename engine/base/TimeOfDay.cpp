#include "engine/base/TimeOfDay.h"

#include "engine/base/Application.h"

#include <unicode/datefmt.h>
#include <unicode/timezone.h>

namespace tindlewick {

std::string shortTime(const Culture& culture, LocalTime time) {
    std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createTimeInstance(
        icu::DateFormat::kShort, icu::Locale::createCanonical(culture.name().c_str())));
    if (!format) return {};
    format->setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString text;
    format->format(double(time.time_since_epoch().count()), text);
    std::string out;
    return text.toUTF8String(out);
}

LocalTime localTime(UtcTime time) {
    auto& clock = Application::current().clock();
    return clock.localNow() + (time - clock.utcNow());
}

}
