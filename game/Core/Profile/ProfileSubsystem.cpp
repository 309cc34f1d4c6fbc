/*
 * Holds the signed-in player's profile, keeps it in step with the server and carries out the
 * actions that change it. Read() and RefreshProfileFast() both hand their result to Take(), which
 * merges in what the response lacks, and then fire the refresh event. Server notifications lead to
 * a new read instead of patching fields. Actions such as SetCommander() call the server first and
 * read the profile afterwards, so a refused call leaves it as it was.
 */
#include "game/Core/Profile/ProfileSubsystem.h"
#include "engine/base/Enums.h"
#include "engine/base/Replace.h"
#include "engine/net/HttpClient.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Core/Player/SignInServices.h"

namespace tindlewick::profile {

DATA_ASSET(ProfileSubsystem, communication::PlayerStore)

using player::playerMessages, player::PopupType;

void ProfileSubsystem::Setup() {
    PlayerStore::Setup();
    auto& notifications = _communicationSubsystem->nakama().notifications();
    _listening.on(notifications.OnDayChange, this, &ProfileSubsystem::KeepUp);
    _listening.on(notifications.OnTransactionUpdate, this, &ProfileSubsystem::HandleTransactionUpdate);
    _listening.on(notifications.OnMaintenanceChange, this, &ProfileSubsystem::HandleMaintenanceChange);
    // The notification's content is dropped: the new balances come with the profile that is read.
    _listening.atEnd(notifications.OnBalanceUpdated.add(
        this, [this](const wire::BalanceUpdateNotification&) { KeepUp().forget(); }));
}

void ProfileSubsystem::CleanUp() {
    // The empty profile has no userId, which is what ProfilePrefs::SendAll() waits for before it
    // sends for the next player.
    _profile = {};
    _prefs->CleanUp();
}

// Nothing is stored here. If one of the three calls fails, the present profile stays whole.
Task<Profile> ProfileSubsystem::ReadOwn() {
    auto referees = co_await rpc().GetReferees();
    auto refRewards = co_await rpc().GetRefRewards();
    co_return Profile::From(co_await rpc().GetProfile(), std::move(referees), std::move(refRewards));
}

void ProfileSubsystem::Take(Profile fresh) {
    // The profile response doesn't bring boosters, so without this line they would vanish with
    // each refresh until Read() asks for them again.
    fresh.boosters = _profile.boosters;    // still running
    _profile = std::move(fresh);
    // Comes after the profile is in place, because PutInto() may start a send, and that takes its
    // values from _profile.
    _prefs->PutInto(*_profile.userValues);
}

Task<> ProfileSubsystem::Read() {
    Take(co_await Newest([this] { return ReadOwn(); }));
    // Not awaited: the rest loads while the popup is open.
    if (_profile.vpnBanned) playerMessages().ShowPopup(PopupType::VPNDetection);
    // Boosters may fail alone. The player gets a message, the former ones stay, and the refresh
    // event still goes out.
    try {
        _profile.boosters = (co_await rpc().GetBoosters()).boosters;
    } catch (const std::exception&) { playerMessages().ShowErrorMessage(std::current_exception()); }
    _eventHub->FireRefreshProfile();

    // Asked for after the refresh event, so that screens needn't wait for it. If it fails, the
    // analytics lines below are skipped.
    _eventHub->FireClaimableItems(co_await rpc().GetClaimableItems(_profile.userId));
    analytics::SetUserId(_profile.userId);
    analytics::SetUserProperty("current_rank", std::string(nameOf(_profile.currentRank)));
    analytics::SetUserProperty("username", _profile.userName);
}

Task<> ProfileSubsystem::RefreshProfileFast() {
    auto response = co_await Newest([this] { return rpc().GetProfile(); });
    // One call instead of the five that a full read makes. Referees and their rewards are taken
    // over from the profile held when the answer comes.
    Take(Profile::From(response, _profile.referees, _profile.refRewards));
    _eventHub->FireRefreshProfile();
}

Task<Profile> ProfileSubsystem::GetProfile(std::string userId) {
    const wire::GetProfileShortResponse response = co_await rpc().GetProfile({userId});
    co_return Profile::From(response);
}

bool ProfileSubsystem::hasPolicyVersionMismatch() const {
    // Compares for any difference, not for an older version: accepted 3 against 4 is a mismatch,
    // and so is 4 against 3.
    return _profile.acceptedPolicyVersion != _configSubsystem->server().currentPolicyVersion;
}

bool ProfileSubsystem::CheckFeatureUnlocked(wire::VipFeatureType featureType) const {
    auto identifier = wire::GetFeatureIdentifierFromVipFeatureType(featureType);
    return std::any_of(_profile.unlockedFeatures.begin(), _profile.unlockedFeatures.end(),
                       [&](auto& feature) { return feature.identifier == identifier; });
}

bool ProfileSubsystem::BrokenItemUnlocked(items::NftType type) const {
    // The key alone counts, even with the value false, which is why this doesn't ask GetBool().
    return _profile.userValues->bools.contains(std::string(nameOf(type)) + "Claimed");
}

Task<> ProfileSubsystem::SetCommander(wire::CommanderType type, std::optional<std::string> petItemId) {
    co_await Tell(rpc().SetCommander(type, std::move(petItemId)));
    co_await RefreshProfile();
}
Task<> ProfileSubsystem::EnterPromoCode(std::string code) { return rpc().EnterPromoCode(std::move(code)); }

// The line may be lost with the last lesson, and the window closed: neither may cost the reward.
static std::string completionNote(const Profile& profile) { return "tutorial_completion_" + profile.userId; }

Task<wire::TutorialMatchResultResponse> ProfileSubsystem::ClaimTutorialCompletion(bool didWin, bool skipped) {
    co_await _signedIn.join();
    auto& notes = Application::current().prefs();
    // Built before the call, so that the same note is removed afterwards even if the profile has
    // changed in the meantime.
    const auto note = completionNote(_profile);
    // Skipping outranks the result: a skipped match is noted as skipped whether or not it was won.
    // Once the reward is claimed, no new note is written.
    if (!_profile.claimedTutorialCompletion) notes.setText(note, skipped ? "skipped" : didWin ? "won" : "lost");
    // Saved before the call goes out, so the note is on the device if the window closes during it.
    notes.save();
    try {
        auto answer = co_await Tell(rpc().GetTutorialMatchResult(didWin, skipped));
        notes.remove(note);
        _profile.claimedTutorialCompletion = true;
        co_return answer;
    } catch (const wire::RpcException& refusal) {
        // An inner error means that no answer came from the server; the note then stays for
        // ClaimLostTutorialCompletion().
        if (!refusal.inner) notes.remove(note);    // it has heard, and knew already
        throw;
    }
}

Task<std::optional<wire::TutorialMatchResultResponse>> ProfileSubsystem::ClaimLostTutorialCompletion() {
    // The key contains the userId, so the profile must have been read before this is called.
    const auto note = Application::current().prefs().text(completionNote(_profile));
    if (note.empty()) co_return std::nullopt;
    try {
        // The note becomes the two flags again: "won" gives true and false, "skipped" true and
        // true, "lost" false and false.
        co_return co_await ClaimTutorialCompletion(note != "lost", note == "skipped");
    } catch (const std::exception&) { logFailure(std::current_exception()); }
    // A failed claim looks like none to the caller. Unless the server refused it, its note is
    // still there for the next try.
    co_return std::nullopt;
}

Task<> ProfileSubsystem::SetReferrer(std::string username) {
    co_await Tell(rpc().SetReferrer(std::move(username)));
    co_await RefreshProfile();
}

void ProfileSubsystem::share(std::string address, const LocalizedString& text) const {
    // The whole link is encoded once more, as it becomes one parameter of another address: its ?
    // and = turn into %3F and %3D, and a %20 from refId into %2520.
    replaceAll(address, "{URL}", net::percentEncoded(_profile.GetReflink()));
    replaceAll(address, "{TEXT}", net::percentEncoded(text.IsEmpty() ? "" : text.GetValue()));
    Application::current().platform().openPage(address);
}
void ProfileSubsystem::ShareRefOnTelegram() { share(_telegramShareTemplate, _telegramShareText); }
void ProfileSubsystem::ShareRefOnTwitter() { share(_twitterShareTemplate, _twitterShareText); }

void ProfileSubsystem::Logout() {
    _communicationSubsystem->nakama().account().Logout();
    player::signInServices().Logout();
    // Fired last, so that listeners find the account and the sign-in services already logged out.
    _eventHub->FireUserLoggedOut();
}

void ProfileSubsystem::HandleTransactionUpdate(wire::TransactionUpdate update) {
    auto status = update.transaction.status;
    // Only an ended transaction causes a read; its steps on the way there don't.
    if (status == wire::TransactionStatus::Finished || status == wire::TransactionStatus::Error) KeepUp().forget();
}

Task<> ProfileSubsystem::HandleMaintenanceChange(wire::MaintenanceNotification notification) {
    if (notification.maintenance) {
        // The logout waits until the popup has closed, whatever its answer. Without an interface
        // it answers at once, and the logout follows directly.
        co_await playerMessages().ShowPopup(PopupType::Maintenance);
        Logout();
    } else if (notification.start >= 1)
        playerMessages().ShowMaintenanceNotice(UtcTime(std::chrono::milliseconds(notification.start)));
}

}
