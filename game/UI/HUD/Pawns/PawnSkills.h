#pragma once

#include "engine/widgets/Button.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Kit/Heroes/SkillCards.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::heroes {
class HeroesSubsystem;
}
namespace tindlewick::entities {
class Pawn;
}

namespace tindlewick::hud {

/// One skill on a pawn's panel: ready, chosen, resting for some turns, out of question now, or not learned yet.
class PawnSkill : public Button {
public:
    void Init(wire::SkillType skill, int lockedUntil);    ///< the level that it takes; 0: learnt
    void Refresh(const entities::Pawn& pawn, bool isUsable);
    wire::SkillType skill() const { return _skill; }
    std::string name() const;
    int lockedUntil() const { return _lockedUntil; }
    bool isLocked() const { return _lockedUntil > 0; }
    bool isChosen() const override { return _isChosen; }

private:
    void scaleTo(float scale);

    Asset<appearances::SkillsConfig> _skillsConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Image> _glow, _icon, _iconFill;
    Ref<SceneObject> _lock, _price;
    Ref<Text> _cooldown;
    Sprite _plate, _inactivePlate;
    float _restingAlpha = 0.35f;
    float _inactiveScale = 0.94f, _activeScale = 1.06f, _scaleDuration = 0.2f;
    float _defaultGlow = 0.35f, _activeGlow = 0.8f;
    FIELDS(_skillsConfig, _configSubsystem, _glow, _icon, _iconFill, _lock, _price, _cooldown, _plate, _inactivePlate,
           _restingAlpha, _inactiveScale, _activeScale, _scaleDuration, _defaultGlow, _activeGlow)

    wire::SkillType _skill = wire::SkillType::None;
    bool _isChosen = false;
    int _lockedUntil = 0;
    int _turns = 0;    // of rest, as shown
};

/// All skills that the pawn of a panel has or will learn. Pressing one chooses it, pressing it again puts it away; what
/// can't be used now explains itself instead.
class PawnSkills : public MatchWidget {
public:
    void Init(Ref<entities::Pawn> pawn);
    void Init(const wire::GameplayPawn& pawn);    ///< one that isn't on the board yet
    PawnSkill* GetSkill(wire::SkillType type) const;

private:
    void Follow(match::EventBus& events) override;
    void fill(const wire::GameplayPawn& pawn);
    void nameThem();
    Task<> Refresh();
    void HandleClicked(Ref<PawnSkill> skill);
    bool canCommand() const;

    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<SceneObject> _template;
    Maybe<Panel> _description;    // of the chosen one
    Maybe<SceneObject> _names;    // a label for each, below them
    LocalizedString _learntAt;    // that {level}, below what he doesn't know yet
    FIELDS(_heroesSubsystem, _template, _description, _names, _learntAt)

    Ref<entities::Pawn> _pawn;
    bool _hasJustWalked = false;
    std::vector<Ref<PawnSkill>> _skills;
    Scope _following{scope};
    Latest _refreshing;
};

}
