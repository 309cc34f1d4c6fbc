#pragma once

#include "game/Board/Playback/AttackAbility.h"
#include "game/Board/Playback/MoveAbility.h"
#include "game/Board/Playback/SkillAbility.h"
#include "game/Core/Match/MatchSubsystem.h"

// What shows the match's answers on the board: one command for each kind of them. An answer that doesn't fit what
// stands there is reported instead, and the match is read anew.
namespace tindlewick::commands {

using abilities::Pawn;
using board::Board;

template <class Answer> class BoardCommand : public Command<Answer> {
protected:
    match::MatchSubsystem& matchSubsystem() const { return library().single<match::MatchSubsystem>(); }
    match::Match* match() const { return matchSubsystem().match(); }
    /// None once the commands are cleared: the match began anew, and the board has already what this would show.
    Ref<Board> board() const {
        if (this->state == State::None) return nullptr;
        return matchSubsystem().gameplay().Board;
    }

    virtual bool Fits(const Board& board) const = 0;
    /// What a change of turns did to somebody may be shown after the flames of that same change have killed him.
    bool hasFallen(const Guid& pawn) const { return match() && !match()->state().GetPawn(pawn); }
    /// What is still seen of the last turn doesn't touch the stamina of this one.
    void showStamina(wire::Player side, int left) const {
        if (match() && match()->activePlayer() == side) match()->setStamina(left);
    }
    bool IsValid() final;
};

// ---- placing --------------------------------------------------------------------------------------------------------
class PlaceGhostCommand : public BoardCommand<wire::GhostPlacedResponse> {
    void Init() override { _involved = {Metadata().ghost.id}; }
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
    Asset<audio::SoundEffect> _sound;
    FIELDS(_sound)
};

class MultiPlaceGhostCommand : public BoardCommand<wire::MultiGhostPlacedResponse> {
    void Init() override;
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
};

class RemoveGhostCommand : public BoardCommand<wire::GhostRemovedResponse> {
    void Init() override { _involved = {Metadata().ghost.id}; }
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
};

/// Every ghost becomes the pawn that it stood for. The first turn waits for it.
class SummonCommand : public BoardCommand<wire::SummonResponse> {
    void Init() override;
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
    Task<> SetDown(Ref<Pawn> pawn);
    // seconds between two, until one touches the ground, and from then until its flame is lit
    float _interval = 0.06f, _landing = 0.31f, _lighting = 0.2f;
    effects::VisualEffectDefinition _landingEffect;
    Asset<audio::SoundEffect> _landingSound, _flameSound;
    FIELDS(_interval, _landing, _lighting, _landingEffect, _landingSound, _flameSound)
};

// ---- a turn ---------------------------------------------------------------------------------------------------------
class MoveCommand : public BoardCommand<wire::MovePawnResponse> {
    void Init() override;
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
    Asset<abilities::MoveAbility> _ability;
    FIELDS(_ability)
};

class AttackCommand : public BoardCommand<wire::AttackResponse> {
    void Init() override;
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
    abilities::Ability<wire::AttackResponse>* abilityOf(const Pawn& attacker) const;
    Asset<CommandsSubsystem> _commandsSubsystem;
    Asset<abilities::KnightAttackAbility> _knightAttackAbility;
    Asset<abilities::ArcherAttackAbility> _archerAttackAbility;
    Asset<abilities::MageAttackAbility> _mageAttackAbility;
    Asset<abilities::ClericAttackAbility> _clericAttackAbility;
    Asset<abilities::ClericHealAbility> _clericHealAbility;
    FIELDS(_commandsSubsystem, _knightAttackAbility, _archerAttackAbility, _mageAttackAbility, _clericAttackAbility,
           _clericHealAbility)
};

class ExecSkillCommand : public BoardCommand<wire::ExecSkillResponse> {
    void Init() override;
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
    Map<wire::SkillType, Asset<abilities::SkillAbility>> _skills;
    FIELDS(_skills)
};

// ---- the turn change ------------------------------------------------------------------------------------------------
class SelfHealCommand : public BoardCommand<wire::Healing> {
    void Init() override { _instigator = Metadata().target, _involved = {_instigator}; }
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
    Asset<abilities::SelfHealAbility> _ability;
    FIELDS(_ability)
};

/// Touches nobody: it never waits, and nobody waits for it.
class CapturePointCommand : public BoardCommand<wire::PointCapture> {
    void Init() override {}
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
};

/// What a status effect or an attribute does to a pawn by itself.
class PassiveHitCommand : public BoardCommand<wire::Hit> {
    void Init() override { _involved = {Metadata().target}; }
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
    effects::VisualEffectDefinition _selfHealVisualEffect;
    vec3 _selfHealVisualEffectScale{1};
    FIELDS(_selfHealVisualEffect, _selfHealVisualEffectScale)
};

class CommanderHitCommand : public BoardCommand<wire::CommanderHitPayload> {
    void Init() override { _involved = {Metadata().target}; }
    bool Fits(const Board& board) const override;
    Task<> Implementation() override;
    Ref<Pawn> commander(const Board& board) const;
    LocalizedString _playerStruck, _opponentStruck;    // why: the rule shows nowhere else
    FIELDS(_playerStruck, _opponentStruck)
};

}
