#include "game/Board/Markers.h"

#include "engine/graphics/Camera.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::board {

COMPONENT(Markers, Component)

void Markers::Update() {
    Put(_hover, TileUnderMouse());
    Put(_chosen, ChosenTile());
}

/// By the plane of the board: no ray has to look for it in every frame.
Tile* Markers::TileUnderMouse() const {
    Ref<Camera> camera = _matchSubsystem->gameplay().Cameras.Camera;
    const auto mouse = inputDevices().mousePosition;
    if (!camera || mouse.x < 0 || !_input->IsGameplayInputActive()
        || Application::current().get<Interface>().isPointerOver())
        return nullptr;
    const auto ray = camera->screenToRay(mouse);
    if (ray.direction.y > -0.01f) return nullptr;
    const auto at = transform().toLocal(ray.at((transform().position().y - ray.origin.y) / ray.direction.y));
    return _board->GetTile({int(std::lround(at.z)), int(std::lround(at.x))});
}

Tile* Markers::ChosenTile() const {
    auto& board = *_board;
    if (auto* pawn = board.selectedPawn.get()) return pawn->isMoving() ? nullptr : pawn->tile();
    auto* obstacle = board.selectedObstacle.get();
    return obstacle ? board.GetTile(obstacle->coordinates()) : nullptr;
}

void Markers::Put(Ref<Renderer>& mark, Tile* tile) {
    mark->setEnabled(tile);
    if (!tile) return;
    auto& place = mark->transform();
    const auto at = tile->transform().position();
    if (auto now = place.position(); now.x == at.x && now.z == at.z) return;
    place.setPosition({at.x, place.position().y, at.z});
    killTweens(&mark->object());
    place.setLocalScale({0.8f, 1, 0.8f});
    tweenLocalScale(place, vec3(1), _growDuration).ease(Ease::OutQuad);
}

}
