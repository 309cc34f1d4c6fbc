/*
 * Lays out one button for each entry of _icons and answers with the class of the first one
 * pressed. Start() copies the template for every icon and places the copies where ComputePositions
 * says; a press resolves the promise that Choice() hands out. LateUpdate() keeps the wheel turned
 * to the camera and fits its size to the zoom.
 */
#include "game/UI/HUD/ChooseUnit.h"

#include "engine/graphics/Camera.h"
#include "engine/widgets/RectTweens.h"
#include "game/Board/Arena/MovableCamera.h"

namespace tindlewick::hud {

COMPONENT(ChooseUnitController, MatchWidget)

std::vector<vec2> ChooseUnitController::ComputePositions(float radius, int amount) {
    std::vector<vec2> positions;
    // The angles are centred on 90 degrees, straight up, and go down from left to right. Three
    // buttons are 63.3 degrees apart, at 153.3, 90 and 26.7; four are 65 apart, from 187.5 to
    // -7.5. The max keeps an amount of zero from dividing by zero.
    const float step = (amount > 3 ? 260.f : 190.f) / float(std::max(amount, 1));
    float angle = float(amount) * 0.5f * step - step * 0.5f + 90;
    for (int i = 0; i < amount; ++i, angle -= step)
        positions.push_back(radius * vec2(std::cos(glm::radians(angle)), std::sin(glm::radians(angle))));
    return positions;
}

Task<> ChooseUnitController::Start() {
    const auto positions = ComputePositions(_radius, int(_icons.size()));
    auto position = positions.begin();
    for (auto& [type, icon] : _icons) InstantiateButton(*position++, type, icon);
    // Hidden only after the copying, so the copies are made from an active object.
    _buttonTemplate->setActive(false);
    return {};
}

void ChooseUnitController::InstantiateButton(vec2 position, wire::PawnType type, const Sprite& icon) {
    auto& made = *Instantiate(*_buttonTemplate, _buttonTemplate->parent());
    auto& rect = *made.find<Rect>();
    auto& group = *made.find<OpacityGroup>();
    made.children().front()->find<Image>()->setSprite(icon);
    made.find<Button>()->onClick.add(this, [this, type] {
        if (!_promise.IsFinished()) _promise.Resolve(type);
    });
    group.setAlpha(0);
    // A button takes no presses until it has faded in.
    group.setInteractable(false);
    moveTo(rect, position, _fadeDuration).ease(_fadeEasing);
    group.tweenAlpha(1, _fadeDuration).ease(_fadeEasing).onComplete([&group] { group.setInteractable(true); });
}

void ChooseUnitController::LateUpdate() {
    if (!_matchSubsystem->match()) return;
    if (auto* camera = Camera::main()) transform().setRotation(camera->transform().rotation());
    if (Ref<scenes::MovableCamera> camera = gameplay().Cameras.MovableCamera)
        transform().setLocalScale(_defaultScale * _zoomSizeCurve.at(camera->ZoomPercentage()));
}

}
