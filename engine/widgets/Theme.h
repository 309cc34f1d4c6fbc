#pragma once

#include "engine/scene/Library.h"
#include "engine/widgets/Painter.h"
#include "engine/widgets/Sprite.h"

#include <set>

namespace tindlewick {

ENUM(FontFace, std::int32_t, Plain = 0, Strong, Emphasis, Title, Figure)
ENUM(LayerKind, std::int32_t, Fill = 0, Ring, Shadow, Inner, Frame, Icon)

/// One layer of a plate. Fill: one colour or two. Ring: around it. Shadow: outside it, in a light colour a glow.
/// Inner: a line, an edge or a shadow within. Frame: the brass line between lantern panes. Icon: in the middle, as high
/// as `width` says.
struct PlateLayer {
    LayerKind kind = LayerKind::Fill;
    Color color;
    std::optional<Color> to;
    FillWay way = FillWay::Down;
    float start = 0, end = 1;
    vec2 middle{0.5f};
    float width = 0, down = 0, blur = 0, inset = 0;
    bool tinted = false;    // takes the colour of the image
    std::string icon;
    FIELDS(kind, color, to, way, start, end, middle, width, down, blur, inset, tinted, icon)
};

/// A surface: its layers, lowest first, and how it looks in other states.
struct Plate {
    std::string base;    // a plate on which this one is laid: its layers come first
    float radius = 0;    // more than half the height makes round ends
    std::vector<PlateLayer> layers;
    std::optional<Color> ink;                 // of what lies on it
    float drop = 0;                           // so much lower, with all that lies on it
    std::string pressed, disabled, chosen;    // plates for these states
    FIELDS(base, radius, layers, ink, drop, pressed, disabled, chosen)
};

/// How a text is set.
struct TextLook {
    FontFace font = FontFace::Plain;
    float size = 32;
    float line = 0;    // its height as a share of the size; 0: that of the font
    std::optional<Color> color;
    float shadow = 0;     // how far below it its dark double lies
    float opacity = 1;    // of a part of another text, in whose colour it is then
    FIELDS(font, size, line, color, shadow, opacity)
};

/// How many pixels a unit has, and what of the screen's edge stays free.
struct ScreenLook {
    vec2 least{2200, 1080};    // so many units are always seen
    vec2 margin{40, 28};
    FIELDS(least, margin)
};

/// The look of the interface in numbers, all of it: assets/Kit/Theme.yaml.
class Theme : public SingleAsset {
public:
    static Theme& current();
    ~Theme() override;

    const Font& font(FontFace face);
    const Glyph* icon(std::string_view name);
    const Plate* plate(std::string_view name) const { return _plates.find(std::string(name)); }
    const TextLook* text(std::string_view name) const { return _texts.find(std::string(name)); }
    const SpriteData* sprite(std::string_view name);    ///< none when nothing has this name
    /// A picture that the game draws itself, such as a hero that turns. The same name replaces it.
    Sprite add(std::string name, vec2 size, std::function<unsigned()> texture);
    const ScreenLook& screen(bool touch) const { return touch ? _touch : _desktop; }
    Color color(std::string_view name) const;
    float motion(std::string_view name) const;    ///< seconds
    void setLanguage(const std::string& tag);     ///< for the shaper: the same letters join differently
    std::string_view nameOf(TextStyle style) const;
    void tellUnknown(std::string_view sprite);    ///< once for each name

private:
    void Loaded() override;
    std::vector<std::string> chain(std::initializer_list<const char*> weights) const;

    Map<std::string, Color> _colors;
    Map<std::string, Plate> _plates;
    Map<std::string, TextLook> _texts;
    Map<std::string, float> _motion;
    ScreenLook _touch, _desktop;
    FIELDS(_colors, _plates, _texts, _motion, _touch, _desktop)

    std::unique_ptr<Font> _fonts[5], _icons;
    std::string _language = "en";
    std::map<std::string, std::unique_ptr<SpriteData>, std::less<>> _sprites;
    std::set<std::string, std::less<>> _unknown;
};

/// What a Sprite names.
struct SpriteData {
    std::string name;
    const Plate* plate = nullptr;
    const Plate *pressed = nullptr, *disabled = nullptr, *chosen = nullptr;
    const Glyph* icon = nullptr;
    std::string picture;
    std::function<unsigned()> texture;    ///< of what the game draws itself, such as a hero that turns
    vec2 size{0};                         ///< in units, as it was drawn
};

/// A plate in a box; `tint` is for its tinted layers.
void drawPlate(Painter& painter, const Plate& plate, const Area& box, Color tint = {1, 1, 1, 1});

}
