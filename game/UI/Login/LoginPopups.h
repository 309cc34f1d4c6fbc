#pragma once

#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/UI/Popups/Popup.h"

// What stands between the player and a session. Each component is beside the Popup of its template.
namespace tindlewick::login {

/// Asks for the terms and the privacy policy: once on a device, and again when they changed.
class AcceptTermsAndPoliciesPopupController : public Component {
public:
    bool SetPoliciesInPrefs = false;    ///< nobody is signed in yet: the device remembers it

    Task<> Accept();
    void Decline();
    void OpenTermsOfService() { config::OpenPage(_termsOfServiceUrl); }
    void OpenPrivacyPolicy() { config::OpenPage(_privacyPolicyUrl); }

private:
    Task<> Start() override;

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communication;
    Ref<popups::Popup> _popup;
    Ref<StringLocalizationEvent> _textControl;
    std::string _termsOfServiceUrl, _privacyPolicyUrl;
    LocalizedString _signupAcceptText, _updatedAcceptText;
    FIELDS(_profileSubsystem, _communication, _popup, _textControl, _termsOfServiceUrl, _privacyPolicyUrl,
           _signupAcceptText, _updatedAcceptText)
    OPERATIONS(Accept, Decline, OpenTermsOfService, OpenPrivacyPolicy)
};

/// "staging", as the server names it; anything else is production.
config::Environment environmentNamed(const std::string& name);

/// Where a signed-in player goes: back into a match that still runs, else to the hub.
Task<> EnterGame();

}
