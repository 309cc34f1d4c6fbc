#pragma once

#include "engine/scene/Catalog.h"
#include "engine/widgets/Button.h"
#include "game/Core/Services/SocialSubsystem.h"
#include "game/UI/Login/LoginPopups.h"

namespace tindlewick::login {

/// One way to sign in, among those that the device's account knows.
class LoginButton : public Component {
public:
    wire::AccountType type{};
    bool IsOffered(const social::SocialSubsystem& social) const;

private:
    Task<> Start() override;
    social::Provider _provider = social::Provider::Device;
    FIELDS(type, _provider)
};

/// Takes the start button's place on the title when the player has to choose how to sign in.
class LoginController : public Component {
public:
    void PrepareElements(const std::vector<wire::AccountType>& accountTypes);
    void ActivateStart();

    Task<> LoginDevice();    ///< a new account of this device, if it has none of its own
    // These show their form, and go on when somebody is signed in.
    Task<> LoginWithEmail();
    Task<> RegisterWithEmail() { return LoginThrough(_popupEmailSignup); }
    /// With an account from elsewhere.
    Task<> Login(social::Provider provider);

    void OpenSettings();
    void ClearPlayerPrefs();    ///< nobody is signed in on this device any more
    void HideClearPlayerPrefs() { SetActiveSafe(_clearPlayerPrefContainer, false); }

private:
    void Created() override;
    Task<> Start() override { return ResumeOAuthLogin(); }
    Task<> ResumeOAuthLogin();
    Task<> LoginThrough(AssetReference<popups::Popup> form);
    Task<> LoginWithToken(social::Provider provider, std::string token);

    Asset<communication::CommunicationSubsystem> _communication;
    Asset<social::SocialSubsystem> _social;
    Asset<config::ProjectConfig> _projectConfig;
    Ref<OpacityGroup> _startContainer, _loginContainer;
    Ref<SceneObject> _clearPlayerPrefContainer;
    AssetReference<popups::Popup> _popupEmailLogin, _popupEmailSignup;
    Asset<SceneObject> _settingsPrefab;
    float _animationDuration = 0.4f;
    FIELDS(_communication, _social, _projectConfig, _startContainer, _loginContainer, _clearPlayerPrefContainer,
           _popupEmailLogin, _popupEmailSignup, _settingsPrefab, _animationDuration)
    OPERATIONS(LoginDevice, LoginWithEmail, RegisterWithEmail, OpenSettings, ClearPlayerPrefs, HideClearPlayerPrefs)
};

/// From a session to the hub, or back into a running match; or to the popup that says why not. The method is told to
/// analytics where the player chose one.
Task<> HandleLogin(std::string method);

}
