/*
 * Grows and shrinks a star around the scale it was created with, and swaps a toggle's sprites when
 * the locale changes. AnimateOut leaves the scale at zero; Activate or AnimateIn brings it back.
 */
#include "game/Kit/StarToggle.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::kit {

COMPONENT(StarToggle, Component)
COMPONENT(ToggleLocalizer, Component)

void StarToggle::Activate() {
    _toggle->setIsOn(true);
    transform().setLocalScale(_originScale);
}

void StarToggle::Clear() {
    SetActiveSafe(_burstParticle, false);
    _toggle->setIsOn(false);
}

Task<> StarToggle::AnimateIn() {
    transform().setLocalScale(vec3(0));
    _toggle->setIsOn(true);
    // The delay is not applied here; spawnDelay hands it to the caller.
    co_await tweenLocalScale(transform(), _originScale, _starGrowAnimation.duration).ease(_starGrowAnimation.easing);
    Burst();
}

void StarToggle::AnimateOut() {
    tweenLocalScale(transform(), vec3(0), _starGrowAnimation.duration)
        .ease(_starGrowAnimation.easing)
        .delay(_starGrowAnimation.delay)
        .onComplete([toggle = _toggle] {
            if (toggle) toggle->setIsOn(false);
        });
}

Task<> StarToggle::burst() {
    SetActiveSafe(_burstParticle, false);
    // One frame switched off lets the particles start afresh if they are still on from the last
    // burst.
    co_await WaitFor::Frames(1);
    SetActiveSafe(_burstParticle, true);
}

Task<> ToggleLocalizer::Start() {
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(this, &ToggleLocalizer::HandleLocaleChanged);
    HandleLocaleChanged(nullptr);
    return {};
}

void ToggleLocalizer::HandleLocaleChanged(Ref<localization::Locale>) {
    auto* toggle = find<Toggle>();
    // What is missed while inactive is made up by Enabled, which calls this again.
    if (!isActive() || !toggle) return;
    if (!_enabledSprite.IsEmpty()) toggle->setEnabledSprite(_enabledSprite.GetValue());
    if (!_disabledSprite.IsEmpty()) toggle->setDisabledSprite(_disabledSprite.GetValue());
}

}
