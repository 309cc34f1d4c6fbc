#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/motion/Animator.h"

namespace tindlewick::pets {

/// A companion that stands beside its commander, in a match and in the menus. It only looks good.
class Pet : public Component {
public:
    bool canFly() const { return _canFly; }
    void SetSide(int side);    ///< whose colours its scarf has

private:
    void Created() override;
    bool _canFly = false;
    Asset<Material> _coat;    // none: as its family is painted
    FIELDS(_canFly, _coat)
};

}
