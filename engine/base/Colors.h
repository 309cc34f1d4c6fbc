#pragma once

#include "engine/base/Values.h"

// Colours made from others, for the states of widgets and the tags of rich text.
namespace tindlewick {

Color Darker(Color color, float percent);      ///< opaque; 0 to 1
Color Brighten(Color color, float percent);    ///< opaque, and perhaps brighter than 1
Color Desaturate(Color color, float percentage);
Color colorFrom(std::string_view hex, float alpha = 1);    ///< "#FF8000"; black for what is no colour
std::string ToHexRGB(Color color);                         ///< "#FF8000"
std::string ToHexRGBA(Color color);
vec3 linear(Color color);    ///< a colour as it is written, turned into light

}
