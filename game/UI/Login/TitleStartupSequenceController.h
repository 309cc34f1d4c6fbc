#pragma once

#include "engine/graphics/Camera.h"
#include "engine/widgets/Button.h"

namespace tindlewick::login {

/// How the title opens: the view draws back out of the dark, then its words appear. A press anywhere skips it.
class TitleStartupSequenceController : public Component {
public:
    void Skip() { _sequence.Kill(true); }

private:
    void Created() override;
    Task<> Start() override;
    Tween CreateFadeInAnimation();

    Ref<Camera> _backgroundCamera;
    Ref<OpacityGroup> _backgroundOverlay, _contentCanvas, _toolsCanvas;
    Ref<Button> _buttonComponent;             // over the whole screen
    float _imageSequenceStartScale = 1.2f;    // how much nearer the view begins
    float _fadeInAnimationDuration = 2.3f, _fadeInAnimationFadeDelay = 0.3f, _fadeInAnimationContentFadeDuration = 2.5f;
    FIELDS(_backgroundCamera, _backgroundOverlay, _contentCanvas, _toolsCanvas, _buttonComponent,
           _imageSequenceStartScale, _fadeInAnimationDuration, _fadeInAnimationFadeDelay,
           _fadeInAnimationContentFadeDuration)
    OPERATIONS(Skip)

    Tween _sequence;
};

}
