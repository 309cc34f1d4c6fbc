#pragma once

#include "protocol/Backend.h"
#include "rules/RulesMatch.h"

namespace tindlewick::communication {

/// The game server's place in a match that runs on the device. Every answer has been raised when a call returns, and
/// the one client hears them all, for whichever side it asked. It knows no server functions.
class LocalBackend : public wire::IBackend {
public:
    LocalBackend(const wire::GetGameplayConfigurationResponse& gameplay, Random& random);

    /// Ends what still ran. The match is only a name here: a late end must not stop the one that came after.
    void StartMatch(Ref<Object> match, rules::MatchState state);
    void EndMatch(Ref<Object> match);
    void PauseMatch() { _match.Pause(); }
    void ResumeMatch() { _match.Resume(); }
    void Tick(float seconds) { _match.Tick(seconds); }    ///< every frame
    rules::Match& match() { return _match; }

    Task<> SendMatchState(std::string matchId, wire::RequestCode code, wire::MatchRequest state) override;
    Task<wire::RpcResponse> SendRequest(wire::RpcCode code, std::string data) override;

private:
    void SendResponse(const rules::FuncResult& result) const;

    rules::Match _match;
    Ref<Object> _running;
};

}
