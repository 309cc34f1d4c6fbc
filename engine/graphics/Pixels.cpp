/*
 * Turns PNG and JPEG content into four bytes a pixel and writes such pixels as PNG, through stb,
 * whose functions are compiled into this file as static ones. Damaged content makes readPicture
 * throw, while sizeOfPicture answers 1 by 1.
 */
#include "engine/graphics/Pixels.h"

#include "engine/graphics/PictureSize.h"

#include <stdexcept>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Weverything"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace tindlewick::graphics {

Pixels readPicture(std::string_view file) {
    Pixels pixels;
    int channels = 0;
    // The 4 asks for RGBA whatever the file holds; channels merely receives the file's own count.
    std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> bytes(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(file.data()), int(file.size()), &pixels.size.x,
                              &pixels.size.y, &channels, 4),
        stbi_image_free);
    if (!bytes) throw std::runtime_error(std::string("not a picture: ") + stbi_failure_reason());
    pixels.rgba.assign(bytes.get(), bytes.get() + std::size_t(pixels.size.x) * pixels.size.y * 4);
    return pixels;
}

glm::ivec2 sizeOfPicture(std::string_view file) {
    glm::ivec2 size(1);
    int channels = 0;
    const bool isPicture = stbi_info_from_memory(reinterpret_cast<const stbi_uc*>(file.data()), int(file.size()),
                                                 &size.x, &size.y, &channels);
    return isPicture ? size : glm::ivec2(1);
}

std::string writePng(const Pixels& pixels) {
    std::string file;
    // The encoder may hand over its output in pieces, so each is appended.
    auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<char*>(data), std::size_t(size));
    };
    // A stride of 0 means rows without gaps: rgba must hold size.x * size.y * 4 bytes.
    if (!stbi_write_png_to_func(append, &file, pixels.size.x, pixels.size.y, 4, pixels.rgba.data(), 0))
        throw std::runtime_error("a picture could not be written");
    return file;
}

}
