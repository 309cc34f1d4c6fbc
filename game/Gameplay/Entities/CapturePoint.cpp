/*
 * Keeps which side holds a square: Setup sets it silently, while Capture also tells the match's
 * listeners, but only when the holder changes.
 */
#include "game/Gameplay/Entities/CapturePoint.h"

#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::entities {

COMPONENT(CapturePoint, Component)

void CapturePoint::Setup(board::BoardCoordinates coordinates, wire::Player player) {
    _coordinates = coordinates;
    _capturedBy = player;
}

void CapturePoint::Capture(wire::Player player) {
    if (player == _capturedBy) return;
    _capturedBy = player;
    // Sent after the change, so listeners already read the new holder.
    if (auto* match = _matchSubsystem->match()) match->events().Gameplay.OnPointCaptured(this);
}

Task<> CapturePoint::LaunchMissileAt(Ref<Pawn> /*pawn*/) { co_await Delay(2000); }

}
