#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Kit/Overlays/Notices.h"

namespace tindlewick::ui {

/// Tells the player in a scene that the game server is gone, until it is back: after some attempts to reconnect, or
/// after a while without any answer.
class ConnectionWatch : public Component {
    void Created() override;
    Task<> HandleDisconnect(bool manualDisconnect);
    Task<> HandleOnFailedReconnect(int numberOfRetries, bool isReconnecting);
    Task<> HandleOnReconnect();
    Task<> Tell(bool isReconnecting);

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    int _failedReconnectsBeforePopup = 3;
    int _patience = 4000;    // milliseconds: an attempt may hang for half a minute
    FIELDS(_communicationSubsystem, _failedReconnectsBeforePopup, _patience)

    Ref<DisconnectController> _disconnectPopup;
    Latest _silence;
    Busy _spawning;
};

}
