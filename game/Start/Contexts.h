#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"

namespace tindlewick::contexts {

/// Drives the services that live through the whole run.
class ProjectContext : public ScriptableObjectSubsystemContext {};

/// Looks after the machine's own server when the connection is gone: if it has crashed, it is started again.
class ServerKeeper : public Component {
    Task<> Start() override;
    Task<> LookAfterServer();
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    FIELDS(_communicationSubsystem)
    Busy _looking;
};

}
