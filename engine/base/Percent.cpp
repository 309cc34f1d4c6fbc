#include "engine/base/Percent.h"

#include "engine/base/Culture.h"

#include <map>
#include <mutex>
#include <unicode/decimfmt.h>
#include <unicode/unistr.h>

namespace tindlewick {

static std::string signOf(const std::string& cultureName) {
    auto status = U_ZERO_ERROR;
    std::unique_ptr<icu::NumberFormat> shares(
        icu::NumberFormat::createPercentInstance(icu::Locale::createCanonical(cultureName.c_str()), status));
    auto* known = U_SUCCESS(status) ? dynamic_cast<icu::DecimalFormat*>(shares.get()) : nullptr;
    if (!known) return "%";
    icu::UnicodeString suffix;
    std::string text;
    known->getPositiveSuffix(suffix).toUTF8String(text);
    return text.empty() ? "%" : text;    // some write it before the number: nobody here does
}

std::string percent(std::string number) { return percent(std::move(number), culture()); }

std::string percent(std::string number, const Culture& culture) {
    static std::mutex mutex;
    static std::map<std::string, std::string> signs;
    std::lock_guard lock(mutex);
    auto [known, isNew] = signs.try_emplace(culture.name());
    if (isNew) known->second = culture.name().empty() ? "%" : signOf(culture.name());
    return number + known->second;
}

}
