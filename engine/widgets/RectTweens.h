#pragma once

#include "engine/motion/Tween.h"
#include "engine/widgets/Rect.h"

namespace tindlewick {

/// To another place in its parent. Its target is the rectangle.
inline Tween moveTo(Rect& rect, vec2 place, float seconds) {
    return tweenTo([&rect] { return rect.at(); }, [&rect](vec2 at) { rect.setAt(at); }, place, seconds).target(&rect);
}

}
