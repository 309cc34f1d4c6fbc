#pragma once

#include "engine/widgets/Image.h"
#include "game/Kit/Animations.h"

namespace tindlewick::kit {

ENUM(FadeSide, std::int32_t, Top = 0, Right, Bottom, Left)

/// A control that leaves towards an edge of the screen and comes back from the other side, fading.
class TransitionFadeElement : public Component {
public:
    float animationOffset() const { return _animationOffset; }
    float originX() const { return _origin.x; }
    float originY() const { return _origin.y; }
    Rect& rect() const { return *find<Rect>(); }
    OpacityGroup& opacityGroup() const { return *find<OpacityGroup>(); }
    void SetOriginPosition(vec2 position) { _origin = position; }

    Promise<> FadeToTop(const AnimationSettingsFloat& settings, bool outOfScreen) {
        return Fade(FadeSide::Top, settings, outOfScreen);
    }
    Promise<> FadeToRight(const AnimationSettingsFloat& settings, bool outOfScreen) {
        return Fade(FadeSide::Right, settings, outOfScreen);
    }
    Promise<> FadeToBottom(const AnimationSettingsFloat& settings, bool outOfScreen) {
        return Fade(FadeSide::Bottom, settings, outOfScreen);
    }
    Promise<> FadeToLeft(const AnimationSettingsFloat& settings, bool outOfScreen) {
        return Fade(FadeSide::Left, settings, outOfScreen);
    }
    Promise<> Fade(FadeSide side, const AnimationSettingsFloat& settings, bool outOfScreen);
    void Prepare(FadeSide side, bool outOfScreen);    ///< places it where it comes from

private:
    float _animationOffset = 100;
    FIELDS(_animationOffset)
    vec2 _origin{0};
};

/// How a screen comes and goes: its controls slide in from the edges while its background fades.
class FadeTransition : public Component {
public:
    void PrepareTransition();                       ///< before it can be seen
    Promise<> StartTransition(bool outOfScreen);    ///< false: it comes
    Promise<> FadeToTop(bool outOfScreen) { return fade(FadeSide::Top, outOfScreen); }
    Promise<> FadeToRight(bool outOfScreen) { return fade(FadeSide::Right, outOfScreen); }
    Promise<> FadeToBottom(bool outOfScreen) { return fade(FadeSide::Bottom, outOfScreen); }
    Promise<> FadeToLeft(bool outOfScreen) { return fade(FadeSide::Left, outOfScreen); }

private:
    void Created() override;
    Promise<> fade(FadeSide side, bool outOfScreen);
    const std::vector<Ref<TransitionFadeElement>>& controls(FadeSide side) const;

    Maybe<Image> _backgroundImage;
    std::vector<Ref<TransitionFadeElement>> _fadeToTopControls, _fadeToRightControls, _fadeToBottomControls,
        _fadeToLeftControls;
    AnimationSettingsFloat _fadeAnimationSettings;
    Maybe<OpacityGroup> _backgroundFadeEffect;
    FIELDS(_backgroundImage, _fadeToTopControls, _fadeToRightControls, _fadeToBottomControls, _fadeToLeftControls,
           _fadeAnimationSettings, _backgroundFadeEffect)
};

/// Fades an element in or out, and tells those around it.
class TransitionController : public Component {
public:
    Task<> FadeIn(bool outOfScreen);          ///< told at its end
    Task<> FadeOut(bool outOfScreen);         ///< told at its begin and at its end
    Task<> FadeInAsync(bool outOfScreen);     ///< makes it active first
    Task<> FadeOutAsync(bool outOfScreen);    ///< told at its end, when it is made inactive
    void PrepareFadeIn() { _fadeInTransition->PrepareTransition(); }
    void PrepareFadeOut() { _fadeOutTransition->PrepareTransition(); }
    Event<> OnFadeIn, OnFadeOut;

private:
    Ref<FadeTransition> _fadeInTransition, _fadeOutTransition;
    FIELDS(OnFadeIn, OnFadeOut, _fadeInTransition, _fadeOutTransition)
};

}
