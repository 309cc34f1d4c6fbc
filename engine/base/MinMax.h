#pragma once

#include "engine/base/Random.h"
#include "engine/base/Values.h"

namespace tindlewick {

/// A range that random times, pitches and distances come from. In a template: "0.5 2", or one number for both.
struct MinMax {
    /// As it travels.
    struct Minimal {
        float min = 0, max = 0;
        FIELDS(min, max)
        friend bool operator==(const Minimal&, const Minimal&) = default;
    };
    float min = 0, max = 0;

    MinMax() = default;
    MinMax(float min, float max) : min(min), max(max) {}
    MinMax(const Minimal& range) : MinMax(range.min, range.max) {}
    static bool parse(std::string_view text, MinMax& range);
    void print(std::string& out) const;

    float random(Random& source) const { return source.range(min, max); }    ///< both ends included
    int randomInt(Random& source) const;                                     ///< the whole number below such a one
    MinMax Clamp(float lowest, float highest) const;
    bool IsWithin(float value) const { return min <= value && value <= max; }
    friend bool operator==(const MinMax&, const MinMax&) = default;
};

}
