#pragma once

#include "game/Core/Input/InputProvider.h"

namespace tindlewick::input {

struct ClickOrTouchContext {
    static constexpr int INVALID_FINGER_ID = -1;
    vec2 Position{0};    ///< in pixels, from the upper left corner of the screen
    bool IsTouch = false;
    int FingerId = INVALID_FINGER_ID;

    static ClickOrTouchContext Click(vec2 position) { return {position}; }
    static ClickOrTouchContext Touch(vec2 position, int fingerId) { return {position, true, fingerId}; }
};

/// Clicks and taps on the board. One that only ends a drag of the camera is none.
class GameplayInputProvider : public InputProvider {
public:
    Event<ClickOrTouchContext> OnClickOrTouch;

protected:
    void FireClickOrTouch(ClickOrTouchContext context);
};

class DesktopGameplayInputProvider : public GameplayInputProvider {
public:
    void Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) override;
};

class MobileGameplayInputProvider : public GameplayInputProvider {
public:
    void Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) override;

private:
    void HandleTouch(InputContext context);
    double _touchMaxDuration = 0.15000000596046448;    // a longer press is a tap only if the finger stays
    float _stillness = 0.02f;                          // how far it may go then, of the screen's height
    FIELDS(_touchMaxDuration, _stillness)
};

/// Clicks anywhere, whatever lies below; for what waits until the player taps.
class UIInputProvider : public InputProvider {
public:
    void Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) override;
    void Dispose() override;

    Promise<> ClickOrTap();    ///< the next one
    void SimulateDoubleClickOrTap() { OnDoubleClickOrTap(); }
    vec2 GetTouchOrMousePosition() const;

    Event<> OnClickOrTap;    ///< once a click, on its release
    Event<> OnDoubleClickOrTap;
    Event<> OnContinuedClickOrTap, OnContinuedClickOrTapOver;    ///< a long press has registered, and ended
    Event<> OnEnter, OnEscape;
    Event<vec2> OnPoint;    ///< where the pointer is now, before the board hears of what it does there

private:
    void HandleClickPerformed(InputContext context);
    std::vector<Promise<>> _clickPromise;
    std::vector<std::function<void()>> _detach;
};

}
