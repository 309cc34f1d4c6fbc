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

/// What a plan would leave, marked.
inline std::string planned(const std::string& value, Color color, float size = 1.1f) {
    return fmt::format("<size={}%><color={}>{}</color></size>", size * 100, ToHexRGB(color), value);
}
inline std::string planned(int value, Color color, float size = 1.1f) { return planned(grouped(value), color, size); }

}
