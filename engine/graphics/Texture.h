#pragma once

#include "engine/base/Values.h"
#include "engine/graphics/Pixels.h"
#include "engine/scene/Library.h"

namespace tindlewick {

/// A picture that materials show and cameras draw into. In a template "Textures/banner" names a PNG or JPEG below
/// assets/; a damaged one gives a grey square.
class Texture : public Object {
public:
    Texture() = default;
    explicit Texture(glm::ivec2 size) : _size(size) {}    ///< for a camera to draw into
    explicit Texture(graphics::Pixels pixels) { setPixels(std::move(pixels)); }

    glm::ivec2 size() const { return _size; }
    const graphics::Pixels& pixels() const { return _pixels; }    ///< empty where a camera draws
    void setPixels(graphics::Pixels pixels);
    std::uint32_t version() const { return _version; }

    bool smooth = true, repeats = false;

private:
    glm::ivec2 _size{0};
    graphics::Pixels _pixels;
    std::uint32_t _version = 0;
};

/// The PNG or JPEG of that name below assets/. A missing or damaged one is told of, and grey.
graphics::Pixels loadPicture(const std::string& path);

/// Each row the gradient from its start to its end.
Pin<Texture> toTexture(const Gradient& gradient, int width, int height = 1);

}
