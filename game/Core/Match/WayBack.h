#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Match/CommandsSubsystem.h"
#include "game/Core/Match/GameplayStateId.h"
#include "game/Core/Match/MatchFactory.h"

namespace tindlewick::match {

/// Leads into the match that the server still runs for the player: after a new start, a lost connection, a pause, or an
/// answer that doesn't fit. The match then goes on from what the server says, or ends with its result.
class WayBack : public SingleAsset {
public:
    Task<std::string> GetRunningMatch();                          ///< its id, or "" for none
    Task<bool> Resume(std::string matchId, bool viaReconnect);    ///< false when it was over
    /// Tries until the server answers, and begins the course of the match anew. The newest call goes on.
    Task<> Resynchronize(std::string matchId, bool viaReconnect);
    Task<> Enter(std::string matchId);         ///< from wherever the player is
    Task<bool> IsLost(std::string matchId);    ///< the server knows neither the match nor its result
    Task<> LeaveLost();                        ///< back to the hub, where the player is told why
    void HandleMatchResume(const wire::MatchResumeResponse& response);

    Player lastActivePlayer = Player::None;    ///< when the connection was lost

private:
    communication::RPC& rpc() const;
    Task<std::optional<wire::MatchResultResponse>> GetMatchResult(std::string matchId);
    Task<wire::MatchResumeResponse> Ask(std::string matchId);

    Asset<MatchSubsystem> _matchSubsystem;
    Asset<MatchFactory> _matchFactory;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<commands::CommandsSubsystem> _commandsSubsystem;
    Asset<GameplayFlow> _gameplayStateMachine;
    FIELDS(_matchSubsystem, _matchFactory, _configSubsystem, _communicationSubsystem, _profileSubsystem,
           _commandsSubsystem, _gameplayStateMachine)

    std::optional<Promise<wire::MatchResumeResponse>> _answer;
    std::string _unusable;    // a match that answers, but can't be shown
    Latest _resynchronizing;
    Busy _leaving;
};

}
