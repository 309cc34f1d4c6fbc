#pragma once

#include <cstdint>
#include <glm/glm.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace tindlewick::graphics {

/// A picture in memory: four bytes a pixel, the upper row first.
struct Pixels {
    glm::ivec2 size{0};
    std::vector<std::uint8_t> rgba;
};

Pixels readPicture(std::string_view file);    ///< the content of a PNG or JPEG; throws when it is damaged
std::string writePng(const Pixels& pixels);

}
