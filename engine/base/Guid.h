#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <cstring>
#include <functional>
#include <string>
#include <string_view>

namespace tindlewick {

class Random;

/// 36 characters in lower case. All zero means none, and an empty text is read as that.
struct Guid {
    std::array<std::uint8_t, 16> bytes{};

    static bool parse(std::string_view text, Guid& guid);
    void print(std::string& out) const;
    std::string text() const {
        std::string out;
        print(out);
        return out;
    }
    static Guid random(Random& random);    ///< of the game's own source, so that a seed repeats them
    static Guid random();                  ///< that nobody can guess
    explicit operator bool() const { return *this != Guid{}; }
    friend auto operator<=>(const Guid&, const Guid&) = default;
};

}

template <> struct std::hash<tindlewick::Guid> {
    std::size_t operator()(const tindlewick::Guid& guid) const noexcept {
        std::uint64_t halves[2];
        std::memcpy(halves, guid.bytes.data(), sizeof halves);
        return halves[0] ^ halves[1] * 0x9E3779B97F4A7C15;
    }
};
