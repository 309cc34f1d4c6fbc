#include "engine/base/Numbers.h"

#include <cmath>
#include <limits>
#include <stdexcept>

namespace tindlewick {
namespace {

BigInteger powerOfTen(int exponent) {
    if (exponent < 0) throw std::out_of_range("more decimals are to be shown than there are");
    BigInteger power;
    BigInteger::parse("1" + std::string(std::size_t(exponent), '0'), power);
    return power;
}

}

int toInteger(double value) {
    using Limits = std::numeric_limits<int>;
    if (std::isnan(value)) return 0;
    return value >= Limits::max() ? Limits::max() : value <= Limits::min() ? Limits::min() : int(value);
}

std::string ToFixed(const BigInteger& value, int decimalPlaces, int displayDecimalPlaces, const Culture& culture) {
    auto unit = powerOfTen(decimalPlaces);
    auto shown = value % unit / powerOfTen(decimalPlaces - displayDecimalPlaces);
    auto whole = culture.format(value / unit, "N0");
    if (displayDecimalPlaces < 1) return whole;
    return whole + culture.currencyDecimalSeparator() + fmt::format("{:0>{}}", shown.text(), displayDecimalPlaces);
}

BigInteger DivideByDecimals(const BigInteger& value, int decimalPlaces) { return value / powerOfTen(decimalPlaces); }

BigInteger MultiplyFloat(const BigInteger& value, float multiplier, int precision) {
    float scaled = float(precision) * multiplier;
    if (!(std::abs(scaled) < 9.2e18f)) throw std::overflow_error("the factor is too large");
    return value * BigInteger(std::int64_t(scaled)) / BigInteger(precision);
}

float DivideToFloat(const BigInteger& value, const BigInteger& divisor, int precision) {
    return float((value * BigInteger(precision) / divisor).approximate()) / float(precision);
}

int RoundToNearestMultiplier(const Decimal& value, int multiple) {
    auto result = (value / Decimal(multiple)).roundedUp(0).floor() * multiple;
    if (!std::in_range<int>(result)) throw std::overflow_error("no 32-bit number");
    return int(result);
}
int RoundToNearestMultiplier(int value, int multiple) {
    return toInteger(std::ceil(float(value) / float(multiple)) * float(multiple));
}
int RoundToNearestMultiple(float value, int multiple) {
    return toInteger(double(multiple) * double(std::ceil(value / float(multiple))));
}

int ToMilliseconds(float seconds) { return toInteger(std::floor(seconds * 1000)); }
bool HasFraction(float value) { return value != std::floor(value); }

}
