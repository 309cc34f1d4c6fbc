#pragma once

#include "engine/graphics/Device.h"
#include "engine/scene/Component.h"

namespace tindlewick::title {

/// The flame that burns in the dark behind the game's name. It fills the screen.
class Flame : public Component {
    void Created() override;
    void draw() const;

    vec2 _foot{0, 0.46f};    // of the flame, in heights of the screen from its lower middle
    float _size = 0.36f;     // in heights of the screen
    FIELDS(_foot, _size)

    std::unique_ptr<graphics::Program> _program;
};

}
