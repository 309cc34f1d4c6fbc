#pragma once

#include "engine/graphics/Camera.h"
#include "engine/motion/Tween.h"

namespace tindlewick::chests {

/// The light of a stage. Before something precious the candles hold their breath, and then flare up.
class StageLight : public Component {
public:
    Task<> HoldBreath();
    void Flare();
    void Reset();

private:
    void show(float share);
    void turnTo(float share, float seconds);

    Ref<Camera> _camera;
    std::vector<Ref<Lamp>> _lamps;
    float _heldShare = 0.5f, _heldDuration = 0.4f, _flareShare = 1.35f, _flareDuration = 0.7f;
    FIELDS(_camera, _lamps, _heldShare, _heldDuration, _flareShare, _flareDuration)

    float _share = 1;
    std::optional<MoodValues> _mood;    // as authored, with the strengths of the lamps
    std::vector<float> _strengths;
};

}
