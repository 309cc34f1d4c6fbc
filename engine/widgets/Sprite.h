#pragma once

#include "engine/base/Values.h"

namespace tindlewick {

struct SpriteData;
struct TextLook;

/// Something that an Image can show, by its name: a plate of the theme ("Panel"), an icon ("crossed-swords"), or a
/// picture below assets/ ("Portraits/knight-blue-0"). Copies like a number. A template with an unknown name does not
/// load; `named` gives a visible mark for it and writes one line to the log.
struct Sprite {
    const SpriteData* data = nullptr;
    static Sprite named(std::string_view name);
    static bool parse(std::string_view text, Sprite& sprite);
    void print(std::string& out) const;
    explicit operator bool() const { return data; }
    friend bool operator==(const Sprite&, const Sprite&) = default;
};

/// How a label is set, by its name in the theme: "Heading".
struct TextStyle {
    const TextLook* look = nullptr;
    static bool parse(std::string_view text, TextStyle& style);
    void print(std::string& out) const;
};

}
