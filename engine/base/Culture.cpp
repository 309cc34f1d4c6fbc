/*
 * Writes numbers, money and dates the way a culture does. `Culture::of` asks ICU for signs, group
 * sizes and date patterns and keeps them by name. Numbers are then put together here from their
 * decimal text, so that no digit is lost to a floating-point type: rounded first, then grouped,
 * then given their signs. Dates go through an ICU formatter with the stored pattern.
 */
#include "engine/base/Culture.h"

#include "engine/base/Application.h"

#include <mutex>
#include <unicode/decimfmt.h>
#include <unicode/dtptngen.h>
#include <unicode/smpdtfmt.h>

namespace tindlewick {
namespace {

std::string utf8(const icu::UnicodeString& text) {
    std::string out;
    return text.toUTF8String(out);
}

struct Places {
    std::size_t least, most;
};

// "123.456" with that many digits behind the point; half goes away from zero.
void round(std::string& digits, Places places) {
    auto point = digits.find('.');
    // From here on there is a point, even in whole numbers; `formatDigits` splits the text at it.
    if (point == digits.npos) point = digits.size(), digits += '.';
    auto end = point + 1 + places.most;
    if (digits.size() > end) {
        // The first dropped digit alone decides: "1.2349" with two places looks at the 4 and stays
        // "1.23".
        bool up = digits[end] >= '5';
        digits.resize(end);
        // Carries from right to left for as long as it meets nines. "9.996" with two places is cut
        // to "9.99", turns into "0.00" and gets its 1 in front: "10.00".
        for (auto i = end; up && i-- > 0;) {
            if (digits[i] == '.') continue;
            up = digits[i] == '9';
            digits[i] = up ? '0' : char(digits[i] + 1);
        }
        if (up) digits.insert(0, "1");
    }
    // A 1 in front has moved the point. Zeros are then dropped down to `least` places, or added up
    // to it.
    point = digits.find('.');
    while (digits.size() > point + 1 + places.least && digits.back() == '0') digits.pop_back();
    while (digits.size() < point + 1 + places.least) digits += '0';
}

}

std::shared_ptr<const Culture> Culture::of(const std::string& name) {
    static std::mutex mutex;
    static std::map<std::string, std::shared_ptr<const Culture>> all;
    // Held while a culture is made, so that two threads asking for the same name don't both make
    // it.
    std::lock_guard lock(mutex);
    // If making it throws, the entry stays empty and the next call tries again.
    auto& known = all[name];
    if (known) return known;

    auto culture = std::make_shared<Culture>();
    culture->_name = name;
    auto locale = icu::Locale::createCanonical(name.c_str());
    auto status = U_ZERO_ERROR;
    std::unique_ptr<icu::NumberFormat> plain(icu::NumberFormat::createInstance(locale, status));
    std::unique_ptr<icu::NumberFormat> money(icu::NumberFormat::createCurrencyInstance(locale, status));
    std::unique_ptr<icu::DateTimePatternGenerator> dates(icu::DateTimePatternGenerator::createInstance(locale, status));
    // ICU calls do nothing once the status is a failure, so one check covers all three.
    if (U_FAILURE(status)) throw std::runtime_error(fmt::format("there are no texts for the culture '{}'", name));

    if (auto* numbers = dynamic_cast<icu::DecimalFormat*>(plain.get())) {
        auto& symbols = *numbers->getDecimalFormatSymbols();
        auto symbol = [&](auto which) { return utf8(symbols.getSymbol(which)); };
        culture->_point = symbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol);
        culture->_group = symbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol);
        culture->_currencyPoint = symbol(icu::DecimalFormatSymbols::kMonetarySeparatorSymbol);
        culture->_minus = symbol(icu::DecimalFormatSymbols::kMinusSignSymbol);
        culture->_firstGroup = std::size_t(numbers->getGroupingSize());
        auto others = numbers->getSecondaryGroupingSize();
        // 0 means that the culture has no second size, and all groups are as large as the first.
        culture->_otherGroups = others > 0 ? std::size_t(others) : culture->_firstGroup;
    }
    if (auto* amounts = dynamic_cast<icu::DecimalFormat*>(money.get())) {
        icu::UnicodeString text;
        culture->_beforeMoney = utf8(amounts->getPositivePrefix(text));
        culture->_afterMoney = utf8(amounts->getPositiveSuffix(text));
        culture->_currencyPlaces = amounts->getMaximumFractionDigits();
    }
    // The letters only name the wanted fields; the generator puts them into the culture's order,
    // with its separators.
    culture->_shortDatePattern = utf8(dates->getBestPattern("yMd", status));
    culture->_datePattern = utf8(dates->getBestPattern("yMMMd", status));
    return known = std::move(culture);
}

const Culture& Culture::technical() {
    static const Culture technical;
    return technical;
}

const Culture& culture() { return Application::current().culture(); }

std::string Culture::format(const BigInteger& value, std::string_view pattern) const {
    return formatDigits(value.text(), pattern);
}
std::string Culture::format(const Decimal& value, std::string_view pattern) const {
    return formatDigits(value.text(), pattern);
}

std::string Culture::grouped(std::string whole) const {
    if (_group.empty()) return whole;
    // Goes from right to left, so that insertions don't shift the places still to come. With
    // groups of 3 and then 2, "1234567" gets separators at 4 and at 2: "12,34,567". `at > size`
    // keeps one from standing in front of the first digit.
    for (auto at = whole.size(), size = _firstGroup; size > 0 && at > size; size = _otherGroups)
        whole.insert(at -= size, _group);
    return whole;
}

std::string Culture::region() const { return icu::Locale::createCanonical(_name.c_str()).getCountry(); }

std::string Culture::formatDigits(std::string digits, std::string_view pattern) const {
    bool negative = digits.starts_with('-');
    if (negative) digits.erase(0, 1);
    if (digits.empty() || digits[0] < '0' || digits[0] > '9') return (negative ? _minus : "") + digits;    // inf, nan

    bool isMoney = pattern == "C", groups = isMoney || pattern.starts_with('N') || pattern.find(',') != pattern.npos;
    // "C" takes the currency's places, "N" two and "N3" three. In a picture like "0.0#" the zeros
    // behind the point are the least and all characters there the most, here 1 and 2. Without a
    // point the number is rounded to a whole one.
    Places places{0, 0};
    if (isMoney) places = {std::size_t(_currencyPlaces), std::size_t(_currencyPlaces)};
    else if (pattern.starts_with('N'))
        places.least = places.most = pattern.size() > 1 ? std::size_t(std::stoi(std::string(pattern.substr(1)))) : 2;
    else if (auto point = pattern.find('.'); point != pattern.npos)
        places = {std::size_t(std::ranges::count(pattern.substr(point), '0')), pattern.size() - point - 1};
    round(digits, places);

    auto point = digits.find('.');
    auto whole = digits.substr(0, point), fraction = digits.substr(point + 1);
    // Must come after rounding: "-0.004" with two places has become "0.00" and would otherwise
    // keep its minus.
    if (digits.find_first_of("123456789") == digits.npos) negative = false;
    auto text = groups ? grouped(whole) : whole;
    if (!fraction.empty()) text += (isMoney ? _currencyPoint : _point) + fraction;
    if (isMoney) text = _beforeMoney + text + _afterMoney;
    // The minus stands before the currency's prefix as well.
    return (negative ? _minus : "") + text;
}

std::string Culture::shortDate(LocalTime time) const { return written(time, _shortDatePattern); }
std::string Culture::date(LocalTime time) const { return written(time, _datePattern); }

std::string Culture::written(LocalTime time, const std::string& pattern) const {
    auto status = U_ZERO_ERROR;
    icu::SimpleDateFormat format(icu::UnicodeString::fromUTF8(pattern), icu::Locale::createCanonical(_name.c_str()),
                                 status);
    // The time is already local; any other zone would shift it a second time.
    format.setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString text;
    format.format(double(time.time_since_epoch().count()), text);
    return utf8(text);
}

}
