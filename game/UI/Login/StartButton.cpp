/*
 * Runs everything between a click on start and a signed-in player. Click finds the server, opens
 * communication and checks the version; only a version that is good enough goes on to SignIn. That
 * tries the stored session first, then asks the server about this device, and ends in HandleLogin
 * or in the choice of LoginController. Failures surface as exceptions in Click, which ends the
 * loading state and tells the player.
 */
#include "game/UI/Login/StartButton.h"

#include "engine/base/Enums.h"
#include "engine/base/PerfTimer.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Login/LoginPopups.h"

namespace tindlewick::login {

COMPONENT(StartButton, loading::Loadable)

using analytics::LogEvent, player::PopupType, ui::UIInstancer;

void StartButton::Created() {
    Loadable::Created();
    // A controller set in the template is kept; the search upwards is only for a button without
    // one.
    if (!_loginController) _loginController = findAbove<LoginController>();
}

Task<> StartButton::Click() {
    // Kept in a local until the task ends, so a second click during a running start gets nothing
    // and returns.
    auto starting = _starting.take();
    if (!starting) co_return;
    StartLoad(false);
    LogEvent(analytics::EventClickStart, {{analytics::ParameterEnvironment, nameOf(_projectConfig->environment())}});

    std::exception_ptr failure;
    auto version = Version::Unknown;
    try {
        co_await config::FindGameServer();    // the machine's own may have gone since the start
        // The order matters: the address must be known before communication is set up, and the
        // version check is a call over it.
        co_await _communication->Initialize();
        version = co_await CheckVersion();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) {
        logFailure(failure);
        EndLoad(true, true);
        LogEvent(analytics::EventConnectionFailed, {{"error", describe(failure)}, {"location", "title"}});
        player::playerMessages().ShowErrorMessage(failure);
        co_return;
    }
    if (version == Version::Old) {
        EndLoad(false, true);
        co_await ShowVersionPopup();
        co_return;
    }

    bool isConnected = false;
    try {
        isConnected = co_await SignIn();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) {
        LogEvent(analytics::EventConnectionFailed, {{"error", describe(failure)}});
        // SignIn may already have put the login container in place, so the start container is
        // brought back for another try.
        _loginController->ActivateStart();
        player::playerMessages().ShowErrorMessage(failure);
    }
    EndLoad(false, true);
    // Still false after a failure, so one click does not log both a failed and a successful
    // connection.
    if (isConnected) LogEvent(analytics::EventConnected);
}

Task<StartButton::Version> StartButton::CheckVersion() {
    try {
        auto answer = co_await nakama().rpc().CheckVersionV2();
        logInformation("CheckVersionV2: {} - {}", nameOf(answer.outcome), answer.outcomeArg);
        using enum wire::VersionOutcome;
        if (answer.outcome == Update || answer.outcome == ForceUpdate) co_return Version::Old;
        if (answer.outcome != ChangeEnvironment) co_return Version::Good;
        LogEvent("VersionMismatchChangeEnvironment");
        _projectConfig->ChangeEnvironment(environmentNamed(answer.outcomeArg));
        auto timer = PerfTimer::WithLog("Initializing communication subsystem after switch in");
        // Set up again because the environment has just changed; the sign-in that follows must
        // reach the new one.
        co_await _communication->Initialize();
        co_return Version::Good;
    } catch (const wire::RpcException& refusal) {
        // Only the outdated codes count as an old version. Other refusals go on to Click and are
        // shown as a failed connection.
        if (!isOutdated(refusal.code)) throw;
    }
    co_return Version::Old;
}

Task<> StartButton::ShowVersionPopup() {
    if (auto popup = co_await UIInstancer::Instance()->SpawnPopup(PopupType::VersionUpdate)) popup->Show();
}

// True where "connected" is still to be told.
Task<bool> StartButton::SignIn() {
    if (co_await RestoreSession()) {
        // The empty method keeps this automatic sign-in out of the sign-up and login events.
        co_await HandleLogin({});
        co_return true;
    }
    logInformation("Checking Device");
    auto device = co_await nakama().rpc().CheckDeviceId(communication::GetUniqueDeviceId());
    logInformation("{}", toJson(device));
    if (Application::current().prefs().text("DeviceCheckOverride") == "true") {
        using enum wire::AccountType;
        _loginController->PrepareElements({Apple, Email, Google, GameCenter});
        co_return true;
    }
    // The choice is shown only if each account of the device is linked. With an unlinked one, the
    // device login below opens it with createAccount false; with no account at all, createAccount
    // is true. PrepareElements does not wait, so the click ends while the player is still
    // choosing.
    if (device.hasLinkedAccounts && !device.hasUnlinkedAccount) {
        logInformation("Has linked accounts!");
        _loginController->PrepareElements(device.accountTypes);
        co_return true;
    }
    co_await nakama().account().LoginDevice(communication::GetUniqueDeviceId(), {},
                                            {.createAccount = !device.hasUnlinkedAccount});
    co_await HandleLogin({});
    co_return false;
}

Task<bool> StartButton::RestoreSession() {
    auto restoring = nakama().account().RestoreSession();
    // Waits at least the minimum and at most the maximum. With 500 and 5000, a restore done after
    // 200 goes on at 500, one done after 800 at once, and one still pending at 5000 is given up.
    co_await Race({All({restoring, Delay(minLoadingTime())}), Delay(maxLoadingTime())});
    if (!restoring.IsFinished()) {
        co_await nakama().account().Disconnect();    // or it would still connect, beside the login that follows
        co_return false;
    }
    try {
        // Already finished here, so this only fetches the result or throws its failure, which
        // counts as no session and leads to the device check.
        co_return co_await restoring;
    } catch (const std::exception&) { logFailure(std::current_exception()); }    // damaged: a new one comes
    co_return false;
}

}
