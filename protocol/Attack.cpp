/*
 * Answers questions about the outcome of an attack: who is involved, how much damage or healing a
 * target got, and which hitpoints it is left with. An attack holds hits, a hit holds effects, and
 * an effect can hold another attack, so the answers recurse through that tree. Damage and Heal
 * share the two change overloads and differ only in the effect type. Nothing here alters the
 * attack.
 */
#include "protocol/Attack.h"

namespace tindlewick::wire {
namespace {

using Amount = std::optional<std::int32_t>;

// Damage keeps the lowest hitpoints, healing the highest.
Amount further(HitEffectType type, Amount a, Amount b) {
    // A missing side yields to the other, so the first value found is taken as it is, and two
    // missing ones stay missing.
    if (!a || !b) return a ? a : b;
    return type == HitEffectType::Damage ? std::min(*a, *b) : std::max(*a, *b);
}

// Adds the hit's own effects on the target, then those of the attacks they set off. Damage of 30
// leaving 70, followed by a nested 20 leaving 50, gives amount 50 and hitpoints 50.
Change change(const Hit& hit, HitEffectType type, const Guid& target) {
    Change total;
    for (auto& effect : hit.effects) {
        if (effect.type != type || effect.target != target) continue;
        total.amount = total.amount.value_or(0) + effect.value;
        total.hitpoints = further(type, total.hitpoints, effect.hitpoints);
    }
    for (auto& effect : hit.effects) {
        if (!effect.attack) continue;
        for (auto& inner : effect.attack->hits) {
            auto own = change(inner, type, target);
            // Sets the amount to 0 even if the nested hit doesn't touch the target. Only the
            // hitpoints tell whether there was a matching effect.
            total.amount = total.amount.value_or(0) + own.amount.value_or(0);
            total.hitpoints = further(type, total.hitpoints, own.hitpoints);
        }
    }
    return total;
}

Change change(const Attack& attack, HitEffectType type, const Guid& target) {
    // Somebody uninvolved gets an empty Change. Somebody involved but without an effect of this
    // type gets amount 0 and no hitpoints, for example the damage of a pawn that was only healed.
    if (!attack.IsInvolved(target)) return {};
    Change total{0, {}};
    for (auto& hit : attack.hits) {
        auto one = change(hit, type, target);
        if (!one.amount || !one.hitpoints) continue;
        *total.amount += *one.amount;
        total.hitpoints = further(type, total.hitpoints, one.hitpoints);
    }
    return total;
}

// Returns copies in their order in the hit, and doesn't look into nested attacks.
template <class F> std::vector<Hit::Effect> effectsWhere(const Hit& hit, F condition) {
    std::vector<Hit::Effect> found;
    for (auto& effect : hit.effects)
        if (condition(effect)) found.push_back(effect);
    return found;
}

}

bool Hit::IsInvolved(const Guid& id) const {
    return std::any_of(effects.begin(), effects.end(), [&](auto& effect) {
        return effect.IsInvolved(id) || (effect.attack && effect.attack->IsInvolved(id));
    });
}

std::vector<Hit::Effect> Hit::EffectsForSource(const Guid& source) const {
    return effectsWhere(*this, [&](auto& effect) { return effect.source == source; });
}
std::vector<Hit::Effect> Hit::EffectsForTarget(const Guid& target) const {
    return effectsWhere(*this, [&](auto& effect) { return effect.target == target; });
}
std::vector<Hit::Effect> Hit::EffectsForStatusEffects(const std::vector<Guid>& ids) const {
    return effectsWhere(*this,
                        [&](auto& effect) { return std::find(ids.begin(), ids.end(), effect.source) != ids.end(); });
}

Change Hit::Damage(const Guid& target) const { return change(*this, HitEffectType::Damage, target); }
Change Hit::Heal(const Guid& target) const { return change(*this, HitEffectType::Heal, target); }

std::optional<std::int32_t> Hit::Hitpoints(const Guid& target) const {
    Amount last;
    // The last effect in the list wins, whether it harms or heals.
    for (auto& effect : effects)
        if (effect.target == target) last = effect.hitpoints;
    // Nested attacks are asked only if an effect of this hit names the target. Their hitpoints are
    // later ones and replace its own.
    if (!last) return {};
    for (auto& effect : effects)
        if (effect.attack)
            for (auto& inner : effect.attack->hits)
                if (auto later = inner.Hitpoints(target)) last = later;
    return last;
}

bool Attack::IsInvolved(const Guid& id) const {
    return std::any_of(hits.begin(), hits.end(), [&](auto& hit) { return hit.IsInvolved(id); });
}
Change Attack::Damage(const Guid& target) const { return change(*this, HitEffectType::Damage, target); }
Change Attack::Heal(const Guid& target) const { return change(*this, HitEffectType::Heal, target); }
std::optional<std::int32_t> Attack::Hitpoints(const Guid& target) const {
    // back() needs at least one hit. IsInvolved sees to that, being false for an empty list.
    return IsInvolved(target) ? hits.back().Hitpoints(target) : std::nullopt;
}

}
