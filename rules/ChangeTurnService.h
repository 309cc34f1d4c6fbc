#pragma once

#include "rules/Rules.h"

namespace tindlewick::rules {

/// Leads a match from one turn to the next, and through its phases: first both sides pick, four pawns at a time, then
/// they place them, then they play. Between two turns of play everything happens that nobody does by hand.
struct ChangeTurnService {
    const Rules& rules;

    FuncResult ChangeTurn(MatchState& state) const;

private:
    using Actions = std::vector<wire::TurnChangeAction>;

    wire::PickingResponse PickingTurnChange(MatchState& state) const;
    std::optional<wire::SummonResponse> PlacingTurnChange(MatchState& state) const;
    Actions PlayingTurnChange(MatchState& state) const;

    void SkillState(MatchState& state, bool start) const;
    wire::TurnChangeAction CapturePoints(MatchState& state) const;
    std::optional<wire::TurnChangeAction> CommanderHits(MatchState& state) const;
    wire::TurnChangeAction StatusEffects(MatchState& state, bool start) const;
    wire::TurnChangeAction Selfheal(MatchState& state) const;
};

}
