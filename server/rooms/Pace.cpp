/*
 * Works out how long players watch an answer and when they are through with it. Pace gives the
 * length of the answer by itself; Backlog puts it after whatever its pawns are still busy with,
 * while the deeds of others run beside it.
 */
#include "server/rooms/Pace.h"

namespace tindlewick::server {
namespace {

/// Captures and heals pass in an instant.
bool takesTime(const wire::TurnChangeAction& action) {
    auto* passive = std::get_if<wire::PassiveHitPayload>(&action.data);
    return (passive && !passive->hits.empty()) || std::holds_alternative<wire::CommanderHitPayload>(action.data);
}

bool isDeadly(const wire::Attack& attack) {
    return std::ranges::count(attack.hits, wire::HitType::Kill, &wire::Hit::type) > 0;
}

// Answers other than walks, blows and skills give an empty list and so wait for nobody. A pawn hit
// twice stands here twice, which changes nothing in Backlog.
std::vector<Guid> involved(const rules::Response& response) {
    std::vector<Guid> all;
    const wire::Attack* attack = nullptr;
    if (auto* walk = std::get_if<wire::MovePawnResponse>(&response.data)) all = {walk->mover};
    if (auto* blow = std::get_if<wire::AttackResponse>(&response.data)) {
        attack = &blow->attack;
        all = {attack->attacker};
    }
    if (auto* deed = std::get_if<wire::ExecSkillResponse>(&response.data)) {
        all = {deed->executer};
        if (deed->attack) attack = &*deed->attack;
    }
    if (attack)
        for (auto& hit : attack->hits) all.push_back(hit.target);
    return all;
}

}

float Pace::of(const rules::Response& response, wire::MatchPhase before) const {
    switch (response.code()) {
    case wire::ResponseCode::Picking: return pick;
    case wire::ResponseCode::GhostPlaced:
    case wire::ResponseCode::MultiGhostPlaced:
    case wire::ResponseCode::SummonPawns: return place;
    case wire::ResponseCode::AttackPawn:
        // However many fall in one blow, kill is added once.
        return attack + (isDeadly(std::get<wire::AttackResponse>(response.data).attack) ? kill : 0);
    case wire::ResponseCode::ExecSkill: {
        auto& deed = std::get<wire::ExecSkillResponse>(response.data);
        return skill + (deed.attack && isDeadly(*deed.attack) ? kill : 0);
    }
    case wire::ResponseCode::MovePawn:
        return move + step * float(std::get<wire::MovePawnResponse>(response.data).steps.size());
    case wire::ResponseCode::TurnChanged: {
        // Several wounds add event once. The phase to compare with is the one before this answer,
        // so the caller may replace it only afterwards.
        auto& changed = std::get<wire::TurnChangedResponse>(response.data);
        // The fight begins on the board that everybody sees already, once the last ones have been summoned.
        return (changed.phase == before                      ? turn
                : changed.phase == wire::MatchPhase::Playing ? place + turn
                                                             : phase)
               + (std::ranges::any_of(changed.actions, takesTime) ? event : 0);
    }
    default: return 0;
    }
}

// At time 0 a walk of 2 seconds keeps its hero busy until 2. If he strikes another at once for 3
// seconds, both are busy until 5 and 5 is returned; a third hero's walk of 2 seconds still gives
// 2.
float Backlog::add(const rules::Response& response, float seconds) {
    // Starting from now lets old entries stay in the map: a time gone by holds nobody up.
    double end = _now;
    const auto all = involved(response);
    for (auto& id : all)
        if (auto* busy = _busy.find(id)) end = std::max(end, *busy);
    end += double(seconds);
    for (auto& id : all) _busy.set(id, end);
    return float(end - _now);
}

}
