#pragma once

#include <glm/glm.hpp>
#include <string_view>

namespace tindlewick::graphics {

/// Of a PNG or JPEG, without reading more than its head. A damaged one has a size too: what stands in for it is told of
/// when it is drawn.
glm::ivec2 sizeOfPicture(std::string_view file);

}
