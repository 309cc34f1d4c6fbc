#pragma once

#include "engine/scene/Component.h"

namespace tindlewick {
class Animator;
}

namespace tindlewick::entities {

/// The board is seen from high above, where a figure is but its hat. So it leans back about its feet until its face is
/// seen, the more the higher the camera stands, and has a short body, which hides less of whoever stands behind it,
/// and a large head. While somebody is right behind it, it crouches and looks up, so that each has his face in his own
/// square. Whoever looks from beside sees it upright and as tall as it is.
class Lean : public Component {
public:
    quat tilt() const { return _tilt; }    ///< in the world
    void Rise();                           ///< for good: whoever lies down lies on the ground

private:
    void Created() override;
    void Update() override;
    void follow();

    float _share = 0.5f, _from = 35;        // of the degrees by which the camera looks down more than that
    float _body = 1;                        // its height below the head, seen from so high that it leans
    float _neck = 0.8f;                     // where that is
    float _head = 1;                        // its size, seen from there
    float _nod = 0;                         // degrees by which it looks up still more, so that no brim hides the face
    Ref<SceneObject> _capsule;              // what a tap meets
    std::vector<Ref<SceneObject>> _with;    // what floats over it
    // Before somebody: shares of its lean and its height that it gives up, its height below the head, and degrees by
    // which it looks up still more.
    float _straighter = 0.9f, _smaller = 0.16f, _crouch = 0.08f, _lookUp = 10;
    float _roomBeside = 0.5f;    // as much of it before somebody who stands behind, but to one side
    FIELDS(_share, _from, _body, _neck, _head, _nod, _capsule, _with, _straighter, _smaller, _crouch, _lookUp,
           _roomBeside)

    Ref<Animator> _animator;
    std::vector<vec3> _places;    // of those, while it stands upright
    float _upright = 0;           // 1 when it has risen
    float _before = 0;            // 1 when it makes room for whoever is behind it
    float _room = 0;              // that is wanted
    float _sinceLook = 1;
    bool _isRising = false;
    quat _tilt{1, 0, 0, 0};
    float _lower = 0;    // than he is, is his head
    std::tuple<vec3, float, float, std::uint32_t> _seen;
};

}
