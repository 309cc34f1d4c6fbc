#pragma once

#include "game/Board/Effects/VisualEffect.h"
#include "game/Board/Playback/Ability.h"

namespace tindlewick::abilities {

/// A pawn walks its steps. For the board it stands at their end from the beginning.
class MoveAbility : public Ability<wire::MovePawnResponse> {
public:
    Task<> Exec(wire::MovePawnResponse answer, Ref<board::Board> board) override;

private:
    Turning _rotation;
    FIELDS(_rotation)
};

/// What a pawn recovers by itself at the turn's beginning.
class SelfHealAbility : public Ability<wire::Healing> {
public:
    Task<> Exec(wire::Healing healing, Ref<board::Board> board) override;

private:
    effects::VisualEffectDefinition _visualEffect;
    vec3 _visualEffectScale{1};
    FIELDS(_visualEffect, _visualEffectScale)
};

}
