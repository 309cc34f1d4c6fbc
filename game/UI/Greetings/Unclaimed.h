#pragma once

#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Core/VIP/VIPSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Standing/Ranks.h"

// What the server keeps for the player until he takes it. Each component is beside the Popup of its template.
namespace tindlewick::greetings {

/// Claims behind a button that waits meanwhile. A refusal is told, and answers false.
Task<bool> Attempt(Ref<loading::Loadable> button, Task<> claim);
/// An answer that comes before the popup has opened would be lost.
Task<> Close(Ref<popups::Popup> popup, popups::PopupResult result);

/// Items from matches: claimed in packages, each of which comes as a chest that opens.
class UnclaimedItemsController : public Component {
public:
    Task<> Init(wire::GetClaimableItemsResponse claimableItems);    ///< before it is shown
    Task<> ClaimItems();

private:
    Task<> ClaimPackages();
    Task<> ClaimPackage(std::string collection, std::string nonce, int amount);

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<Text> _itemAmountText;    // names it as {amount}
    Maybe<loading::Loadable> _claimLoadable;
    FIELDS(_itemSubsystem, _communicationSubsystem, _itemAmountText, _claimLoadable)
    OPERATIONS(ClaimItems)

    int _claimableNfts = 0, _delivered = 0;
    std::vector<wire::SftBalance> _claimableNftsFromSft;
    Busy _claiming;
};

/// What the last season has earned.
class UnclaimedSeasonRewardsPopupController : public Component {
public:
    Task<> Claim();

private:
    Task<> Start() override;
    Task<> ClaimRewards();

    Asset<standing::RanksConfig> _ranksConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    Ref<Image> _lastSeasonRankImage;
    Ref<Text> _lastSeasonRankText, _lastSeasonRewardText, _lastSeasonChestsText;
    Ref<Text> _outroLocalizationText;    // names the new rank as {rank}
    Ref<SceneObject> _watchAdContainer;
    Maybe<loading::Loadable> _claimLoadable;
    FIELDS(_ranksConfig, _profileSubsystem, _itemSubsystem, _communicationSubsystem, _adsSubsystem,
           _lastSeasonRankImage, _lastSeasonRankText, _lastSeasonRewardText, _lastSeasonChestsText,
           _outroLocalizationText, _watchAdContainer, _claimLoadable)
    OPERATIONS(Claim)
    Busy _claiming;
};

/// What each rank earns at the season's end, and what the player's own brings until then.
class SeasonRewardsPopupController : public Component {
    Task<> Start() override;
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Text> _rankName, _maxAncientPower, _tokenRewards;
    Ref<standing::RankIcon> _rankController;
    Ref<SceneObject> _rows;
    Asset<SceneObject> _rowTemplate;
    FIELDS(_ranksConfig, _configSubsystem, _profileSubsystem, _rankName, _maxAncientPower, _tokenRewards,
           _rankController, _rows, _rowTemplate)
};

/// From how many coins on the player can claim them; a VIP level may change that.
BigInteger LeastClaimableTokens(const wire::GetServerConfigurationResponse& server, const vip::VIPSubsystem& vip);
std::string Written(const BigInteger& tokens, const wire::GetServerConfigurationResponse& server);

/// Too few coins to claim. Where there are advertisements, one of them makes up for it.
class MinTokenClaimNoticePopupController : public Component {
public:
    Promise<popups::PopupResult> Open();    ///< Yes: claim all the same
    Task<> ShowAd();

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<vip::VIPSubsystem> _vipSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    Ref<Text> _tokenMinMax;
    Ref<SceneObject> _claimNowButtonContainer;
    Color _notEnoughColor{1, 0, 0, 1};
    FIELDS(_configSubsystem, _vipSubsystem, _profileSubsystem, _adsSubsystem, _tokenMinMax, _claimNowButtonContainer,
           _notEnoughColor)
    OPERATIONS(ShowAd)
};

}
