/*
 * Translates between typed calls and the backend's match messages. Each action packs its arguments
 * into a request with a matching code and hands it to SendMatchState; the task it returns carries
 * no result. Answers arrive separately through OnMatchStateResponse, where the sign of the status
 * code parts refusals from successes. A success is read from JSON into the record of its event,
 * while a refusal is raised with its message. The subscription made in the constructor lasts until
 * Dispose.
 */
#include "game/Core/Communication/Gameplay.h"
#include "engine/base/Enums.h"
#include "engine/base/Log.h"

namespace tindlewick::communication {

using namespace wire;
using board::BoardCoordinates;

Gameplay::Gameplay(Pin<IBackend> backend_) : CommFeature(std::move(backend_)) {
    backend().OnMatchStateResponse.add(this, &Gameplay::HandleMatchStateResponse);
}

void Gameplay::Dispose() { backend().OnMatchStateResponse.remove(this, &Gameplay::HandleMatchStateResponse); }

// ---- what a player does ------------------------------------------------------------------------------------------
// The request is on its way, and a local answer has been told, before these return.
Task<> Gameplay::GetMatchInfo(std::string matchId) {
    // The task can be passed on without waiting here, because SendMatchState takes its arguments
    // by value and needs nothing of this call's locals afterwards.
    return backend().SendMatchState(matchId, RequestCode::GetMatchInfo);
}
Task<> Gameplay::EndTurn(std::string matchId) { return backend().SendMatchState(matchId, RequestCode::EndTurn); }
Task<> Gameplay::SignalReady(std::string matchId) {
    return backend().SendMatchState(matchId, RequestCode::SignalReady);
}
Task<> Gameplay::Surrender(std::string matchId) { return backend().SendMatchState(matchId, RequestCode::Surrender); }
Task<> Gameplay::Resume(std::string matchId) { return backend().SendMatchState(matchId, RequestCode::Resume); }

Task<> Gameplay::Pick(std::string matchId, std::vector<Guid> ids) {
    // The count chooses the message: one id goes as Pick, two or more go together as MultiPick,
    // and an empty list sends nothing and just completes.
    if (ids.size() == 1) co_await backend().SendMatchState(matchId, RequestCode::Pick, PickingRequest{ids[0]});
    else if (!ids.empty())
        co_await backend().SendMatchState(matchId, RequestCode::MultiPick, MultiPickingRequest{std::move(ids)});
}
Task<> Gameplay::Unpick(std::string matchId, Guid id) {
    return backend().SendMatchState(matchId, RequestCode::Unpick, PickingRequest{id});
}

Task<> Gameplay::PlaceGhosts(std::string matchId, Map<Guid, BoardCoordinates> placements) {
    // The map becomes a list of pawn and square pairs, sent under the same rule as in Pick: three
    // placements make one MultiPlaceGhost, a single one a PlaceGhost, none no message.
    std::vector<PlaceGhostRequest> requests;
    for (auto& [pawn, square] : placements) requests.push_back({pawn, square});
    if (requests.size() == 1) co_await backend().SendMatchState(matchId, RequestCode::PlaceGhost, requests[0]);
    else if (!requests.empty())
        co_await backend().SendMatchState(matchId, RequestCode::MultiPlaceGhost,
                                          MultiPlaceGhostRequest{std::move(requests)});
}
Task<> Gameplay::RemoveGhost(std::string matchId, Guid id) {
    return backend().SendMatchState(matchId, RequestCode::RemoveGhost, RemoveGhostRequest{id});
}

Task<> Gameplay::Move(std::string matchId, Guid mover, std::vector<BoardCoordinates> steps) {
    return backend().SendMatchState(matchId, RequestCode::MovePawn, MovePawnRequest{mover, std::move(steps)});
}
Task<> Gameplay::Attack(std::string matchId, Guid attacker, Guid target, TargetType targetType) {
    return backend().SendMatchState(matchId, RequestCode::AttackPawn, AttackRequest{attacker, target, targetType});
}
Task<> Gameplay::ExecSkill(std::string matchId, Guid executer, BoardCoordinates target, SkillType skill) {
    return backend().SendMatchState(matchId, RequestCode::ExecSkill, ExecSkillRequest{executer, target, skill});
}
Task<> Gameplay::PreviewAttack(std::string matchId, Guid attacker, BoardCoordinates target, SkillType skill) {
    // A preview has no record of its own: it borrows that of ExecSkill, with the attacker in the
    // executer's place. Only the request code tells the two apart, so a wrong code here would
    // carry out the skill.
    return backend().SendMatchState(matchId, RequestCode::PreviewAttack, ExecSkillRequest{attacker, target, skill});
}

// ---- what comes back ---------------------------------------------------------------------------------------------
void Gameplay::HandleMatchStateResponse(ApiResponse response) {
    // A status below zero is a refusal, zero or more a success. The message is the data if there
    // is any, else the status text; LocalBackend fills only the latter.
    if (int(response.statusCode) < 0)
        return HandleMatchErrorStateResponse(response.statusCode,
                                             response.data.empty() ? response.statusText : response.data);
    HandleMatchSuccessStateResponse(response.dataType, response.data);
}

void Gameplay::HandleMatchSuccessStateResponse(ResponseCode code, const std::string& data) {
    auto name = nameOf(code);
    // The event passed in decides which record the JSON is read into, so a case below names both
    // at once. The try covers only the reading: a JsonError drops the message with a log entry,
    // while whatever a listener throws goes on to the caller.
    auto raise = [&]<class R>(Event<R>& event) {
        R record;
        try {
            record = fromJson<R>(data);
            // The actions of a turn carry data that needs a second reading. It happens before the
            // event is raised, so one unreadable action withholds the whole TurnChanged instead of
            // handing listeners half a turn.
            if constexpr (std::is_same_v<R, TurnChangedResponse>)
                for (auto& action : record.actions) action.ReadPayload();
        } catch (const JsonError& error) {    // one broken message must not end the player's own action, or the match
            logError("Gameplay: Event '{}' is unreadable: {}", name, error.what());
            return;
        }
        event(std::move(record));
        logInformation("Gameplay: Event '{}' dispatched", name);
    };

    switch (code) {
    case ResponseCode::MatchResult: return raise(OnMatchResult);
    case ResponseCode::TimerUpdate: return raise(OnTimerUpdate);
    case ResponseCode::TurnChanged: return raise(OnTurnChanged);
    case ResponseCode::AttackPawn: return raise(OnAttack);
    case ResponseCode::MovePawn: return raise(OnMove);
    case ResponseCode::MatchStart: return raise(OnMatchStart);
    case ResponseCode::MatchResume: return raise(OnMatchResume);
    case ResponseCode::MatchInfo: return raise(OnMatchInfo);
    case ResponseCode::GhostPlaced: return raise(OnGhostPlaced);
    case ResponseCode::GhostRemoved: return raise(OnGhostRemoved);
    case ResponseCode::SummonPawns: return raise(OnSummon);
    case ResponseCode::ExecSkill: return raise(OnSkill);
    case ResponseCode::PreviewAttack: return raise(OnAttackPreview);
    case ResponseCode::Picking: return raise(OnPicking);
    case ResponseCode::MultiGhostPlaced: return raise(OnMultiGhostPlaced);
    // This answer is known but has no event: it is only logged, which keeps it from the warning
    // below.
    case ResponseCode::ListFormation: logInformation("Gameplay: Event '{}' dispatched", name); return;
    default: logWarning("Gameplay: Unknown event, unable to dispatch '{}'", name);
    }
}

void Gameplay::HandleMatchErrorStateResponse(ErrorCode code, const std::string& message) {
    auto name = nameOf(code);
    // This comes before the switch so that a listener hears every code in one place, including
    // those without an event of their own.
    OnRefused(code, message);
    auto raise = [&](Event<std::string>& event) {
        event(message);
        logError("Gameplay: Error event '{}' dispatched", name);
    };
    switch (code) {
    case ErrorCode::Generic:
        OnGenericError(message);
        logError("Gameplay: Error event '{}' with message '{}' dispatched", name, message);
        return;
    case ErrorCode::AlreadyMoved: return raise(OnAlreadyMovedError);
    case ErrorCode::NoPawn: return raise(OnNoPawnError);
    case ErrorCode::NotYourPawn: return raise(OnNotYourPawnError);
    case ErrorCode::InvalidMovement: return raise(OnInvalidMovementError);
    case ErrorCode::NotYourTurn: return raise(OnNotYourTurnError);
    case ErrorCode::AlreadySelectedFormation: return raise(OnAlreadySelectedFormationError);
    case ErrorCode::NotEnoughRange: return raise(OnNotEnoughRangeError);
    default:
        // Codes without a case end here. The event carries the code too, since its name alone
        // doesn't tell the kind; a new ErrorCode thus still reaches listeners before it gets its
        // own case.
        OnUnknownError(code, message);
        logError("Gameplay: Unknown error event '{}' with message '{}' dispatched", name, message);
    }
}

}
