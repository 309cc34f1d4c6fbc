#pragma once

#include "engine/base/Application.h"

namespace tindlewick::rewards {
struct NotificationRewards;
}
namespace tindlewick::wire {
struct PendingPurchase;
}
namespace tindlewick::player {

ENUM(PopupResult, std::int32_t, Yes = 0, No = 1, Cancel = 2)

/// What a popup is asked for: its member's name is its template, Popups/<name>.
ENUM(PopupType, std::int32_t, ClosedAlphaAccess = 0, VersionUpdate, Maintenance, FormationSaveInvalid, FormationConfirmUnsaved,
     UnclaimedItems, MergeAll, ResetPassword, DozEvent, AlphaGuide, DiscordLink, TutorialCompleted, TutorialExit, TutorialEnter,
     SearchingMatch, SeasonRewards, ExportWallet, AcceptTermsAndPolicies, UnclaimedSeasonRewards, ZeltExchange,
     PublicSaleAnnouncement, Referrals, RankUp, Surrender, MatchTypeSelection, VPNDetection, LinkAccount, LinkEmail,
     ChangeUsername, WelcomePlayer, DustAll, MaintenanceNotice, UnclaimedBeginnersTrialRewards, UnlockSeasonPass,
     LinkAccountReward, DailyLoginReward, InvalidArmory, TutorialEnterWithReward, ConfirmBuyToken, ConfirmPurchasePremium,
     AddChallengeTicket, StartBattleTowerChallenge, BattleTowerInfo, BatleTowerRegister, AddMercenary, ImportAccount,
     RestoreAccount, NotEnoughRunestones, ResetHero, DismissHero, EnterPromoCode, AchievementPopup, StartTraining, ViewAsset,
     AddEnergy, WatchAd, MatchLost)

/// How stores speak to the player without knowing a screen. The interface fills it in; without one nothing is shown and
/// every popup answers Cancel. Reach it with playerMessages().
class PlayerMessages {
public:
    virtual ~PlayerMessages() = default;
    virtual void ShowErrorMessage(int /*errorCode*/) {}    ///< the banner, with the text of that code
    virtual void ShowErrorMessage(std::exception_ptr /*error*/) {}
    virtual void ShowToast(std::string /*text*/, bool /*success*/ = true) {}
    virtual Promise<PopupResult> ShowPopup(PopupType type);
    virtual void ShowMaintenanceNotice(UtcTime /*start*/) {}
    virtual void SpawnDisconnect() {}    ///< "you were signed out": only a restart leads on
    /// Settles when the player has closed them. One waits for the other, and an empty one isn't shown.
    virtual Promise<> ShowRewards(const rewards::NotificationRewards& rewards);
    virtual void AddVipXP(int /*addedXp*/) {}                                        ///< the toast whose bar fills
    virtual void ShowPendingPayment(const wire::PendingPurchase& /*purchase*/) {}    ///< how far a payment has come
};
PlayerMessages& playerMessages();

}
