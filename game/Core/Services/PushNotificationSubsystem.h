#pragma once

#include "engine/services/PushMessages.h"
#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Events/EventHub.h"

namespace tindlewick::notifications {

/// Tells the game server, at every login, where this device can be reached while the game is closed.
class PushNotificationSubsystem : public ScriptableObjectSubsystem {
public:
    static Task<> RequestPermission();    ///< asks the player, where the device wants that

    void Setup() override;
    void Dispose() override;

private:
    Task<> StartMessaging();
    void HandleTokenReceived(const std::string& token);
    void HandleMessageReceived(const std::string& message);
    Task<> HandleUserLoggedIn();

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<events::EventHub> _eventHub;
    FIELDS(_communicationSubsystem, _eventHub)

    std::string _token;
    Scope _listening;
    Latest _starting;
};

}
