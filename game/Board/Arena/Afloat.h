#pragma once

#include "engine/scene/Component.h"

namespace tindlewick::scenes {

/// Rocks on the water where it lies.
class Afloat : public Component {
private:
    void Created() override;
    void Update() override;

    float _height = 0.035f, _roll = 4, _seconds = 3.4f;    // squares, degrees, of one wave
    FIELDS(_height, _roll, _seconds)

    vec3 _position{0}, _euler{0};
};

}
