/*
 * Holds the server, gameplay and battle tower configuration, first from records that come with the
 * game and after login from the server. Setup fills all three, so readers have values before
 * anyone logs in. Each refresh replaces one record as a whole.
 */
#include "game/Core/Communication/ConfigSubsystem.h"

#include "game/Core/Config/AuthoredRecord.h"

namespace tindlewick::config {

DATA_ASSET(ConfigSubsystem, ScriptableObjectSubsystem)

using communication::RPC;

template <class T> static std::shared_ptr<const T> startUpRecord(const std::string& name) {
    return std::make_shared<const T>(authored<T>("Configuration/" + name));
}

void ConfigSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _server = startUpRecord<wire::GetServerConfigurationResponse>("Server");
    _gameplay = startUpRecord<wire::GetGameplayConfigurationResponse>("Gameplay");
    _battleTower = startUpRecord<wire::GetBattleTowerConfigResponse>("BattleTower");
    // A repeated Setup would otherwise handle each login twice.
    _listening.end();
    _listening.on(_eventHub->OnUserLoggedIn, this, &ConfigSubsystem::HandleUserLoggedIn);
}

void ConfigSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _listening.end();
}

Task<> ConfigSubsystem::HandleUserLoggedIn() {
    // One after the other: as each repeats until it succeeds, the later ones wait for the earlier.
    co_await RefreshServerConfig();
    co_await RefreshGameplayConfig();
    co_await RefreshBattleTowerConfig();
}

template <class T> Task<> ConfigSubsystem::Refresh(std::shared_ptr<const T>* record, Task<T> (RPC::*get)()) {
    // Tries without limit, 100 ms apart, while the call fails with an RpcException; other
    // exceptions end it. The pause stands in the loop's header because co_await isn't allowed in a
    // catch block. The old record stays in use until an answer is there.
    for (;; co_await Delay(100)) {
        try {
            *record = std::make_shared<const T>(co_await (_communicationSubsystem->nakama().rpc().*get)());
            co_return;
        } catch (const wire::RpcException&) { logFailure(std::current_exception()); }
    }
}
Task<> ConfigSubsystem::RefreshServerConfig() { return Refresh(&_server, &RPC::GetServerConfiguration); }
Task<> ConfigSubsystem::RefreshGameplayConfig() { return Refresh(&_gameplay, &RPC::GetGameplayConfiguration); }
Task<> ConfigSubsystem::RefreshBattleTowerConfig() { return Refresh(&_battleTower, &RPC::GetBattleTowerConfig); }

std::optional<wire::BattleTowerBracket> ConfigSubsystem::GetBattleTowerBracketConfig(wire::BattleTowerRank rank,
                                                                                     int subRank) const {
    // Empty when the rank or its subRank is unknown. The bracket is returned as a copy, so it
    // outlasts a refresh of the record.
    if (auto* config = _battleTower->ranks.find(rank))
        for (auto& bracket : config->brackets)
            if (bracket.subRank == subRank) return bracket;
    return {};
}

}
