/*
 * Works out the next request for the side on turn from the match state alone, which it leaves
 * unchanged. Picking and placing are each settled in one request for the whole side; where that
 * yields nothing, the turn is ended. In play, each legal action gets a score plus a little chance,
 * and the highest wins.
 */
#include "game/Gameplay/AI/Computer.h"

#include "game/Core/Communication/Backend/Local/Match/Choices.h"
#include "game/Core/Communication/Backend/Local/Match/LegalActions.h"

namespace tindlewick::gameplay::ai {
using rules::MatchState, wire::MatchPhase, wire::RequestCode;

namespace {
// A foe counts two squares farther than he is, so a point 3 away (3) beats a pawn 2 away (4). With
// no goal left, or none nearer, the result is 100.
int distanceToGoal(const MatchState& state, board::BoardCoordinates from) {
    int nearest = 100;
    for (auto& point : state.capturePoints)
        if (auto at = rules::square(point); at && point.capturedBy != state.currentPlayer)
            nearest = std::min(nearest, at->Distance(from));
    for (auto& pawn : state.pawns)
        if (pawn->player() != state.currentPlayer) nearest = std::min(nearest, 2 + pawn->coordinates.Distance(from));
    return nearest;
}

// A walk is worth the squares it gains: from 6 away to 4 away gives 2, and a step back is
// negative. Ending the turn falls to the default, so it beats a walk that gains nothing.
float worth(const MatchState& state, const rules::LegalAction& action) {
    switch (action.code) {
    case RequestCode::AttackPawn: return action.targetType == wire::TargetType::Pawn ? 30 : 0;
    case RequestCode::ExecSkill: return action.skill == wire::SkillType::Blink ? 0 : 25;
    case RequestCode::MovePawn: {
        auto* pawn = state.pawn(action.actor);
        if (!pawn || pawn->acted) return 0;
        return float(distanceToGoal(state, pawn->coordinates) - distanceToGoal(state, action.square));
    }
    default: return 0.5f;
    }
}
}

std::vector<Choice> chooseNext(const rules::Rules& rules, const MatchState& state, Random& random) {
    if (state.phase == MatchPhase::Picking)
        if (auto picks = rules::autoPick(state, state.currentPlayer); !picks.ids.empty())
            return {{RequestCode::MultiPick, std::move(picks)}};
    if (state.phase == MatchPhase::Placing)
        if (auto placements = rules::autoPlace(state); !placements.placements.empty())
            return {{RequestCode::MultiPlaceGhost, std::move(placements)}};
    if (state.phase != MatchPhase::Playing) return {{RequestCode::EndTurn}};

    auto actions = legalActions(rules, state);
    std::size_t best = 0;
    float most = -1;
    // Chance adds at most 0.4, less than the gap between 0, 0.5 and 1, so it only decides between
    // actions of equal worth.
    for (std::size_t i = 0; i < actions.size(); ++i)
        if (float value = worth(state, actions[i]) + random.range(0.f, 0.4f); value > most) best = i, most = value;
    return {{actions[best].code, actions[best].request(state)}};
}

}
