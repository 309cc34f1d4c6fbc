#include "server/rooms/Pace.h"

namespace tindlewick::server {
namespace {

/// Captures and heals pass in an instant.
bool takesTime(const wire::TurnChangeAction& action) {
    auto* passive = std::get_if<wire::PassiveHitPayload>(&action.data);
    return (passive && !passive->hits.empty()) || std::holds_alternative<wire::CommanderHitPayload>(action.data);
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
        return move + step * float(std::get<wire::MovePawnResponse>(response.data).steps.size());
    case wire::ResponseCode::TurnChanged: {
        auto& changed = std::get<wire::TurnChangedResponse>(response.data);
        return (changed.phase == before ? turn : phase)
               + event * float(std::ranges::count_if(changed.actions, takesTime));
    }
    default: return 0;
    }
}

}
