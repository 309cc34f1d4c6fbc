#pragma once

#include "engine/widgets/Button.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Overlays/Messages.h"
#include "protocol/Level.h"

// What stands between the player and a session. Each component is beside the Popup of its template.
namespace tindlewick::login {

/// Asks for the terms and the privacy policy: once on a device, and again when they changed.
class AcceptTermsAndPoliciesPopupController : public Component {
public:
    bool SetPoliciesInPrefs = false;    ///< nobody is signed in yet: the device remembers it

    Task<> Accept();
    void Decline();    ///< says that there is no game without them, and then closes it
    void OpenTermsOfService() { config::OpenPage(_termsOfServiceUrl); }
    void OpenPrivacyPolicy() { config::OpenPage(_privacyPolicyUrl); }

private:
    Task<> Start() override;

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communication;
    Ref<popups::Popup> _popup;
    Ref<StringLocalizationEvent> _textControl;
    std::string _termsOfServiceUrl, _privacyPolicyUrl;
    LocalizedString _signupAcceptText, _updatedAcceptText, _declinedText, _closeText;
    Ref<Button> _decline;
    FIELDS(_profileSubsystem, _communication, _popup, _textControl, _termsOfServiceUrl, _privacyPolicyUrl,
           _signupAcceptText, _updatedAcceptText, _declinedText, _closeText, _decline)
    OPERATIONS(Accept, Decline, OpenTermsOfService, OpenPrivacyPolicy)
    bool _isDeclined = false;
};

/// Leads to the newest version of the game, and closes this one.
class VersionPopupController : public Component {
public:
    void VersionUpdate();
    std::string GetUpdateAndroidUrl(config::Environment environment) const;

private:
    void UpdateAndroid();
    Asset<config::ProjectConfig> _projectConfig;
    std::string _googlePlayUrl, _androidApkDownloadUrl;
    Map<config::Environment, std::string> _androidApkDownloadUrls;
    std::string _appleTestFlightUrl;
    FIELDS(_projectConfig, _googlePlayUrl, _androidApkDownloadUrl, _androidApkDownloadUrls, _appleTestFlightUrl)
    OPERATIONS(VersionUpdate)
};

/// Tells when the server will be closed for a while.
class MaintenanceNoticePopupController : public ui::MaintenanceNotice {
public:
    Promise<popups::PopupResult> Open(UtcTime start) override;

private:
    Ref<popups::Popup> _popup;
    Ref<StringLocalizationEvent> _localizedText;
    LocalizedString _localizedTextReference;
    FIELDS(_popup, _localizedText, _localizedTextReference)
};

/// Loads a level anew.
class ReloadPopupController : public Component {
public:
    void Reload();
    void Leave();    ///< nothing where one is there already

private:
    scenes::Level _targetLevel{};
    FIELDS(_targetLevel)
    OPERATIONS(Reload, Leave)
};

/// The codes with which the server sends an outdated client away.
bool isOutdated(wire::ErrorCode code);

/// "staging", as the server names it; anything else is production.
config::Environment environmentNamed(const std::string& name);

/// Where a signed-in player goes: back into a match that still runs, else to the hub. For trials the match may be one
/// that isn't there.
Task<> EnterGame(bool simulateMatch = false);

}
