/*
 * Decides at the start whether a player can enter without doing anything. The way leads through
 * the environment and its connection, the policies and the version to last time's session, and
 * from there to the device if the session gives nothing. Both kinds of login meet in HandleLogin,
 * which checks the profile before the game is entered. The steps answer with a bool, while the
 * reason for a false waits in _stop until TakeStop fetches it.
 */
#include "game/Start/AutoLoginHandler.h"

#include "engine/base/Enums.h"
#include "engine/base/PerfTimer.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Player/Constants.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Core/Services/DeeplinkHandler.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Login/LoginPopups.h"

namespace tindlewick::scenes {

COMPONENT(AutoLoginHandler, Component)

using analytics::LogEvent, config::Environment, player::PopupType;

namespace {
// Kept in the application rather than in a static variable, so each application has its own
// handler. Instance gives null until Created has run.
struct TheAutoLoginHandler {
    Ref<AutoLoginHandler> instance;
};

// Carries the server's verdict from CompareVersions to CheckVersion, so that it isn't taken for a
// failed connection.
struct VersionMismatch : std::exception {};

void reportFailure(std::exception_ptr failure) {
    LogEvent(analytics::EventConnectionFailed, {{"error", describe(failure)}, {"location", "boot"}});
}
}

AutoLoginHandler* AutoLoginHandler::Instance() {
    return Application::current().get<TheAutoLoginHandler>().instance.get();
}
void AutoLoginHandler::Created() { Application::current().get<TheAutoLoginHandler>().instance = this; }

// The false is the answer of the caller too, which can note the reason and give up in one
// statement.
bool AutoLoginHandler::stopped(LoginStop why) {
    _stop = why;
    return false;
}

Task<bool> AutoLoginHandler::TryLogin() {
    // A switched-off automatic login returns with this None, so the title has no trouble to tell
    // of.
    _stop = LoginStop::None;
    Instantiate(library().get("Kit/TopLevel"))->setName("TopLevelCanvasBoot");
    if (!_settings.enableAutoLogin) {
        logInformation("Auto login disabled");
        co_return false;
    }
    _stop = LoginStop::NoConnection;    // also when something fails that nobody foresaw
    LogEvent("AutoLoginStarted");
    // The environment has to be chosen before the communication starts, which is why Initialize
    // follows it. Without an override it is Production.
    _projectConfig->ChangeEnvironment(
        _settings.environmentOverride == Environment::None ? Environment::Production : _settings.environmentOverride);
    {
        auto timer = PerfTimer::WithLog("Intializing communication subsystem in");
        co_await _communicationSubsystem->Initialize();
    }

    // Nobody is signed in yet, so the consent can only be looked up on this machine. HandleLogin
    // asks again if the profile shows another version of the policies.
    if (!Application::current().prefs().has(Constants::POLICY_ACCEPTED_KEY)) {
        LogEvent("ShowInitialPolicies");
        co_await AcceptPolicies(false);
    }
    if (!_settings.skipVersionCheck && !co_await CheckVersion()) co_return false;

    if (co_await RestoreSession()) {
        LogEvent("SessionRestored");
        co_return co_await HandleLogin();
    }
    LogEvent("SessionEmptyOrExpired");
    auto timer = PerfTimer::WithLog("Trying device");
    co_return co_await TryDevice();
}

Task<> AutoLoginHandler::AcceptPolicies(bool isSignedIn) {
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(PopupType::AcceptTermsAndPolicies);
    // Before the login the consent goes into the prefs, where TryLogin finds it next time; for a
    // signed-in player the popup is told not to do so.
    popup->find<login::AcceptTermsAndPoliciesPopupController>()->SetPoliciesInPrefs = !isSignedIn;
    co_await popup->Show();
    LogEvent(analytics::EventPoliciesAccepted);
}

// ---- the version
Task<bool> AutoLoginHandler::CheckVersion() {
    auto timer = PerfTimer::WithLog("Checking version in ");
    std::exception_ptr failure;
    try {
        co_await CompareVersions();
        co_return true;
    } catch (const VersionMismatch&) {
    } catch (const wire::RpcException& refusal) {
        // A refusal with an outdated code leaves the failure empty, and so does VersionMismatch.
        // Both are then told as an old version, all else as a missing connection.
        if (!login::isOutdated(refusal.code)) failure = std::current_exception();
    } catch (const std::exception&) { failure = std::current_exception(); }

    if (!failure) {
        LogEvent("VersionMismatch");
        co_return stopped(LoginStop::OldVersion);
    }
    reportFailure(failure);
    logFailure(failure);
    co_return stopped(LoginStop::NoConnection);
}

Task<> AutoLoginHandler::CompareVersions() {
    auto answer = co_await nakama().rpc().CheckVersionV2();
    if (_settings.simulateVersionMismatch) throw wire::RpcException("Simulated Mismatch", wire::ErrorCode(-2));
    logInformation("CheckVersionV2: {} - {}", nameOf(answer.outcome), answer.outcomeArg);
    using enum wire::VersionOutcome;
    // Three ways lead on from here: an update throws, a change of environment continues below, and
    // every other outcome counts as a fitting version.
    if (answer.outcome == Update || answer.outcome == ForceUpdate) throw VersionMismatch();
    if (answer.outcome != ChangeEnvironment) co_return;

    LogEvent("VersionMismatchChangeEnvironment");
    _projectConfig->ChangeEnvironment(login::environmentNamed(answer.outcomeArg));
    auto timer = PerfTimer::WithLog("Initializing communication subsystem after switch in");
    // The first connection belonged to the old environment, so it is set up anew. The version
    // isn't asked for a second time there.
    co_await _communicationSubsystem->Initialize();
}

// ---- the session of the last time
Task<bool> AutoLoginHandler::RestoreSession() {
    auto timer = PerfTimer::WithLog("Restoring session in ");
    auto restoring = nakama().account().RestoreSession();
    auto ended = All({restoring});    // a failure too
    // Waits five seconds at most. A session restored after two goes on at once; one still pending
    // after five is given up, and the device gets its turn.
    co_await Race({ended, Delay(5000)});
    if (!restoring.IsFinished()) {
        co_await nakama().account().Disconnect();    // or it would still connect, beside the login that follows
        co_return false;
    }
    try {
        // The task has finished, so this only fetches its result or throws its failure. The
        // simulated expiry turns even a good session into a false.
        co_return co_await restoring && !_settings.simulateExpiredSession;
    } catch (const std::exception&) { logFailure(std::current_exception()); }    // damaged: a new one comes
    co_return false;
}

// ---- this device
Task<bool> AutoLoginHandler::TryDevice() {
    std::exception_ptr failure;
    try {
        LogEvent("CheckingDevice");
        auto device = co_await nakama().rpc().CheckDeviceId(communication::GetUniqueDeviceId());
        logInformation("{}", toJson(device));
        // The unlinked account is looked at first, so a device that has both kinds signs in
        // without a question. A linked account alone sends the player to the title, and a device
        // with neither gets a new account.
        if (device.hasUnlinkedAccount) {
            LogEvent("ExistingDeviceLogin");
            co_return co_await LoginDevice(false);
        }
        if (device.hasLinkedAccounts && !_settings.simulateNewDevice) {
            LogEvent("LoginNeeded");
            logInformation("Account found, bringing user to title screen");
            co_return stopped(LoginStop::LinkedAccount);
        }
        LogEvent("NewDeviceLogin");
        // Awaited inside the try, so that a failure of the login or of what follows it is reported
        // below too, and doesn't leave this method.
        co_return co_await LoginDevice(true);
    } catch (const std::exception&) { failure = std::current_exception(); }
    reportFailure(failure);
    co_return stopped(LoginStop::NoConnection);
}

Task<bool> AutoLoginHandler::LoginDevice(bool createAccount) {
    {
        // The block ends the timer before HandleLogin, which measures its own time.
        auto timer =
            PerfTimer::WithLog(createAccount ? "Login with new device account" : "Login with existing device account");
        co_await nakama().account().LoginDevice(communication::GetUniqueDeviceId(),
                                                createAccount ? deeplinks::DeepLinkMetadata() : net::TextMap{},
                                                {.createAccount = createAccount});
    }
    co_return co_await HandleLogin();
}

// ---- a player
Task<bool> AutoLoginHandler::HandleLogin() {
    LogEvent("AutoLoginSuccess");
    auto timer = PerfTimer::WithLog("Handling user login took ");
    _eventHub->FireUserLoggedIn();
    // A handler can't contain co_await, so the failure is carried out of it and the disconnecting
    // happens below.
    std::exception_ptr failure;
    try {
        co_await _profileSubsystem->RefreshProfile();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) {
        logError("Error during profile fetch in auto login");
        logFailure(failure);
    }
    auto& profile = _profileSubsystem->profile();
    // The first reason that fits wins: a banned player is told of the ban even during maintenance.
    // The failure stands first because the profile may be old or empty then. skipMaintenanceCheck
    // silences the simulated maintenance as well.
    auto stop = failure                                         ? LoginStop::NoConnection
                : profile.vpnBanned || _settings.simulateVpnBan ? LoginStop::Banned
                : !_settings.skipMaintenanceCheck && (profile.maintenance || _settings.simulateMaintenance)
                    ? LoginStop::Maintenance
                    : LoginStop::None;
    if (stop != LoginStop::None) {
        co_await nakama().account().Disconnect();
        co_return stopped(stop);
    }
    if (_profileSubsystem->hasPolicyVersionMismatch() || _settings.simulatePolicyMismatch)
        co_await AcceptPolicies(true);
    // Takes back the NoConnection that TryLogin set beforehand, now that nothing holds the player
    // up.
    _stop = LoginStop::None;
    co_await login::EnterGame(_settings.simulateMatch);
    co_return true;
}

}
