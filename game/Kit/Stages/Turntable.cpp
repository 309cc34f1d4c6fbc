/*
 * Keeps one figure at a time on a stage and shows it in a screen. Turntables enter a shared list
 * when created, and a StageView looks its own up there by level, each frame, so a scene that loads
 * later appears by itself. Put opens the stage, makes the figure and gives it to Take, which
 * destroys the one before; Clear closes the stage again. The first finger down on the view turns
 * the figure.
 */
#include "game/Kit/Stages/Turntable.h"

#include "engine/widgets/Interface.h"
#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::stages {

COMPONENT(Turntable, Component)
COMPONENT(StageView, CameraView)

/// Those whose scenes are loaded.
struct Turntables {
    explicit Turntables(Application&) {}
    std::vector<Ref<Turntable>> all;
};

Turntable* Turntable::Of(scenes::Level level) {
    for (auto& one : Application::current().get<Turntables>().all)
        if (one && one->level() == level) return one.get();
    return nullptr;
}

void Turntable::Created() {
    auto& all = Application::current().get<Turntables>().all;
    std::erase_if(all, [](auto& one) { return !one; });
    all.push_back(this);
    _initialRotation = TransformSnapshot::Local(_rotation->transform());
    _camera->setEnabled(false);
    light(_camera->mood.get());
    SetActiveSafe(_activator, false);
}

// Light and air are authored for a stage in the middle of the world.
void Turntable::light(const Mood* mood) {
    auto values = mood ? mood->values : MoodValues();
    // Moves the authored centre to where the stage stands: a middle of (0, 2, 0) on a stage at
    // (1000, 0, 0) becomes (1000, 2, 0).
    values.middle += transform().position();
    values.shadowMiddle += transform().position();
    _camera->blended = values;
}

void Turntable::ShowSurroundings(bool value) {
    // StageView calls this each frame while something is shown; only a real change gets past here.
    if (!_court || _court->isActiveSelf() == value) return;
    _court->setActive(value);
    SetActiveSafe(_round, !value);
    _camera->clear = value ? CameraClear::Sky : CameraClear::Nothing;
    light(value ? _courtMood.get() : _camera->mood.get());
}

void Turntable::Open() {
    if (auto* levels = scenes::LevelController::Instance()) levels->SetActive(_level);
    SetActiveSafe(_activator, true);
    // Undoes what a finger turned, so the next figure faces the camera.
    _initialRotation->Apply(_rotation->transform());
}

SceneObject& Turntable::Put(const SceneObject& source) {
    Open();
    auto& made = *Instantiate(source, _place.get());
    Take(made);
    return made;
}

void Turntable::Take(SceneObject& made) {
    // Taking the same object twice must not destroy it.
    if (_shown && _shown != &made) Destroy(_shown.get());
    _shown = &made;
}

void Turntable::Clear() {
    if (_shown) Destroy(_shown.get());
    _shown = nullptr;
    SetActiveSafe(_activator, false);
    if (auto* levels = scenes::LevelController::Instance()) levels->SetActive(levels->LoadedLevel());
}

void Turntable::Rotate(float degrees) {
    auto& turning = _rotation->transform();
    turning.setLocalRotation(turning.localRotation() * glm::angleAxis(glm::radians(degrees), vec3(0, 1, 0)));
}

// ---- in a screen --------------------------------------------------------------------------------------------------
void StageView::Update() {
    auto* stage = turntable();
    const bool isSeen = stage && stage->shown();
    if (isSeen) stage->ShowSurroundings(_showsSurroundings);
    setCamera(isSeen ? &stage->camera() : nullptr);
}

void StageView::OnPointerDown(PointerEvent& event) {
    if (canTurn && !_finger) _finger = event.pointer;
}

void StageView::OnPointerMove(PointerEvent& event) {
    auto* stage = turntable();
    // Movement straight up or down doesn't count, so OnTurning(true) waits for the first sideways
    // one.
    if (!canTurn || !stage || _finger != event.pointer || event.delta.x == 0) return;
    if (!std::exchange(_isTurning, true)) OnTurning(true);
    // Pixels become interface units first: 200 pixels at 2 per unit are 100 units, and at 0.6
    // degrees each that turns the figure by -60.
    stage->Rotate(-event.delta.x / Interface::current().unit() * _degreesPerUnit);
}

void StageView::OnPointerUp(PointerEvent& event) {
    if (_finger == event.pointer) letGo();
}

void StageView::letGo() {
    _finger.reset();
    // Listeners hear false only if they heard true before.
    if (std::exchange(_isTurning, false)) OnTurning(false);
}

void StageView::Disabled() {
    // A view switched off mid-turn lets go here, or listeners would go on believing that it turns.
    letGo();
    CameraView::Disabled();
}

}
