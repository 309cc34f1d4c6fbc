#pragma once

#include "engine/scene/Subsystem.h"
#include "game/Core/Input/CameraInputProvider.h"
#include "game/Core/Input/GameplayInputProvider.h"

namespace tindlewick::input {

/// The one owner of what players do: it chooses mouse or touch, and switches the board's part of it on and off.
class InputSubsystem : public ScriptableObjectSubsystem {
public:
    void Setup() override;
    void Dispose() override;

    /// Board clicks and camera together. Many switch it; the last call counts.
    void SetGameplayInputActive(bool value);
    bool IsGameplayInputActive() const { return _isGameplayInputActive; }

    CameraInputProvider& Camera() const { return *_camera; }
    GameplayInputProvider& Gameplay() const { return *_gameplay; }
    UIInputProvider& UI() const { return *_uiProvider; }

private:
    static bool isMobile();

    Asset<UIInputProvider> _uiProvider;
    Asset<DesktopGameplayInputProvider> _desktopGameplayProvider;
    Asset<DesktopCameraInputProvider> _desktopCameraProvider;
    Asset<MobileGameplayInputProvider> _mobileGameplayProvider;
    Asset<MobileCameraInputProvider> _mobileCameraProvider;
    FIELDS(_uiProvider, _desktopGameplayProvider, _desktopCameraProvider, _mobileGameplayProvider,
           _mobileCameraProvider)

    std::shared_ptr<Controls> _controls;
    Asset<CameraInputProvider> _camera;
    Asset<GameplayInputProvider> _gameplay;
    bool _isGameplayInputActive = false;
};

}
