#pragma once

#include "game/Board/Playback/Ability.h"
#include "game/Board/Weapons/Weapon.h"

namespace tindlewick::abilities {

/// Somebody turns to its target, uses its weapon, and turns back. Each hit is applied when the weapon tells that it
/// landed. An attack that hit nobody isn't shown.
class AttackAbility : public Ability<wire::AttackResponse> {
public:
    Task<> Exec(wire::AttackResponse answer, Ref<board::Board> board) override;

private:
    Task<> Attack(Ref<Pawn> attacker, std::vector<tools::Blow> blows, wire::StatusEffects effects,
                  Ref<board::Board> board);
    void Land(Ref<Pawn> attacker, const tools::Blow& blow, const wire::StatusEffects& effects, Ref<board::Board> board);

    Asset<match::MatchSubsystem> _matchSubsystem;
    Turning _preRotation, _postRotation;
    float _animationTimeout = 2.5f;
    FIELDS(_matchSubsystem, _preRotation, _postRotation, _animationTimeout)
};

// Each class has a timing of its own.
class KnightAttackAbility : public AttackAbility {};
class ArcherAttackAbility : public AttackAbility {};
class MageAttackAbility : public AttackAbility {};
class ClericAttackAbility : public AttackAbility {};

class ClericHealAbility : public Ability<wire::AttackResponse> {
public:
    Task<> Exec(wire::AttackResponse answer, Ref<board::Board> board) override;

private:
    Turning _preRotation, _postRotation;
    float _animationTimeout = 2.5f;
    effects::VisualEffectDefinition _healEffect;
    Asset<audio::SoundEffect> _healSound;
    FIELDS(_preRotation, _postRotation, _animationTimeout, _healEffect, _healSound)
};

}
