#pragma once

#include "engine/scene/Component.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::entities {

class Pawn;

/// A square that a side holds once one of its pawns ended a turn there. At every turn's start the points strike the
/// commander of the side that holds fewer.
class CapturePoint : public Component {
public:
    void Setup(board::BoardCoordinates coordinates, wire::Player player);
    board::BoardCoordinates coordinates() const { return _coordinates; }
    wire::Player capturedBy() const { return _capturedBy; }
    void Capture(wire::Player player);
    Task<> LaunchMissileAt(Ref<Pawn> pawn);    ///< ends when it has struck

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_matchSubsystem)

    board::BoardCoordinates _coordinates;
    wire::Player _capturedBy{};
};

}
