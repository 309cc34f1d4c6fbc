/*
 * Turns mouse, keyboard and touch actions into a pan and a zoom for the camera. GetValues asks the
 * provider's GetPan and then its GetZoom; a drag goes through toBoard, which scales screen pixels
 * to a way over the board. Both write their flag into the shared InputState, which tells the
 * board's clicks that the camera is moving. Setup has to run first, since it enables the provider
 * and hands over state and controls.
 */
#include "game/Core/Input/CameraInputProvider.h"

#include "engine/base/Screen.h"

namespace tindlewick::input {

DATA_ASSET(InputProvider, SingleAsset)
DATA_ASSET(CameraInputProvider, InputProvider)
DATA_ASSET(DesktopCameraInputProvider, CameraInputProvider)
DATA_ASSET(MobileCameraInputProvider, CameraInputProvider)

CameraInput CameraInputProvider::GetValues(const Transform& cameraTransform) {
    if (!Enabled()) return {};
    auto pan = GetPan(cameraTransform);
    return {pan, GetZoom()};
}

// Gives nothing when look is unset or has no sight to offer; the pan methods then return an empty
// PanInput.
std::optional<vec3> CameraInputProvider::toBoard(vec2 pixels) {
    constexpr float radians = 0.017453292f;
    auto& application = Application::current();
    auto& look = application.get<BoardSight>().look;
    auto sight = look ? look() : std::nullopt;
    if (!sight) return {};

    float height = sight->camera.y - sight->boardHeight;
    float length = glm::length(sight->forward);
    // A forward of length zero would divide by zero, so it counts as angle 0; the clamp keeps
    // rounding from pushing acos out of its range.
    float angle =
        length < 1.0000000036e-15f ? 0 : std::acos(std::clamp(sight->forward.y / length, -1.f, 1.f)) * 57.29578f;
    float distance = height / std::cos((90 - angle) * radians);
    // Twice the distance times the tangent of half the field of view: 60 degrees at a distance of
    // 10 give about 11.55, so on a screen 1000 pixels high a drag of 100 covers 1.155.
    float viewHeight = std::tan(sight->fieldOfView * 0.5f * radians) * (distance + distance);
    float viewWidth = sight->aspect * viewHeight;
    vec2 screen = application.get<Screen>().size;
    // The axes cross over: pixels down become x and pixels across become z, whatever the camera's
    // heading.
    return vec3(pixels.y * viewHeight / screen.y, 0, pixels.x * viewWidth / screen.x);
}

// ---- mouse and keyboard ---------------------------------------------------------------------------------------------
void DesktopCameraInputProvider::Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) {
    CameraInputProvider::Setup(state, controls);
    HandleMouseCanceled();
    if (!controls) return;
    controls->Desktop.Camera.Mouse.performed.add(this, [this](InputContext) { HandleMousePerformed(); });
    controls->Desktop.Camera.Mouse.canceled.add(this, [this](InputContext) { HandleMouseCanceled(); });
}

void DesktopCameraInputProvider::HandleMousePerformed() {
    _isLeftMouseButtonHeld = true;
    _mouseStartPosition = inputDevices().mousePosition;
    _mouseMoved = false;
}
void DesktopCameraInputProvider::HandleMouseCanceled() {
    _isLeftMouseButtonHeld = _mouseMoved = false;
    _mouseStartPosition = vec2(-1);
}

PanInput DesktopCameraInputProvider::GetPan(const Transform& cameraTransform) {
    if (!_controls) return {};
    auto pan = _isLeftMouseButtonHeld ? mousePan() : keyboardPan(cameraTransform);
    // A drag past the threshold counts as panning even in a frame without motion, so a pause
    // before the release keeps the flag up.
    _state->IsCameraPanning = pan.IsValid() || (_isLeftMouseButtonHeld && _mouseMoved);
    return pan;
}

PanInput DesktopCameraInputProvider::mousePan() {
    auto direction = toBoard(_controls->Desktop.Camera.MouseDelta.value2());
    if (!direction) return {};
    auto way = inputDevices().mousePosition - _mouseStartPosition;
    // Compares squares: with a threshold of 20, a way of (12, 16) gives 400 and doesn't pan yet,
    // (20, 1) gives 401 and does. Once _mouseMoved is set, coming back near the start doesn't stop
    // the drag.
    if (glm::dot(way, way) <= float(_mouseMovedThreshold * _mouseMovedThreshold) && !_mouseMoved) return {};
    _mouseMoved = true;
    return {PanMode::Mouse, *direction};
}

PanInput DesktopCameraInputProvider::keyboardPan(const Transform& cameraTransform) const {
    auto value = _controls->Desktop.Camera.Pan.value2();
    float length = glm::length(value);
    value = length > 9.9999997e-6f ? value / length : vec2(0);
    auto direction = cameraTransform.rotation() * vec3(value, 0);
    return {PanMode::Keyboard, {direction.x, 0, direction.z}};
}

ZoomInput DesktopCameraInputProvider::GetZoom() {
    if (!_controls) return {};
    ZoomInput zoom{ZoomMode::Mouse, _controls->Desktop.Camera.MouseZoom.value()};
    // The keyboard has its say only while the wheel reads zero.
    if (!zoom.IsValid()) zoom = {ZoomMode::Keyboard, _controls->Desktop.Camera.KeyboardZoom.value()};
    _state->IsCameraZooming = zoom.IsValid();
    return zoom;
}

// ---- fingers --------------------------------------------------------------------------------------------------------
void MobileCameraInputProvider::Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) {
    CameraInputProvider::Setup(state, controls);
    _touchMoved = false;
    if (!controls) return;
    auto forget = [this](InputContext) { _touchMoved = false; };
    controls->Mobile.Camera.FirstTouch.performed.add(this, forget);
    controls->Mobile.Camera.FirstTouch.canceled.add(this, forget);
}

PanInput MobileCameraInputProvider::GetPan(const Transform&) {
    if (!_controls) return {};
    auto first = _controls->Mobile.Camera.FirstTouch.touch(), second = _controls->Mobile.Camera.SecondTouch.touch();
    if (first.phase != Touch::Phase::Moved || second.isInProgress()) {
        _state->IsCameraPanning = false;
        return {};
    }
    auto way = first.position - first.startPosition;
    if (glm::dot(way, way) <= _panThreshold * _panThreshold && !_touchMoved) return {};
    _touchMoved = true;
    auto direction = toBoard(first.delta);
    if (!direction) return {};
    PanInput pan{PanMode::Touch, *direction};
    _state->IsCameraPanning = pan.IsValid();
    return pan;
}

ZoomInput MobileCameraInputProvider::GetZoom() {
    if (!_controls) return {};
    auto first = _controls->Mobile.Camera.FirstTouch.touch(), second = _controls->Mobile.Camera.SecondTouch.touch();
    ZoomInput zoom{ZoomMode::Touch, 0};
    if (first.isInProgress() && second.isInProgress()) {
        float distance = glm::distance(first.position, second.position);
        float moved =
            glm::distance(first.startPosition, first.position) + glm::distance(second.startPosition, second.position);
        float speed = glm::length(first.delta) + glm::length(second.delta);
        // If the fingers go from 200 to 212 pixels apart in one frame, 6 each, moved and speed are
        // both 12 and so is the zoom; closing in gives -12.
        if (moved >= _zoomThreshold && distance != _prevTouchDistance)
            zoom.Value = distance > _prevTouchDistance ? speed : -speed;
        // Kept up below the threshold too, so the first zoom that counts is compared with the
        // frame before it.
        _prevTouchDistance = distance;
    }
    _state->IsCameraZooming = zoom.IsValid();
    return zoom;
}

}
