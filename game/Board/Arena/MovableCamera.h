#pragma once

#include "engine/base/Map.h"
#include "engine/graphics/VirtualCamera.h"
#include "engine/motion/Ease.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::scenes {

ENUM(PanDirection, std::int32_t, Normal = 0, Inverted, InvertedX, InvertedY)

/// The camera that a side moves over the board, within the box of its confiner: the top of the box shows all of the
/// board, its bottom a part of it from near by. It follows the player's hand while this device shows its side.
class MovableCamera : public Component {
public:
    vec3 DefaultPosition() const { return _defaultPosition; }
    float ZoomPercentage() const;    ///< 0 at the top, 1 at the bottom
    bool CanNavigate() const { return CanMove || CanZoom; }
    void setCanNavigate(bool can) { CanMove = CanZoom = can; }
    bool CanMove = true, CanZoom = true;

    // Moved by others; meanwhile the player's hand does nothing. A zoom is between 0 and 1.
    Task<> Move(vec3 position, std::optional<float> zoom = {}, std::optional<float> duration = {},
                std::optional<Ease> easing = {});
    Task<> Zoom(float value, std::optional<float> duration = {}, std::optional<Ease> easing = {});
    Task<> CenterOn(Ref<SceneObject> target, std::optional<float> zoom = {}, std::optional<float> duration = {},
                    std::optional<Ease> easing = {});
    void Follow(Ref<SceneObject> target);    ///< none ends it

private:
    Task<> Start() override;
    void Update() override;
    void LateUpdate() override;
    void HandleTurnChanged();
    void widen(float seconds);
    bool isShown() const;
    void Pan(const input::PanInput& pan);
    void Zoom(const input::ZoomInput& zoom);
    void takeOver();
    void Translate(vec3 destination);
    float heightOf(float zoom) const;
    vec3 Centred(const SceneObject& target, std::optional<float> zoom) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<input::InputSubsystem> _input;
    wire::Player _player = wire::Player::A;
    Map<input::PanMode, PanDirection> _panDirections;
    Map<input::PanMode, float> _panSpeeds;
    Map<input::PanMode, Curve> _panSpeedCurves;    // by how far out it is: 0 is near
    Map<input::ZoomMode, float> _zoomSpeeds;
    float _moveDuration = 1, _zoomDuration = 1;
    Ease _moveEasing = Ease::Linear, _zoomEasing = Ease::Linear;
    float _placingAngle = 14.2f, _widening = 0.7f;    // while the list of heroes covers one side …
    // … which lies beside the board on a screen so many times as wide as high: only the notice above needs room there.
    float _longScreen = 2, _longPlacingAngle = 13.1f;
    bool _enableLeaning = false;
    float _verticalLeaningStrength = 10, _horizontalLeaningStrength = 10, _leanDampingSpeed = 2.5f;
    Ref<CameraConfiner> _confiner;
    FIELDS(_matchSubsystem, _input, _player, _panDirections, _panSpeeds, _panSpeedCurves, _zoomSpeeds, _moveDuration,
           _moveEasing, _zoomDuration, _zoomEasing, _placingAngle, _widening, _longScreen, _longPlacingAngle,
           _enableLeaning, _verticalLeaningStrength, _horizontalLeaningStrength, _leanDampingSpeed, _confiner)

    bool _isReady = false;
    vec3 _defaultPosition{0};
    quat _originalRotation{1, 0, 0, 0};
    float _angle = 0;
    Ref<SceneObject> _followTarget;
};

}
