/*
 * Small components that fit scene objects to the platform, end their tweens with them, open header
 * panels and enter the scene's canvas in the shared TopLevel.
 */
#include "game/Kit/Platforms.h"

namespace tindlewick::kit {

COMPONENT(ScrollReactPlatformInteraction, Component)
COMPONENT(ActiveOnPlatform, Component)
COMPONENT(TweenKiller, Component)
COMPONENT(NotificationBadge, Component)
COMPONENT(MenuHeaderController, Component)
COMPONENT(TopLevelCanvas, Component)
COMPONENT(DragElementParentContainer, Component)
COMPONENT(CloneLayoutElement, Widget)

static Platform::Kind platform() { return Application::current().platform().kind(); }

Task<> ScrollReactPlatformInteraction::Start() {
    auto physics = platform() == Platform::Kind::Desktop ? _desktop : _mobile;
    // Works on a copy, so the field keeps its value: 50 there scrolls with 0.5.
    physics.scrollSensitivity /= 100;
    find<ScrollView>()->setPhysics(physics);
    return {};
}

Task<> ActiveOnPlatform::Start() {
    // The cast holds only while both enums keep the same order. An empty list hides the object
    // everywhere.
    SetActiveSafe(&object(), std::ranges::find(_platforms, RuntimePlatform(platform())) != _platforms.end());
    return {};
}

void TweenKiller::Destroyed() { killTweens(&object()); }

void MenuHeaderController::ShowSettings() { Instantiate(*_settingsTemplate, &_parentSettings->object()); }
void MenuHeaderController::ShowNotifications() { Instantiate(*_notificationsTemplate, &_parentSettings->object()); }

// Without an overlay of its own it leaves the one already entered.
void TopLevelCanvas::Created() {
    auto& top = Application::current().get<TopLevel>();
    top.canvas = _overrideCanvas ? _overrideCanvas.get() : find<Canvas>();
    if (_permanentOverlay) top.permanentOverlay = _permanentOverlay.get();
}

}
