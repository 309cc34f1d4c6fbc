#pragma once

#include "engine/base/Colors.h"
#include "engine/base/Culture.h"

namespace tindlewick::hud {

inline std::string grouped(int value) { return culture().format(value, "N0"); }

/// "1,640/2,000" for a rich label: how much there can be stands back behind what there is.
inline std::string outOf(std::string value, int limit) {
    return std::move(value) + "<style=Label>/" + grouped(limit) + "</style>";
}
inline std::string outOf(int value, int limit) { return outOf(grouped(value), limit); }

/// "644 → 380–428" for a rich label: what a plan would make of it, with the least luck and with the most.
inline std::string planned(int now, int least, int most, Color color) {
    auto left = grouped(std::min(least, most));
    if (least != most) left += "–" + grouped(std::max(least, most));
    return fmt::format("{} <sprite=becomes color=muted> <color={}>{}</color>", grouped(now), ToHexRGB(color), left);
}

}
