/*
 * Makes a smaller picture by averaging blocks of two by two pixels, and trims it to a circle if
 * asked, working on the halved result. Pixels lie row by row, four bytes each, alpha last.
 */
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
                // Colours count by their alpha, so clear pixels do not darken edges: one opaque
                // red and three clear ones give full red with alpha 64.
                sum += glm::vec4(glm::vec3(one[0], one[1], one[2]) * float(one[3]), one[3]);
            }
            // Four clear pixels would otherwise divide by zero.
            glm::vec4 colour(glm::vec3(sum) / std::max(sum.a, 1.f), sum.a / 4);
            for (int c = 0; c < 4; ++c) half.rgba.push_back(std::uint8_t(std::lround(colour[c])));
        }
    return half;
}

Pixels rounded(const Pixels& pixels) {
    auto round = halved(pixels);
    const glm::vec2 middle = glm::vec2(round.size) / 2.f;
    for (int y = 0; y < round.size.y; ++y)
        for (int x = 0; x < round.size.x; ++x) {
            // Distance to the rim, measured from the pixel's centre; clamped, it fades the last
            // pixel.
            const float inside = middle.x - glm::distance(glm::vec2(x + 0.5f, y + 0.5f), middle);
            auto& cover = round.rgba[std::size_t(y * round.size.x + x) * 4 + 3];
            cover = std::uint8_t(float(cover) * std::clamp(inside, 0.f, 1.f));
        }
    return round;
}

}
