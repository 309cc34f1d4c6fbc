/*
 * Names the easing curves and declares the function that applies them.
 */
#pragma once

#include "engine/base/Values.h"

namespace tindlewick {

// After Linear the names stand in threes, in, out and in-out, which eased() relies on.
ENUM(Ease, std::int32_t, Linear = 0, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
     InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
     InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce)

float eased(Ease ease, float share);    ///< 0 to 1, and beyond for Back and Elastic

}
