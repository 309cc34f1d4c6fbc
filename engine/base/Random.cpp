#include "engine/base/Random.h"

#include <bit>

namespace tindlewick {

void Random::reseed(std::uint64_t seed) {
    for (auto& state : _state) {    // neighbouring seeds must not give neighbouring numbers
        seed += 0x9E3779B97F4A7C15;
        auto mixed = seed;
        mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
        state = mixed ^ mixed >> 31;
    }
}

std::uint64_t Random::next() {
    auto first = _state[0], second = _state[1];
    auto result = std::rotl(first + second, 17) + first;
    second ^= first;
    _state[0] = std::rotl(first, 49) ^ second ^ second << 21;
    _state[1] = std::rotl(second, 28);
    return result;
}

int Random::range(int from, int below) {
    if (below <= from) return from;
    auto width = std::uint64_t(std::int64_t(below) - from);
    return int(from + std::int64_t((next() >> 32) * width >> 32));
}

float Random::range(float from, float to) { return from + (to - from) * (float(next() >> 40) / float((1 << 24) - 1)); }

}
