#pragma once

#include "engine/scene/Catalog.h"
#include "game/UI/Login/LoginPopups.h"

namespace tindlewick::login {

/// One way to sign in, among those that the device's account knows.
class LoginButton : public Component {
public:
    wire::AccountType type{};

private:
    FIELDS(type)
};

/// Takes the start button's place on the title when the player has to choose how to sign in.
class LoginController : public Component {
public:
    void PrepareElements(const std::vector<wire::AccountType>& accountTypes);
    void ActivateStart();

    Task<> LoginDevice();       ///< a new account of this device, if it has none of its own
    Task<> LoginWithEmail();    ///< shows the form, and goes on when somebody is signed in

private:
    void Created() override { ActivateStart(); }
    Asset<communication::CommunicationSubsystem> _communication;
    Ref<SceneObject> _startContainer, _loginContainer;
    AssetReference<popups::Popup> _popupEmailLogin;
    FIELDS(_communication, _startContainer, _loginContainer, _popupEmailLogin)
    OPERATIONS(LoginDevice, LoginWithEmail)
};

/// From a session to the hub, or back into a running match; or to the popup that says why not. The method is told to
/// analytics where the player chose one.
Task<> HandleLogin(std::string method);

}
