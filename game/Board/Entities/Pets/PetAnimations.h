#pragma once

#include "engine/base/MinMax.h"
#include "game/Board/Entities/Pets/PetAnimator.h"

// What companions do of their own accord while nobody asks anything of them.
namespace tindlewick::pets {

ENUM(Animation, std::int32_t,
     None = 0, Standing, EarScratch, EarTwitch, LookAround, Stretch, Sit, PawLick, Sleep, Turn)

/// Now and then one that walks on four feet moves, as likely as its stance says.
class PetAnimationController : public Component {
private:
    Task<> Start() override;
    void Update() override;
    Animation PickAnimation() const;
    void Play(Animation animation);

    MinMax _timeBetweenAnimations{10, 60};
    Map<Stance, Map<Animation, float>> _animationFrequencies;
    FIELDS(_timeBetweenAnimations, _animationFrequencies)

    Animation _nextAnimation{};
    float _nextAnimationIn = 0, _timer = 0;
};

ENUM(ZuverMode, std::int32_t, Alternating = 0, FlyingOnly, GroundOnly)

/// One with wings rests on the ground, flies, or does both by turns.
class ZuverAnimationController : public Component {
public:
    ZuverMode CurrentMode() const { return _defaultMode; }
    void setCurrentMode(ZuverMode mode);

private:
    void Enabled() override { OnModeChanged().forget(); }
    void Update() override;
    Task<> OnModeChanged();

    ZuverMode _defaultMode = ZuverMode::Alternating;
    MinMax _timeBetweenAnimations{10, 60};
    float _delayUntilFlying = 0.5f;
    FIELDS(_defaultMode, _timeBetweenAnimations, _delayUntilFlying)

    float _nextAnimationIn = 0, _timer = 0;
    Latest _changing;
};

}
