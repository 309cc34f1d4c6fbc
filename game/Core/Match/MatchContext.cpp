/*
 * Turns a server's answer into the one description a match is set up from, and looks up what
 * belongs to a side or a pawn. Both kinds of answer go through the same copying step; a resumed
 * match then adds ghosts and status effects, which a fresh start leaves empty. The getters return
 * copies and put a default in place of a missing entry, so a caller needn't check first.
 */
#include "game/Core/Match/MatchContext.h"

namespace tindlewick::match {

namespace {

// Serves both response types because they name these fields alike. A commander the response leaves
// out gets no entry in the map, so GetCommander falls back to its default for that side.
template <class Response> MatchContext common(const Response& response) {
    MatchContext context;
    context.phase = response.phase;
    context.mode = response.mode;
    context.layout = response.layout;
    context.player = response.player;
    context.activePlayer = response.activePlayer;
    context.turnTime = response.turnTime;
    context.stamina = response.stamina;
    context.placements = response.summonings;
    if (response.commanderA) context.commanders.set(Player::A, *response.commanderA);
    if (response.commanderB) context.commanders.set(Player::B, *response.commanderB);
    context.armories.set(Player::A, response.armoryA);
    context.armories.set(Player::B, response.armoryB);
    context.pickingSlots = response.pickingSlots;
    context.pawns = response.pawns;
    return context;
}

// An entry that is present but empty is returned as it is; the default stands in only where the
// key is missing.
template <class K, class V> V valueOr(const Map<K, V>& map, const K& key, V otherwise = {}) {
    auto* found = map.find(key);
    return found ? *found : otherwise;
}

std::vector<wire::GameplayPawn> of(Player player, const std::vector<wire::GameplayPawn>& pawns) {
    std::vector<wire::GameplayPawn> own;
    std::ranges::copy_if(pawns, std::back_inserter(own), [&](auto& pawn) { return pawn.player == player; });
    return own;
}

}

MatchContext MatchContext::From(const wire::MatchStartResponse& response) {
    auto context = common(response);
    context.skills = response.skills;
    return context;
}

MatchContext MatchContext::From(const wire::MatchResumeResponse& response) {
    auto context = common(response);
    // Both sides share one list, A's ghosts before B's. GetGhosts parts them again by the player
    // named in each pawn.
    context.ghosts = response.ghostsA;
    context.ghosts.insert(context.ghosts.end(), response.ghostsB.begin(), response.ghostsB.end());
    context.effects = response.statusEffects;
    context.skills = response.skillStates;
    return context;
}

wire::MatchCommander MatchContext::GetCommander(Player player) const {
    return valueOr(commanders, player, wire::MatchCommander{wire::CommanderType::Rorevo, items::NftType::None});
}
std::vector<wire::GameplayPawn> MatchContext::GetArmory(Player player) const { return valueOr(armories, player); }
std::vector<wire::PickingSlot> MatchContext::GetPickingSlots(Player player) const {
    return valueOr(pickingSlots, player, std::vector(8, wire::PickingSlot::AsLocked()));
}
std::vector<wire::GameplayPawn> MatchContext::GetGhosts(Player player) const { return of(player, ghosts); }
std::vector<wire::GameplayPawn> MatchContext::GetPawns(Player player) const { return of(player, pawns); }
std::vector<wire::StatusEffect> MatchContext::GetStatusEffects(const Guid& id) const { return valueOr(effects, id); }
std::vector<wire::SkillState> MatchContext::GetSkills(const Guid& id) const { return valueOr(skills, id); }

}
