#pragma once

#include "engine/base/BigInteger.h"
#include "engine/base/Clock.h"
#include "engine/base/Decimal.h"

#include <concepts>
#include <fmt/format.h>
#include <memory>

namespace tindlewick {

/// How numbers and dates are written for people of one country. Protocol, logs, analytics and stored texts never see
/// one. Shared by everybody who uses the same, and usable from any thread.
class Culture {
public:
    static std::shared_ptr<const Culture> of(const std::string& name);    ///< "de-DE"
    /// For texts that machines read: a point, and nothing between the thousands.
    static const Culture& technical();

    const std::string& name() const { return _name; }
    std::string region() const;    ///< "DE", or "" where the name tells none
    const std::string& currencyDecimalSeparator() const { return _currencyPoint; }

    /// "N0" and "N2" group the thousands and have that many places, "0.##" has up to two and no groups, "C" is money.
    std::string format(const BigInteger& value, std::string_view pattern) const;
    std::string format(const Decimal& value, std::string_view pattern) const;
    std::string format(std::floating_point auto value, std::string_view pattern) const {
        auto shortest = fmt::format("{}", value);
        return formatDigits(shortest.find('e') == shortest.npos ? shortest : fmt::format("{:.9f}", value), pattern);
    }
    std::string format(std::integral auto value, std::string_view pattern) const {
        return format(BigInteger(std::int64_t(value)), pattern);
    }
    std::string shortDate(LocalTime time) const;    ///< "12/31/2026"
    std::string date(LocalTime time) const;         ///< "Dec 31, 2026", which nobody reads as another month

private:
    std::string formatDigits(std::string digits, std::string_view pattern) const;
    std::string grouped(std::string whole) const;
    std::string written(LocalTime time, const std::string& pattern) const;

    std::string _name, _point = ".", _group, _currencyPoint = ".", _minus = "-";
    std::string _beforeMoney, _afterMoney, _shortDatePattern = "yyyy-MM-dd", _datePattern = _shortDatePattern;
    int _currencyPlaces = 2;
    std::size_t _firstGroup = 3, _otherGroups = 3;
};

/// The player's.
const Culture& culture();

}
