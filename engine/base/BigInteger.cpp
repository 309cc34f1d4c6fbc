/*
 * Does arithmetic on whole numbers that are kept as decimal text. An operator turns both texts
 * into Boost's cpp_int, calculates there and sends the result's text back through `parse`, which
 * makes it canonical. Comparisons skip that detour and read the texts directly, so they depend on
 * the canonical form.
 */
#include "engine/base/BigInteger.h"

#include <boost/multiprecision/cpp_int.hpp>
#include <limits>
#include <stdexcept>

namespace tindlewick {
namespace {
using Number = boost::multiprecision::cpp_int;
// A leading 0 would make cpp_int read the text as octal; canonical text has none.
Number number(const BigInteger& value) { return Number(value.text()); }
BigInteger made(const Number& number) {
    BigInteger value;
    BigInteger::parse(number.str(), value);
    return value;
}
}

// Takes one sign at most, then digits only. On failure `value` stays as it was.
bool BigInteger::parse(std::string_view text, BigInteger& value) {
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    if (text.empty() || text.find_first_not_of("0123456789") != text.npos) return false;
    // The last digit survives even when all are zeros: "000" becomes "0".
    text.remove_prefix(std::min(text.find_first_not_of('0'), text.size() - 1));
    // "-0" loses its sign, so that zero has a single text.
    value._digits = (negative && text != "0" ? "-" : "") + std::string(text);
    return true;
}

double BigInteger::approximate() const { return std::strtod(_digits.c_str(), nullptr); }
std::int64_t BigInteger::clamped() const {
    using Limits = std::numeric_limits<std::int64_t>;
    if (*this > BigInteger(Limits::max())) return Limits::max();
    if (*this < BigInteger(Limits::min())) return Limits::min();
    return std::strtoll(_digits.c_str(), nullptr, 10);
}

BigInteger operator+(const BigInteger& a, const BigInteger& b) { return made(number(a) + number(b)); }
BigInteger operator-(const BigInteger& a, const BigInteger& b) { return made(number(a) - number(b)); }
BigInteger operator*(const BigInteger& a, const BigInteger& b) { return made(number(a) * number(b)); }
BigInteger operator/(const BigInteger& a, const BigInteger& b) {
    if (b == 0) throw std::domain_error("division by zero");
    return made(number(a) / number(b));
}
BigInteger operator%(const BigInteger& a, const BigInteger& b) {
    if (b == 0) throw std::domain_error("division by zero");
    return made(number(a) % number(b));
}

std::strong_ordering operator<=>(const BigInteger& a, const BigInteger& b) {
    bool negative = a._digits[0] == '-', otherNegative = b._digits[0] == '-';
    if (negative != otherNegative) return negative ? std::strong_ordering::less : std::strong_ordering::greater;
    // Without leading zeros the longer text is the larger amount, and equal lengths compare digit
    // by digit. For two negatives that is turned round: "-12" is longer than "-9" and therefore
    // less.
    auto order = a._digits.size() != b._digits.size() ? a._digits.size() <=> b._digits.size() : a._digits <=> b._digits;
    return negative ? 0 <=> order : order;
}

}
