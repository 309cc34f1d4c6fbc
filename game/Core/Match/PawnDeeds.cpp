/*
 * Adds up damage, healing and kills per pawn from the attacks it is given, then picks the pawn of
 * one side whose tally is worth most, as long as the match is the one counted last.
 */
#include "game/Core/Match/PawnDeeds.h"

namespace tindlewick::match {

void PawnDeeds::Count(Match& match, const wire::Attack& attack) {
    if (std::exchange(_match, match.id()) != match.id()) _deeds = {};
    for (auto& hit : attack.hits)
        for (auto& effect : hit.effects) {
            // The attack set off is counted first, so a chain still counts where the source or
            // target of its trigger is no pawn in the mirror.
            if (effect.attack) Count(match, *effect.attack);
            const auto source = match.state().GetPawn(effect.source), target = match.state().GetPawn(effect.target);
            if (!source || !target) continue;
            const bool isFriend = source->player == target->player, heals = effect.type == wire::HitEffectType::Heal;
            if (isFriend != heals) continue;
            auto& deed = _deeds.slot(effect.source);
            (heals ? deed.healed : deed.damage) += std::abs(effect.value);
            if (!heals && effect.IsKill()) ++deed.felled;
        }
}

std::optional<std::pair<wire::GameplayPawn, PawnDeeds::Deed>> PawnDeeds::Best(Match& match, Player side) const {
    auto* info = match.GetPlayerInfo(side);
    std::optional<std::pair<wire::GameplayPawn, Deed>> best;
    if (!info || _match != match.id()) return best;
    for (auto& pawn : info->armory) {
        auto* deed = _deeds.find(pawn.id);
        // Felling 2 with 300 damage is worth 2300, so healing 800, worth 2400, wins. Zero never
        // wins, and a tie keeps the earlier pawn.
        if (deed && deed->worth() > (best ? best->second.worth() : 0)) best = {pawn, *deed};
    }
    return best;
}

}
