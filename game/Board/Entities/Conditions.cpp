/*
 * Keeps a pawn's effects and skills as they were last handed over, and answers what he may do with
 * them. Set replaces a whole list and then raises OnChanged; Skills::CanUse also looks at the
 * effects and attributes of the same object.
 */
#include "game/Board/Entities/Conditions.h"

#include "game/Board/Entities/Attributes.h"

namespace tindlewick::entities {
namespace {

using List = StatusEffects::List;

const wire::StatusEffect* same(const List& effects, const wire::StatusEffect& effect) {
    auto found = std::ranges::find(effects, effect.id, &wire::StatusEffect::id);
    return found == effects.end() ? nullptr : &*found;
}

/// Those of the first that the second lacks, each once.
List without(const List& effects, const List& others) {
    List left;
    for (auto& effect : effects)
        if (!same(others, effect) && !same(left, effect)) left.push_back(effect);
    return left;
}

}

COMPONENT(StatusEffects, Component)
COMPONENT(Skills, Component)

void StatusEffects::Set(List effects) {
    // The new list is in place before OnChanged fires, so listeners can already ask Has or
    // canMove.
    auto before = std::exchange(_effects, std::move(effects));
    auto added = without(_effects, before), removed = without(before, _effects);
    List ticked;
    // An effect ticked if its id was there before with a longer duration, say 3 and now 2. One
    // that was prolonged or stayed the same is in none of the three lists.
    for (auto& effect : _effects)
        if (auto* old = same(before, effect); old && old->duration > effect.duration) ticked.push_back(effect);

    OnChanged(added, ticked, removed);
}

bool StatusEffects::Has(wire::StatusEffectType type) const {
    return std::ranges::find(_effects, type, &wire::StatusEffect::type) != _effects.end();
}

// Of several effects one that allows it is enough.
bool StatusEffects::inactive() const { return std::ranges::any_of(_effects, &wire::StatusEffect::inactive); }
bool StatusEffects::canMove() const {
    // The check for empty is needed, as any_of finds nothing in an empty list and would hold a
    // pawn without effects.
    return _effects.empty() || std::ranges::any_of(_effects, &wire::StatusEffect::canMove);
}
bool StatusEffects::canPerformAction() const {
    return _effects.empty() || std::ranges::any_of(_effects, &wire::StatusEffect::canPerformAction);
}

void Skills::Setup(const wire::GameplayPawn& data) {
    // Unlike Set, this raises no event.
    _skills = data.skills;
    _skillStates = data.skillStates;
}

void Skills::Set(std::vector<wire::SkillState> skills) {
    _skillStates = std::move(skills);
    OnChanged();
}

bool Skills::CanUse(wire::SkillType type) const {
    // A skill without a state can't be used, even if it is in skillSet().
    if (std::ranges::none_of(_skillStates, [&](auto& state) { return state.type == type && state.canUse(); }))
        return false;
    // Whoever has no StatusEffects counts as not frozen.
    const bool isFrozen = find<StatusEffects>() && find<StatusEffects>()->Has(wire::StatusEffectType::Freeze);
    if (type == wire::SkillType::Charge) return !isFrozen;
    // Blink also needs a range of at least 1, so its user must have Attributes.
    if (type == wire::SkillType::Blink) return !isFrozen && find<Attributes>()->range() >= 1;
    return true;
}

}
