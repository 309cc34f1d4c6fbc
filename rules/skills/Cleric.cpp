/*
 * Healing, cleansing and cursing, each split into a check, a forecast where there is something to
 * heal or hurt, and the deed. The two healing skills work out their hits in Preview, and use then
 * writes the hit points from those hits into the state, so forecast and result can't differ. The
 * deeds on a single target dereference the pawn on the square unasked and rely on refuse having
 * turned away an empty one.
 */
#include "rules/skills/ClassSkills.h"

#include "rules/Combat.h"
#include "rules/HitBuilder.h"
#include "rules/Reach.h"

namespace tindlewick::rules {
using enum wire::ErrorCode;
using gameplay::AttackBuilder;

// The factor is applied before rounding, so that a fraction is lost only once, from the final
// amount.
wire::Hit HealingSkill::heal(const Rules& rules, const PawnState& cleric, const PawnState& target) const {
    int amount = items::wholeDown(factor(rules, "healModifier") * float(estimatedHeal(rules, cleric, target)));
    return healHit(cleric, target, {.amount = amount});
}

// ---- healing nova ------------------------------------------------------------------------------------------------
std::optional<Error> HealingNovaSkill::refuse(MatchState& state, const PawnState& cleric,
                                              BoardCoordinates square) const {
    // The nova spreads from the cleric, so the only square it accepts is his own.
    if (state.pawnAt(square) != &cleric) return Error{Generic, "Invalid target coordinates"};
    return {};
}

std::optional<wire::Attack> HealingNovaSkill::Preview(const Rules& rules, MatchState& state, PawnState& cleric,
                                                      const Target& target) const {
    // Only obstacles block the nova; pawns don't shield those behind them.
    std::vector<BoardCoordinates> blocked;
    for (auto& obstacle : state.obstacles) blocked.push_back(obstacle.coordinates);

    auto attack = AttackBuilder::From(cleric.id);
    for (auto c : board::skillSpace(type()).GetTargetCoordinates(cleric.coordinates, target.coordinates, blocked)) {
        auto* pawn = state.pawnAt(c);
        // Commanders are neither hurt nor healed, and friends in full health get no hit at all.
        if (!pawn || pawn->isCommander()) continue;
        if (pawn->player() != cleric.player()) {
            int dealt =
                items::wholeDown(factor(rules, "damageModifier") * float(estimatedDamage(rules, cleric, *pawn).amount));
            attack.Hit(damageHit(cleric, *pawn, {.amount = dealt}));
        } else if (!pawn->fullHealth()) attack.Hit(heal(rules, cleric, *pawn));
    }
    return attack.Build();
}

// Neither side's effects have a say in it, so the hits are made as they were told.
void HealingNovaSkill::use(Use& use) const {
    // All hits are worked out before the first is carried out, so nobody's fall changes what the
    // others get.
    use.response.attack = Preview(use.rules, use.state, use.executor, Target(use.executor));
    for (auto& hit : use.response.attack->hits) {
        auto& pawn = *use.state.pawn(hit.target);
        // The effect holds the hit points that are left, not the difference, so they are set and
        // not subtracted. Only then can killed() tell whether he fell.
        pawn.setHitpoints(hit.effects[0].hitpoints);
        if (pawn.killed()) HitService{use.rules}.Kill(use.state, pawn);
    }
}

// ---- cleanse -----------------------------------------------------------------------------------------------------
std::optional<Error> CleanseSkill::refuse(MatchState& state, const PawnState&, BoardCoordinates square) const {
    // Neither distance nor health is checked: a friend in full health may be chosen just to be rid
    // of his effects.
    auto* pawn = state.pawnAt(square);
    if (!pawn) return Error{NoPawn, "Invalid target"};
    if (pawn->player() != state.currentPlayer) return Error{Generic, "Can't cleanse opponent pawn"};
    return {};
}

std::optional<wire::Attack> CleanseSkill::Preview(const Rules& rules, MatchState&, PawnState& cleric,
                                                  const Target& target) const {
    if (!target.pawn) return {};
    return AttackBuilder::From(cleric.id).Hit(heal(rules, cleric, *target.pawn)).Build();
}

void CleanseSkill::use(Use& use) const {
    auto& pawn = *use.state.pawnAt(use.square);
    // The heal is worked out while his effects are still on him; they are removed afterwards.
    use.response.attack = Preview(use.rules, use.state, use.executor, Target(pawn));
    pawn.setHitpoints(use.response.attack->hits[0].effects[0].hitpoints);
    std::erase_if(pawn.statusEffects, [](auto& effect) {
        return effect.type != StatusEffectType::Stun && effect.type != StatusEffectType::Defiance;
    });
    use.shown = {&pawn};
}

// ---- curse -------------------------------------------------------------------------------------------------------
std::optional<Error> CurseSkill::refuse(MatchState& state, const PawnState& cleric, BoardCoordinates square) const {
    // The reach is checked first, so a square too far away gives the same error whether or not
    // somebody stands there.
    if (!board::skillSpace(type()).IsValid(cleric.coordinates, square))
        return Error{Generic, "Invalid target coordinates"};
    auto* pawn = state.pawnAt(square);
    if (!pawn) return Error{NoPawn, "Invalid target"};
    if (pawn->player() == state.currentPlayer) return Error{Generic, "Can't curse own pawn"};
    return {};
}

void CurseSkill::use(Use& use) const {
    auto& pawn = *use.state.pawnAt(use.square);
    // A curse deals no blow: it leaves the response without an attack and works through its
    // effects alone.
    applyEffects(use.rules, pawn);
    use.shown = {&pawn};
}

}
