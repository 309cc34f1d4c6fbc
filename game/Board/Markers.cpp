/*
 * Moves two marks over the board at each update: one to the square meant by mouse or finger, one
 * to that of the selected pawn or obstacle. The answer for the pointer is kept for up to 0.1
 * seconds while it rests. Put hides a mark that has no square and lets it grow when it changes
 * place.
 */
#include "game/Board/Markers.h"

#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::board {

COMPONENT(Markers, Component)

void Markers::Update() {
    _pointed = TileUnderPointer();
    Put(_hover, _pointed.get());
    Put(_chosen, ChosenTile());
}

// A finger is only there while it presses. What stands still is asked again now and then: the board changes below it.
Tile* Markers::TileUnderPointer() {
    const bool isTouch = Application::current().get<Screen>().isTouch;
    const auto finger = inputDevices().touch(0);
    // A negative place stands for no finger and is turned away below.
    const auto place = !isTouch ? inputDevices().mousePosition : finger.isInProgress() ? finger.position : vec2(-1);
    Ref<Camera> camera = _matchSubsystem->gameplay().Cameras.Camera;
    if (!camera || place.x < 0 || !_input->IsGameplayInputActive()
        || Application::current().get<Interface>().isPointerOver(isTouch ? finger.fingerId : InputEvent::mouse))
        return nullptr;
    const auto now = Application::current().time();
    if (place == _asked && now - _askedAt < 0.1 && now >= _askedAt) return _meant.get();
    _asked = place, _askedAt = now;
    if (_board->meantAt) _meant = _board->meantAt(place);
    else {
        const auto ray = camera->screenToRay(place);
        // The ray is followed down to the height of this object: from 10 above it, with a
        // direction of -0.5 in y, that is 20 along. Squares are 1 apart, so rounding z gives the
        // row and x the column.
        const auto at = transform().toLocal(ray.at((transform().position().y - ray.origin.y) / ray.direction.y));
        // A ray that runs level or upwards means no square, and the quotient above, with a divisor
        // near 0, is then not used.
        _meant = ray.direction.y > -0.01f ? nullptr : _board->GetTile({int(std::lround(at.z)), int(std::lround(at.x))});
    }
    return _meant.get();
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
    // Without this return the growth would start again at each update. Height is left out, as the
    // mark keeps its own.
    if (auto now = place.position(); now.x == at.x && now.z == at.z) return;
    place.setPosition({at.x, place.position().y, at.z});
    killTweens(&mark->object());
    place.setLocalScale({0.8f, 1, 0.8f});
    tweenLocalScale(place, vec3(1), _growDuration).ease(Ease::OutQuad);
}

}
