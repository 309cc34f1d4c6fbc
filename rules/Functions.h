#pragma once

#include "rules/Rules.h"

// What a player can ask of a match. Each function works on a copy of the match, which counts only when it succeeds, and
// acts for the side that is on turn: who asked is for the caller to check.
namespace tindlewick::rules {

using Function = FuncResult (*)(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
Function functionFor(wire::RequestCode code);    ///< none for a code that isn't the rules' business

FuncResult Pick(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
FuncResult Unpick(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
FuncResult MultiPick(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
FuncResult PlaceGhost(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
FuncResult MultiPlaceGhost(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
FuncResult RemoveGhost(const Rules& rules, MatchState& state, const wire::MatchRequest& message);

FuncResult Move(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
FuncResult Attack(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
FuncResult ExecSkill(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
/// Of a plain attack or a skill, on a copy to throw away. Never refused for what it aims at.
FuncResult PreviewAttack(const Rules& rules, MatchState& state, const wire::MatchRequest& message);

/// Also what happens when the time is up.
FuncResult EndTurn(const Rules& rules, MatchState& state, const wire::MatchRequest& message);
FuncResult Surrender(const Rules& rules, MatchState& state, const wire::MatchRequest& message);

}
