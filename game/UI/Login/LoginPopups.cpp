/*
 * Holds the popups that can stand before a session or a match, and the last step behind them. The
 * popups ask for consent to the policies, lead to an update, announce maintenance or load a level
 * again. EnterGame picks the level for a signed-in player, and the small functions beside it
 * translate server codes and names for the start of the game.
 */
#include "game/UI/Login/LoginPopups.h"

#include "engine/base/Enums.h"
#include "engine/base/TimeOfDay.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Config/Launcher.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Player/Constants.h"
#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::login {

COMPONENT(AcceptTermsAndPoliciesPopupController, Component)
COMPONENT(VersionPopupController, Component)
COMPONENT(MaintenanceNoticePopupController, ui::MaintenanceNotice)
COMPONENT(ReloadPopupController, Component)

Task<> AcceptTermsAndPoliciesPopupController::Start() {
    // Version 0 means that nothing was accepted so far and gives the signup text; any other number
    // gives the text for changed policies.
    bool isUpdate = _profileSubsystem->profile().acceptedPolicyVersion != 0;
    _textControl->SetRef(isUpdate ? _updatedAcceptText : _signupAcceptText);
    co_return;
}

Task<> AcceptTermsAndPoliciesPopupController::Accept() {
    if (SetPoliciesInPrefs) {
        auto& prefs = Application::current().prefs();
        prefs.setText(Constants::POLICY_ACCEPTED_KEY, "true");
        prefs.save();
    } else {
        std::exception_ptr failure;
        try {
            co_await _communication->nakama().rpc().AcceptPolicies();
        } catch (const std::exception&) { failure = std::current_exception(); }
        // Returns before Yes, so the popup stays open after a failed call and Accept can be
        // pressed again.
        if (failure) co_return player::playerMessages().ShowErrorMessage(failure);
    }
    _popup->Yes();
}

void AcceptTermsAndPoliciesPopupController::Decline() {
    // The exchange returns the old value: false on the first press, which goes on to change the
    // texts, and true on the second, which quits.
    if (std::exchange(_isDeclined, true)) return Application::current().quit();
    _textControl->SetRef(_declinedText);
    _decline->findBelow<Text>()->SetRef(_closeText);
}

void VersionPopupController::VersionUpdate() {
    if (_projectConfig->isAndroid()) UpdateAndroid();
    else if (_projectConfig->isIOS()) config::OpenPage(_appleTestFlightUrl);
    else if (auto& launcher = Application::current().get<config::Launcher>(); launcher.start) launcher.start();
    // Reached on every platform, even where no launcher is set and nothing was opened.
    Application::current().quit();
}
void VersionPopupController::UpdateAndroid() {
    config::OpenPage(_projectConfig->vendor() == config::Vendor::GooglePlay
                         ? _googlePlayUrl
                         : GetUpdateAndroidUrl(_projectConfig->environment()));
}
std::string VersionPopupController::GetUpdateAndroidUrl(config::Environment environment) const {
    // An environment without an entry of its own falls back to the common download address.
    auto* own = _androidApkDownloadUrls.find(environment);
    return own ? *own : _androidApkDownloadUrl;
}

Promise<popups::PopupResult> MaintenanceNoticePopupController::Open(UtcTime start) {
    auto& clock = Application::current().clock();
    // Minutes with a fraction, which the format below rounds: 100 seconds are 1.67 and are shown
    // as 2.
    const std::chrono::duration<double, std::ratio<60>> left = start - clock.utcNow();
    const auto local = localTime(start);
    _localizedText->SetSubstitution("{dateTime}", culture().shortDate(local) + " " + shortTime(culture(), local));
    _localizedText->SetSubstitution("{min}", fmt::format("{:.0f}", left.count()));
    _localizedText->SetRef(_localizedTextReference);
    return _popup->Show();
}

void ReloadPopupController::Reload() { scenes::LevelController::Instance()->Load(_targetLevel, true); }
void ReloadPopupController::Leave() {
    if (scenes::LevelController::Instance()->LoadedLevel() != _targetLevel) Reload();
}

bool isOutdated(wire::ErrorCode code) {
    using enum wire::ErrorCode;
    return code == OldVersionMajor || code == OldVersionMinor || code == OldVersionPatch;
}

config::Environment environmentNamed(const std::string& name) {
    using enum config::Environment;
    // The comparison is exact, so "Staging" with a capital also ends at Production.
    return name == "staging" ? Staging : name == "local" ? Local : Production;
}

Task<> EnterGame(bool simulateMatch) {
    auto& matches = library().single<match::MatchSubsystem>();
    auto& player = library().single<profile::ProfileSubsystem>();
    // Either sign is enough: a player without the preference but with one match played goes to the
    // main menu, not to the selection after signup.
    const bool hasChosen =
        player.prefs().GetBool(profile::FINISHED_COMMANDER_SELECTION_PREF_KEY) || player.profile().matchesPlayed > 0;
    auto level = hasChosen ? scenes::Level::MainMenu : scenes::Level::AfterSignup;
    std::exception_ptr failure;
    try {
        // An empty id means that no match is running; simulateMatch goes on even then and passes
        // the empty id along.
        if (auto id = co_await matches.GetRunningMatch(); !id.empty() || simulateMatch) {
            co_await matches.ResumeOnlineMatch(id, false);
            // Without a match in play after resuming, the level chosen above stands. An arena
            // whose name is no level falls back to Vedurev.
            if (matches.isPlaying())
                level = fromName<scenes::Level>(matches.match()->layout().arena).value_or(scenes::Level::Vedurev);
        }
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) {
        logError("Error during match fetch in auto login");
        logFailure(failure);
    }
    // Outside the try, so a failed match lookup is only logged and the player still gets to the
    // level chosen so far.
    scenes::LevelController::Instance()->Load(level, true);
}

}
