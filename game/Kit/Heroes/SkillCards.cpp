/*
 * Shows skills as tiles, puts skills and status effects into words, and opens bubbles that explain
 * them. SkillText does the wording: it fills the placeholders of a localized text from the
 * definitions in the game's configuration and gives every status effect an id for use as a link. A
 * tap on such a link goes to Explain, which creates a bubble from a template, and that bubble
 * words the effect with a SkillText of its own.
 */
#include "game/Kit/Heroes/SkillCards.h"

#include "engine/base/Colors.h"
#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "engine/base/Percent.h"
#include "engine/widgets/Button.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Kit/Platforms.h"
#include "game/Kit/Popovers/ItemPopovers.h"

namespace tindlewick::cards {

using popovers::Bubble;
using wire::SkillType, wire::StatusEffectType;

COMPONENT(HeroSkillDisplay, Component)
COMPONENT(SkillText, Component)
COMPONENT(PawnSkillDescription, Component)
COMPONENT(SkillPopover, Bubble)
COMPONENT(PawnStatusEffectDescription, Bubble)

// ---- a tile ------------------------------------------------------------------------------------------------------
void HeroSkillDisplay::Created() {
    // The button is optional. Without one the tile raises OnClicked only if other code calls
    // Click.
    if (auto* button = find<Button>()) button->onClick.add(this, &HeroSkillDisplay::Click);
}

void HeroSkillDisplay::Init(SkillType skill, int face, items::Rarity dress) {
    // Stored before the lookup, so a click reports the right skill even if it has no appearance.
    _skillType = skill;
    auto* appearance = _skillsConfig->GetAppearance(skill);
    if (!appearance) return;
    _icon->setSprite(appearance->icon);
    // The picture's name is put together only where the template has the picture switched on. Face
    // 2 gives a name ending in "-2", and dress from Epic upward adds its own name, as in
    // "-2-Epic".
    if (_picture->object().isActiveSelf())
        _picture->setSprite(fmt::format("Skills/Pictures/{}-{}{}", nameOf(skill), face,
                                        dress < items::Rarity::Epic ? "" : fmt::format("-{}", nameOf(dress))));
    if (_skillName) _skillName->SetRef(appearance->name);
    // The colour comes from the skill, but the transparency stays as the glow had it.
    _glow->setColor(appearance->color.withAlpha(_glow->color().a));
}

void HeroSkillDisplay::SetState(heroes::SkillState state, int levelRequirement) {
    // Any state but these two counts as locked, and shows the lock and the level it takes.
    const bool isOpen = state == heroes::SkillState::Unlocked, isNear = state == heroes::SkillState::Unlockable;
    find<Image>()->setSprite(isOpen || isNear ? _openPlate : _lockedPlate);
    const bool hasPicture = _picture->object().isActiveSelf();
    // A picture stands in for both glow and icon, so neither is shown with it.
    _glow->object().setActive(!hasPicture && (isOpen || isNear));
    _icon->object().setActive(!hasPicture);
    // A skill that could be unlocked now has the open plate but stays dark. Only one that the hero
    // has is drawn in full colour.
    for (auto& shown : {_icon, _picture}) shown->setColor(isOpen ? Color{1, 1, 1, 1} : _darkColor);
    _unlockNow->setActive(isNear);
    _lock->setActive(!isOpen && !isNear);
    if (!isOpen && !isNear) _unlockText->SetSubstitution("{level}", std::to_string(levelRequirement));
}

// ---- in words ----------------------------------------------------------------------------------------------------
template <class Definition> void SkillText::show(const LocalizedString& text, const Definition* definition) {
    auto& label = *_text;
    // The label may have shown another skill, whose numbers would otherwise fill placeholders that
    // this one doesn't define.
    label.ClearSubstitutions();
    if (definition) {
        for (auto& [key, value] : definition->floatMetadata) {
            label.SetSubstitution("{" + key + "}", culture().format(value, "N"));
            // Each decimal number can be written in two ways: 0.25 under the key itself, and 25 as
            // a percentage under the key with a percent sign. Halves round away from zero, so
            // 0.125 becomes 13.
            label.SetSubstitution("{" + key + "%}", percent(culture().format(std::round(value * 100), "N0")));
        }
        for (auto& [key, value] : definition->intMetadata)
            label.SetSubstitution("{" + key + "}", culture().format(value, "N0"));
        for (auto& [key, value] : definition->stringMetadata) label.SetSubstitution("{" + key + "}", value);
    }
    // A text may mention any effect, so all of them get their placeholders, not just those that
    // the skill causes.
    for (auto type : ToList<StatusEffectType>()) {
        std::string name(nameOf(type));
        // The keys start in lower case throughout: None gives {noneId}. The cast to unsigned char
        // matters because tolower is undefined for negative values.
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
        auto* appearance = _statusEffectsConfig->GetAppearance(type);
        label.SetSubstitution("{" + name + "Id}", std::to_string(int(type)));
        // An effect without an appearance is written in white, so its placeholder is still
        // replaced.
        label.SetSubstitution("{" + name + "Color}", ToHexRGBA(appearance ? appearance->color : Color{1, 1, 1, 1}));
        // Decided at compile time: only definitions that list status effects have durations. For
        // the others this branch isn't compiled, which lets one template serve skills and effects.
        if constexpr (requires { definition->statusEffects; })
            if (auto* turns = definition ? definition->statusEffects.find(type) : nullptr)
                label.SetSubstitution("{" + name + "Duration}", std::to_string(*turns));
    }
    label.SetRef(text);
}

void SkillText::Show(SkillType skill) {
    auto& constants = _configSubsystem->gameplay().skillConstants;
    // A brief takes the place of the description, but the numbers come from the same definition
    // either way.
    auto* brief = _briefs.find(skill);
    if (auto* appearance = _skillsConfig->GetAppearance(skill))
        show(brief ? *brief : appearance->description, constants.definitions.find(skill));
    if (_stats)
        _stats->setText(fmt::format("<sprite name=\"T_Icon_Stamina\"> {} <sprite name=\"T_Icon_Cooldown\"> {}",
                                    constants.GetSkillStaminaCost(skill), constants.GetCooldown(skill)));
}
void SkillText::Show(StatusEffectType statusEffect) {
    if (auto* appearance = _statusEffectsConfig->GetAppearance(statusEffect))
        show(appearance->description,
             _configSubsystem->gameplay().statusEffectConstants.definitions.find(statusEffect));
}

void SkillText::OnPointerClick(PointerEvent& event) {
    const auto link = _text->linkAt(event.position);
    // Compares with the same decimal number that show put in for the effect's id, so the two must
    // change together. None is left out, as there is nothing to explain.
    for (auto type : ToList<StatusEffectType>())
        if (type != StatusEffectType::None && link == std::to_string(int(type))) return Explain(type, event.position);
}

bool PawnSkillDescription::Init(SkillType skill) {
    auto* appearance = _skillsConfig->GetAppearance(skill);
    // The same skill again changes nothing and gives false. As _skill starts as None, a first call
    // with None does so too.
    if (!appearance || _skill == skill) return false;
    _skill = skill;
    _icon->setSprite(appearance->icon);
    _icon->setColor(appearance->color);
    _name->SetRef(appearance->name);
    find<SkillText>()->Show(skill);
    return true;
}

// ---- beside the pressed place ------------------------------------------------------------------------------------
void SkillPopover::Init(SkillType skill, vec2 position) {
    // The result is not needed here: the bubble opens whether or not the description changed.
    find<PawnSkillDescription>()->Init(skill);
    ShowAt(position).forget();
}

void PawnStatusEffectDescription::Init(StatusEffectType statusEffect, vec2 position) {
    auto* appearance = _statusEffectsConfig->GetAppearance(statusEffect);
    if (!appearance) return;    // stays unseen, and goes with the next click
    _icon->setSprite(appearance->icon);
    _icon->setColor(appearance->color);
    _name->SetRef(appearance->name);
    find<SkillText>()->Show(statusEffect);
    ShowAt(position).forget();
}

// Creates the bubble under the top canvas, or without a parent if there is none, and passes the
// arguments on in their order. Another kind of bubble needs a template name and a component with
// an Init that fits.
template <class Bubble, class... What> static void open(const char* name, const What&... what) {
    auto& canvas = Application::current().get<kit::TopLevel>().canvas;
    Instantiate<Bubble>(library().get(name), canvas ? &canvas->object() : nullptr)->Init(what...);
}
void Explain(SkillType skill, vec2 position) { open<SkillPopover>("Popovers/Skill", skill, position); }
void Explain(StatusEffectType statusEffect, vec2 position) {
    open<PawnStatusEffectDescription>("Popovers/StatusEffect", statusEffect, position);
}
void Explain(items::Attribute attribute, vec2 position) {
    open<popovers::AttributePopover>("Popovers/Attribute", attribute, position);
}
// Title and text are shown as given, with no lookup by type as for skills and effects.
void Explain(const std::string& title, const std::string& text, vec2 position) {
    open<popovers::Popover>("Popovers/Text", title, text, position);
}

}
