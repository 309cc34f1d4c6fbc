/*
 * Reckons with the numbers and colours that describe a painted square: compares, blends and greys
 * them, moves them to and from a material, and stacks them from layers. Two tables pair a field of
 * the whole with its field in a layer and its shader name, and the methods walk these tables. The
 * mark stands in neither, so it is handled by hand where it matters. The builder collects layers,
 * and Build folds them from first to last into one set of properties.
 */
#include "game/Board/TileMaterial.h"

namespace tindlewick::board {

using Properties = ProceduralTileMaterialProperties;
using Layer = ProceduralTileMaterialPropertiesLayer;

const Properties Properties::Default;

namespace {

struct ColorField {
    Color Properties::* of;
    std::optional<Color> Layer::* in;
    ShaderProperty name;
};
struct SizeField {
    float Properties::* of;
    std::optional<float> Layer::* in;
    ShaderProperty name;
};
// A new row here or in sizes also needs its index in the ProceduralTileMaterial constructor, which
// lists the names one by one.
const ColorField colors[] = {{&Properties::backgroundColor, &Layer::backgroundColor, "_Background_Color"},
                             {&Properties::borderColor, &Layer::borderColor, "_Border_Color"},
                             {&Properties::color, &Layer::color, "_Color"},
                             {&Properties::dotColor, &Layer::dotColor, "_Dot_Color"},
                             {&Properties::dotBorderColor, &Layer::dotBorderColor, "_Dot_Border_Color"}};
const SizeField sizes[] = {{&Properties::rectRadius, &Layer::rectRadius, "_Rect_Radius"},
                           {&Properties::rectSize, &Layer::rectSize, "_Rect_Size"},
                           {&Properties::borderSize, &Layer::borderSize, "_Border_Size"},
                           {&Properties::dotSize, &Layer::dotSize, "_Dot_Size"},
                           {&Properties::dotBorderSize, &Layer::dotBorderSize, "_Dot_Border_Size"},
                           {&Properties::gradientDeadzone, &Layer::gradientDeadzone, "_Gradient_Deadzone"},
                           {&Properties::gradientFalloff, &Layer::gradientFalloff, "_Gradient_Falloff"},
                           {&Properties::dotForm, &Layer::dotForm, "_Dot_Form"}};

// Takes the squared distance over all four channels, so colours less than about 0.00001 apart
// count as equal: a step of 0.000001 in one channel gives 1e-12 and passes, one of 0.001 gives
// 1e-6 and doesn't.
bool same(Color a, Color b) {
    const auto off = vec4(a.r, a.g, a.b, a.a) - vec4(b.r, b.g, b.b, b.a);
    return glm::dot(off, off) < 9.9999994e-11f;
}

}

// ---- the whole ------------------------------------------------------------------------------------------------------
Properties Properties::Desaturate(float percentage) const {
    auto result = *this;
    for (auto& field : colors)
        if (auto& color = result.*field.of; !same(color, none)) color = tindlewick::Desaturate(color, percentage);
    return result;
}

bool operator==(const Properties& a, const Properties& b) {
    return a.mark == b.mark && std::ranges::all_of(colors, [&](auto& field) { return same(a.*field.of, b.*field.of); })
           && std::ranges::all_of(sizes, [&](auto& field) { return a.*field.of == b.*field.of; });
}

Properties between(const Properties& from, const Properties& to, float share) {
    auto result = from;
    for (auto& field : colors) result.*field.of = mix(from.*field.of, to.*field.of, share);
    for (auto& field : sizes) result.*field.of = std::lerp(from.*field.of, to.*field.of, share);
    // A blend would pass through other forms: halfway from 1 to 3 lies 2. The form of the end
    // counts if it has a dot, else that of the start.
    result.dotForm = (to.dotSize > 0 ? to : from).dotForm;    // it grows and shrinks as what it is
    if (from.mark == to.mark) return result;
    // What comes out of nothing, and what goes there, keeps its form, its colour and nearly its size.
    if (!from.mark || !to.mark) {
        auto& seen = from.mark ? from : to;
        result.mark = seen.mark;
        result.color = seen.color.withAlpha(result.color.a);
        // From nothing, with size 0, to a mark of size 1, the size begins at 0.8 and is 0.9
        // halfway, while the alpha climbs from 0.
        result.rectSize = std::lerp(seen.rectSize, result.rectSize, 0.2f);
        return result;
    }
    result.mark = share < 0.5f ? from.mark : to.mark;
    result.color = (share < 0.5f ? from : to).color;
    // The marks swap at share 0.5, where this factor is 0; at 0.25 and 0.75 it is 0.5. The cap
    // matters if an easing overshoots: share 1.1 would give 1.2.
    result.color.a *= std::min(1.f, std::abs(1 - 2 * share));
    return result;
}

// ---- on a material --------------------------------------------------------------------------------------------------
ProceduralTileMaterial::ProceduralTileMaterial(Material* material)
    : SafeMaterial(material, {colors[0].name, colors[1].name, colors[2].name, colors[3].name, colors[4].name,
                              sizes[0].name, sizes[1].name, sizes[2].name, sizes[3].name, sizes[4].name, sizes[5].name,
                              sizes[6].name, sizes[7].name}) {}

Properties ProceduralTileMaterial::Properties() const {
    ProceduralTileMaterialProperties result;
    // Without a valid material the defaults come back. The mark stays empty in either case, since
    // it isn't read from the material.
    if (!Valid()) return result;
    for (auto& field : colors) result.*field.of = material()->getColor(field.name);
    for (auto& field : sizes) result.*field.of = material()->getFloat(field.name);
    return result;
}

void ProceduralTileMaterial::setProperties(const ProceduralTileMaterialProperties& properties) {
    if (!Valid()) return;
    for (auto& field : colors) material()->setColor(field.name, properties.*field.of);
    for (auto& field : sizes) material()->setFloat(field.name, properties.*field.of);
}

// ---- from layers ----------------------------------------------------------------------------------------------------
Layer Layer::Desaturate(float percentage) const {
    auto result = *this;
    // Only fields that are set are greyed; an unset one stays unset and still lets the layer below
    // through. targetColor is in no table and follows on its own.
    for (auto& field : colors)
        if (auto& color = result.*field.in) color = tindlewick::Desaturate(*color, percentage);
    if (result.targetColor) result.targetColor = tindlewick::Desaturate(*result.targetColor, percentage);
    return result;
}

ProceduralTileMaterialPropertiesBuilder& ProceduralTileMaterialPropertiesBuilder::AddLayer(const Layer* layer) {
    // Copied, so the caller's layer may be a local that ends right after, as in
    // TileRenderer::AddIndicators.
    if (layer) _layers.push_back(*layer);
    return *this;
}
ProceduralTileMaterialPropertiesBuilder& ProceduralTileMaterialPropertiesBuilder::asAim() {
    // Read only in Build, so it also counts for layers added before this call.
    _isAim = true;
    return *this;
}
ProceduralTileMaterialPropertiesBuilder& ProceduralTileMaterialPropertiesBuilder::asTarget() {
    _isTarget = true;
    return *this;
}

Properties ProceduralTileMaterialPropertiesBuilder::Build(std::optional<float> desaturation) const {
    Properties result;
    for (auto& layer : _layers) {
        // A later layer wins where it says something: a rectSize of 0.9 below an unset one stays
        // 0.9.
        for (auto& field : colors) result.*field.of = (layer.*field.in).value_or(result.*field.of);
        for (auto& field : sizes) result.*field.of = (layer.*field.in).value_or(result.*field.of);
        // Comes after the colours, so a layer's targetColor beats its own color. The plain color
        // of a later layer still replaces it.
        if (_isTarget) result.color = layer.targetColor.value_or(result.color);
        // For somebody aimed at, aimMark goes before targetMark, and both before mark. A layer
        // that has none of them keeps the mark from below.
        auto& mark = _isAim && layer.aimMark         ? layer.aimMark
                     : _isTarget && layer.targetMark ? layer.targetMark
                                                     : layer.mark;
        if (mark) result.mark = mark;
    }
    return desaturation ? result.Desaturate(*desaturation) : result;
}

}
