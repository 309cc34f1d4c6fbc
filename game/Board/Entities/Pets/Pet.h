#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/motion/Animator.h"

namespace tindlewick::pets {

/// In which colours one of a family differs from the others.
struct Coat {
    Color fur, skin{1, 1, 1, 0};    ///< what is dark and bare; clear: as the family is painted
    FIELDS(fur, skin)
};

/// A companion that stands beside its commander, in a match and in the menus. It only looks good.
class Pet : public Component {
public:
    bool canFly() const { return _canFly; }
    void SetSide(int side);    ///< whose colours its scarf has
    void Wear(const Coat& coat);

private:
    bool _canFly = false;
    Asset<Material> _coat;
    FIELDS(_canFly, _coat)
};

}
