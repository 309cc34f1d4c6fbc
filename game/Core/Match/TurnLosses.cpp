/*
 * Gathers damage per struck hero, with its causes, and picks out the gravest. BeginTurn has to
 * come first in a match, since it alone notes the match's id and clears what another one left;
 * both forms of Count then feed add(), and Heaviest answers from the list. A side's losses outlast
 * the start of its own turn and go when the other side's begins.
 */
#include "game/Core/Match/TurnLosses.h"

namespace tindlewick::match {

void TurnLosses::BeginTurn(Match& match, Player player) {
    const bool isOther = std::exchange(_match, match.id()) != match.id();
    std::erase_if(_losses, [&](auto& loss) { return isOther || loss.side != player; });
}

void TurnLosses::add(Match& match, const wire::Hit::Effect& effect, Cause cause) {
    const auto struck = match.state().GetPawn(effect.target);
    if (effect.type != wire::HitEffectType::Damage || !struck || struck->type == wire::PawnType::Commander) return;
    auto loss = std::ranges::find(_losses, effect.target, &Loss::hero);
    // Name and maximum are taken at the first loss, since a hero who falls can't be looked up
    // later.
    if (loss == _losses.end())
        loss = _losses.insert(loss, {.hero = effect.target,
                                     .name = struck->ref->name,
                                     .side = struck->player,
                                     .ofAll = struck->attributes.maxHitpoints()});
    cause.amount = std::abs(effect.value);
    loss->amount += cause.amount;
    loss->hasFallen |= effect.IsKill();
    // Two hits of 30 and 20 under the same name become one cause of 50.
    auto same = std::ranges::find_if(loss->causes,
                                     [&](auto& one) { return one.name == cause.name && one.effect == cause.effect; });
    if (same == loss->causes.end()) loss->causes.push_back(std::move(cause));
    else same->amount += cause.amount;
    std::ranges::stable_sort(loss->causes, std::greater(), &Cause::amount);
}

// A keg that somebody shoots is his deed, and so is all that it sets off.
void TurnLosses::Count(Match& match, const wire::Attack& attack) {
    const auto attacker = match.state().GetPawn(attack.attacker);
    if (!attacker || attacker->player != match.state().ActivePlayer()) return;
    auto count = [&](auto& self, const wire::Attack& part) -> void {
        for (auto& hit : part.hits)
            for (auto& effect : hit.effects) {
                // Damage to the attacker's own side is left out, in nested attacks too.
                if (auto struck = match.state().GetPawn(effect.target); struck && struck->player != attacker->player)
                    add(match, effect, {.name = attacker->ref->name});
                if (effect.attack) self(self, *effect.attack);
            }
    };
    count(count, attack);
}

void TurnLosses::Count(Match& match, const wire::Hit& passive) {
    for (auto& effect : passive.effects)
        if (effect.statusEffect) add(match, effect, {.effect = effect.statusEffect});
}

std::vector<TurnLosses::Loss> TurnLosses::Heaviest(Match& match, Player side) const {
    std::vector<Loss> losses;
    if (_match != match.id()) return losses;
    // With a maximum of 90, a loss of 30 isn't heavy and one of 31 is: it must be over a third.
    std::ranges::copy_if(_losses, std::back_inserter(losses),
                         [&](auto& loss) { return loss.side == side && loss.isHeavy(); });
    std::ranges::stable_sort(losses, std::greater(), [](auto& loss) { return std::pair(loss.hasFallen, loss.amount); });
    // Without this, the resize below would turn an empty list into one blank loss.
    if (losses.empty()) return losses;
    const auto fallen = std::ranges::count(losses, true, &Loss::hasFallen);
    // Two fallen among four heavy losses leave two entries; with none fallen, only the greatest
    // loss stays.
    losses.resize(std::size_t(std::max<std::ptrdiff_t>(1, fallen)));
    return losses;
}

}
