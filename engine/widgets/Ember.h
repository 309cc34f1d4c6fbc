#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick {

class Bar;

/// What glows at the end of a bar that burns down. It flickers.
class Ember : public Widget {
    void LateUpdate() override;
    Ref<Bar> _bar;
    float _next = 0;
    Random _random;    // of its own: a flame must not change the dice
    void Created() override;
};

}
