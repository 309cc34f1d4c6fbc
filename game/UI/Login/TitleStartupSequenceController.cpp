/*
 * Builds the opening of the title as one sequence. Created sets the dark first state, then Start
 * lets the camera and the overlay play together and, once they are done, fades in both canvases.
 */
#include "game/UI/Login/TitleStartupSequenceController.h"

namespace tindlewick::login {

COMPONENT(TitleStartupSequenceController, Component)

void TitleStartupSequenceController::Created() {
    SetActiveSafe(&_backgroundOverlay->object(), true);
    _contentCanvas->setAlpha(0);
    _toolsCanvas->setAlpha(0);
}

Task<> TitleStartupSequenceController::Start() {
    Sequence sequence;
    sequence.Append(CreateFadeInAnimation());
    sequence.Append(_contentCanvas->tweenAlpha(1, _fadeInAnimationContentFadeDuration));
    sequence.Join(_toolsCanvas->tweenAlpha(1, _fadeInAnimationContentFadeDuration));
    // When the fade ends, the overlay goes and the full-screen button stops taking presses.
    sequence.target(&object()).onComplete([this] {
        SetActiveSafe(&_backgroundOverlay->object(), false);
        _buttonComponent->setInteractable(false);
    });
    _sequence = sequence;
    co_return;
}

Tween TitleStartupSequenceController::CreateFadeInAnimation() {
    const float angle = _backgroundCamera->angle();
    // A smaller angle looks nearer: with an angle of 60 and a scale of 1.2 the view starts at 50
    // and widens back to 60.
    _backgroundCamera->setAngle(angle / _imageSequenceStartScale);
    Sequence sequence;
    sequence.Append(tweenTo([this] { return _backgroundCamera->angle(); },
                            [this](float now) { _backgroundCamera->setAngle(now); }, angle, _fadeInAnimationDuration));
    sequence.Insert(0, _backgroundOverlay->tweenAlpha(0, _fadeInAnimationDuration).delay(_fadeInAnimationFadeDelay));
    return sequence;
}

}
