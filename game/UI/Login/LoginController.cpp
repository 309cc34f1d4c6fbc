/*
 * Carries a player from a chosen way of signing in to the game. Device, email and outside
 * providers each obtain a session in their own manner, then meet in HandleLogin, which refreshes
 * the profile, turns away players who may not enter, settles the policies and calls EnterGame. The
 * controller also swaps the start container for the login container, where the buttons shown
 * depend on the account types it is given. Failures of a sign-in are collected as an exception
 * pointer and end in report.
 */
#include "game/UI/Login/LoginController.h"

#include "engine/base/Enums.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Services/DeeplinkHandler.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Login/AccountPopups.h"

namespace tindlewick::login {

COMPONENT(LoginButton, Component)
COMPONENT(LoginController, Component)

using analytics::LogEvent, player::PopupType, ui::UIInstancer;

using social::OAuthProvider, social::Provider;

static void report(std::exception_ptr failure) {
    if (failure) player::playerMessages().ShowErrorMessage(failure);
}

// ---- the buttons
Task<> LoginButton::Start() {
    // These two get no click handler here, because Login serves outside providers only; the
    // controller has operations of its own for device and email.
    if (_provider == Provider::Device || _provider == Provider::Email) co_return;
    find<Button>()->onClick.add(this, [this] { findAbove<LoginController>()->Login(_provider).forget(); });
}

bool LoginButton::IsOffered(const social::SocialSubsystem& social) const {
    return _provider == Provider::Device || _provider == Provider::Email || social.IsOffered(_provider);
}

void LoginController::Created() {
    ActivateStart();
    auto& prefs = Application::current().prefs();
    auto* connection = _projectConfig->connection();
    // The session key is asked of the connection, so without one the container stays hidden, as it
    // does when no session is stored.
    SetActiveSafe(_clearPlayerPrefContainer, connection && prefs.has(connection->sessionKey()));
}

void LoginController::PrepareElements(const std::vector<wire::AccountType>& accountTypes) {
    SetActiveSafe(&_startContainer->object(), false);
    SetActiveSafe(&_loginContainer->object(), true);
    for (auto* button : _loginContainer->object().findAllBelow<LoginButton>()) {
        // A button needs both: the account must know its type, and the device must offer its
        // provider. An Apple type in the list does not help where the social subsystem does not
        // offer Apple.
        const bool isKnown = std::ranges::find(accountTypes, button->type) != accountTypes.end();
        SetActiveSafe(&button->object(), isKnown && button->IsOffered(*_social));
    }
    _loginContainer->setAlpha(0);
    _loginContainer->tweenAlpha(1, _animationDuration);
}

void LoginController::ActivateStart() {
    SetActiveSafe(&_startContainer->object(), true);
    SetActiveSafe(&_loginContainer->object(), false);
}

void LoginController::OpenSettings() {
    Instantiate(*_settingsPrefab, &UIInstancer::Instance()->TopLevelCanvas()->object());
}

void LoginController::ClearPlayerPrefs() {
    _social->Logout();
    auto& prefs = Application::current().prefs();
    // Needs a connection, since both keys come from it; Created shows the container for this only
    // when there is one. The refresh key has to go along with the session key, or half of the
    // stored sign-in would remain.
    prefs.remove(_projectConfig->connection()->sessionKey());
    prefs.remove(_projectConfig->connection()->sessionRefreshKey());
    prefs.save();
}

// ---- the ways
Task<> LoginController::LoginDevice() {
    std::exception_ptr failure;
    try {
        co_await _communication->nakama().account().LoginDevice(communication::GetUniqueDeviceId(),
                                                                deeplinks::DeepLinkMetadata(), {.createAccount = true});
        // The event after this is reached only if HandleLogin does not throw, so a failed login is
        // not counted as a new game.
        co_await HandleLogin("Device");
        LogEvent(analytics::EventNewGame);
    } catch (const std::exception&) { failure = std::current_exception(); }
    report(failure);
}

Task<> LoginController::Login(Provider provider) {
    std::exception_ptr failure;
    try {
        // Game Center yields an identity instead of a token, so it cannot go through
        // LoginWithToken and calls HandleLogin itself.
        if (provider == Provider::GameCenter) {
            co_await _communication->nakama().account().LoginGameCenter(identityOf(co_await _social->LoginGameCenter()),
                                                                        {});
            co_await HandleLogin(std::string(nameOf(provider)));
        } else co_await LoginWithToken(provider, co_await _social->Login(provider, _social->MethodOf(provider)));
    } catch (const Cancelled&) {    // the player has asked for another way
    } catch (const std::exception&) { failure = std::current_exception(); }
    report(failure);
}

// Whatever is neither Apple nor Facebook is sent to Google, so callers must keep Device, Email and
// GameCenter away from here. Login branches off Game Center first, and LoginButton never passes on
// the other two.
Task<> LoginController::LoginWithToken(Provider provider, std::string token) {
    auto& account = _communication->nakama().account();
    if (provider == Provider::Apple) co_await account.LoginApple(token, {});
    else if (provider == Provider::Facebook) co_await account.LoginFacebook(token, {});
    else co_await account.LoginGoogle(token, {});
    co_await HandleLogin(std::string(nameOf(provider)));
}

// The game was closed while the browser was open.
Task<> LoginController::ResumeOAuthLogin() {
    if (!_social->HasResumableOAuthRequests()) co_return;
    co_await scope.join();
    auto response = co_await _social->ResumeOAuthRequests();
    // None means that no request came to a result; the title then stays as it is, without a
    // message.
    if (response.provider == OAuthProvider::None) co_return;
    std::exception_ptr failure;
    try {
        co_await LoginWithToken(response.provider == OAuthProvider::Apple      ? Provider::Apple
                                : response.provider == OAuthProvider::Facebook ? Provider::Facebook
                                                                               : Provider::Google,
                                response.token);
    } catch (const std::exception&) { failure = std::current_exception(); }
    report(failure);
}

Task<> LoginController::LoginWithEmail() {
    // Logged as the form is asked for, so it also counts players who close the form without
    // signing in.
    LogEvent(analytics::EventContinueGame);
    return LoginThrough(_popupEmailLogin);
}

Task<> LoginController::LoginThrough(AssetReference<popups::Popup> form) {
    auto popup = co_await Instantiate(form, &UIInstancer::Instance()->TopLevelCanvas()->object());
    // Nothing here signs in: the form must have made the session before it answers Yes, because
    // HandleLogin goes straight on to the profile. Any other answer leaves the player where they
    // were. Login and signup forms are both reported as "Email".
    if (co_await popup->Show() != popups::PopupResult::Yes) co_return;
    std::exception_ptr failure;
    try {
        co_await HandleLogin("Email");
    } catch (const std::exception&) { failure = std::current_exception(); }
    report(failure);
}

Task<> HandleLogin(std::string method) {
    auto& profiles = library().single<profile::ProfileSubsystem>();
    auto& nakama = library().single<communication::CommunicationSubsystem>().nakama();
    library().single<events::EventHub>().FireUserLoggedIn();
    // The checks below read the profile, so it has to be fresh before them; a ban, maintenance or
    // policy version from an earlier session would decide wrongly.
    co_await profiles.RefreshProfile();
    auto& profile = profiles.profile();
    if (profile.vpnBanned || profile.maintenance) {
        // A VPN ban goes before maintenance if both are set. Either way the session is
        // disconnected and the task ends normally, so callers do not see an exception.
        if (profile.vpnBanned) LogEvent(analytics::EventStartVpnPopup);
        else if (auto popup = co_await UIInstancer::Instance()->SpawnPopup(PopupType::Maintenance)) popup->Show();
        co_await nakama.account().Disconnect();
        co_return;
    }
    // An empty method marks a sign-in that the player did not choose, as from StartButton, and
    // logs neither event. Otherwise the age of the account decides: 4 seconds old counts as a
    // sign-up, an hour old as a login, whichever button was used.
    if (!method.empty())
        LogEvent(profile.IsMemberSinceLessThan(std::chrono::seconds(10)) ? analytics::EventSignUp
                                                                         : analytics::EventLogin,
                 {{analytics::ParameterMethod, method}});
    if (profiles.hasPolicyVersionMismatch()) {
        // Awaited, so the game is not entered while the question is still open.
        co_await UIInstancer::Instance()->ShowPopup(PopupType::AcceptTermsAndPolicies);
        LogEvent(analytics::EventPoliciesAccepted);
    }
    co_await EnterGame();
}

}
