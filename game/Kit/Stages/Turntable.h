#pragma once

#include "engine/widgets/CameraView.h"
#include "engine/widgets/Pointer.h"
#include "protocol/Level.h"

// Whatever stands in a screen and can be turned with a finger. A stage comes with a level of its own, far from all
// others, and a StageView in the screen shows it:
//
//     Stage: !StageView {level: HeroPreview, anchor: left, size: 900 1000}
namespace tindlewick::stages {

/// A stage on which one thing stands at a time.
class Turntable : public Component {
public:
    static Turntable* Of(scenes::Level level);    ///< the one that its scene brought; none while that isn't loaded

    void Open();    ///< before anything is made for it: what is made in the dark isn't ready
    /// Takes the place of what stood there. It faces the camera, and the stage's level is the active one.
    SceneObject& Put(const SceneObject& source);
    void Take(SceneObject& made);         ///< likewise
    void Clear();                         ///< nothing stands there, and the loaded level is active again
    void Rotate(float degrees);           ///< about its own axis
    void ShowSurroundings(bool value);    ///< up to the sky, where the stage has such; else the background is clear
    SceneObject* shown() const { return _shown.get(); }
    SceneObject& place() const { return *_place; }
    Camera& camera() const { return *_camera; }
    scenes::Level level() const { return _level; }

private:
    void Created() override;
    void light(const Mood* mood);

    scenes::Level _level = scenes::Level::Empty;
    Ref<SceneObject> _activator;    // what is there only while something is shown
    Ref<SceneObject> _rotation, _place;
    Ref<Camera> _camera;
    Maybe<SceneObject> _court, _round;    // the second stands there without the first
    Asset<Mood> _courtMood;
    FIELDS(_level, _activator, _rotation, _place, _camera, _court, _round, _courtMood)

    std::optional<TransformSnapshot> _initialRotation;
    Ref<SceneObject> _shown;
};

/// The picture of a stage in a screen. A finger turns what stands there.
class StageView : public CameraView, public PointerDownHandler, public PointerMoveHandler, public PointerUpHandler {
public:
    Turntable* turntable() const { return Turntable::Of(_level); }
    void SetLevel(scenes::Level level) { _level = level; }    ///< another stage in the same place
    bool canTurn = true;
    Event<bool> OnTurning;    ///< a finger has begun to turn it, or let it go

private:
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerMove(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void Update() override;
    void Disabled() override;
    void letGo();

    scenes::Level _level = scenes::Level::Empty;
    bool _showsSurroundings = false;
    float _degreesPerUnit = 0.6f;
    FIELDS(_level, _showsSurroundings, _degreesPerUnit, canTurn)

    std::optional<int> _finger;
    bool _isTurning = false;
};

}
