#pragma once

#include "engine/base/Random.h"
#include "protocol/MatchRequests.h"
#include "protocol/PawnAttributes.h"
#include "rules/MatchState.h"

namespace tindlewick::rules {

/// What every rule is given beside the state: the balance that server and client share, and the dice. It needs no
/// application and no scene, so every room and every simulated match has its own, on whatever thread it runs.
struct Rules {
    const wire::GetGameplayConfigurationResponse& gameplay;
    Random& random;

    /// For trying things out: every plain attack does just this.
    struct HitOverride {
        wire::HitType type = wire::HitType::Hit;
        int damage = 1;
        bool critical = false;
    };
    std::optional<HitOverride> hitOverride{};
    bool isCertain = false;    ///< for thinking ahead: blows and heals do what can be counted on
};

/// At which changes of turn a cooldown or an effect counts down. The player is the one whose pawn carries it.
ENUM(TickOn, std::int32_t,
     EveryTurnStart = 0, EveryTurnEnd, PlayerTurnStart, PlayerTurnEnd, OpponentTurnStart, OpponentTurnEnd)
bool ShouldTick(TickOn tickOn, bool start, const MatchState& state, const PawnState& owner);

struct Response {
    using Data = std::variant<wire::MatchResultResponse, wire::TimerUpdateResponse, wire::TurnChangedResponse,
                              wire::AttackResponse, wire::MovePawnResponse, wire::GhostPlacedResponse,
                              wire::GhostRemovedResponse, wire::SummonResponse, wire::ExecSkillResponse,
                              wire::AttackPreviewResponse, wire::PickingResponse, wire::MultiGhostPlacedResponse>;
    Data data;

    wire::ResponseCode code() const;
    std::string json() const;
};

struct Error {
    wire::ErrorCode code{};
    std::string message;
};

/// The answer to a request: what happened, in the order to be told, or why nothing did.
struct FuncResult {
    std::vector<Response> responses;
    std::optional<Error> error;
    bool isOk() const { return !error; }
};
inline FuncResult Err(wire::ErrorCode code, std::string message) { return {{}, Error{code, std::move(message)}}; }
template <class... R> FuncResult Ok(R&&... responses) {
    FuncResult result;
    (result.responses.push_back({std::forward<R>(responses)}), ...);
    return result;
}

float valueOf(const Map<std::string, float>& values, const std::string& key, float otherwise = 1);

}
