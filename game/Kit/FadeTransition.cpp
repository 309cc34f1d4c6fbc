/*
 * Slides controls along one axis while they fade, and fades a background with them.
 * PrepareTransition remembers where each control rests and shifts it aside, invisible;
 * StartTransition then runs all sides together. Both directions reckon from the remembered place,
 * so it has to be taken before the first transition: without it they reckon from zero.
 * TransitionController holds one such transition for coming and one for going, and tells its
 * listeners.
 */
#include "game/Kit/FadeTransition.h"

namespace tindlewick::kit {

COMPONENT(TransitionFadeElement, Component)
COMPONENT(FadeTransition, Component)
COMPONENT(TransitionController, Component)

static constexpr FadeSide order[] = {FadeSide::Top, FadeSide::Bottom, FadeSide::Left, FadeSide::Right};

// Where something goes that leaves towards a side.
static vec2 wayTo(FadeSide side) {
    switch (side) {
    case FadeSide::Top: return {0, 1};
    case FadeSide::Bottom: return {0, -1};
    case FadeSide::Left: return {-1, 0};
    default: return {1, 0};
    }
}

Promise<> TransitionFadeElement::Fade(FadeSide side, const AnimationSettingsFloat& settings, bool outOfScreen) {
    auto& rect = this->rect();
    auto& opacity = opacityGroup();
    // The flag serves as the alpha: what leaves starts at 1 and ends at 0, what comes the other
    // way round.
    opacity.setAlpha(outOfScreen);
    opacity.setTakesPointer(!outOfScreen);    // what leaves can't be pressed any more
    // 0 is x and 1 is y; only Top and Bottom have a y part.
    int axis = wayTo(side).y != 0;
    // With an offset of 100 and a resting y of 40, leaving by the bottom ends at -60, and coming
    // ends at 40 again.
    float to = _origin[axis] + (outOfScreen ? wayTo(side)[axis] * _animationOffset : 0);
    auto moved = tweenTo([&rect, axis] { return rect.at()[axis]; },
                         [&rect, axis](float value) {
                             // Read afresh at each step, so the other axis keeps whatever value it
                             // has by then.
                             auto at = rect.at();
                             at[axis] = value;
                             rect.setAt(at);
                         },
                         to, settings.duration)
                     .target(&rect)
                     .ease(settings.easing)
                     .ToPromise();
    auto faded = opacity.tweenAlpha(!outOfScreen, settings.duration).ease(settings.easing).ToPromise();
    return All({moved, faded});
}

void TransitionFadeElement::Prepare(FadeSide side, bool outOfScreen) {
    opacityGroup().setAlpha(outOfScreen);
    // The opposite side from the one it leaves by: for Top, a resting y of 40 and an offset of 100
    // give -60.
    rect().setAt(_origin - wayTo(side) * _animationOffset);
}

void FadeTransition::Created() {
    if (_backgroundFadeEffect) _fadeAnimationSettings.originalValue = _backgroundFadeEffect->alpha();
}

const std::vector<Ref<TransitionFadeElement>>& FadeTransition::controls(FadeSide side) const {
    const std::vector<Ref<TransitionFadeElement>>* all[] = {&_fadeToTopControls, &_fadeToRightControls,
                                                            &_fadeToBottomControls, &_fadeToLeftControls};
    // The side's number is the index, so the list above has to follow the enum: Top, Right,
    // Bottom, Left.
    return *all[int(side)];
}

void FadeTransition::PrepareTransition() {
    for (auto side : order)
        for (auto& control : controls(side)) {
            // Has to come before Prepare, which moves the control. For the same reason the
            // controls must be at rest when this is called.
            control->SetOriginPosition(control->rect().at());
            control->Prepare(side, false);
        }
}

Promise<> FadeTransition::fade(FadeSide side, bool outOfScreen) {
    std::vector<IPromise> all;
    for (auto& control : controls(side)) all.push_back(control->Fade(side, _fadeAnimationSettings, outOfScreen));
    return all.empty() ? Promise<>::Resolved() : All(std::move(all));
}

Promise<> FadeTransition::StartTransition(bool outOfScreen) {
    std::vector<IPromise> all;
    auto& settings = _fadeAnimationSettings;
    if (_backgroundFadeEffect) {
        _backgroundFadeEffect->setAlpha(outOfScreen ? settings.originalValue : settings.startValue);
        // The background takes three times as long as the controls: at a duration of 0.5 it fades
        // for 1.5.
        all.push_back(_backgroundFadeEffect->tweenAlpha(outOfScreen ? 0 : settings.originalValue, 3 * settings.duration)
                          .ToPromise());
    } else if (_backgroundImage)
        all.push_back(
            _backgroundImage->tweenAlpha(std::clamp(settings.targetValue, 0.f, 0.97f), settings.duration).ToPromise());
    bool isEmpty = all.empty();
    for (auto side : order)
        if (!controls(side).empty()) all.push_back(fade(side, outOfScreen)), isEmpty = false;
    return isEmpty ? Promise<>::Resolved() : All(std::move(all));
}

// ---- with a word to others ---------------------------------------------------------------------------------------
Task<> TransitionController::FadeIn(bool outOfScreen) {
    co_await scope.join();
    co_await _fadeInTransition->StartTransition(outOfScreen);
    OnFadeIn();
}
Task<> TransitionController::FadeOut(bool outOfScreen) {
    co_await scope.join();
    OnFadeOut();
    co_await _fadeOutTransition->StartTransition(outOfScreen);
    OnFadeOut();
}
Task<> TransitionController::FadeInAsync(bool outOfScreen) {
    SetActiveSafe(&object(), true);
    return FadeIn(outOfScreen);
}
Task<> TransitionController::FadeOutAsync(bool outOfScreen) {
    co_await scope.join();
    co_await _fadeOutTransition->StartTransition(outOfScreen);
    OnFadeOut();
    // Comes last, so the fade is over and the listeners have been told while the object was still
    // active.
    SetActiveSafe(&object(), false);
}

}
