#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Events/EventHub.h"

namespace tindlewick::config {

/// The three configurations that the server dictates. Until the first login, and offline, those of the files in
/// assets/Configuration hold, which the server that comes with the game reads too.
class ConfigSubsystem : public ScriptableObjectSubsystem {
public:
    const wire::GetServerConfigurationResponse& server() const { return *_server; }
    const wire::GetGameplayConfigurationResponse& gameplay() const { return *_gameplay; }
    const wire::GetBattleTowerConfigResponse& battleTower() const { return *_battleTower; }

    /// The records as they are now, for who needs them unchanged across waits.
    const std::shared_ptr<const wire::GetGameplayConfigurationResponse>& gameplayNow() const { return _gameplay; }

    // Each asks until the server answers.
    Task<> RefreshServerConfig();
    Task<> RefreshGameplayConfig();
    Task<> RefreshBattleTowerConfig();

    std::optional<wire::BattleTowerBracket> GetBattleTowerBracketConfig(wire::BattleTowerRank rank, int subRank) const;

    void Setup() override;
    void Dispose() override;

private:
    Task<> HandleUserLoggedIn();
    template <class T> Task<> Refresh(std::shared_ptr<const T>* record, Task<T> (communication::RPC::*get)());

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<events::EventHub> _eventHub;
    FIELDS(_communicationSubsystem, _eventHub)

    std::shared_ptr<const wire::GetServerConfigurationResponse> _server;
    std::shared_ptr<const wire::GetGameplayConfigurationResponse> _gameplay;
    std::shared_ptr<const wire::GetBattleTowerConfigResponse> _battleTower;
    Scope _listening;
};

}
