#pragma once

#include "engine/widgets/InputField.h"
#include "engine/widgets/Timer.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Presses.h"

// What a player does with his account outside of the game. Each component is beside the Popup of its template.
namespace tindlewick::greetings {

/// Something on the clipboard that nobody else should find there: after a minute, or when the game ends, it is gone,
/// unless the player has copied something else meanwhile.
void CopySecret(const std::string& secret);

/// Shows the words that open the player's wallet elsewhere. They are fetched only for who has typed his name and says
/// that he knows the risk, and live only as long as this popup.
class WalletExportPopupController : public Component {
public:
    void CheckAcknowledgement();
    Task<> RevealSeedPhrase();
    void ShowSeedPhrase() { Mask(false); }
    void HideSeedPhrase() { Mask(true); }
    void CopySeedPhrase();

private:
    void Created() override;
    void Destroyed() override;
    void Mask(bool hidden);

    Asset<communication::CommunicationSubsystem> _communication;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    Ref<OpacityGroup> _acknowledgementCanvasGroup, _seedPhraseCanvasGroup;
    Ref<InputField> _acknowledgementUsernameInput;
    Ref<Toggle> _acknowledgementToggle;
    Ref<kit::ButtonController> _revealSeedPhraseButton;
    Ref<SceneObject> _watchAdContainer, _loadingIndicator, _showSeedPhraseButton, _hideSeedPhraseButton;
    Ref<Text> _seedPhrase;
    Ref<Text> _acknowledgementText;    // names the player as {confirmationText}
    LocalizedString _copySeedPhraseToastText;
    FIELDS(_communication, _profileSubsystem, _adsSubsystem, _acknowledgementCanvasGroup, _seedPhraseCanvasGroup,
           _acknowledgementUsernameInput, _acknowledgementToggle, _revealSeedPhraseButton, _watchAdContainer,
           _loadingIndicator, _showSeedPhraseButton, _hideSeedPhraseButton, _seedPhrase, _acknowledgementText,
           _copySeedPhraseToastText)
    OPERATIONS(CheckAcknowledgement, RevealSeedPhrase, ShowSeedPhrase, HideSeedPhrase, CopySeedPhrase)

    std::string _phrase;
    Busy _revealing;
};

/// Links the player's chat account, and has the server see that he is a member of the game's group there.
class DiscordLinkPopupController : public Component {
public:
    Task<> LinkDiscord();
    void OpenDiscord();
    Task<> VerifyDiscord();

private:
    Task<> Start() override;
    void HandleDiscordLinked(const wire::DiscordNotification& notification);

    Asset<config::ProjectConfig> _projectConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<kit::ButtonController> _linkButton, _verifyButton, _joinButton;
    Ref<SceneObject> _checkMark;
    std::string _discordInviteLink;
    FIELDS(_projectConfig, _profileSubsystem, _communicationSubsystem, _linkButton, _verifyButton, _joinButton,
           _checkMark, _discordInviteLink)
    OPERATIONS(LinkDiscord, OpenDiscord, VerifyDiscord)
};

}
