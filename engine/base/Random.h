#pragma once

#include <cstdint>

namespace tindlewick {

/// The one random source of an application; the same seed gives the same numbers on every device.
class Random {
public:
    explicit Random(std::uint64_t seed = 1) { reseed(seed); }
    void reseed(std::uint64_t seed);
    std::uint64_t next();
    int range(int from, int below);       ///< half open; an empty range gives its start
    float range(float from, float to);    ///< closed
    float value() { return range(0.f, 1.f); }

private:
    std::uint64_t _state[2] = {};
};

}
