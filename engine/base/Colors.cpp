/*
 * Derives colours from others channel by channel, and converts them from and to hex text and into
 * linear light. Shares are limited to 0 to 1 before they are used, while the channels are limited
 * only where hex digits or light are made of them.
 */
#include "engine/base/Colors.h"

namespace tindlewick {

static Color each(Color color, float percent, float (*change)(float value, float share)) {
    float share = std::clamp(percent, 0.f, 1.f);
    return {change(color.r, share), change(color.g, share), change(color.b, share), 1};
}
Color Darker(Color color, float percent) {
    return each(color, percent, [](float value, float share) { return value - value * share; });
}
Color Brighten(Color color, float percent) {
    return each(color, percent, [](float value, float share) { return value + value * share; });
}
Color Desaturate(Color color, float percentage) {
    // The weights add up to 1, so a grey keeps its brightness.
    float luma = 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
    return mix(color, {luma, luma, luma, color.a}, std::clamp(percentage, 0.f, 1.f));
}

Color colorFrom(std::string_view hex, float alpha) {
    Color color{0, 0, 0, 1};
    // The second assignment wipes out whatever a failed parse left in `color`.
    if (!hex.starts_with('#') || !Color::parse(hex.substr(1), color)) color = {0, 0, 0, 1};
    return color.withAlpha(alpha);
}

static int digits(float value) {
    // 0.5 becomes 127.5, rounded to 128 and written as "80"; anything above 1 ends at "FF".
    return value > 0 ? int(std::lround(std::min(value, 1.f) * 255)) : 0;
}    // NaN is dark
std::string ToHexRGB(Color color) {
    return fmt::format("#{:02X}{:02X}{:02X}", digits(color.r), digits(color.g), digits(color.b));
}
std::string ToHexRGBA(Color color) { return ToHexRGB(color) + fmt::format("{:02X}", digits(color.a)); }

vec3 linear(Color color) {
    constexpr int steps = 512;
    static const auto light = [] {
        // Two entries more than steps: a channel of 1 lands on entry 512, and the interpolation
        // still reads entry 513. The table is filled once, at the first call, to spare `pow` for
        // every colour.
        std::array<float, steps + 2> light;
        for (int i = 0; i < int(light.size()); ++i) {
            const float c = float(i) / steps;
            light[std::size_t(i)] = c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f);
        }
        return light;
    }();
    auto one = [](float c) {
        const float at = std::clamp(c, 0.f, 1.f) * steps;
        const auto step = std::size_t(at);
        return light[step] + (light[step + 1] - light[step]) * (at - float(step));
    };
    return {one(color.r), one(color.g), one(color.b)};
}

}
