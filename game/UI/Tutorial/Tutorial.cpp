/*
 * Shows and hides the tutorial's object, which stays active until guide and overlay are both
 * hidden.
 */
#include "game/UI/Tutorial/Tutorial.h"

#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::tutorial {

COMPONENT(Tutorial, Component)

void Tutorial::Created() {
    if (auto* instancer = ui::UIInstancer::Instance()) instancer->RegisterTutorial(this);
}

void Tutorial::Activate() {
    ++_activations;
    object().setActive(true);
    _clickBlocker->SetActive(false);
}

Task<> Tutorial::Deactivate(bool instant) {
    // Remembers which activation is being ended: if it was 1 and Activate makes it 2 during the
    // hiding, the object stays on.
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
