#pragma once

#include "rules/Rules.h"

// What the side on turn can do now. The rules themselves let more pass than a player may do: they don't ask for the
// phase, the edge of the board, a cooldown or what stands in the way, because the client offers none of it. Whoever
// takes requests from outside asks `refusal` first; whoever plays by itself chooses from `legalActions`.
namespace tindlewick::rules {

/// One action, as light as can be: there may be hundreds.
struct LegalAction {
    wire::RequestCode code{};
    Guid actor;                   ///< the pawn picked, placed, moved or acting
    BoardCoordinates square{};    ///< where to
    Guid target;                  ///< of an attack or a heal
    TargetType targetType{};
    SkillType skill = SkillType::None;

    wire::MatchRequest request(const MatchState& state) const;    ///< a move finds its way here
};

/// All that makes sense, ending the turn included: no attack that cannot hurt, no heal of the healthy, nothing that
/// only takes back what was done.
std::vector<LegalAction> legalActions(const Rules& rules, const MatchState& state);

/// Why the side on turn may not do this, beyond what the rules refuse by themselves.
std::optional<Error> refusal(const Rules& rules, const MatchState& state, wire::RequestCode code,
                             const wire::MatchRequest& message);

/// Whether a pawn's effects and what it has done leave it free to.
bool canMove(const PawnState& pawn);
bool canAct(const PawnState& pawn);

// ---- what a pawn could reach from a square, now or after a move --------------------------------------------------
/// Opponents and obstacles that can break, with nothing in between.
std::vector<Target> attackTargets(const MatchState& state, const PawnState& attacker, BoardCoordinates from);
/// The wounded around a cleric.
std::vector<Target> healTargets(const MatchState& state, const PawnState& healer, BoardCoordinates from);
/// Whether an obstacle on the way keeps a skill from its target.
bool needsSight(SkillType skill);
/// The squares that a skill can be aimed at.
std::vector<BoardCoordinates> skillTargets(const MatchState& state, const PawnState& pawn, SkillType skill);
/// What blocks a pawn's way: everything that stands, and the rows of the commanders.
std::vector<BoardCoordinates> obstructions(const MatchState& state, const PawnState& mover);

}
