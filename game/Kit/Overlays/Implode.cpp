/*
 * Sends sparks from the overlay to a target widget once a popup is answered with Yes. ImplodePopup
 * picks the target, its own or the newest registered one, and makes the effect; SpawnParticles
 * starts the sparks one by one, and Fly takes each through appearing, resting and flying. The
 * effect is destroyed after the last spark is done.
 */
#include "game/Kit/Overlays/Implode.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Presses.h"

namespace tindlewick::ui {

COMPONENT(ImplodeParticleTarget, Component)
COMPONENT(SparkleController, Component)
COMPONENT(PopupImplodeController, Component)
COMPONENT(ImplodePopup, Component)

void ImplodeParticleTarget::Created() {
    if (auto* spawner = UIInstancer::Instance()) spawner->RegisterImplodeParticleTarget(find<Rect>());
}
void ImplodeParticleTarget::Destroyed() {
    if (auto* spawner = UIInstancer::Instance()) spawner->UnRegisterImplodeParticleTarget(find<Rect>());
}

void SparkleController::PlayTargetSound() {
    if (_audioPlayer) _audioPlayer->Play();
}

Task<> PopupImplodeController::SpawnParticles(Ref<Rect> particleTarget) {
    co_await scope.join();
    if (_audioPlayer) _audioPlayer->Play();
    // Taken once, in the overlay's coordinates: the sparks still have a goal if the target goes
    // away.
    const auto place = UIInstancer::Instance()->PermanentOverlay()->fromScreen(particleTarget->onScreen().middle());
    std::vector<IPromise> flying;
    for (int i = 0; i < _particleAmount; ++i) {
        flying.push_back(Fly(particleTarget, place));
        co_await Delay(_spawnDelay);
    }
    // By default the last of 10 sparks starts after 9 * 200 = 1800 ms and needs 1500 ms more, so
    // this ends after about 3.3 s.
    co_await All(flying);
    OnSequenceFinished();
}

Task<> PopupImplodeController::Fly(Ref<Rect> particleTarget, vec2 place) {
    co_await scope.join();
    auto* made =
        Instantiate<SparkleController>(*_sparklePrefab, &UIInstancer::Instance()->PermanentOverlay()->object());
    Ref<SparkleController> sparkle = made;
    Ref<Rect> rect = made->find<Rect>();
    const auto move = [rect](vec2 to, float seconds, Ease ease) { return moveTo(*rect, to, seconds).ease(ease); };
    auto& random = Application::current().random();
    // The root spreads the sparks evenly over the disc: a draw of 0.25 gives 0.5, and half the
    // radius encloses a quarter of the area.
    const float angle = random.range(0.f, 6.2831853f), far = std::sqrt(random.range(0.f, 1.f));
    const auto size = rect->transform().localScale();
    rect->transform().setLocalScale(vec3(0));
    tweenLocalScale(rect->transform(), size, _spawnDuration).ease(_spawnEase);
    co_await move(vec2(std::cos(angle), std::sin(angle)) * far * float(_spawnRadius), _spawnDuration, _spawnEase);
    co_await Delay(_moveAnimationDelay);
    if (rect) co_await move(place, _moveDuration, _moveEase);
    if (!sparkle) co_return;
    sparkle->PlayTargetSound();
    Destroy(&sparkle->object());
    // The target may have gone while the spark was on its way.
    if (auto* clickable = particleTarget ? particleTarget->find<kit::Clickable>() : nullptr) clickable->AnimateClick();
}

Task<> ImplodePopup::Start() {
    find<popups::Popup>()->onYes.add(this, &ImplodePopup::HandleYes);
    co_return;
}

// The popup itself is gone by then: the sparks hang on what it lay on.
Task<> ImplodePopup::HandleYes() {
    auto target = _targetTransform ? _targetTransform : UIInstancer::Instance()->GetLastParticleTarget();
    if (!_implodePrefab || !target) co_return;
    Ref<PopupImplodeController> effect = Instantiate<PopupImplodeController>(*_implodePrefab, object().parent());
    co_await effect->SpawnParticles(target);
    Destroy(&effect->object());
}

}
