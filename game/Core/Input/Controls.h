#pragma once

#include "engine/input/InputActions.h"

/// The three sets of actions by which players reach the game, with an accessor for each that the game reads.
namespace tindlewick::input {

struct DesktopControls {
    Pin<InputActionSet> asset = Create<InputActionSet>(library().asset<InputActionAsset>("Input/Desktop"));
    struct {
        InputAction& Click;
    } Gameplay{asset->FindAction("Gameplay/Click")};
    struct {
        InputAction &Pan, &MouseZoom, &KeyboardZoom, &Mouse, &MouseDelta;
    } Camera{asset->FindAction("Camera/Pan"), asset->FindAction("Camera/MouseZoom"),
             asset->FindAction("Camera/KeyboardZoom"), asset->FindAction("Camera/Mouse"),
             asset->FindAction("Camera/MouseDelta")};
};

struct MobileControls {
    Pin<InputActionSet> asset = Create<InputActionSet>(library().asset<InputActionAsset>("Input/Mobile"));
    struct {
        InputAction &Touch, &TouchPosition;
    } Gameplay{asset->FindAction("Gameplay/Touch"), asset->FindAction("Gameplay/TouchPosition")};
    struct {
        InputAction &FirstTouch, &SecondTouch;
    } Camera{asset->FindAction("Camera/FirstTouch"), asset->FindAction("Camera/SecondTouch")};
};

/// Forms make one of their own, for Tab and its neighbours.
struct UIControls {
    Pin<InputActionSet> asset = Create<InputActionSet>(library().asset<InputActionAsset>("Input/UI"));
    struct {
        InputAction &Point, &Click, &DoubleClick, &ContinuedClick, &Tab, &Escape, &Enter, &LeftShift;
    } UI{asset->FindAction("UI/Point"),          asset->FindAction("UI/Click"),    asset->FindAction("UI/DoubleClick"),
         asset->FindAction("UI/ContinuedClick"), asset->FindAction("UI/Tab"),      asset->FindAction("UI/Escape"),
         asset->FindAction("UI/Enter"),          asset->FindAction("UI/LeftShift")};
};

struct Controls {
    UIControls UI;    // first: what lies over the board may keep an event from it
    DesktopControls Desktop;
    MobileControls Mobile;
};

}
