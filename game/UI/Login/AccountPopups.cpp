/*
 * Links, switches and unlinks the accounts a player can sign in with, and runs the popups around
 * it. Link and Login ask for a credential; Link tries it on the current account first and, if
 * refused, offers to switch to the account it opens, while Login goes there directly. Both
 * switches end in SwitchTo, which retires the old account, stores the new session and loads the
 * next scene. Link, Login and Unlink share _linking, so one button runs one of them at a time.
 * After a change the profile is refreshed before Setup, which reads it.
 */
#include "game/UI/Login/AccountPopups.h"

#include "engine/base/Enums.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Player/Constants.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Forms/AccountForms.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::login {

COMPONENT(ImportAccountPopupController, Component)
COMPONENT(SocialButtonController, Component)
COMPONENT(LinkAccountsPopupController, ui::LinkOffer)
COMPONENT(ClosedAlphaPopupController, Component)
COMPONENT(DevnetAlphaClosedPopupController, Component)

using player::PopupType, popups::PopupResult, social::Provider, ui::UIInstancer;

// Google's register of players belongs to a Google account.
static wire::AccountType accountTypeOf(Provider provider) {
    switch (provider) {
    case Provider::Email: return wire::AccountType::Email;
    case Provider::Google:
    case Provider::GooglePlay: return wire::AccountType::Google;
    case Provider::Apple: return wire::AccountType::Apple;
    case Provider::GameCenter: return wire::AccountType::GameCenter;
    case Provider::Facebook: return wire::AccountType::Facebook;
    default: return wire::AccountType::Device;
    }
}

net::GameCenterIdentity identityOf(const services::GameCenterResult& result) {
    return {.bundleId = result.bundleId,
            .playerId = result.id,
            .publicKeyUrl = result.url,
            .salt = result.salt,
            .signature = result.signature,
            .timestamp = std::to_string(result.timestamp)};
}

// ---- one more way to sign in
Task<> SocialButtonController::Start() {
    Setup();
    co_return;
}

bool SocialButtonController::isLinked() const {
    // Two ways to be unlinked: no entry for the type, or an entry that is false.
    auto* linked = _profileSubsystem->profile().linkedAccounts.find(accountTypeOf(_providerType));
    return linked && *linked;
}

// An e-mail address can't be taken away, and Google's register of players goes with Google.
void SocialButtonController::Setup() {
    const bool isOpen = _providerType == Provider::Email || _social->IsOffered(_providerType);
    const bool canUnlink = _unlinkImage && _providerType != Provider::Email && _providerType != Provider::GooglePlay;
    SetActiveSafe(_unlinkImage, canUnlink && isLinked());
    // A linked way that can't be unlinked disappears: e-mail shows until it is linked, while a
    // linked Google with an _unlinkImage stays as long as it is offered.
    SetActiveSafe(&object(), isOpen && (canUnlink || !isLinked()));
}

// Fills the fields that fit the provider: gameCenter for Game Center, name and secret for e-mail,
// secret alone for the others. Only the e-mail form can give nullopt, when it isn't answered with
// Yes.
Task<std::optional<SocialButtonController::Sesame>> SocialButtonController::AskForCredential(bool toSwitch) {
    if (_providerType == Provider::GameCenter)
        co_return Sesame{.gameCenter = identityOf(co_await _social->LoginGameCenter())};
    if (_providerType != Provider::Email)
        co_return Sesame{.secret = co_await _social->Login(_providerType, _social->MethodOf(_providerType))};
    auto popup = co_await UIInstancer::Instance()->SpawnPopup(PopupType::LinkEmail);
    if (toSwitch) popup->SetBodyText(localization::translated("Login/SwitchText"));
    auto form = Pin<forms::LinkEmailController>(popup->find<forms::LinkEmailController>());    // outlives its popup
    if (co_await popup->Show() != PopupResult::Yes) co_return std::nullopt;
    co_return Sesame{.name = form->Email, .secret = form->Password};
}

net::Credential SocialButtonController::credentialOf(const Sesame& sesame) const {
    switch (_providerType) {
    case Provider::Email: return net::Credential::Email(sesame.name, sesame.secret);
    case Provider::Apple: return net::Credential::Apple(sesame.secret);
    case Provider::GameCenter: return net::Credential::GameCenter(sesame.gameCenter);
    case Provider::Facebook: return net::Credential::Facebook(sesame.secret);
    // Google and GooglePlay both end here.
    default: return net::Credential::Google(sesame.secret);
    }
}

Task<> SocialButtonController::Link() {
    // Held until the coroutine ends by whichever return; a press in between finds it taken and
    // does nothing.
    auto linking = _linking.take();
    if (!linking) co_return;
    auto sesame = co_await AskForCredential(false);
    if (!sesame) co_return;
    // The same sesame goes on to the offer, so the player isn't asked twice.
    if (co_await LinkWith(*sesame)) co_await HandleLinkSuccess();
    else co_await OrTell(OfferSwitch(*sesame));
}

Task<> SocialButtonController::Login() {
    auto linking = _linking.take();
    if (!linking) co_return;
    auto sesame = co_await AskForCredential(true);
    if (!sesame) co_return;
    // Self and sesame are parameters, not captures: a coroutine keeps its parameters in its own
    // frame, but captures stay in the lambda object.
    co_await OrTell([](Ref<SocialButtonController> self, Sesame sesame) -> Task<> {
        co_await self->SwitchTo(co_await self->SignInWith(std::move(sesame)));
    }(this, *sesame));
}

// Awaits the flow and turns its exceptions into a message: an ApiFailure gets the link error text,
// others go to the player messages. The flow's failure isn't rethrown, so the caller goes on
// normally.
Task<> SocialButtonController::OrTell(Task<> flow) {
    std::exception_ptr failure;
    bool isRefused = false;
    try {
        co_await flow;
    } catch (const net::ApiFailure&) {
        failure = std::current_exception(), isRefused = true;
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (!failure) co_return;
    logFailure(failure);
    if (isRefused) UIInstancer::Instance()->SpawnErrorMessage(_linkErrorString.GetValue()).forget();
    else player::playerMessages().ShowErrorMessage(failure);
}

// False when another account has it.
Task<bool> SocialButtonController::LinkWith(Sesame sesame) {
    // Link then goes on to OfferSwitch without a request to link.
    if (_providerType == Provider::Apple) co_return false;    // it can only be signed in with
    try {
        co_await _communication->nakama().account().Link(credentialOf(sesame));
        co_return true;
    } catch (const net::ApiFailure&) {}
    co_return false;
}

Task<net::SessionRef> SocialButtonController::SignInWith(Sesame sesame) {
    auto& account = _communication->nakama().account();
    // The session is neither stored nor connected, so the current login stays as it is until
    // SwitchTo.
    constexpr communication::Account::Options onlyLook{.saveSession = false, .autoConnect = false};
    if (_providerType == Provider::Email) return account.LoginEmail(sesame.name, sesame.secret, onlyLook);
    if (_providerType == Provider::Apple) return account.LoginApple(sesame.secret, onlyLook);
    if (_providerType == Provider::GameCenter) return account.LoginGameCenter(sesame.gameCenter, onlyLook);
    if (_providerType == Provider::Facebook) return account.LoginFacebook(sesame.secret, onlyLook);
    return account.LoginGoogle(sesame.secret, onlyLook);
}

Task<> SocialButtonController::OfferSwitch(Sesame sesame) {
    // Signing in comes first, since the popup shows the name of the other account; on any answer
    // but Yes the session is dropped.
    auto session = co_await SignInWith(std::move(sesame));
    auto popup = co_await UIInstancer::Instance()->SpawnPopup(PopupType::ImportAccount);
    popup->find<ImportAccountPopupController>()->Init(session->username);
    if (co_await popup->Show() == PopupResult::Yes) co_await SwitchTo(session);
}

// From the moment when the old account is given up there is no way back: without a connection the title goes on, which
// finds the session stored.
Task<> SocialButtonController::SwitchTo(net::SessionRef session) {
    auto& nakama = _communication->nakama();
    // Retired while the old login still stands: if this throws, nothing was logged out here and
    // OrTell shows the failure.
    co_await nakama.rpc().RetireAccount(session->userId);
    _profileSubsystem->Logout();
    nakama.account().StoreSession(session);
    std::exception_ptr failure;
    // Caught here and not in OrTell: a failed connection leaves out FireUserLoggedIn and loads
    // Title instead of MainMenu.
    try {
        co_await nakama.account().Connect(session);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) logFailure(failure);
    else library().single<events::EventHub>().FireUserLoggedIn();
    scenes::LevelController::Instance()->Load(failure ? scenes::Level::Title : scenes::Level::MainMenu, true);
}

Task<> SocialButtonController::Unlink() {
    auto linking = _linking.take();
    if (!linking || !isLinked()) co_return;
    // Entries can be false, so the true ones are counted: with e-mail false and Google true the
    // count is 1, and this last way is kept.
    if (std::ranges::count_if(_profileSubsystem->profile().linkedAccounts, [](auto& way) { return way.second; }) < 2) {
        UIInstancer::Instance()->SpawnErrorMessage(_lastWayText.GetValue()).forget();
        co_return;
    }
    // Confirmation comes before the provider's sign-in, which is needed because Unlink takes a
    // credential as Link does.
    auto popup = co_await UIInstancer::Instance()->SpawnConfirmUnlinkPopup(_buttonImage, _socialText);
    if (co_await popup->Show() != PopupResult::Yes) co_return;
    auto sesame = co_await AskForCredential(false);
    std::exception_ptr failure;
    try {
        co_await _communication->nakama().account().Unlink(credentialOf(*sesame));
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (!failure) co_return co_await HandleUnlinkSuccess();
    logFailure(failure);
    UIInstancer::Instance()->SpawnErrorMessage(_unlinkErrorString.GetValue()).forget();
}

Task<> SocialButtonController::HandleUnlinkSuccess() {
    analytics::LogEvent(analytics::EventUnlinkAccount,
                        {{analytics::ParameterProvider, std::string(nameOf(_providerType))}});
    player::playerMessages().ShowToast(_unlinkSuccessString.GetValue());
    co_await _profileSubsystem->RefreshProfile();
    Setup();
}

Task<> SocialButtonController::HandleLinkSuccess() {
    analytics::LogEvent(analytics::EventLinkAccount,
                        {{analytics::ParameterProvider, std::string(nameOf(_providerType))}});
    if (auto toast = co_await UIInstancer::Instance()->SpawnToast()) toast->Init(_linkSuccessString.GetValue(), true);
    co_await _profileSubsystem->RefreshProfile();
    Setup();
    // Last, so listeners find the profile refreshed and the button already shown or hidden.
    OnLinkSuccess();
}

// ---- all ways together
Task<> LinkAccountsPopupController::Start() {
    co_await WaitFor::Frames(1);    // the buttons know by then what is linked
    Describe();
}
// May come before or after the wait in Start; both call Describe, so the text fits the mode either
// way.
void LinkAccountsPopupController::Init(Mode mode) {
    _mode = mode;
    Describe();
}
void LinkAccountsPopupController::Describe() {
    // With no button found below, the done text wins even in Blocked mode.
    const bool isOpen = !object().findAllBelow<SocialButtonController>(false).empty();
    _descriptionText->SetRef(!isOpen                  ? _descriptionDone
                             : _mode == Mode::Blocked ? _descriptionBlocked
                                                      : _descriptionNormal);
}
void LinkAccountsPopupController::HandleLinkSuccess() {
    Describe();
    // In Blocked mode one new link is enough and answers the popup; otherwise it stays open for
    // more.
    if (_mode == Mode::Blocked) find<popups::Popup>()->Yes();
}

// ---- a closed test
void ClosedAlphaPopupController::OpenWaitinglist() { config::OpenPage(_waitinglistUrl); }

Task<> ClosedAlphaPopupController::ClearPlayerPrefs() {
    // Disconnected before Logout; then the accepted policy and the device id are removed, and save
    // comes after both so that it covers them.
    co_await _communication->nakama().account().Disconnect();
    _communication->nakama().account().Logout();
    auto& prefs = Application::current().prefs();
    prefs.remove(Constants::POLICY_ACCEPTED_KEY);
    prefs.remove(communication::DEVICE_ID_KEY);
    prefs.save();
    find<popups::Popup>()->Cancel();
}

void DevnetAlphaClosedPopupController::StartKYC() { config::OpenPage(_launchpadUrl); }
void DevnetAlphaClosedPopupController::Quit() {
    _profileSubsystem->Logout();
    scenes::LevelController::Instance()->Load(scenes::Level::Title, true);
}

}
