#pragma once

#include "engine/scene/Transform.h"
#include "game/Core/Input/InputProvider.h"

namespace tindlewick::input {

/// What a drag over the board needs to know of it. The match fills it in; without one there is nothing to drag.
struct BoardSight {
    struct Sight {
        float boardHeight = 0;
        vec3 camera{0}, forward{0, 0, 1};
        float fieldOfView = 60, aspect = 1;    ///< upright, in degrees; width by height
    };
    std::function<std::optional<Sight>()> look;
};

ENUM(PanMode, std::int32_t, None = 0, Touch, Mouse, Keyboard)
ENUM(ZoomMode, std::int32_t, None = 0, Touch, Mouse, Keyboard)

struct PanInput {
    PanMode Mode = PanMode::None;
    vec3 Direction{0};    ///< to be added to the camera's place
    bool IsValid() const { return Mode != PanMode::None && glm::dot(Direction, Direction) >= 9.9999994e-11f; }
};
struct ZoomInput {
    ZoomMode Mode = ZoomMode::None;
    float Value = 0;    ///< positive: towards the board
    bool IsValid() const { return Mode != ZoomMode::None && Value != 0; }
};
struct CameraInput {
    PanInput Pan;
    ZoomInput Zoom;
};

/// How the player moves the camera, asked once a frame by the camera that is moved.
class CameraInputProvider : public InputProvider {
public:
    CameraInput GetValues(const Transform& cameraTransform);

protected:
    virtual PanInput GetPan(const Transform& cameraTransform) = 0;
    virtual ZoomInput GetZoom() = 0;
    /// A way over the screen, in pixels and y down, as a way over the board: it stays under the pointer.
    static std::optional<vec3> toBoard(vec2 pixels);
};

class DesktopCameraInputProvider : public CameraInputProvider {
public:
    void Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) override;

private:
    PanInput GetPan(const Transform& cameraTransform) override;
    ZoomInput GetZoom() override;
    PanInput mousePan();
    PanInput keyboardPan(const Transform& cameraTransform) const;
    void HandleMousePerformed();
    void HandleMouseCanceled();

    int _mouseMovedThreshold = 20;
    FIELDS(_mouseMovedThreshold)
    bool _isLeftMouseButtonHeld = false, _mouseMoved = false;
    vec2 _mouseStartPosition{-1};
};

class MobileCameraInputProvider : public CameraInputProvider {
public:
    void Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) override;

private:
    PanInput GetPan(const Transform& cameraTransform) override;
    ZoomInput GetZoom() override;

    float _panThreshold = 2, _zoomThreshold = 10;
    FIELDS(_panThreshold, _zoomThreshold)
    float _prevTouchDistance = 0;
    bool _touchMoved = false;
};

}
