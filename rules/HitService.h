#pragma once

#include "rules/Rules.h"

// Makes hits happen: hitpoints, what the effects of both pawns add to it, who falls, what breaks and what blows up.
namespace tindlewick::rules {

struct HitService {
    const Rules& rules;

    /// The hit as it was dealt comes in, and as it ended goes out.
    wire::Hit PawnHit(MatchState& state, PawnState& attacker, PawnState& target, wire::Hit hit) const;
    /// Every hit takes one point of an obstacle; none for one that cannot be damaged.
    std::optional<wire::Hit> ObstacleHit(MatchState& state, const PawnState& attacker, const Guid& target) const;

    /// Every pawn among the targets first and the obstacles after, told in the order of the targets.
    /// A commander is never hit.
    template <class F> std::vector<wire::Hit> HitAll(MatchState& state, PawnState& attacker,
                                                     std::span<const Target> targets, F hitOf) const {
        std::vector<std::optional<wire::Hit>> made(targets.size());
        for (std::size_t i = 0; i < targets.size(); ++i)
            if (auto* pawn = targets[i].pawn; pawn && !pawn->isCommander())
                made[i] = PawnHit(state, attacker, *pawn, hitOf(*pawn, i));
        for (std::size_t i = 0; i < targets.size(); ++i)
            if (targets[i].type == TargetType::Obstacle) made[i] = ObstacleHit(state, attacker, targets[i].id);
        std::vector<wire::Hit> hits;
        for (auto& hit : made)
            if (hit) hits.push_back(std::move(*hit));
        return hits;
    }

    /// Off the board; the player on turn is credited with the opponent's.
    void Kill(MatchState& state, const PawnState& target) const;

private:
    std::optional<wire::Hit> hitObstacle(MatchState& state, const Guid& source, wire::HitEffectSourceType sourceType,
                                         const Guid& target, std::optional<BoardCoordinates> spared) const;
    wire::Attack explode(MatchState& state, const Guid& source, const ObstacleState& obstacle,
                         std::optional<BoardCoordinates> spared) const;
    std::optional<wire::Hit> hitByExplosion(MatchState& state, const Guid& obstacle, PawnState& pawn) const;
};

/// The status effects as they are now, for the answer to a request.
wire::StatusEffects effectsOf(std::span<const PawnState* const> pawns);

}
