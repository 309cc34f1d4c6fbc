#include "engine/base/Values.h"

#include "engine/base/Application.h"

#include <charconv>

namespace tindlewick {
namespace {

std::string_view trimmed(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

// "0 a, 1 b": the part before the first blank is the time.
template <class Read> bool parseKeys(std::string_view text, Read read) {
    while (!text.empty()) {
        auto key = trimmed(text.substr(0, text.find(',')));
        text.remove_prefix(std::min(text.size(), text.find(',') == text.npos ? text.size() : text.find(',') + 1));
        auto blank = key.find(' ');
        float time = 0;
        if (blank == key.npos || !parseNumbers(key.substr(0, blank), &time, 1)) return false;
        if (!read(time, trimmed(key.substr(blank)))) return false;
    }
    return true;
}

template <class Keys> std::pair<std::size_t, float> placeAmong(const Keys& keys, float time) {
    if (time <= keys.front().time) return {0, 0.f};
    for (std::size_t i = 1; i < keys.size(); ++i)
        if (time < keys[i].time) return {i - 1, (time - keys[i - 1].time) / (keys[i].time - keys[i - 1].time)};
    return {keys.size() - 1, 0.f};
}

}

bool parseNumbers(std::string_view text, float* out, int count) {
    for (int i = 0; i < count; ++i) {
        text = trimmed(text);
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out[i]);
        if (error != std::errc{}) return false;
        text.remove_prefix(std::size_t(end - text.data()));
    }
    return trimmed(text).empty();
}
void printNumbers(const float* values, int count, std::string& out) {
    for (int i = 0; i < count; ++i) fmt::format_to(std::back_inserter(out), "{}{}", i ? " " : "", values[i]);
}

bool Color::parse(std::string_view text, Color& color) {
    if (currentApplication)
        if (auto* named = currentApplication->get<NamedColors>().colors.find(std::string(text))) {
            color = *named;
            return true;
        }
    std::uint32_t value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc{} || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8))
        return false;
    if (text.size() == 6) value = value << 8 | 0xff;
    auto channel = [&](int shift) { return float(value >> shift & 255) / 255.f; };
    color = {channel(24), channel(16), channel(8), channel(0)};
    return true;
}
void Color::print(std::string& out) const {
    for (float channel : {r, g, b, a})
        fmt::format_to(std::back_inserter(out), "{:02x}", int(std::clamp(channel, 0.f, 1.f) * 255 + 0.5f));
}
Color mix(Color from, Color to, float share) {
    auto one = [&](float a, float b) { return a + (b - a) * share; };
    return {one(from.r, to.r), one(from.g, to.g), one(from.b, to.b), one(from.a, to.a)};
}

bool Curve::parse(std::string_view text, Curve& curve) {
    curve.keys.clear();
    return parseKeys(text,
                     [&](float time, std::string_view value) {
                         auto& key = curve.keys.emplace_back();
                         key.time = time;
                         return parseNumbers(value, &key.value, 1);
                     })
           && !curve.keys.empty();
}
void Curve::print(std::string& out) const {
    for (auto& key : keys)
        fmt::format_to(std::back_inserter(out), "{}{} {}", &key == &keys[0] ? "" : ", ", key.time, key.value);
}
float Curve::at(float time) const {
    if (keys.empty()) return 0;
    auto [key, share] = placeAmong(keys, time);
    if (share == 0) return keys[key].value;
    share = share * share * (3 - 2 * share);
    return keys[key].value + (keys[key + 1].value - keys[key].value) * share;
}

bool Gradient::parse(std::string_view text, Gradient& gradient) {
    gradient.keys.clear();
    return parseKeys(text,
                     [&](float time, std::string_view value) {
                         auto& key = gradient.keys.emplace_back();
                         key.time = time;
                         return Color::parse(value, key.color);
                     })
           && !gradient.keys.empty();
}
void Gradient::print(std::string& out) const {
    for (auto& key : keys) {
        fmt::format_to(std::back_inserter(out), "{}{} ", &key == &keys[0] ? "" : ", ", key.time);
        key.color.print(out);
    }
}
Color Gradient::at(float time) const {
    if (keys.empty()) return {1, 1, 1, 1};
    auto [key, share] = placeAmong(keys, time);
    return share == 0 ? keys[key].color : mix(keys[key].color, keys[key + 1].color, share);
}

}
