/*
 * Keeps the look of the interface as read from data, hands it out by name, and paints the plates
 * made of it. Named colours are registered first; Loaded() then checks the plates and lays each on
 * its base; fonts, icons and sprites are made when first asked for and kept, so pointers to them
 * hold while the theme lives. drawPlate() paints a plate's layers in their order. A material given
 * to setPanelMaterial() changes the panels and bluish greys it paints, until the application's
 * time moves on.
 */
#include "engine/widgets/Theme.h"

#include "engine/base/Document.h"
#include "engine/graphics/PictureSize.h"
#include "engine/widgets/PanelMaterial.h"

namespace tindlewick {

DATA_ASSET(Theme, SingleAsset)

// Templates name colours, and the theme itself does: they must be known before any file is read.
static const BeforeFirstFile namesColors([](Library& library) {
    // Only the colours are taken from the file here, and an entry that doesn't parse is left out.
    auto file = library.source() ? library.source()->read("Kit/Theme.yaml") : std::nullopt;
    if (!file) return;
    auto& named = Application::current().get<NamedColors>().colors;
    try {
        auto theme = readYaml(*file);
        if (auto* colors = theme.find("colors"))
            for (auto& entry : colors->items)
                if (Color color; Color::parse(entry.text, color)) named.set(entry.key, color);
    } catch (const DocumentError&) {}    // told, with its line, when the theme itself is read
});

Theme& Theme::current() { return library().single<Theme>(); }
// Stands here because SpriteData is only defined below Theme in the header, and the unique_ptrs in
// _sprites need the whole type to delete it.
Theme::~Theme() = default;

// Plates are completed in order, so a base already has the layers of its own base when it is
// copied. Only layers, radius and ink pass on. Radius 0 means not given: on a rounded base a plate
// can't ask for sharp corners with it.
void Theme::Loaded() {
    for (auto& [name, plate] : _plates) {
        for (auto* other : {&plate.base, &plate.pressed, &plate.disabled, &plate.chosen})
            if (!other->empty() && !_plates.contains(*other))
                throw AuthoringError(
                    fmt::format("{}.yaml: {} names a plate '{}' that isn't there", path(), name, *other));
        if (plate.base.empty()) continue;
        auto& base = *_plates.find(plate.base);    // complete: it stands above
        plate.layers.insert(plate.layers.begin(), base.layers.begin(), base.layers.end());
        if (plate.radius == 0) plate.radius = base.radius;
        if (!plate.ink) plate.ink = base.ink;
    }
}

// Collects weight by weight, and within a weight subset by subset: Title gets the files of
// grenze-600 before those of alegreya-sans-700. Missing files are skipped; it throws only when
// there is none at all.
std::vector<std::string> Theme::chain(std::initializer_list<const char*> weights) const {
    std::vector<std::string> files;
    auto source = library().source();
    for (std::string weight : weights)
        for (auto* subset : {"latin", "latin-ext", "vietnamese", "cyrillic", "cyrillic-ext", "greek", "greek-ext"})
            if (auto file = source ? source->read(fmt::format("Baked/{}-{}.ttf", weight, subset)) : std::nullopt)
                files.push_back(std::move(*file));
    if (files.empty())
        throw std::runtime_error(
            fmt::format("assets/Baked/{}-latin.ttf is missing; the build's target 'baked' makes it", *weights.begin()));
    return files;
}

// _fonts has one place for each of the five faces, so a new face needs a case here and a sixth
// place there.
const Font& Theme::font(FontFace face) {
    auto& font = _fonts[int(face)];
    if (!font) {
        switch (face) {
        case FontFace::Plain: font = std::make_unique<Font>(chain({"alegreya-sans-500"})); break;
        case FontFace::Strong: font = std::make_unique<Font>(chain({"alegreya-sans-700"})); break;
        case FontFace::Emphasis: font = std::make_unique<Font>(chain({"alegreya-sans-800"})); break;
        case FontFace::Title: font = std::make_unique<Font>(chain({"grenze-600", "alegreya-sans-700"})); break;
        case FontFace::Figure: font = std::make_unique<Font>(chain({"grenze-700", "alegreya-sans-800"})); break;
        }
        // setLanguage() reaches only the fonts that exist by then; one made later takes the
        // remembered tag here.
        font->setLanguage(_language);
    }
    return *font;
}

void Theme::setLanguage(const std::string& tag) {
    _language = tag;
    for (auto& font : _fonts)
        if (font) font->setLanguage(tag);
}

const Glyph* Theme::icon(std::string_view name) {
    if (!_icons) {
        auto source = library().source();
        auto file = source ? source->read("Baked/icons.ttf") : std::nullopt;
        if (!file) throw std::runtime_error("assets/Baked/icons.ttf is missing; the build's target 'baked' makes it");
        _icons = std::make_unique<Font>(std::vector{std::move(*file)});
    }
    return _icons->named(name);
}

Color Theme::color(std::string_view name) const {
    auto* found = _colors.find(std::string(name));
    return found ? *found : Color{1, 0, 1, 1};
}

float Theme::motion(std::string_view name) const {
    auto* found = _motion.find(std::string(name));
    return found ? *found : 0.2f;
}

// Prefers .png to .jpg. A width of 0 tells sprite() that there is neither.
static vec2 pictureSize(const std::string& path) {
    auto& source = library().source();
    for (auto* ending : {".png", ".jpg"})
        if (auto file = source ? source->read(path + ending) : std::nullopt)
            return vec2(graphics::sizeOfPicture(*file));
    return vec2(0);
}

// Plates begin with a capital letter, pictures have a folder, all else is an icon.
const SpriteData* Theme::sprite(std::string_view name) {
    if (auto known = _sprites.find(name); known != _sprites.end()) return known->second.get();
    SpriteData data{std::string(name)};
    if (name.find('/') != name.npos) {
        data.size = pictureSize(data.name);
        if (data.size.x == 0) return nullptr;
        data.picture = data.name;
    } else if (auto* plate = this->plate(name)) {
        auto state = [&](const std::string& other) { return other.empty() ? nullptr : this->plate(other); };
        data.plate = plate;
        data.pressed = state(plate->pressed);
        data.disabled = state(plate->disabled);
        data.chosen = state(plate->chosen);
    } else if ((data.icon = icon(name))) data.size = {_icons->widthOf(*data.icon), 1};
    else return nullptr;
    auto& kept = _sprites[data.name];
    kept = std::make_unique<SpriteData>(std::move(data));
    return kept.get();
}

// An entry of this name is changed in place, so sprites handed out before lead to the new texture
// as well.
Sprite Theme::add(std::string name, vec2 size, std::function<unsigned()> texture) {
    auto& data = _sprites[name];
    if (!data) data = std::make_unique<SpriteData>();
    data->name = std::move(name), data->size = size, data->texture = std::move(texture);
    return {data.get()};
}

// An empty text and "none" are valid and give a sprite without data; false means a name that
// nothing has.
bool Sprite::parse(std::string_view text, Sprite& sprite) {
    sprite.data = text == "none" || text.empty() ? nullptr : Theme::current().sprite(text);
    return sprite.data || text == "none" || text.empty();
}

void Sprite::print(std::string& out) const { out += data ? data->name : "none"; }

// Replaces an unknown name by "uncertainty". If that is missing too, the sprite has no data.
Sprite Sprite::named(std::string_view name) {
    Sprite sprite;
    if (parse(name, sprite)) return sprite;
    Theme::current().tellUnknown(name);
    parse("uncertainty", sprite);
    return sprite;
}

void Theme::tellUnknown(std::string_view sprite) {
    if (_unknown.emplace(sprite).second) logError("There is no sprite '{}'", sprite);
}

bool TextStyle::parse(std::string_view text, TextStyle& style) {
    style.look = Theme::current().text(text);
    return style.look;
}

void TextStyle::print(std::string& out) const { out += Theme::current().nameOf(*this); }

// Compares addresses, not contents, so a copy of a look has no name.
std::string_view Theme::nameOf(TextStyle style) const {
    for (auto& [name, look] : _texts)
        if (&look == style.look) return name;
    return "none";
}

// ---- what panels are made of
namespace {
struct Worn {
    PanelMaterial material;
    Color above, below;    // of the theme, in whose place it comes
    double since = -1;
};
}
// Must be called again whenever the time has moved on: worn() accepts the material only while
// time() gives exactly the value stored here.
void setPanelMaterial(const PanelMaterial& material) {
    auto& theme = Theme::current();
    Application::current().get<Worn>() = {material, theme.color("panel"), theme.color("panelFoot"),
                                          Application::current().time()};
}
static const Worn* worn() {
    auto& worn = Application::current().get<Worn>();
    return worn.since == Application::current().time() ? &worn : nullptr;
}

// Its points come to lie on the screen's, or it would blur; only on the finest screens on two by two of them.
static void drawGrain(Painter& painter, const Sprite& grain, const Area& box, float radius, float alpha) {
    // With a tile of 64 points, a unit of 1.5 gives 1.36, rounded to 1: 64 / 1.5 = 42.7 units,
    // which are 64 points on the screen. A unit of 2 gives 1.82, rounded to 2: 64 units, or 128
    // points. The loops advance by this size, so the grain must have one.
    const vec2 size = grain.data->size * std::max(1.f, std::round(painter.unit() / 1.1f)) / painter.unit();
    for (float y = 0; y < box.height; y += size.y)
        for (float x = 0; x < box.width; x += size.x)
            painter.picture(box, radius, grain.data->picture, {box.x + x, box.y + y, size.x, size.y}, {1, 1, 1, alpha});
}
/// Whether this layer is one of them, and was drawn so.
static bool drawMaterial(Painter& painter, const PlateLayer& layer, const Area& box, float radius, float alpha) {
    const auto* worn = tindlewick::worn();
    // Looks at the layer's colours as the theme has them, before tint and tone: only a fill from
    // exactly "panel" to "panelFoot" matches, and one without a second colour doesn't.
    if (!worn || layer.color != worn->above || layer.to != worn->below) return false;
    auto& [above, below, grain] = worn->material;
    painter.shape(box, radius, {above.withAlpha(alpha), below.withAlpha(alpha), layer.way, layer.start, layer.end});
    if (grain) drawGrain(painter, grain, box, radius, alpha);
    return true;
}

static float brightness(Color color) { return 0.3f * color.r + 0.59f * color.g + 0.11f * color.b; }

// Buttons, rows and wells are of the panels' blue grey in the theme: on a material they are of its colour, as bright as
// they were. What is more colourful or lighter than that means something, and stays.
static Color toned(Color color) {
    const auto* worn = tindlewick::worn();
    const float blue = color.b - color.r;
    if (!worn || blue <= 0 || color.b > 0.56f || blue > 0.56f * color.b) return color;
    // Where green lies between red, at 0, and blue, at 1. For the colour 0.2, 0.25, 0.3 it is 0.05
    // / 0.1 = 0.5, which passes.
    if (const float hue = (color.g - color.r) / blue; hue < 0.4f || hue > 1) return color;
    const auto& panel = worn->above;
    // How colourful it is beside the theme's panel, at most 1. The same colour has 0.1 / 0.3 =
    // 0.33; beside a panel with 0.5 its share is 0.67.
    const float share = std::min(1.f, blue / color.b / ((panel.b - panel.r) / panel.b));
    const auto& above = worn->material.above;
    const float bright = brightness(color), scale = bright / brightness(above);
    // Mixes a grey with the material's colour, both as bright as the old colour, so the mix is
    // too. Scaling divides by the material's brightness, which must not be 0.
    return {glm::mix(bright, above.r * scale, share), glm::mix(bright, above.g * scale, share),
            glm::mix(bright, above.b * scale, share), color.a};
}

void drawPlate(Painter& painter, const Plate& plate, const Area& whole, Color tint) {
    for (const auto& layer : plate.layers) {
        // A tinted layer takes the whole tint, any other only its alpha, so that a plate fades as
        // one.
        auto color = layer.tinted ? layer.color * tint : layer.color.withAlpha(layer.color.a * tint.a);
        auto to = layer.to ? layer.tinted ? *layer.to * tint : layer.to->withAlpha(layer.to->a * tint.a) : color;
        if (!layer.tinted) color = toned(color), to = toned(to);
        auto box = whole.grown(-layer.inset);
        // The corners shrink with the box and so keep a common centre: a radius of 12 with an
        // inset of 4 becomes 8.
        float radius = std::max(0.f, plate.radius - layer.inset);
        switch (layer.kind) {
        case LayerKind::Fill:
            if (drawMaterial(painter, layer, box, radius, color.a)) break;
            painter.shape(box, radius, {color, to, layer.way, layer.start, layer.end, layer.middle});
            break;
        case LayerKind::Ring: painter.ring(box, radius, color, layer.width); break;
        case LayerKind::Shadow: painter.shadow(box, radius, color, layer.blur, layer.down, layer.width); break;
        case LayerKind::Inner: painter.inner(box, radius, color, layer.blur, layer.down, layer.width); break;
        case LayerKind::Frame: {
            auto& theme = Theme::current();
            painter.frame(box, *theme.icon("frame"), *theme.icon("bead"), color, to);
            break;
        }
        case LayerKind::Icon:
            // `width` is the icon's height here. One with a size of 0.8 by 1 and a width of 40 is
            // 32 wide, and begins 16 left of the middle and 20 above it. The name must be that of
            // an icon, since plates and pictures have no glyph; an unknown one draws nothing.
            if (auto* data = Theme::current().sprite(layer.icon))
                painter.icon(*data->icon, box.middle() - vec2(data->size.x, 1) * layer.width / 2.f, layer.width, color);
        }
    }
}

}
