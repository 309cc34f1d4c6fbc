/*
 * Reckons how many seconds an answer of the match takes on screen, from the fixed lengths in Pace
 * and from what the answer holds. Codes without a length of their own take no time.
 */
#include "server/match/Pace.h"

namespace tindlewick::server {
namespace {

// Payloads are told apart by the fields they have; a kind with none of these counts as not shown.
bool isShown(const wire::TurnChangeAction& action) {
    return std::visit(
        [](auto& payload) {
            if constexpr (requires { payload.hits; }) return !payload.hits.empty();
            else if constexpr (requires { payload.captures; }) return !payload.captures.empty();
            else if constexpr (requires { payload.healings; })
                return std::ranges::any_of(payload.healings, [](auto& healing) { return healing.heal > 0; });
            else return requires { payload.damage; };
        },
        action.data);
}

}

float Pace::of(const rules::Response& response, wire::MatchPhase before) const {
    switch (response.code()) {
    case wire::ResponseCode::Picking: return pick;
    case wire::ResponseCode::GhostPlaced:
    case wire::ResponseCode::MultiGhostPlaced:
    case wire::ResponseCode::SummonPawns: return place;
    case wire::ResponseCode::AttackPawn: return attack;
    case wire::ResponseCode::ExecSkill: return skill;
    case wire::ResponseCode::MovePawn:
        // By default three steps take 0.6 + 3 * 0.35 = 1.65 seconds.
        return move + step * float(std::get<wire::MovePawnResponse>(response.data).steps.size());
    case wire::ResponseCode::TurnChanged: {
        auto& changed = std::get<wire::TurnChangedResponse>(response.data);
        // Two shown actions in an unchanged phase take 1.5 + 2 * 1.5 = 4.5 seconds.
        return (changed.phase == before ? turn : phase)
               + event * float(std::ranges::count_if(changed.actions, isShown));
    }
    default: return 0;
    }
}

}
