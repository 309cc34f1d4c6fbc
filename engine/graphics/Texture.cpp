/*
 * Makes textures from picture files and from gradients. Pictures are looked up in the library's
 * source as .png, then as .jpg. Whatever fails on the way, loadPicture() still returns pixels.
 */
#include "engine/graphics/Texture.h"

namespace tindlewick {

graphics::Pixels loadPicture(const std::string& path) {
    // The grey that remains if the reading below throws, since pixels is assigned only by a
    // picture that was read.
    graphics::Pixels pixels{{1, 1}, {150, 150, 150, 255}};
    guarded([&] {
        auto& source = library().source();
        for (auto* ending : {".png", ".jpg"})
            if (auto file = source ? source->read(path + ending) : std::nullopt) {
                try {
                    pixels = graphics::readPicture(*file);
                } catch (const std::exception& error) {
                    // Caught only to put the file's name before the message. A damaged .png ends
                    // the search; the .jpg isn't tried.
                    throw std::runtime_error(fmt::format("{}{}: {}", path, ending, error.what()));
                }
                return;
            }
        throw std::runtime_error(fmt::format("there is no picture '{}.png'", path));
    });
    return pixels;
}

static Pin<Object> importTexture(const std::string& path) { return Create<Texture>(loadPicture(path)); }
IMPORTED_ASSET(Texture, importTexture)

void Texture::setPixels(graphics::Pixels pixels) {
    _pixels = std::move(pixels);
    _size = _pixels.size;
    // Counts up with each new picture, so that whoever kept the older number can tell.
    ++_version;
}

Pin<Texture> toTexture(const Gradient& gradient, int width, int height) {
    graphics::Pixels pixels{{width, height}, {}};
    // The last column lands on the gradient's end: 5 wide gives steps of 0.25, and 4 * 0.25 = 1. A
    // single column shows its start.
    const float step = 1 / float(std::max(1, width - 1));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            auto color = gradient.at(float(x) * step);
            for (float channel : {color.r, color.g, color.b, color.a})
                pixels.rgba.push_back(std::uint8_t(std::lround(std::clamp(channel, 0.f, 1.f) * 255)));
        }
    return Create<Texture>(std::move(pixels));
}

}
