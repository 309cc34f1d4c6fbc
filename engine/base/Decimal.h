#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace tindlewick {

/// A decimal number with up to 28 places: prices and factors, which binary floats would get wrong.
class Decimal {
public:
    static constexpr bool isNumber = true;    ///< in JSON
    Decimal() = default;
    Decimal(std::int64_t whole) : _digits(whole) {}
    static Decimal of(double value);    ///< by its shortest text
    static bool parse(std::string_view text, Decimal& value);
    void print(std::string& out) const;
    std::string text() const {
        std::string out;
        print(out);
        return out;
    }
    double approximate() const;

    Decimal roundedUp(int places) const;
    Decimal rounded(int places) const;    ///< ties to even
    std::int64_t floor() const;

    friend Decimal operator+(const Decimal& a, const Decimal& b);
    friend Decimal operator-(const Decimal& a, const Decimal& b);
    friend Decimal operator*(const Decimal& a, const Decimal& b);
    friend Decimal operator/(const Decimal& a, const Decimal& b);    ///< throws for a divisor of 0
    friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }
    friend std::strong_ordering operator<=>(const Decimal& a, const Decimal& b);

private:
    using Digits = __int128;
    Decimal(Digits digits, int places);
    static Digits power(int places);
    Decimal shortened(int places, int direction) const;    // 1 up, 0 to the nearest, -1 down
    Digits _digits = 0;
    int _places = 0;    // no trailing zeros behind the point
};

}
