#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/UI/Loading/Loadable.h"

namespace tindlewick::login {

/// The way into the game from the title, where the automatic sign-in has stopped: it goes the whole way again, and says
/// what keeps it.
class StartButton : public loading::Loadable {
public:
    Task<> Click();
    Task<> HandleLogin();    ///< from a session to the hub

private:
    enum class Version { Good, Old, Unknown };
    Task<Version> CheckVersion();
    Task<bool> SignIn();
    Task<bool> RestoreSession();
    Task<> LoginDevice(bool createAccount);
    Task<> ShowVersionPopup();

    communication::NakamaCommunicator& nakama() const { return _communication->nakama(); }

    Asset<config::ProjectConfig> _projectConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communication;
    Asset<events::EventHub> _eventHub;
    FIELDS(_projectConfig, _profileSubsystem, _communication, _eventHub)
    OPERATIONS(Click)
    Busy _starting;
};

}
