#include "engine/base/Decimal.h"

#include <boost/multiprecision/cpp_int.hpp>
#include <fmt/format.h>
#include <stdexcept>

namespace tindlewick {
namespace {
using Wide = boost::multiprecision::int512_t;
constexpr int mostPlaces = 28;
}

Decimal::Digits Decimal::power(int places) {
    Digits result = 1;
    while (places-- > 0) result *= 10;
    return result;
}

Decimal::Decimal(Digits digits, int places) : _digits(digits), _places(places) {
    while (_places > 0 && _digits % 10 == 0) _digits /= 10, --_places;
}

// From a wide intermediate result, cut to what fits.
static std::pair<__int128, int> fitted(Wide digits, int places) {
    const Wide most = (Wide(1) << 126);
    while (places > mostPlaces || (places > 0 && (digits > most || digits < -most))) digits /= 10, --places;
    if (digits > most || digits < -most) throw std::overflow_error("decimal number too large");
    return {static_cast<__int128>(digits), places};
}

Decimal Decimal::of(double value) {
    Decimal result;
    if (!parse(fmt::format("{}", value), result)) parse(fmt::format("{:.12f}", value), result);
    return result;
}

bool Decimal::parse(std::string_view text, Decimal& value) {
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    Digits digits = 0;
    int places = -1, count = 0;
    for (char c : text) {
        if (c == '.' && places < 0) places = 0;
        else if (c < '0' || c > '9') return false;
        else if (places >= mostPlaces) continue;
        else {
            if (digits > power(36)) return false;
            digits = digits * 10 + (c - '0');
            ++count;
            if (places >= 0) ++places;
        }
    }
    if (count == 0) return false;
    value = Decimal(negative ? -digits : digits, std::max(places, 0));
    return true;
}

void Decimal::print(std::string& out) const {
    bool negative = _digits < 0;
    std::string digits;
    for (Digits rest = negative ? -_digits : _digits; rest != 0; rest /= 10)
        digits.insert(digits.begin(), char('0' + int(rest % 10)));
    while (int(digits.size()) <= _places) digits.insert(digits.begin(), '0');
    if (_places > 0) digits.insert(digits.size() - std::size_t(_places), ".");
    out += (negative ? "-" : "") + digits;
}

double Decimal::approximate() const { return double(_digits) / double(power(_places)); }

Decimal Decimal::shortened(int places, int direction) const {
    if (_places <= places) return *this;
    auto unit = power(_places - places);
    auto whole = _digits / unit, rest = _digits % unit;
    if (direction > 0 && rest > 0) ++whole;
    if (direction < 0 && rest < 0) --whole;
    if (direction == 0) {
        auto doubled = (rest < 0 ? -rest : rest) * 2;
        if (doubled > unit || (doubled == unit && whole % 2 != 0)) whole += rest < 0 ? -1 : 1;
    }
    return Decimal(whole, places);
}
Decimal Decimal::roundedUp(int places) const { return shortened(places, 1); }
Decimal Decimal::rounded(int places) const { return shortened(places, 0); }
std::int64_t Decimal::floor() const { return std::int64_t(shortened(0, -1)._digits); }

Decimal operator+(const Decimal& a, const Decimal& b) {
    int places = std::max(a._places, b._places);
    auto [digits, kept] = fitted(Wide(a._digits) * Wide(Decimal::power(places - a._places))
                                     + Wide(b._digits) * Wide(Decimal::power(places - b._places)),
                                 places);
    return Decimal(digits, kept);
}
Decimal operator-(const Decimal& a, const Decimal& b) { return a + Decimal(-b._digits, b._places); }
Decimal operator*(const Decimal& a, const Decimal& b) {
    auto [digits, places] = fitted(Wide(a._digits) * Wide(b._digits), a._places + b._places);
    return Decimal(digits, places);
}
Decimal operator/(const Decimal& a, const Decimal& b) {
    if (b._digits == 0) throw std::domain_error("division by zero");
    auto [digits, places] =
        fitted(Wide(a._digits) * Wide(Decimal::power(mostPlaces)) * Wide(Decimal::power(b._places)) / Wide(b._digits),
               mostPlaces + a._places);
    return Decimal(digits, places);
}
std::strong_ordering operator<=>(const Decimal& a, const Decimal& b) {
    Wide left = Wide(a._digits) * Wide(Decimal::power(b._places)),
         right = Wide(b._digits) * Wide(Decimal::power(a._places));
    return left < right   ? std::strong_ordering::less
           : left > right ? std::strong_ordering::greater
                          : std::strong_ordering::equal;
}

}
