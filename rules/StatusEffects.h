#pragma once

#include "rules/Rules.h"

// What the six effects do to the pawn that carries them. A sleeper may wake early, a stun ends a sleep and a sleep a
// stun, and who defies takes less damage and neither of the two.
namespace tindlewick::rules {

struct StatusEffectsService {
    const Rules& rules;

    /// False when something on the pawn refuses it.
    bool Apply(StatusEffectType type, int duration, PawnState& pawn) const;

    /// At a change of turn: counts the effect down and tells what it did to its pawn.
    std::optional<wire::Hit> Tick(bool start, const MatchState& state, wire::StatusEffect& effect,
                                  PawnState& owner) const;

    // A hit, as the effects on the attacker and then those on the target leave it.
    void Attack(StatusEffectType type, PawnState& attacker, wire::Hit& hit) const;
    void Defend(StatusEffectType type, PawnState& attacker, PawnState& target, wire::Hit& hit) const;

private:
    float value(StatusEffectType type, const char* key) const;
};

}
