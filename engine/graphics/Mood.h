#pragma once

#include "engine/base/Values.h"
#include "engine/scene/Component.h"
#include "engine/scene/Library.h"

namespace tindlewick {

/// The light and the air of a scene: what cameras draw it with, and blend between.
struct MoodValues {
    vec3 sunTravels{-0.46f, -0.67f, 0.59f};
    Color sunColor{1, 0.894f, 0.737f, 1};
    float sun = 1.43f, fill = 0.85f;
    Color sky, ground;          ///< the fill light from above and below
    Color front{0, 0, 0, 1};    ///< a soft light on figures from where one looks, and lower: under hats and helmets
    float rim = 0;              ///< how much more the outlines of figures shine
    Color fog;
    vec3 fogByPlace{7, 16.5f, 0.85f};    ///< from, to, most; measured from the middle of the scene
    vec3 fogByEye{12, 45, 0};
    Color horizon, haze, zenith;    ///< the backdrop
    Color leaves{0, 0, 0, 0};       ///< what grass and trees turn to; a: how much
    vec3 blur{7.5f, 13, 0};         ///< of the distance: from, to, pixels of a picture 2400 wide
    float glow = 0.4f;
    float flames = 1;    ///< how bright they burn: from close by, less shows more of their colour
    vec3 middle{6, 0, 7};
    vec3 shadowMiddle{6, 0, 7};
    float shadowed = 28;       ///< the long side of what gets shadows, along z: the less, the sharper
    bool isOutside = false;    ///< the weather comes over it
    bool floats = false;       ///< glows and blur are computed in light, not in colours: for close views
    FIELDS(sunTravels, sunColor, sun, fill, sky, ground, front, rim, fog, fogByPlace, fogByEye, horizon, haze, zenith,
           leaves, isOutside, blur, glow, flames, middle, shadowMiddle, shadowed, floats)
};
MoodValues mix(const MoodValues& from, const MoodValues& to, float share);

/// assets/Moods: a match, a shot, the hub at dawn, by day and by night.
class Mood : public DataAsset {
public:
    MoodValues values;
    FIELDS(values)
};

/// What a day brings to all moods outside: the hour, and the season.
class Weather : public DataAsset {
public:
    MoodValues over(MoodValues mood) const;

private:
    Color _sunColor, _sky, _ground, _air, _leaves;
    float _sun = 1;    // times that of the mood
    FIELDS(_sunColor, _sky, _ground, _air, _leaves, _sun)
};

/// A small light without shadow. The four strongest of a picture count.
class Lamp : public Component {
public:
    Color color{1, 0.702f, 0.278f, 1};
    float strength = 1;
    float lasts = 0;    ///< seconds until it has faded; 0: for ever
    FIELDS(color, strength, lasts)
    float shining() const;    ///< of its strength, at this moment

private:
    double _since = 0;
    void Enabled() override;
    void Disabled() override;
};

}
