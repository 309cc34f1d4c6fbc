/*
 * Two ways to choose a side's next action from the legal ones: by lot, or by a simple score. Both
 * look only at the state they are given and keep nothing between calls, so a turn comes about by
 * asking again after each action. Outside the playing phase the newcomer leaves to the computer
 * what automatic placing doesn't settle.
 */
#include "tools/simulation/Players.h"

#include "rules/Choices.h"
#include "tools/simulation/Flames.h"

namespace tindlewick::simulation {
using board::BoardCoordinates;
using rules::MatchState, rules::PawnState, rules::LegalAction;
using wire::RequestCode;

// Draws a kind first, then one action of it. With 40 walks, 2 strikes and the turn's end, each
// kind has one chance in three, and each strike one in six. There must be at least one legal
// action.
std::vector<gameplay::ai::Choice> chooseByChance(const rules::Rules& rules, const MatchState& state, Random& random) {
    auto actions = legalActions(rules, state);
    std::vector<std::pair<RequestCode, std::vector<std::size_t>>> kinds;
    for (std::size_t i = 0; i < actions.size(); ++i) {
        auto kind = std::ranges::find(kinds, actions[i].code, [](auto& kind) { return kind.first; });
        if (kind == kinds.end()) kind = kinds.insert(kinds.end(), {actions[i].code, {}});
        kind->second.push_back(i);
    }
    // A choice is made before the time for it is up.
    if (kinds.size() > 1 && kinds[0].first != RequestCode::MovePawn)
        std::erase_if(kinds, [](auto& kind) { return kind.first == RequestCode::EndTurn; });
    auto& kind = kinds[std::size_t(random.range(0, int(kinds.size())))].second;
    auto& action = actions[kind[std::size_t(random.range(0, int(kind.size())))]];
    return {{action.code, action.request(state)}};
}

std::vector<gameplay::ai::Choice> chooseAsNewcomer(const rules::Rules& rules, const MatchState& state, Random& random) {
    if (state.phase == wire::MatchPhase::Placing)
        if (auto placements = rules::autoPlace(state, {}, rules::Formation::Together); !placements.placements.empty())
            return {{RequestCode::MultiPlaceGhost, std::move(placements)}};
    if (state.phase != wire::MatchPhase::Playing) return gameplay::ai::chooseNext(rules, state, {}, random);
    auto actions = legalActions(rules, state);
    auto side = state.currentPlayer;
    // Distances count to the flames that this side has yet to win.
    Flames flames(state, flamesToWin(state, side).first);
    const LegalAction* best = nullptr;
    float most = 0;
    for (auto& action : actions) {
        auto* pawn = state.pawn(action.actor);
        if (!pawn) continue;
        // The random start decides between actions that are otherwise worth the same.
        float worth = random.value();
        auto* target = state.pawnAt(action.square);    // things are left alone
        // The weaker the target, the better: 20000 hitpoints give 80. A skill's 99 beats a blow at
        // anybody with more than 1000.
        if (action.code == RequestCode::AttackPawn && target) worth += 100 - float(target->hitpoints) / 1000;
        else if (action.code == RequestCode::ExecSkill && target) worth += 99;
        else if (action.code == RequestCode::MovePawn && !isOnFlame(state, pawn->coordinates)) {
            int steps = pawn->coordinates.Distance(action.square), cost = rules.gameplay.staminaConstants.attackCost;
            // The walk is paid first: with 6 stamina and a blow at 4, he may go two steps and
            // still strike.
            bool strikes = canAct(*pawn) && state.staminaPoints - steps >= cost
                           && std::ranges::any_of(attackTargets(state, *pawn, action.square),
                                                  [](auto& target) { return target.pawn != nullptr; });
            int nearer = flames.steps(pawn->coordinates) - flames.steps(action.square);
            // Reaching a flame beats any blow: five steps away it is worth 145. Next come squares
            // to strike from, at 50 less the steps, then mere approach, where going from 7 steps
            // to 4 is worth 3.
            if (flames.steps(action.square) == 0) worth += float(150 - steps);
            else if (strikes) worth += float(50 - steps);
            else if (nearer > 0) worth += float(nearer);
            else continue;
        } else continue;
        if (worth > most) most = worth, best = &action;
    }
    if (!best) return {{RequestCode::EndTurn}};
    return {{best->code, best->request(state)}};
}

}
