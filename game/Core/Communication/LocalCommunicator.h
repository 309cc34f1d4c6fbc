#pragma once

#include "game/Core/Communication/Communicator.h"
#include "game/Core/Communication/LocalBackend.h"

namespace tindlewick::communication {

/// Matches on the device: the same match channel, answered by the rules engine. No server function has an answer here.
class LocalCommunicator : public Communicator {
public:
    void Setup() override;
    void Update();

    /// The match plays by the configuration as it is now.
    /// One that isn't judged ends only when it is told to.
    void StartMatch(Ref<Object> match, const wire::GetGameplayConfigurationResponse& gameplay, rules::MatchState state,
                    bool isJudged = true);
    /// Any request of a match, for whichever side is on turn. Nobody hears it while none was ever set up here.
    Task<> Ask(wire::RequestCode code, wire::MatchRequest request) {
        if (_backend) co_await _backend->SendMatchState("", code, std::move(request));
    }
    void PauseMatch() { _backend->PauseMatch(); }
    void ResumeMatch() { _backend->ResumeMatch(); }
    void EndMatch(Ref<Object> match) { _backend->EndMatch(match); }

private:
    wire::GetGameplayConfigurationResponse _gameplay;
    Pin<LocalBackend> _backend;
};

}
