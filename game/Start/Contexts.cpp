/*
 * Searches for the game's server anew whenever reconnecting fails; _looking keeps a second search
 * from starting while one is still under way.
 */
#include "game/Start/Contexts.h"

#include "game/Core/Config/GameServerAddress.h"

namespace tindlewick::contexts {

COMPONENT(ProjectContext, ScriptableObjectSubsystemContext)
COMPONENT(ServerKeeper, Component)

Task<> ServerKeeper::Start() {
    _communicationSubsystem->nakama().OnFailedReconnect.add(this, [this](int, bool) { LookAfterServer().forget(); });
    co_return;
}

Task<> ServerKeeper::LookAfterServer() {
    if (auto looking = _looking.take()) co_await config::FindGameServer();
}

}
