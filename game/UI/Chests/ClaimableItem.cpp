/*
 * Moves a card from its appearance to its end: it grows, lifts while hovered, turns once with
 * light, sound and a burst, and shrinks away. Setup has to come first, because the moves start
 * from the pose it stores and the colours from its item. The flags _didAppear, _isHovering and
 * _isRevealed decide which calls do anything, and once the card is revealed, hovering no longer
 * touches its glow. Which face is drawn depends on none of them, only on where the camera stands.
 */
#include "game/UI/Chests/ClaimableItem.h"

#include "engine/base/Screen.h"
#include "engine/motion/TransformTweens.h"

namespace tindlewick::chests {

COMPONENT(ClaimableItem, Component)
COMPONENT(ClaimableItemRevealEffect, Component)

bool IsMobile() { return Application::current().get<Screen>().isTouch; }

static void setColors(ParticleSystem& particles, const Map<Rarity, Gradient>& gradients, Rarity rarity) {
    // A rarity without a gradient leaves the particles in the colours they had.
    if (auto* gradient = gradients.find(rarity)) particles.colors = *gradient;
}

void ClaimableItemRevealEffect::Colorize(Rarity rarity) {
    setColors(*_main, _mainRarityGradients, rarity);
    setColors(*_spikes, _spikesRarityGradients, rarity);
    setColors(*_glow, _glowRarityGradients, rarity);
}

// ---- the card -----------------------------------------------------------------------------------------------------
void ClaimableItem::Created() {
    _pace = findAbove<Pace>();
    _light = findAbove<StageLight>();
    // Remembered before SteadyGlow overwrites it, so that the ordinary glow can come back.
    _initialGlowLifetime = _glowParticleSystem->lifetime;
    _glowParticleSystem->Stop();
    _glowSparksParticleSystem->Stop();
    _backCanvasGroup->setAlpha(0);
    _frontCanvasGroup->setAlpha(0);
    _flash->setAlpha(0);
}

Pin<items::ItemView> ClaimableItem::GetItemView(items::Item item) {
    auto view = Create<items::ItemView>(std::move(item));
    view->buyable = false;
    view->showItemDetails = view->showEquipmentDetails = view->showQualityInPercent = true;
    return view;
}

void ClaimableItem::Setup(items::Item item) {
    _item = std::move(item);
    // The card must already stand in its place: hovering and turning are measured from this pose.
    _initialPosition = transform().position();
    _initialRotation = transform().rotation();
    SetActiveSafe(_tradableEdge, !_item.nftItem.nonNft);
    _frontItem->Init(GetItemView(_item));
    showSide();
}

/// Each face is there while it looks at the camera; from behind it would show through.
void ClaimableItem::LateUpdate() { showSide(); }
void ClaimableItem::showSide() {
    auto* camera = Camera::main();
    // Without a camera the eye is put one unit behind the card, which makes the product below 1
    // and shows the back.
    const auto eye = camera ? camera->transform().position() : transform().position() - transform().forward();
    // Positive when the card's forward axis points away from the eye. With forward along +z, a
    // card at the origin and an eye at z -5 give 5, so face down.
    const bool isFaceDown = glm::dot(transform().forward(), transform().position() - eye) > 0;
    if (_backCanvas->isEnabled() == isFaceDown && _frontCanvas->isEnabled() != isFaceDown) return;
    _backCanvas->setEnabled(isFaceDown);
    _frontCanvas->setEnabled(!isFaceDown);
}

// ---- its glow -----------------------------------------------------------------------------------------------------
void ClaimableItem::Colorize(Rarity rarity) {
    if (!_rarityGlowGradients.contains(rarity)) return;
    setColors(*_glowParticleSystem, _rarityGlowGradients, rarity);
    // Gold goes before rarity, whatever rarity the item has.
    if (isGold()) _glowSparksParticleSystem->colors = _goldGlowSparksGradient;
    else setColors(*_glowSparksParticleSystem, _rarityGlowSparksGradients, rarity);
}

void ClaimableItem::SteadyGlow(bool active) {
    auto& glow = *_glowParticleSystem;
    // Particles live for two full durations, so they don't die within one cycle of the system.
    // Stopping and playing again starts the glow afresh with the new lifetime.
    glow.lifetime = active ? Range{2 * glow.duration, 2 * glow.duration} : _initialGlowLifetime;
    glow.Stop();
    glow.Play();
    _glowSparksParticleSystem->Stop();
    if (active && isGold()) _glowSparksParticleSystem->Play();
}

/// Face down and left alone. Only a finger, which can't ask, is told what lies there.
void ClaimableItem::showRest() {
    Colorize(IsMobile() ? rarity() : Rarity::Common);
    if (IsMobile() && isGold()) _glowSparksParticleSystem->Play();
}

// ---- its moves ----------------------------------------------------------------------------------------------------
Task<> ClaimableItem::Appear() {
    co_await scope.join();
    for (auto& group : {_backCanvasGroup, _frontCanvasGroup})
        group->tweenAlpha(1, _appearCanvasFadeDuration).ease(_appearCanvasFadeEasing);
    co_await _pace->Move(&object(), _appearDuration, _appearEasing, [this](float share) {
        // The floor keeps the scale off zero, where a transform can't be inverted.
        transform().setLocalScale(vec3(_appearFinalScale * std::max(share, 0.001f)));
    });
    _didAppear = true;
    // The card may have been turned while it was still growing; resting colours would then
    // overwrite the glow Reveal has set.
    if (_isRevealed) co_return;
    showRest();
    _glowParticleSystem->Play();
}

Tween ClaimableItem::moveTo(vec3 place) {
    // Hovering in and out may follow each other quickly, and two tweens would pull the card to
    // different places.
    killTweens(&object());
    return tweenPosition(transform(), place, _hoverInOutDuration).ease(_hoverInOutEasing);
}

Task<> ClaimableItem::StartHover() {
    if (!_didAppear || _isHovering) co_return;
    co_await scope.join();
    _isHovering = true;
    if (!_isRevealed) {
        Colorize(rarity());
        SteadyGlow(true);
        // Sparks fly for any rarity while hovered, whereas SteadyGlow starts them for gold alone.
        _glowSparksParticleSystem->Play();
    }
    // Taken from the resting pose, not the present one, so repeated hovering doesn't add up and a
    // turned card moves the same way.
    co_await moveTo(_initialPosition - _initialRotation * vec3(0, 0, _hoverOffset));
}

Task<> ClaimableItem::StopHover() {
    if (!_didAppear || !_isHovering) co_return;
    co_await scope.join();
    _isHovering = false;
    if (!_isRevealed) {
        SteadyGlow(false);
        showRest();
    }
    co_await moveTo(_initialPosition);
}

Task<> ClaimableItem::Reveal() {
    // Set before the first wait, so a second call ends at once and hovering or appearing leaves
    // the glow alone from now on.
    if (std::exchange(_isRevealed, true)) co_return;
    co_await scope.join();
    Colorize(rarity());
    SteadyGlow(true);
    const float swell = isPrecious() ? _preciousSwell : _revealSwell;
    if (isPrecious()) co_await _light->HoldBreath();

    if (_turnSound) _turnSound->Play();
    const auto back = _initialRotation * vec3(0, 0, -1);
    // Not awaited yet: the burst, the flash and the sounds start while the card is still turning.
    auto turning = _pace->Move(&object(), _revealDuration, _revealEasing, [=, this](float share) {
        transform().setRotation(_initialRotation * glm::angleAxis(share * glm::pi<float>(), vec3(0, 1, 0)));
        // The sine peaks halfway: a swell of 0.12 gives size 1.12 at share 0.5 and 1 again at the
        // end. The clamp keeps an easing that overshoots from making the size dip below 1.
        const float size = 1 + swell * std::sin(std::clamp(share, 0.f, 1.f) * glm::pi<float>());
        transform().setLocalScale(vec3(_appearFinalScale * size));
    });
    co_await _pace->Wait(_revealEffectDelay);
    // A precious card without an effect of its own falls back to the ordinary one.
    auto& shown = isPrecious() && _preciousRevealEffect.HasPrefab() ? _preciousRevealEffect : _revealEffect;
    // The burst sits on the far side of the card, opposite to back, and faces along back. As a
    // sibling it neither turns nor swells with it.
    auto* effect = Effect(shown)
                       .SetParent(object().parent())
                       .SetPosition(_initialPosition - back * _revealEffectOffset)
                       .SetRotation(lookRotation(back))
                       .SetScale(vec3(_revealEffectScale))
                       .Instantiate(Effect::Space::World);
    if (auto* colored = effect ? effect->find<ClaimableItemRevealEffect>() : nullptr) colored->Colorize(rarity());
    if (isPrecious()) _light->Flare();
    if (auto* sound = _raritySounds.find(rarity()); sound && *sound) (*sound)->Play();
    if (isGold() && _goldSound) _goldSound->Play();
    _flash->setAlpha(1);
    _flash->tweenAlpha(0, 0.4f);
    co_await turning;
    // Only now is the turn over; listeners to OnRevealed already find IsFaceUp true.
    _isFaceUp = true;
    OnRevealed();
}

Task<> ClaimableItem::Disappear() {
    co_await scope.join();
    for (auto& group : {_backCanvasGroup, _frontCanvasGroup})
        group->tweenAlpha(0, _disappearDuration).ease(_disappearCanvasFadeEasing);
    SetActiveSafe(&_glowParticleSystem->object(), false);
    SetActiveSafe(&_glowSparksParticleSystem->object(), false);
    // Shrinking starts from the size the card has at this moment, even if that isn't its final
    // one.
    const auto scale = transform().localScale();
    auto shrinking = _pace->Move(&object(), _disappearDuration, _disappearEasing, [=, this](float share) {
        transform().setLocalScale(scale * std::max(1 - share, 0.001f));
    });
    // With the defaults the effect comes after 0.125 of 0.25, when the card is halfway gone.
    co_await _pace->Wait(_disappearDuration * _disappearEffectTimePercentage);
    Effect(_disappearVisualEffect)
        .SetParent(object().parent())
        .SetPosition(transform().position())
        .SetRotation(transform().rotation())
        .SetScale(vec3(_disappearEffectScale))
        .Instantiate(Effect::Space::World);
    co_await shrinking;
}

}
