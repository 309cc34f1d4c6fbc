#pragma once

#include "engine/physics/NavAgent.h"
#include "game/Board/Entities/Animations/AnimationController.h"

namespace tindlewick::animations {

/// Couples a pawn's steps with its agent: the agent says where to go and how fast, the walking clip makes the way.
class ApplyRootMotion : public Component {
public:
    bool UpdateRotation = false;    ///< clips turn the pawn too

protected:
    void Created() override;
    Task<> Start() override;
    void Update() override;

private:
    void HandleRootMotion();

    float _rotationSpeed = 5;
    FIELDS(_rotationSpeed)

    vec2 _smoothVelocity{0};
    bool _walks = false;    // a model without a walk of its own is carried by the agent
    Ref<AnimationController> _animationController;
    Ref<NavAgent> _agent;
    Ref<Animator> _animator;
};

}
