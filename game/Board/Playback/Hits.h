#pragma once

#include "game/Board/Board.h"

// What a blow does to the board when it lands. All numbers come from the match: here they reach pawns and obstacles.
namespace tindlewick::entities {
class Obstacle;
}

namespace tindlewick::abilities {

using entities::Obstacle;
using entities::Pawn;

/// The pawn or the obstacle that something is aimed at. What isn't there, or could be both, is none.
struct Target {
    Ref<Pawn> pawn;
    Ref<Obstacle> obstacle;

    static Target From(const Guid& id, const board::Board& board);
    static Target From(SceneObject* object);
    bool IsValid() const { return pawn || obstacle; }
    SceneObject* object() const;
};

/// Applies the effects of a hit, one after the other, and then the attacks that they set off. A heavy one throws back
/// whom it hurts.
Task<> ApplyHitEffects(wire::Hit hit, Ref<board::Board> board, bool isHeavy = false);
/// What came from status effects and attributes floats up over the one who acted, summed up.
void ShowCombinedHitEffects(Pawn& pawn, const std::vector<wire::Hit>& hits);
/// A body gives way to the blow, and what holds it answers the one that fells it, before anything changes.
void React(Pawn* attacker, const wire::Hit& hit, const board::Board& board);
void ApplyStatusEffects(const wire::StatusEffects& effects, const board::Board& board);

void TriggerHit(Pawn& pawn, bool isHeavy = false);
Task<> TriggerDeath(Ref<Pawn> pawn);    ///< once its own swing is over

}
