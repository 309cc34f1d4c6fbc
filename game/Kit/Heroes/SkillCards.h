#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Pointer.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/Appearances.h"
#include "game/Kit/Popovers/Popover.h"
#include "protocol/Heroes.h"

namespace tindlewick::config {
class ConfigSubsystem;
}

// What a player reads about skills and the effects that they cause. Places are pixels of the window.
namespace tindlewick::cards {

/// A skill of a hero as a tile: the hero has it, could have it now, or will at some level. With a Button beside it the
/// tile tells when it is pressed.
class HeroSkillDisplay : public Component {
public:
    /// A picture shows the one of his class with that face. Who is dressed in what is epic or legendary is so there,
    /// too.
    void Init(wire::SkillType skill, int face = 0, items::Rarity dress = items::Rarity::Common);
    void SetState(heroes::SkillState state, int levelRequirement);
    void Click() { OnClicked(_skillType); }
    wire::SkillType skillType() const { return _skillType; }
    Event<wire::SkillType> OnClicked;

private:
    void Created() override;

    Asset<appearances::SkillsConfig> _skillsConfig;
    Ref<Image> _glow, _icon;
    Ref<Image> _picture;    // in place of both, where there is room for it
    Ref<SceneObject> _lock, _unlockNow;
    Ref<Text> _unlockText;
    Maybe<Text> _skillName;
    Sprite _openPlate, _lockedPlate;
    Color _darkColor{0, 0, 0, 1};
    FIELDS(_skillsConfig, _glow, _icon, _picture, _lock, _unlockNow, _unlockText, _skillName, _openPlate, _lockedPlate,
           _darkColor)
    wire::SkillType _skillType = wire::SkillType::None;
};

/// Says on a label what a skill or an effect does, in the numbers of the rules. A tap on the name of an effect in it
/// explains that. Where there are `briefs`, they are what a skill says in one line.
class SkillText : public Component, public PointerClickHandler {
public:
    void Show(wire::SkillType skill);
    void Show(wire::StatusEffectType statusEffect);
    void OnPointerClick(PointerEvent& event) override;

private:
    template <class Definition> void show(const LocalizedString& text, const Definition* definition);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<appearances::SkillsConfig> _skillsConfig;
    Asset<appearances::StatusEffectsConfig> _statusEffectsConfig;
    Ref<Text> _text;       // it takes the pointer
    Maybe<Text> _stats;    // what it costs, and how long it rests
    Map<wire::SkillType, LocalizedString> _briefs;
    FIELDS(_configSubsystem, _skillsConfig, _statusEffectsConfig, _text, _stats, _briefs)
};

/// A skill in words: its name, what it costs, how long it rests, and what it does.
class PawnSkillDescription : public Component {
public:
    bool Init(wire::SkillType skill);    ///< whether that changed anything
    wire::SkillType skill() const { return _skill; }

private:
    Asset<appearances::SkillsConfig> _skillsConfig;
    Ref<Image> _icon;
    Ref<Text> _name;
    FIELDS(_skillsConfig, _icon, _name)
    wire::SkillType _skill = wire::SkillType::None;
};

/// The same beside a pressed place.
class SkillPopover : public popovers::Bubble {
public:
    void Init(wire::SkillType skill, vec2 position);
};

class PawnStatusEffectDescription : public popovers::Bubble {
public:
    void Init(wire::StatusEffectType statusEffect, vec2 position);

private:
    Asset<appearances::StatusEffectsConfig> _statusEffectsConfig;
    Ref<Image> _icon;
    Ref<Text> _name;
    FIELDS(_statusEffectsConfig, _icon, _name)
};

/// Until the next press anywhere else.
void Explain(wire::SkillType skill, vec2 position);
void Explain(wire::StatusEffectType statusEffect, vec2 position);
void Explain(items::Attribute attribute, vec2 position);
void Explain(const std::string& title, const std::string& text, vec2 position);

}
