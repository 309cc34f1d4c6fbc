/*
 * Sets up the providers for one platform and switches their actions on and off. Setup makes one
 * InputState and one Controls and shares them among the interface, gameplay and camera providers,
 * so that the camera's flags reach the board's clicks. It has to run before
 * SetGameplayInputActive, which reaches into _controls.
 */
#include "game/Core/Input/InputSubsystem.h"

namespace tindlewick::input {

DATA_ASSET(InputSubsystem, ScriptableObjectSubsystem)

bool InputSubsystem::isMobile() { return Application::current().platform().kind() != Platform::Kind::Desktop; }

void InputSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    if (_controls) _controls->UI.asset->Disable();    // set up again without a disposal: every click would come twice
    auto state = std::make_shared<InputState>();
    _controls = std::make_shared<Controls>();
    _isGameplayInputActive = false;
    _uiProvider->Setup(state, _controls);
    if (isMobile()) _gameplay = _mobileGameplayProvider, _camera = _mobileCameraProvider;
    else _gameplay = _desktopGameplayProvider, _camera = _desktopCameraProvider;
    _gameplay->Setup(state, _controls);
    _camera->Setup(state, _controls);
    // Setup enables the UI set alone; the board's actions are left to SetGameplayInputActive.
    _controls->UI.asset->Enable();
}

void InputSubsystem::SetGameplayInputActive(bool value) {
    _isGameplayInputActive = value;
    auto& desktop = _controls->Desktop;
    auto& mobile = _controls->Mobile;
    // The UI actions are in neither list, so the interface goes on hearing clicks while the board
    // is off.
    auto actions = isMobile()
                       ? std::vector{&mobile.Gameplay.Touch, &mobile.Gameplay.TouchPosition, &mobile.Camera.FirstTouch,
                                     &mobile.Camera.SecondTouch}
                       : std::vector{&desktop.Gameplay.Click,      &desktop.Camera.Pan,   &desktop.Camera.MouseZoom,
                                     &desktop.Camera.KeyboardZoom, &desktop.Camera.Mouse, &desktop.Camera.MouseDelta};
    for (auto* action : actions) action->setEnabled(value);
}

void InputSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    if (_gameplay) _gameplay->Dispose();
    if (_camera) _camera->Dispose();
    if (_uiProvider) _uiProvider->Dispose();
    // A disposal without a Setup before it finds no controls to disable.
    if (!_controls) return;
    _controls->UI.asset->Disable();
    _controls->Mobile.asset->Disable();
    _controls->Desktop.asset->Disable();
}

}
