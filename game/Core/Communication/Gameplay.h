#pragma once

#include "protocol/Backend.h"
#include "protocol/MatchResponses.h"

namespace tindlewick::communication {

/// What a communicator offers over its backend.
class CommFeature : public Object {
public:
    explicit CommFeature(Pin<wire::IBackend> backend) : _backend(std::move(backend)) {}
    virtual void Dispose() {}

protected:
    wire::IBackend& backend() const { return *_backend; }

private:
    Pin<wire::IBackend> _backend;
};

/// The match channel: sends what a player does and raises what comes back, whoever runs the match. It knows nothing of
/// the match and checks nothing; the answer to an action is always an event.
class Gameplay : public CommFeature {
public:
    explicit Gameplay(Pin<wire::IBackend> backend);
    void Dispose() override;    ///< nothing is raised any more

    Task<> GetMatchInfo(std::string matchId);
    Task<> Pick(std::string matchId, std::vector<Guid> ids);
    Task<> Unpick(std::string matchId, Guid id);
    Task<> PlaceGhosts(std::string matchId, Map<Guid, board::BoardCoordinates> placements);
    Task<> RemoveGhost(std::string matchId, Guid id);
    Task<> SignalReady(std::string matchId);
    Task<> Move(std::string matchId, Guid mover, std::vector<board::BoardCoordinates> steps);
    Task<> Attack(std::string matchId, Guid attacker, Guid target, wire::TargetType targetType);
    Task<> ExecSkill(std::string matchId, Guid executer, board::BoardCoordinates target, wire::SkillType skill);
    /// Asks what an attack or a skill would do; nothing happens.
    Task<> PreviewAttack(std::string matchId, Guid attacker, board::BoardCoordinates target, wire::SkillType skill);
    Task<> EndTurn(std::string matchId);
    Task<> Surrender(std::string matchId);
    Task<> Resume(std::string matchId);

    Event<wire::ErrorCode, std::string> OnRefused;    ///< every refusal, before the event of its own kind
    Event<wire::ErrorCode, std::string> OnUnknownError;
    Event<std::string> OnGenericError, OnAlreadyMovedError, OnNoPawnError, OnNotYourPawnError, OnInvalidMovementError,
        OnNotYourTurnError, OnAlreadySelectedFormationError, OnNotEnoughRangeError;
    Event<wire::TimerUpdateResponse> OnTimerUpdate;
    Event<wire::MatchStartResponse> OnMatchStart;
    Event<wire::GhostPlacedResponse> OnGhostPlaced;
    Event<wire::MultiGhostPlacedResponse> OnMultiGhostPlaced;
    Event<wire::GhostRemovedResponse> OnGhostRemoved;
    Event<wire::SummonResponse> OnSummon;
    Event<wire::TurnChangedResponse> OnTurnChanged;    ///< its actions have their data read
    Event<wire::MatchResultResponse> OnMatchResult;
    Event<wire::AttackResponse> OnAttack;
    Event<wire::ExecSkillResponse> OnSkill;
    Event<wire::AttackPreviewResponse> OnAttackPreview;
    Event<wire::MovePawnResponse> OnMove;
    Event<wire::MatchResumeResponse> OnMatchResume;
    Event<wire::MatchInfoResponse> OnMatchInfo;
    Event<wire::PickingResponse> OnPicking;

private:
    void HandleMatchStateResponse(wire::ApiResponse response);
    void HandleMatchSuccessStateResponse(wire::ResponseCode code, const std::string& data);
    void HandleMatchErrorStateResponse(wire::ErrorCode code, const std::string& message);
};

}
