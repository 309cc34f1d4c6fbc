#pragma once

#include "engine/widgets/Button.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Services/SocialSubsystem.h"
#include "game/Kit/Overlays/Messages.h"

// What a player is asked about accounts while one is signed in. Each component is beside the Popup of its template.
namespace tindlewick::login {

/// As the game's server takes it.
net::GameCenterIdentity identityOf(const services::GameCenterResult& result);

/// Offers the account that already has the address or the sign-in that was to be linked.
class ImportAccountPopupController : public Component {
public:
    void Init(const std::string& userName) { _userName->setText(userName); }

private:
    Ref<Text> _userName;
    FIELDS(_userName)
};

/// One more way to sign in: links it with the player's account, or takes this device over to the account that has it.
/// Login does the latter without a question. With a mark for what is linked already, it can be taken away again.
class SocialButtonController : public Component {
public:
    void Setup();    ///< shown while the way is open and not linked yet, or has a mark for that
    Task<> Link();
    Task<> Unlink();    ///< asks first; the last way stays
    Task<> Login();
    Event<> OnLinkSuccess;

private:
    struct Sesame {    // what opens the account elsewhere
        std::string name, secret;
        net::GameCenterIdentity gameCenter;
    };
    net::Credential credentialOf(const Sesame& sesame) const;
    Task<> Start() override;
    Task<std::optional<Sesame>> AskForCredential(bool toSwitch);
    Task<bool> LinkWith(Sesame sesame);
    Task<net::SessionRef> SignInWith(Sesame sesame);
    Task<> OfferSwitch(Sesame sesame);
    Task<> SwitchTo(net::SessionRef session);
    Task<> OrTell(Task<> flow);
    Task<> HandleLinkSuccess();
    Task<> HandleUnlinkSuccess();
    bool isLinked() const;

    Asset<communication::CommunicationSubsystem> _communication;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<social::SocialSubsystem> _social;
    social::Provider _providerType{};
    Sprite _buttonImage;
    std::string _socialText;    // a name of its own: the same in every language
    LocalizedString _linkSuccessString, _linkErrorString, _unlinkSuccessString, _unlinkErrorString, _lastWayText;
    Maybe<SceneObject> _unlinkImage;
    FIELDS(OnLinkSuccess, _communication, _profileSubsystem, _social, _providerType, _buttonImage, _socialText,
           _linkSuccessString, _linkErrorString, _unlinkSuccessString, _unlinkErrorString, _lastWayText, _unlinkImage)
    OPERATIONS(Link, Login, Unlink)
    Busy _linking;
};

/// Offers to link ways to sign in. A feature that wants a linked account closes it with Yes as soon as there is one.
class LinkAccountsPopupController : public ui::LinkOffer {
public:
    enum class Mode { Standalone, Blocked };
    void Init(Mode mode);
    void Require() override { Init(Mode::Blocked); }
    void HandleLinkSuccess();

private:
    Task<> Start() override;
    void Describe();
    Ref<Text> _descriptionText;
    LocalizedString _descriptionNormal, _descriptionBlocked, _descriptionDone;
    FIELDS(_descriptionText, _descriptionNormal, _descriptionBlocked, _descriptionDone)
    OPERATIONS(HandleLinkSuccess)
    Mode _mode = Mode::Standalone;
};

/// The gate of a closed test: who has no code can ask for one, or begin anew with another account.
class ClosedAlphaPopupController : public Component {
public:
    void OpenWaitinglist();
    Task<> ClearPlayerPrefs();

private:
    Asset<communication::CommunicationSubsystem> _communication;
    std::string _waitinglistUrl;
    FIELDS(_communication, _waitinglistUrl)
    OPERATIONS(OpenWaitinglist, ClearPlayerPrefs)
};

/// The closed test is over.
class DevnetAlphaClosedPopupController : public Component {
public:
    void StartKYC();
    void Quit();

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    std::string _launchpadUrl;
    FIELDS(_profileSubsystem, _launchpadUrl)
    OPERATIONS(StartKYC, Quit)
};

}
