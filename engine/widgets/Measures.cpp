/*
 * Reads sizes, edges and anchors from text and writes them back in a form that parsing accepts.
 * Each parse() fills local numbers first and assigns its result at the end, so a text that is
 * refused leaves the target as it was. shareOf() turns an alignment into fractions for the
 * layouts.
 */
#include "engine/widgets/Measures.h"

#include <charconv>

namespace tindlewick {
namespace {

// Splits at spaces only, and several in a row give no empty words. The views point into the text,
// which must outlive them.
std::vector<std::string_view> words(std::string_view text) {
    std::vector<std::string_view> all;
    while (!text.empty()) {
        auto end = std::min(text.find(' '), text.size());
        if (end) all.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return all;
}

bool number(std::string_view text, float& value) {
    // The number has to reach the end of the word, so "12px" is refused. Expects a word that is
    // not empty, as words() delivers.
    return std::from_chars(text.data(), text.data() + text.size(), value).ptr == text.data() + text.size();
}

struct NamedAnchors {
    std::string_view name;
    Anchors anchors;
};
// Least corner, then most corner, as shares of the parent with y counting upwards: 1 is the top.
const NamedAnchors named[] = {
    {"center", {{0.5f, 0.5f}, {0.5f, 0.5f}}},
    {"left", {{0, 0.5f}, {0, 0.5f}}},
    {"right", {{1, 0.5f}, {1, 0.5f}}},
    {"top", {{0.5f, 1}, {0.5f, 1}}},
    {"bottom", {{0.5f, 0}, {0.5f, 0}}},
    {"topLeft", {{0, 1}, {0, 1}}},
    {"topRight", {{1, 1}, {1, 1}}},
    {"bottomLeft", {{0, 0}, {0, 0}}},
    {"bottomRight", {{1, 0}, {1, 0}}},
    {"fill", {{0, 0}, {1, 1}}},
    {"fillTop", {{0, 1}, {1, 1}}},
    {"fillBottom", {{0, 0}, {1, 0}}},
    {"fillAcross", {{0, 0.5f}, {1, 0.5f}}},
    {"fillLeft", {{0, 0}, {0, 1}}},
    {"fillRight", {{1, 0}, {1, 1}}},
    {"fillDown", {{0.5f, 0}, {0.5f, 1}}},
};

}

bool Size::parse(std::string_view text, Size& size) {
    auto parts = words(text);
    if (parts.empty() || parts.size() > 2) return false;
    float sides[2];
    for (std::size_t i = 0; i < 2; ++i) {
        // A single word serves both sides: "64" is 64 by 64. Negative numbers are refused because
        // a negative side stands for "auto", as print() shows.
        auto part = parts[std::min(i, parts.size() - 1)];
        if (part == "auto") sides[i] = automatic;
        else if (!number(part, sides[i]) || sides[i] < 0) return false;
    }
    size = {sides[0], sides[1]};
    return true;
}

void Size::print(std::string& out) const {
    auto side = [](float value) { return value < 0 ? std::string("auto") : fmt::format("{}", value); };
    out += side(width) + " " + side(height);
}

bool Edges::parse(std::string_view text, Edges& edges) {
    auto parts = words(text);
    float sides[4];
    if (parts.empty() || parts.size() == 3 || parts.size() > 4) return false;
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (!number(parts[i], sides[i])) return false;
    // One number is for all sides, two are across and along: "8 4" gives 8 left and right, 4 above
    // and below. Three are refused.
    if (parts.size() == 1) edges = {sides[0], sides[0], sides[0], sides[0]};
    else if (parts.size() == 2) edges = {sides[0], sides[1], sides[0], sides[1]};
    else edges = {sides[0], sides[1], sides[2], sides[3]};
    return true;
}

void Edges::print(std::string& out) const { out += fmt::format("{} {} {} {}", left, top, right, bottom); }

bool Anchors::parse(std::string_view text, Anchors& anchors) {
    for (auto& each : named)
        if (each.name == text) return anchors = each.anchors, true;
    float sides[4];
    if (!parseNumbers(text, sides, 4)) return false;
    anchors = {{sides[0], sides[1]}, {sides[2], sides[3]}};
    return true;
}

void Anchors::print(std::string& out) const {
    // A name wins over numbers, so anchors read as "0 0 1 1" are written as "fill".
    for (auto& each : named)
        if (each.anchors == *this) return void(out += each.name);
    const float sides[] = {least.x, least.y, most.x, most.y};
    printNumbers(sides, 4, out);
}

// x counts from the left and y from below, so layouts that count downwards use 1 - y.
vec2 shareOf(Align align) {
    switch (align) {
    case Align::Center: return {0.5f, 0.5f};
    case Align::Left: return {0, 0.5f};
    case Align::Right: return {1, 0.5f};
    case Align::Top: return {0.5f, 1};
    case Align::Bottom: return {0.5f, 0};
    case Align::TopLeft: return {0, 1};
    case Align::TopRight: return {1, 1};
    case Align::BottomLeft: return {0, 0};
    case Align::BottomRight: return {1, 0};
    }
    return {0.5f, 0.5f};
}

}
