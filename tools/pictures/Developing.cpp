#include "tools/pictures/Developing.h"

#include <algorithm>

namespace tindlewick::pictures {

using graphics::Pixels;

Pixels halved(const Pixels& pixels) {
    Pixels half{pixels.size / 2, {}};
    half.rgba.reserve(pixels.rgba.size() / 4);
    for (int y = 0; y < half.size.y; ++y)
        for (int x = 0; x < half.size.x; ++x) {
            glm::vec4 sum(0);
            for (auto [i, j] : {std::pair(0, 0), {1, 0}, {0, 1}, {1, 1}}) {
                auto* one = &pixels.rgba[std::size_t((2 * y + j) * pixels.size.x + 2 * x + i) * 4];
                sum += glm::vec4(glm::vec3(one[0], one[1], one[2]) * float(one[3]), one[3]);
            }
            glm::vec4 colour(glm::vec3(sum) / std::max(sum.a, 1.f), sum.a / 4);
            for (int c = 0; c < 4; ++c) half.rgba.push_back(std::uint8_t(std::lround(colour[c])));
        }
    return half;
}

Pixels subdued(Pixels pixels) {
    const auto size = pixels.size;
    const int wide = size.x / 40;
    std::vector<glm::vec3> from, to(std::size_t(size.x * size.y));
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4)
        from.emplace_back(pixels.rgba[i], pixels.rgba[i + 1], pixels.rgba[i + 2]);
    // A box three times over is as good as a bell. Each pass turns the picture, so both ways are one code.
    int width = size.x, height = size.y;
    for (int pass = 0; pass < 6; ++pass, std::swap(from, to), std::swap(width, height))
        for (int y = 0; y < height; ++y) {
            auto at = [&](int x) { return from[std::size_t(y * width + std::clamp(x, 0, width - 1))]; };
            glm::vec3 sum(0);
            for (int x = -wide; x <= wide; ++x) sum += at(x);
            for (int x = 0; x < width; ++x) {
                to[std::size_t(x * height + y)] = sum / float(2 * wide + 1);
                sum += at(x + wide + 1) - at(x - wide);
            }
        }
    for (std::size_t i = 0; i < from.size(); ++i) {
        const float grey = glm::dot(from[i], glm::vec3(0.3f, 0.6f, 0.1f));
        const auto colour = glm::vec3(7, 13, 16) + grey * glm::vec3(0.22f, 0.32f, 0.34f) + from[i] * 0.24f;
        for (int c = 0; c < 3; ++c) pixels.rgba[i * 4 + std::size_t(c)] = std::uint8_t(std::lround(colour[c]));
    }
    return pixels;
}

}
