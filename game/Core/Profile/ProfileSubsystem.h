#pragma once

#include "engine/localization/LocalizedReference.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Communication/PlayerStore.h"
#include "game/Core/Player/Constants.h"
#include "game/Core/Profile/Profile.h"
#include "game/Core/Profile/ProfilePrefs.h"
#include "protocol/MatchResponses.h"

namespace tindlewick::profile {

// User values that several areas know.
inline constexpr const char* CLAIMED_DOZ_PREFS_KEY = wire::CLAIMED_DOZ;
inline constexpr const char* TUTORIAL_OPENED_PREFS_KEY = "TUTORIAL_OPENED";
inline constexpr const char* TUTORIAL_DECLINED_PREFS_KEY = "TUTORIAL_DECLINED";
inline constexpr const char* FINISHED_COMMANDER_SELECTION_PREF_KEY = "FINISHED_COMMANDER_SELECTION";
inline constexpr const char* INITIAL_USERNAME_SET_PREF_KEY = "INITIAL_USERNAME_SET";
inline constexpr const char* TUTORIAL_STARTED_PERF_KEY = "TUTORIAL_STARTED";
inline constexpr const char* TUTORIAL_FINISHED_PREF_KEY = "TUTORIAL_FINISHED";

/// The player's own profile. It is read anew at a login, when the server tells of a change, and whenever somebody asks;
/// the event hub tells that it has changed.
class ProfileSubsystem : public communication::PlayerStore {
public:
    Task<> RefreshProfile() { return Refresh(); }    ///< with referrals, boosters and claimable items
    Task<> RefreshProfileFast();                     ///< the profile alone
    Task<Profile> GetProfile(std::string userId);

    const Profile& profile() const { return _profile; }
    ProfilePrefs& prefs() const { return *_prefs; }
    int dozMaxGemsNeeded() const { return _dozMaxGemsNeeded; }
    bool didCatchDozPet() const { return _profile.pointBalance >= _dozMaxGemsNeeded; }
    bool hasPolicyVersionMismatch() const;
    bool CheckFeatureUnlocked(wire::VipFeatureType featureType) const;
    bool BrokenItemUnlocked(items::NftType type) const;

    Task<> SetCommander(wire::CommanderType type, std::optional<std::string> petItemId);
    Task<> EnterPromoCode(std::string code);
    /// The lessons are over. This device knows it until the server has heard of it.
    Task<wire::TutorialMatchResultResponse> ClaimTutorialCompletion(bool didWin, bool skipped);
    /// Tells again what the server hasn't heard of; none when there is no such thing, or it still can't be told.
    Task<std::optional<wire::TutorialMatchResultResponse>> ClaimLostTutorialCompletion();
    Task<> SetReferrer(std::string username);
    void ShareRefOnTelegram();
    void ShareRefOnTwitter();
    void Logout();

    void Setup() override;

private:
    void CleanUp() override;
    void HandleUserLoggedOut() override { _signedIn.end(); }    // what still stands on the screen shows who it was
    Task<> Read() override;
    Task<Profile> ReadOwn();
    void Take(Profile fresh);
    void share(std::string address, const LocalizedString& text) const;
    void HandleTransactionUpdate(wire::TransactionUpdate update);
    Task<> HandleMaintenanceChange(wire::MaintenanceNotification notification);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<ProfilePrefs> _prefs;
    LocalizedString _telegramShareText, _twitterShareText;
    std::string _telegramShareTemplate{Constants::TELEGRAM_SHARE_TEMPLATE};
    std::string _twitterShareTemplate{Constants::TWITTER_SHARE_TEMPLATE};
    std::int32_t _dozMaxGemsNeeded = wire::POINTS_FOR_DOZ;
    FIELDS(_configSubsystem, _prefs, _telegramShareText, _twitterShareText, _telegramShareTemplate,
           _twitterShareTemplate, _dozMaxGemsNeeded)

    Profile _profile;
};

}
