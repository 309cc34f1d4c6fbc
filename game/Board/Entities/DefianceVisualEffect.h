#pragma once

#include "engine/scene/SceneObject.h"

namespace tindlewick::entities {

/// Shields that circle somebody. They come and go with the size of its object.
class DefianceVisualEffect : public Component {
private:
    void Created() override;
    void Update() override;

    Asset<SceneObject> _shieldTemplate;
    int _shieldCount = 3;
    float _shieldRadius = 1, _shieldSize = 1, _rotationSpeed = 50;    // squares; degrees a second
    FIELDS(_shieldTemplate, _shieldCount, _shieldRadius, _shieldSize, _rotationSpeed)

    float _turn = 0;
};

}
