#pragma once

#include "engine/motion/Ease.h"

namespace tindlewick::kit {

/// Lengths and easings that a designer tunes. Every use decides which of the fields it reads.
struct AnimationSettings {
    float duration = 0;
    Ease easing = Ease::Linear;
    float delay = 0;
    FIELDS(duration, easing, delay)
};
struct AnimationSettingsFloat : AnimationSettings {
    float originalValue = 0, targetValue = 0, startValue = 0;
    FIELDS_OF(AnimationSettings, originalValue, targetValue, startValue)
};
struct AnimationSettingsColor : AnimationSettings {
    Color originalValue, targetValue, startValue;
    FIELDS_OF(AnimationSettings, originalValue, targetValue, startValue)
};

}
