#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace tindlewick {

/// A whole number of any length; it travels as decimal text. Division cuts towards zero.
class BigInteger {
public:
    BigInteger() = default;
    BigInteger(std::int64_t value) : _digits(std::to_string(value)) {}
    static bool parse(std::string_view text, BigInteger& value);
    void print(std::string& out) const { out += _digits; }
    const std::string& text() const { return _digits; }
    double approximate() const;
    std::int64_t clamped() const;    ///< as 64 bits, at most their limits

    friend BigInteger operator+(const BigInteger& a, const BigInteger& b);
    friend BigInteger operator-(const BigInteger& a, const BigInteger& b);
    friend BigInteger operator*(const BigInteger& a, const BigInteger& b);
    friend BigInteger operator/(const BigInteger& a, const BigInteger& b);    ///< throws for a divisor of 0
    friend BigInteger operator%(const BigInteger& a, const BigInteger& b);
    BigInteger& operator+=(const BigInteger& other) { return *this = *this + other; }
    BigInteger& operator-=(const BigInteger& other) { return *this = *this - other; }
    friend bool operator==(const BigInteger&, const BigInteger&) = default;
    friend std::strong_ordering operator<=>(const BigInteger& a, const BigInteger& b);

private:
    std::string _digits = "0";    // canonical, so that equal numbers are equal texts
};

}
