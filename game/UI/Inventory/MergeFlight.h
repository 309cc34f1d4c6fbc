#pragma once

#include "engine/widgets/Image.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::inventory {

/// Things that become one: they lie at the ends of a spiral's arms, and fly along them into its middle, where the
/// result grows with each. The arms are drawn by a shader that knows the same curve (see Shaders/Spiral).
class MergeFlight : public Component {
public:
    Task<> Open();    ///< the arms draw themselves, one thing after the other appears
    Task<> Fly();     ///< until the last one has arrived

private:
    Task<> Fly(std::size_t index);
    vec2 placeOf(std::size_t index, float way) const;    // way: 0 to 1, from the end of the arm to the middle
    void show(std::string_view value, float to, float seconds);

    std::vector<Ref<Rect>> _things;
    Ref<Rect> _result;
    Ref<Image> _arms;
    Ref<OpacityGroup> _glow, _panel;
    float _radius = 392, _turns = 0.72f, _stretch = 1.18f;    // wider than high
    float _duration = 1.5f, _gap = 0.2f;
    Asset<audio::SoundEffect> _flightSound, _arrivalSound, _endSound;
    Asset<SceneObject> _landing;    // bursts when the last one is in
    FIELDS(_things, _result, _arms, _glow, _panel, _radius, _turns, _stretch, _duration, _gap, _flightSound,
           _arrivalSound, _endSound, _landing)

    Pin<Material> _curve;
};

}
