/*
 * Runs the layer on which lessons are shown. Activate and Deactivate switch it on and off, and
 * LateUpdate keeps the overlay and guide in place for a while after the screen changes.
 */
#include "game/Kit/Tutorial/Tutorial.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::tutorial {

COMPONENT(Tutorial, Component)

void Tutorial::Created() {
    if (auto* instancer = ui::UIInstancer::Instance()) instancer->RegisterTutorial(this);
    _clickBlocker->OnOtherClicked.add(this, [this] { _guide->Beckon().forget(); });
}

void Tutorial::LateUpdate() {
    auto& application = Application::current();
    if (auto& screen = application.get<Screen>(); std::exchange(_screen, screen) != screen) _settling = 0.5f;
    if (_settling <= 0) return;
    _settling -= application.deltaTime();
    _overlay->Follow();
    _guide->Follow();
}

void Tutorial::Activate() {
    ++_activations;
    // Noted here so that a change from before doesn't count as one.
    _screen = Application::current().get<Screen>();
    object().setActive(true);
    _clickBlocker->SetActive(false);
}

Task<> Tutorial::Deactivate(bool instant) {
    // Compared again after both waits: if Activate raises it from 1 to 2 meanwhile, the layer
    // stays on.
    const int activations = _activations;
    auto guide = _guide->Hide(instant), overlay = _overlay->Hide(instant);
    co_await guide;
    co_await overlay;
    if (activations != _activations) co_return;    // the next lesson has begun meanwhile
    _clickBlocker->Clear();
    _clickBlocker->SetActive(false);
    object().setActive(false);
}

}
