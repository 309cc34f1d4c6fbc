/*
 * Keeps pets busy at random intervals. The four-footed controller draws its next animation and
 * pause ahead, counts time in Update, plays and draws again. The winged one changes between ground
 * and air in Update only while alternating; its other modes are carried out by OnModeChanged. Both
 * act through the PetAnimator beside them, whose stance decides what comes next.
 */
#include "game/Board/Entities/Pets/PetAnimations.h"

#include "engine/base/Enums.h"

namespace tindlewick::pets {

COMPONENT(PetAnimationController, Component)
COMPONENT(ZuverAnimationController, Component)

static float draw(const MinMax& range) { return range.random(Application::current().random()); }

// ---- on four feet -------------------------------------------------------------------------------------------------
Task<> PetAnimationController::Start() {
    _nextAnimationIn = draw(_timeBetweenAnimations);
    _nextAnimation = PickAnimation();
    co_return;
}

void PetAnimationController::Update() {
    _timer += Application::current().deltaTime();
    if (_timer < _nextAnimationIn) return;
    Play(_nextAnimation);
    // Picked after Play, which may have changed the stance and with it the frequencies that apply.
    _nextAnimation = PickAnimation();
    _nextAnimationIn = draw(_timeBetweenAnimations);
    _timer = 0;
}

Animation PetAnimationController::PickAnimation() const {
    auto* frequencies = _animationFrequencies.find(find<PetAnimator>()->CurrentStance());
    if (!frequencies) return Animation::None;
    float total = 0;
    for (auto& [animation, frequency] : *frequencies) total += frequency;
    // Frequencies are weights and need not add up to 1. With 1 and 3 the total is 4; a draw of 2.5
    // leaves 1.5 after the first and -1.5 after the second, which is chosen.
    float left = draw({0, total});
    for (auto& [animation, frequency] : *frequencies)
        if ((left -= frequency) <= 0) return animation;
    return Animation::None;
}

void PetAnimationController::Play(Animation animation) {
    auto& animator = *find<PetAnimator>();
    switch (animation) {
    case Animation::None: break;
    case Animation::Standing: animator.setCurrentStance(Stance::Standing); break;
    case Animation::Sit: animator.setCurrentStance(Stance::Sitting); break;
    case Animation::Sleep: animator.setCurrentStance(Stance::Sleeping); break;
    case Animation::PawLick: animator.Trigger("PawLick", Stance::Sitting); break;
    // The remaining animations are triggered by their enum names, so renaming one changes its
    // trigger.
    default: animator.Trigger(std::string(nameOf(animation)), Stance::Standing);
    }
}

// ---- with wings ---------------------------------------------------------------------------------------------------
void ZuverAnimationController::setCurrentMode(ZuverMode mode) {
    _defaultMode = mode;
    OnModeChanged().forget();
}

Task<> ZuverAnimationController::OnModeChanged() {
    co_await scope.join();
    co_await _changing.newest();
    _timer = 0, _nextAnimationIn = draw(_timeBetweenAnimations);
    auto& animator = *find<PetAnimator>();
    if (_defaultMode == ZuverMode::GroundOnly) animator.setCurrentStance(Stance::Ground);
    // Alternating keeps its present stance until Update swaps it.
    if (_defaultMode != ZuverMode::FlyingOnly) co_return;
    // Seconds become milliseconds: 0.5 waits 500.
    co_await Delay(int(_delayUntilFlying * 1000));
    animator.setCurrentStance(Stance::Fly);
}

void ZuverAnimationController::Update() {
    if (_defaultMode != ZuverMode::Alternating) return;
    _timer += Application::current().deltaTime();
    if (_timer < _nextAnimationIn) return;
    auto& animator = *find<PetAnimator>();
    animator.setCurrentStance(animator.CurrentStance() == Stance::Fly ? Stance::Ground : Stance::Fly);
    _timer = 0, _nextAnimationIn = draw(_timeBetweenAnimations);
}

}
