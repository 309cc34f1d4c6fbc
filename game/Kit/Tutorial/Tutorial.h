#pragma once

#include "engine/base/Screen.h"
#include "game/Kit/Tutorial/TutorialClickBlocker.h"
#include "game/Kit/Tutorial/TutorialGuide.h"
#include "game/Kit/Tutorial/TutorialOverlay.h"

namespace tindlewick::tutorial {

/// The layer on which lessons are given, above all screens and below all popups: darkness with a hole, somebody who
/// points and explains, and what catches the clicks that a step doesn't want. UIInstancer::Tutorial() finds it.
class Tutorial : public Component {
public:
    TutorialClickBlocker& ClickBlocker() const { return *_clickBlocker; }
    TutorialOverlay& Overlay() const { return *_overlay; }
    TutorialGuide& Guide() const { return *_guide; }

    void Activate();    ///< it blocks nothing yet
    Task<> Deactivate(bool instant = true);

private:
    void Created() override;
    Task<> Start() override { return _activations ? Task<>() : Deactivate(true); }
    void LateUpdate() override;

    Ref<TutorialClickBlocker> _clickBlocker;
    Ref<TutorialOverlay> _overlay;
    Ref<TutorialGuide> _guide;
    FIELDS(_clickBlocker, _overlay, _guide)
    int _activations = 0;
    Screen _screen;
    float _settling = 0;    // seconds that all below takes to find its new place
};

}
