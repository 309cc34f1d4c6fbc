#pragma once

#include "engine/base/Values.h"

namespace tindlewick::kit {

/// Values that a designer may leave out: a plain optional says the same, and templates read it.
using OptionalInt = std::optional<int>;
using OptionalFloat = std::optional<float>;
using OptionalVector2 = std::optional<vec2>;

inline std::string GetStringValue(const OptionalInt& value, std::string defaultValue) {
    return value ? std::to_string(*value) : std::move(defaultValue);
}

}
