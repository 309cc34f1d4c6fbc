/*
 * Lets a player take his wallet's words out of the game and link his chat account. The words are
 * fetched only after the acknowledgement, kept in _phrase, and shown or masked from there; copying
 * them goes through CopySecret, which plans the clearing of the clipboard. The linking popup takes
 * its first state from the profile and after that follows the server's notifications, which also
 * close it once the account is verified.
 */
#include "game/UI/Greetings/Wallet.h"

#include "engine/base/Replace.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Kit/Overlays/Messages.h"

namespace tindlewick::greetings {

COMPONENT(WalletExportPopupController, Component)
COMPONENT(DiscordLinkPopupController, Component)

using popups::Popup;

// ---- the clipboard
namespace {
// One instance serves the whole application, so copies from different popups share the count and
// the hash.
struct Copied {
    std::size_t hash = 0;    // the secret itself isn't kept
    int copies = 0;
};

void clear() {
    auto& platform = Application::current().platform();
    auto& hash = Application::current().get<Copied>().hash;
    // Clears only if the clipboard still holds what was copied here; a hash of 0 means that
    // nothing is pending.
    if (hash && std::hash<std::string>()(platform.clipboard()) == hash) platform.setClipboard("");
    hash = 0;
}
}

void CopySecret(const std::string& secret) {
    auto& application = Application::current();
    auto& copied = application.get<Copied>();
    application.platform().setClipboard(secret);
    copied.hash = std::hash<std::string>()(secret);
    // The count is still 0 only on the first copy, so the shutdown handler is registered once.
    if (!copied.copies) application.atShutDown(clear);
    PlanAction(
        [copy = ++copied.copies] {
            // Each timer knows its own copy's number. After copies at 0 and 40 seconds, the timer
            // at 60 finds 2 instead of 1 and does nothing; the one at 100 clears.
            if (Application::current().get<Copied>().copies == copy) clear();
        },
        60'000);
}

// ---- the words of a wallet
void WalletExportPopupController::Created() {
    _acknowledgementText->SetSubstitution("{confirmationText}", _profileSubsystem->profile().userName);
    _acknowledgementText->Translate();
    SetActiveSafe(&_seedPhraseCanvasGroup->object(), false);
    SetActiveSafe(_loadingIndicator, false);
    CheckAcknowledgement();
}

void WalletExportPopupController::CheckAcknowledgement() {
    // The name must match exactly, capitals and spaces included, and the toggle must be on.
    const bool isSure = _acknowledgementUsernameInput->text() == _profileSubsystem->profile().userName
                        && _acknowledgementToggle->isOn();
    _revealSeedPhraseButton->SetEnabled(isSure);
    SetActiveSafe(_watchAdContainer,
                  isSure && _adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, ads::AdLocation::WalletExport));
}

// It goes on when the popup is closed meanwhile, and then it interests nobody.
static Task<std::pair<std::string, std::exception_ptr>>
askForWords(Asset<communication::CommunicationSubsystem> communication) {
    // The failure is returned beside the words instead of thrown, so the caller can hide its
    // loading indicator before it looks at either.
    std::exception_ptr failure;
    try {
        co_return {co_await communication->nakama().rpc().ExportSeedPhrase(), nullptr};
    } catch (const std::exception&) { failure = std::current_exception(); }
    co_return {"", failure};
}

Task<> WalletExportPopupController::RevealSeedPhrase() {
    co_await scope.join();
    auto revealing = _revealing.take();
    if (!revealing) co_return;
    _revealSeedPhraseButton->SetEnabled(false);
    // The advertisement's result isn't looked at: the words are fetched either way.
    if (_watchAdContainer->isActiveSelf())
        co_await _adsSubsystem->ShowAd(ads::AdType::Rewarded, ads::AdLocation::WalletExport);
    SetActiveSafe(_loadingIndicator, true);
    auto [words, failure] = co_await askForWords(_communication);
    _phrase = std::move(words);
    SetActiveSafe(_loadingIndicator, false);
    if (failure) {
        co_await ui::ShowRefusal(failure);
        // Turns the button on again if the acknowledgement still holds, so the player can retry.
        co_return CheckAcknowledgement();
    }
    co_await _acknowledgementCanvasGroup->tweenAlpha(0, 0.25f);
    SetActiveSafe(&_acknowledgementCanvasGroup->object(), false);
    SetActiveSafe(&_revealSeedPhraseButton->object(), false);
    // Masked, and made transparent, before the group becomes active, so that the words don't flash
    // up; they appear only on ShowSeedPhrase.
    Mask(true);
    _seedPhraseCanvasGroup->setAlpha(0);
    SetActiveSafe(&_seedPhraseCanvasGroup->object(), true);
    _seedPhraseCanvasGroup->tweenAlpha(1, 0.25f);
}

// As many dots wherever it is: not even its length can be read.
void WalletExportPopupController::Mask(bool hidden) {
    std::string dots;
    for (int i = 0; i < 12; ++i) dots += "•••• ";
    _seedPhrase->setText(hidden ? dots : _phrase);
    SetActiveSafe(_showSeedPhraseButton, hidden);
    SetActiveSafe(_hideSeedPhraseButton, !hidden);
}

void WalletExportPopupController::CopySeedPhrase() {
    // Copies from _phrase and not from the text, so it works while the dots are shown.
    CopySecret(_phrase);
    player::playerMessages().ShowToast(_copySeedPhraseToastText.GetValue());
}

void WalletExportPopupController::Destroyed() {
    // Overwrites the characters in place, since clearing the string would only change its length.
    std::ranges::fill(_phrase, ' ');
    if (_seedPhrase) _seedPhrase->setText("");
}

// ---- the chat account
Task<> DiscordLinkPopupController::Start() {
    const bool isLinked = !_profileSubsystem->profile().discordId.empty();
    SetActiveSafe(_checkMark, isLinked);
    _joinButton->SetEnabled(isLinked);
    _verifyButton->SetEnabled(isLinked);
    _linkButton->SetEnabled(!isLinked);
    if (isLinked) find<Timer>()->Begin();
    _communicationSubsystem->nakama().notifications().OnDiscordLinked.add(
        this, &DiscordLinkPopupController::HandleDiscordLinked);
    co_return;
}

Task<> DiscordLinkPopupController::LinkDiscord() {
    auto address = co_await _communicationSubsystem->nakama().rpc().GenerateDiscordLink();
    // %7B and %7D are the URL-encoded braces of {ENV}; the placeholder is filled with this build's
    // environment before the page opens.
    replaceAll(address, "%7BENV%7D", _projectConfig->environmentString());
    config::OpenPage(address);
}

void DiscordLinkPopupController::OpenDiscord() {
    config::OpenPage(_discordInviteLink);
    find<Timer>()->Begin();
}

Task<> DiscordLinkPopupController::VerifyDiscord() { return _communicationSubsystem->nakama().rpc().VerifyDiscord(); }

void DiscordLinkPopupController::HandleDiscordLinked(const wire::DiscordNotification& notification) {
    SetActiveSafe(_checkMark, notification.isLinked);
    _linkButton->SetEnabled(!notification.isLinked);
    _joinButton->SetEnabled(notification.isLinked);
    _verifyButton->SetEnabled(!notification.isVerified);
    auto& timer = *find<Timer>();
    // Stopped and reset before any branch, so a timer that runs on starts from the beginning.
    // Unlinked leaves it stopped, linked but unverified starts it anew, and verified answers the
    // popup with Yes.
    timer.Stop();
    timer.Reset();
    if (!notification.isLinked) return;
    if (notification.isVerified) find<Popup>()->Yes();
    else timer.Begin();
}

}
