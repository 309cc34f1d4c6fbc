/*
 * Writes match requests as JSON and reads them back. The text doesn't name its record, so the
 * reader needs the RequestCode to choose one, and a new request with a payload needs a case here
 * besides its place in the variant.
 */
#include "protocol/MatchRequests.h"
#include "engine/base/Json.h"

namespace tindlewick::wire {

std::string toText(const MatchRequest& request) {
    return std::visit(
        [](auto& record) -> std::string {
            if constexpr (std::is_same_v<decltype(record), const std::monostate&>) return "{}";
            else return toJson(record);
        },
        request);
}

MatchRequest readMatchRequest(RequestCode code, std::string_view text) {
    switch (code) {
    case RequestCode::MovePawn: return fromJson<MovePawnRequest>(text);
    case RequestCode::AttackPawn: return fromJson<AttackRequest>(text);
    case RequestCode::PlaceGhost: return fromJson<PlaceGhostRequest>(text);
    case RequestCode::RemoveGhost: return fromJson<RemoveGhostRequest>(text);
    // Codes that share a record give the same alternative, so the caller must keep the code to
    // tell them apart.
    case RequestCode::ExecSkill:
    case RequestCode::PreviewAttack: return fromJson<ExecSkillRequest>(text);
    case RequestCode::Pick:
    case RequestCode::Unpick: return fromJson<PickingRequest>(text);
    case RequestCode::MultiPick: return fromJson<MultiPickingRequest>(text);
    case RequestCode::MultiPlaceGhost: return fromJson<MultiPlaceGhostRequest>(text);
    // The text isn't even parsed here.
    default: return {};
    }
}

}
