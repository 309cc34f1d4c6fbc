#pragma once

#include "game/Board/Stage/Figure.h"

namespace tindlewick::stage {

/// An arrow finds a knight, over and over: the scene that shows what light, motion and effects can do.
class Shot : public Component {
private:
    Task<> Start() override;
    Task<> Fly();

    Ref<Figure> _archer, _knight;
    Ref<SceneObject> _crates, _brokenCrates;
    vec3 _from{0}, _to{0};
    float _flight = 0.36f, _rise = 0.14f;
    FIELDS(_archer, _knight, _crates, _brokenCrates, _from, _to, _flight, _rise)
};

}
