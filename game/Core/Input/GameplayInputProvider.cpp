/*
 * Turns presses into clicks and taps, for the board through OnClickOrTouch and for the interface
 * through the events of UIInputProvider. The desktop and mobile providers listen to their own
 * actions and pass a context to FireClickOrTouch, the one gate on the way to the board.
 * UIInputProvider keeps detach functions and open promises, which Setup and Dispose both empty.
 */
#include "game/Core/Input/GameplayInputProvider.h"

#include "engine/base/Screen.h"

namespace tindlewick::input {

DATA_ASSET(GameplayInputProvider, InputProvider)
DATA_ASSET(DesktopGameplayInputProvider, GameplayInputProvider)
DATA_ASSET(MobileGameplayInputProvider, GameplayInputProvider)
DATA_ASSET(UIInputProvider, InputProvider)

void GameplayInputProvider::FireClickOrTouch(ClickOrTouchContext context) {
    // While the provider is disabled or the camera pans or zooms, the press is dropped, not kept
    // for later.
    if (Enabled() && !_state->IsCameraMoving()) OnClickOrTouch(context);
}

void DesktopGameplayInputProvider::Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) {
    GameplayInputProvider::Setup(state, controls);
    controls->Desktop.Gameplay.Click.performed.add(
        this, [this](InputContext) { FireClickOrTouch(ClickOrTouchContext::Click(inputDevices().mousePosition)); });
}

void MobileGameplayInputProvider::Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) {
    GameplayInputProvider::Setup(state, controls);
    controls->Mobile.Gameplay.Touch.performed.add(this, &MobileGameplayInputProvider::HandleTouch);
}
void MobileGameplayInputProvider::HandleTouch(InputContext context) {
    auto& touches = inputDevices().touches();
    const float moved = touches.empty() ? 0 : glm::distance(touches[0].position, touches[0].startPosition);
    // On a screen 1000 pixels high the finger may go just under 20: a press of 0.4 s that moved 12
    // is still a tap, one that moved 25 isn't. A press within _touchMaxDuration passes this test
    // however far it went; a longer one without touches fails, because the size must be 1.
    const bool isStill = touches.size() == 1 && moved < _stillness * Application::current().get<Screen>().size.y;
    if (context.duration > _touchMaxDuration && !isStill) return;
    FireClickOrTouch(
        ClickOrTouchContext::Touch(_controls->Mobile.Gameplay.TouchPosition.value2(),
                                   touches.empty() ? ClickOrTouchContext::INVALID_FINGER_ID : touches[0].fingerId));
}

// ---- the interface --------------------------------------------------------------------------------------------------
void UIInputProvider::Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) {
    InputProvider::Setup(state, controls);
    _clickPromise.clear();
    // Detaching first keeps a second Setup on the same controls from hearing events twice;
    // exchange empties the member before the loop runs.
    for (auto& detach : std::exchange(_detach, {})) detach();
    auto& ui = controls->UI.UI;
    auto pass = [this](Event<InputContext>& from, Event<>& to) {
        _detach.push_back(from.add(this, [&to](InputContext) { to(); }));
    };
    _detach.push_back(ui.Click.performed.add(this, &UIInputProvider::HandleClickPerformed));
    _detach.push_back(ui.Point.performed.add(this, [this](InputContext) { OnPoint(GetTouchOrMousePosition()); }));
    pass(ui.DoubleClick.performed, OnDoubleClickOrTap);
    pass(ui.ContinuedClick.performed, OnContinuedClickOrTap);
    pass(ui.ContinuedClick.canceled, OnContinuedClickOrTapOver);
    pass(ui.Enter.performed, OnEnter);
    pass(ui.Escape.performed, OnEscape);
}

void UIInputProvider::Dispose() {
    InputProvider::Dispose();
    _clickPromise.clear();
    for (auto& detach : std::exchange(_detach, {})) detach();
}

void UIInputProvider::HandleClickPerformed(InputContext context) {
    if (context.isPressed) return;    // the action reports both edges of a press
    OnClickOrTap();
    // Who waits anew while these go on means the click after this one.
    for (auto& promise : std::exchange(_clickPromise, {})) promise.Resolve();
}

// Each call adds a promise of its own, so several may wait for the same release.
Promise<> UIInputProvider::ClickOrTap() { return _clickPromise.emplace_back(); }
vec2 UIInputProvider::GetTouchOrMousePosition() const { return _controls->UI.UI.Point.value2(); }

}
