/*
 * Shows what waits for the player and claims it, and explains ranks and the least claimable sum.
 * The claiming popups share one path: a Busy guard lets one claim run, Attempt runs it behind the
 * button and reports a refusal, and Close answers the popup. Claimed chests are handed to the item
 * subsystem as pending ones. Where an advertisement is on offer, the container's active state, set
 * when the popup is filled, also decides whether a season claim shows one.
 */
#include "game/UI/Greetings/Unclaimed.h"

#include "engine/base/Colors.h"
#include "engine/base/Numbers.h"
#include "game/Kit/Overlays/Messages.h"
#include "game/UI/Season/SeasonPassUnlock.h"

namespace tindlewick::greetings {

COMPONENT(UnclaimedItemsController, Component)
COMPONENT(UnclaimedSeasonRewardsPopupController, Component)
COMPONENT(SeasonRewardsPopupController, Component)
COMPONENT(MinTokenClaimNoticePopupController, Component)

using popups::Popup, popups::PopupResult;

Task<bool> Attempt(Ref<loading::Loadable> button, Task<> claim) {
    if (button) button->StartLoad(false);
    // C++ forbids co_await inside a catch block, so the exception is kept here and shown after it.
    // The button goes on loading until the player has seen the refusal.
    std::exception_ptr failure;
    try {
        co_await claim;
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) co_await ui::ShowRefusal(failure);
    if (button) button->EndLoad(false, true);
    co_return !failure;
}

Task<> Close(Ref<Popup> popup, PopupResult result) {
    // The popup may be destroyed while this waits, so the loop ends on a null reference too, and
    // the check below then leaves without an answer.
    co_await While([popup] { return popup && !popup->isOpen(); });
    if (!popup) co_return;
    // Whatever isn't Yes is answered as No.
    if (result == PopupResult::Yes) popup->Yes();
    else popup->No();
}

// ---- items
Task<> UnclaimedItemsController::Init(wire::GetClaimableItemsResponse claimableItems) {
    _claimableNfts = claimableItems.nft;
    _claimableNftsFromSft = std::move(claimableItems.sft);
    // 30 single items with balances of 60 and 5 are shown as 95.
    BigInteger total = _claimableNfts;
    for (auto& balance : _claimableNftsFromSft) total += balance.balance;
    _itemAmountText->SetSubstitution("{amount}", ToFixed(total, 0, 0));
    _itemAmountText->Translate();
    if (!_itemSubsystem->DataLoaded()) _itemSubsystem->KeepUp().forget();    // they may come after the popup
    co_return;
}

Task<> UnclaimedItemsController::ClaimItems() {
    co_await scope.join();
    // A second press during a claim gets nothing here and leaves, so the same packages aren't
    // asked for twice at once.
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    co_await Attempt(_claimLoadable, ClaimPackages());
    // One delivered package is enough for Yes: if the third of three is refused, _delivered is 2
    // and the popup still answers Yes. If the first is refused it is 0, and the answer is No.
    co_await Close(find<Popup>(), _delivered ? PopupResult::Yes : PopupResult::No);
}

// The server hands out so many at once. What it has delivered stays, whatever comes after.
Task<> UnclaimedItemsController::ClaimPackages() {
    constexpr int mostAtOnce = 50;
    // 120 items go as 50, 50 and 20. A refusal throws out of the loop, so the packages after it
    // aren't asked for.
    while (_claimableNfts > 0) {
        const int amount = std::min(_claimableNfts, mostAtOnce);
        _claimableNfts -= amount;
        co_await ClaimPackage({}, {}, amount);
    }
    // The balances are moved out of the member first, so nothing that changes it during an await
    // can disturb this loop. Packages never mix balances: 60 and 5 go as 50, 10 and 5.
    for (auto& balance : std::exchange(_claimableNftsFromSft, {}))
        for (auto left = balance.balance.clamped(); left > 0; left -= mostAtOnce)
            co_await ClaimPackage(balance.collection, balance.nonce, int(std::min<std::int64_t>(left, mostAtOnce)));
}

// The strings are taken by value because the coroutine may outlive what the caller passed. The
// server is told only collection and nonce; amount goes into the chest as its estimate.
Task<> UnclaimedItemsController::ClaimPackage(std::string collection, std::string nonce, int amount) {
    auto transaction = co_await _communicationSubsystem->nakama().rpc().ClaimItems(collection, nonce);
    _itemSubsystem->AddPendingChest({.transactionId = std::move(transaction),
                                     .nftType = items::NftType::MiscChestSftBasic,
                                     .estimatedItems = amount,
                                     .packageSize = 5});
    // Reached only when the call above hasn't thrown, so refused packages aren't counted.
    ++_delivered;
}

// ---- the last season
Task<> UnclaimedSeasonRewardsPopupController::Start() {
    auto& profile = _profileSubsystem->profile();
    if (auto appearance = _ranksConfig->GetAppearance(profile.currentRank))
        _outroLocalizationText->SetSubstitution("{rank}", appearance->name);
    _outroLocalizationText->Translate();
    // Without a last rank, or without an appearance for it, the text and image stay as they were.
    if (auto last = profile.lastSeasonRank ? _ranksConfig->GetAppearance(*profile.lastSeasonRank) : std::nullopt) {
        _lastSeasonRankText->SetRef(last->name);
        _lastSeasonRankImage->setSprite(last->image);
    }
    auto& [chests, gems] = profile.unclaimedSeasonRewards;
    int chestCount = 0;
    // Chests are counted by amount, not by entry: entries of 2 and 3 show "5x".
    for (auto& chest : chests) chestCount += chest.amount;
    _lastSeasonRewardText->setText(fmt::format("{}x", gems));
    _lastSeasonChestsText->setText(fmt::format("{}x", chestCount));
    SetActiveSafe(_lastSeasonRewardText->object().parent(), gems > 0);
    SetActiveSafe(_lastSeasonChestsText->object().parent(), chestCount > 0);
    SetActiveSafe(_watchAdContainer,
                  _adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, ads::AdLocation::ClaimSeasonRewards));
    co_return;
}

Task<> UnclaimedSeasonRewardsPopupController::Claim() {
    co_await scope.join();
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    const bool hasClaimed = co_await Attempt(_claimLoadable, ClaimRewards());
    co_await Close(find<Popup>(), hasClaimed ? PopupResult::Yes : PopupResult::No);
}

Task<> UnclaimedSeasonRewardsPopupController::ClaimRewards() {
    // The result of the advertisement is ignored here, unlike in
    // MinTokenClaimNoticePopupController::ShowAd.
    if (_watchAdContainer->isActiveSelf())    // it goes on without, too
        co_await _adsSubsystem->ShowAd(ads::AdType::Rewarded, ads::AdLocation::ClaimSeasonRewards);
    auto answer = co_await _communicationSubsystem->nakama().rpc().ClaimSeasonRewards();
    for (auto& chest : answer.pendingChests) _itemSubsystem->AddPendingChest(chest);
    // Not awaited, so the popup can close before the refreshed profile is there.
    _profileSubsystem->RefreshProfile().forget();
}

// ---- what ranks earn
Task<> SeasonRewardsPopupController::Start() {
    auto& ranks = _configSubsystem->server().rankInformation;
    const auto rank = _profileSubsystem->profile().currentRank;
    // Either may be null if the server doesn't list the rank; the texts that need it then keep
    // what they had.
    auto *own = ranks.find(rank), *base = ranks.find(wire::Rank::PeasantI);
    if (auto appearance = _ranksConfig->GetAppearance(rank)) _rankName->SetRef(appearance->name);
    _rankController->Init(rank);
    // The player's share is shown as a multiple of the base rank's: 30 against 10 gives "x3". The
    // check on the base also keeps the division from zero.
    if (own && base && base->tokenPercentage > 0)
        _tokenRewards->setText("x" + culture().format(own->tokenPercentage / base->tokenPercentage, "0.##"));
    if (own) _maxAncientPower->setText(culture().format(own->maxAncientPower, "N0"));
    for (auto& [each, information] : ranks)
        Instantiate<seasons::SeasonRewardController>(*_rowTemplate, _rows.get())->Init(each, information.seasonRewards);
    co_return;
}

// ---- too few coins
BigInteger LeastClaimableTokens(const wire::GetServerConfigurationResponse& server, const vip::VIPSubsystem& vip) {
    auto level = vip.CurrentLevel();
    BigInteger least = server.minTokensToClaim;
    if (!level) return least;
    auto lowers = [](auto& feature) { return feature.type == wire::VipFeatureType::ReducedZELTClaimLimit; };
    // The first feature of this type decides; without a level or such a feature the server's
    // general minimum holds.
    if (auto found = std::ranges::find_if(level->features, lowers); found != level->features.end())
        if (auto* limit = found->stringMetaData.find("newLimitBigInt")) BigInteger::parse(*limit, least);
    return least;
}

// Both sums in the notice go through here, so they have the same decimals and can be compared at a
// glance.
std::string Written(const BigInteger& tokens, const wire::GetServerConfigurationResponse& server) {
    return ToFixed(tokens, server.tokenDecimalPlaces, server.tokenDecimalPlacesDisplay);
}

Promise<PopupResult> MinTokenClaimNoticePopupController::Open() {
    auto& server = _configSubsystem->server();
    // With 12 claimable and 50 needed this reads 12/50, and only the 12 is coloured.
    _tokenMinMax->setText(fmt::format("<color={}>{}</color>/{}", ToHexRGB(_notEnoughColor),
                                      Written(_profileSubsystem->profile().claimableTokens, server),
                                      Written(LeastClaimableTokens(server, *_vipSubsystem), server)));
    SetActiveSafe(_claimNowButtonContainer,
                  _adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, ads::AdLocation::ClaimZELT));
    return find<Popup>()->Show();
}

Task<> MinTokenClaimNoticePopupController::ShowAd() {
    co_await scope.join();
    // Yes is given only if ShowAd returns true; otherwise the popup stays open and the player can
    // choose again.
    if (co_await _adsSubsystem->ShowAd(ads::AdType::Rewarded, ads::AdLocation::ClaimZELT)) find<Popup>()->Yes();
}

}
