#pragma once

#include "protocol/MatchResponses.h"
#include "rules/computer/Parameters.h"

namespace tindlewick::match {

using wire::GameMode, wire::MatchPhase, wire::Player;

class LocalMatchSettings;

/// All that a match starts or goes on from.
struct MatchContext {
    static MatchContext From(const wire::MatchStartResponse& response);
    static MatchContext From(const wire::MatchResumeResponse& response);
    /// A new match on this device. Each time its pawns have other ids.
    static MatchContext From(const LocalMatchSettings& settings);

    wire::MatchCommander GetCommander(Player player) const;    ///< Rorevo without a pet, where none is named
    std::vector<wire::GameplayPawn> GetArmory(Player player) const;
    std::vector<wire::PickingSlot> GetPickingSlots(Player player) const;    ///< eight locked ones, where none are named
    const gameplay::ai::Parameters* GetParameters(Player player) const { return parameters.find(player); }
    std::vector<wire::GameplayPawn> GetGhosts(Player player) const;
    std::vector<wire::GameplayPawn> GetPawns(Player player) const;
    std::vector<wire::StatusEffect> GetStatusEffects(const Guid& id) const;
    std::vector<wire::SkillState> GetSkills(const Guid& id) const;

    MatchPhase phase{};
    GameMode mode{};
    board::Layout layout;
    Player player{}, activePlayer{};    ///< the side of this client, and the one on turn
    int turnTime = 0, stamina = 0, placements = 0;
    Map<Player, wire::MatchCommander> commanders;
    Map<Player, std::vector<wire::GameplayPawn>> armories;
    wire::PickingSlots pickingSlots;
    Map<Player, gameplay::ai::Parameters> parameters;    ///< of sides that the computer may play
    std::vector<wire::GameplayPawn> ghosts, pawns;       // of both sides
    wire::StatusEffects effects;
    wire::SkillStates skills;
};

}
