#pragma once

#include "game/Kit/Loading/Loadable.h"
#include "game/UI/Login/LoginController.h"

namespace tindlewick::login {

/// The way into the game from the title, where the automatic sign-in has stopped: it goes the whole way again, and says
/// what keeps it.
class StartButton : public loading::Loadable {
public:
    Task<> Click();

private:
    enum class Version { Good, Old, Unknown };
    Task<Version> CheckVersion();
    Task<bool> SignIn();
    Task<bool> RestoreSession();
    Task<> LoginDevice(bool createAccount);
    Task<> ShowVersionPopup();

    communication::NakamaCommunicator& nakama() const { return _communication->nakama(); }

    Asset<config::ProjectConfig> _projectConfig;
    Asset<communication::CommunicationSubsystem> _communication;
    void Created() override;
    Maybe<LoginController> _loginController;    // none: that of its screen
    FIELDS(_projectConfig, _communication, _loginController)
    OPERATIONS(Click)
    Busy _starting;
};

}
