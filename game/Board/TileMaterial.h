#pragma once

#include "engine/base/Colors.h"
#include "engine/base/Map.h"
#include "engine/graphics/SafeMaterial.h"

// How a square of the board is painted: a mark in some colour and size, and a dot. Layers say parts of it, and are
// stacked to the whole.
namespace tindlewick::board {

struct ProceduralTileMaterialProperties {
    static constexpr Color none{0, 0, 0, 0};
    Color backgroundColor = none, borderColor = none, color = none, dotColor = none, dotBorderColor = none;
    float rectRadius = 0, rectSize = 0, borderSize = 0, dotSize = 0, dotBorderSize = 0, gradientDeadzone = -1,
          gradientFalloff = 1;
    float dotForm = 0;    ///< of what the dot tells: 0 itself, 1 crossed swords, 2 a cross that heals, 3 a star
    Asset<Model> mark;    ///< in the colour, instead of the rectangle that the numbers above describe

    static const ProceduralTileMaterialProperties Default;    ///< nothing to be seen
    ProceduralTileMaterialProperties Desaturate(float percentage) const;
    friend bool operator==(const ProceduralTileMaterialProperties& a, const ProceduralTileMaterialProperties& b);
};
/// Every number on its way. From one mark to another it fades out and in.
ProceduralTileMaterialProperties between(const ProceduralTileMaterialProperties& from,
                                         const ProceduralTileMaterialProperties& to, float share);

class ProceduralTileMaterial : public SafeMaterial {
public:
    explicit ProceduralTileMaterial(Material* material);
    ProceduralTileMaterialProperties Properties() const;
    void setProperties(const ProceduralTileMaterialProperties& properties);
};

/// Some of the properties; the others are those of the layers below.
struct ProceduralTileMaterialPropertiesLayer {
    std::optional<Color> backgroundColor, borderColor, color, dotColor, dotBorderColor;
    std::optional<float> rectRadius, rectSize, borderSize, dotSize, dotBorderSize, gradientDeadzone, gradientFalloff,
        dotForm;
    Asset<Model> mark;
    Asset<Model> aimMark;    // round somebody who could be aimed at
    // Of what is aimed at, where that looks otherwise.
    Asset<Model> targetMark;
    std::optional<Color> targetColor;
    FIELDS(backgroundColor, borderColor, color, dotColor, dotBorderColor, rectRadius, rectSize, borderSize, dotSize,
           dotBorderSize, gradientDeadzone, gradientFalloff, dotForm, mark, aimMark, targetMark, targetColor)
    ProceduralTileMaterialPropertiesLayer Desaturate(float percentage) const;
};

class ProceduralTileMaterialPropertiesBuilder {
public:
    using Layer = ProceduralTileMaterialPropertiesLayer;
    ProceduralTileMaterialPropertiesBuilder& AddLayer(const Layer* layer);    ///< none adds nothing
    ProceduralTileMaterialPropertiesBuilder& asAim();
    ProceduralTileMaterialPropertiesBuilder& asTarget();
    bool HasLayers() const { return !_layers.empty(); }
    ProceduralTileMaterialProperties Build(std::optional<float> desaturation = {}) const;

private:
    std::vector<Layer> _layers;
    bool _isAim = false, _isTarget = false;
};

ENUM(ProceduralTileMaterialLayer, std::int32_t,
     NoGradient = 0, MovableRectSize, MovableColor, ExtendedMovableColor, ActionTargetableGradient,
     ActionTargetableRectSize, ActionTargetedRectSize, ActionIndicatorDotSize, AttackTargetColor, HealTargetColor,
     AttackIndicatorDotColor, AttackIndicatorDotBorderColor, HealIndicatorDotColor, HealIndicatorDotBorderColor,
     PlaceableRectSize, SummonableColor, SummonTargetColor, SummonableRectSize, SelectableRectSize, SelectableColor,
     SkillTargetColor, SkillIndicatorDotColor, SkillIndicatorDotBorderColor, ExtendedAttackColor, VantageColor,
     ExtendedHealColor, BesideZoneColor, StrikeBesideZoneColor)

}
