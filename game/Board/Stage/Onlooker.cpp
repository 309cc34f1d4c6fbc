/*
 * Lends the camera's sight to the input, moves the camera by what the input reports in each frame,
 * and has a clicked figure play its next clip. Figures are sought below the onlooker's own object.
 */
#include "game/Board/Stage/Onlooker.h"

#include "game/Board/Stage/Figure.h"

namespace tindlewick::stage {

COMPONENT(Onlooker, Component)

Task<> Onlooker::Start() {
    // Holds its own reference to the camera and not the onlooker, and gives no sight once the
    // camera is gone.
    Application::current().get<input::BoardSight>().look = [camera =
                                                                _camera]() -> std::optional<input::BoardSight::Sight> {
        if (!camera) return {};
        auto& place = camera->transform();
        return input::BoardSight::Sight{0, place.position(), place.forward(), camera->fieldOfView(), camera->aspect()};
    };
    _input->SetGameplayInputActive(true);
    _input->Gameplay().OnClickOrTouch.add(this, &Onlooker::HandleClick);
    co_return;
}

void Onlooker::Update() {
    if (!_input->Running()) return;
    auto& place = _camera->transform();
    const float seconds = std::min(Application::current().deltaTime(), 0.05f);
    const auto [pan, zoom] = _input->Camera().GetValues(place);
    if (auto* speed = _panSpeeds.find(pan.Mode); speed && pan.IsValid()) {
        // The keyboard's direction is scaled by time; that of other modes is taken whole.
        const float share = pan.Mode == input::PanMode::Keyboard ? seconds : 1;
        place.setPosition(_room.clamp(place.position() + pan.Direction * *speed * share));
    }
    if (auto* speed = _zoomSpeeds.find(zoom.Mode); speed && zoom.IsValid()) {
        const auto to = place.position() + place.forward() * (zoom.Value * *speed * seconds);
        // A step beyond the height limits is dropped, not clamped: clamping would stop the height
        // but still let the camera slide sideways.
        if (to.y >= _room.low().y && to.y <= _room.high().y) place.setPosition(_room.clamp(to));
    }
}

/// Whoever stands nearest under the pointer; a finger needn't hit an arm.
void Onlooker::HandleClick(input::ClickOrTouchContext click) {
    Figure* nearest = nullptr;
    float distance = 1e9f;
    for (auto* figure : object().findAllBelow<Figure>(false)) {
        const auto feet = _camera->worldToScreen(figure->transform().position());
        const vec2 up = vec2(_camera->worldToScreen(figure->transform().toWorld({0, 1.3f, 0}))) - vec2(feet);
        const vec2 way = click.Position - vec2(feet);
        // How far up the figure the click lies, 0 at the feet and 1 at the top. For a figure 100
        // high on the screen, a click 50 up and 20 aside gives 0.5 and hits, as 20 is within 30.
        const float height = glm::dot(way, up) / glm::dot(up, up);
        if (glm::length(way - up * std::clamp(height, 0.f, 1.f)) > 0.3f * glm::length(up) || feet.z >= distance)
            continue;
        nearest = figure, distance = feet.z;
    }
    if (nearest) nearest->PlayNext();
}

}
