#pragma once

#include "rules/CoordinateSpace.h"

// Which squares a pawn or a skill reaches from where it stands. The rules judge by these shapes, and the board marks
// by them what a player may aim at, so both take them from here.
namespace tindlewick::board {

/// A class that cannot do it has the space that reaches nothing.
const CoordinateSpace& attackSpace(wire::PawnType type);
const CoordinateSpace& healSpace(wire::PawnType type);
/// Blink and cleanse reach by other rules than a shape, and the shield only its bearer.
const CoordinateSpace& skillSpace(wire::SkillType type);

extern const ChargeSkillCoordinateSpace chargeSpace;

}
