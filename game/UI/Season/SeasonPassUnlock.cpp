/*
 * Sells the premium pass and lists what each rank earns at the season's end. The button opens the
 * offer through OfferPremiumPass; the popup's controller starts the purchase, but closes the popup
 * only when the purchase subsystem reports it finished. The button then learns of the new state
 * through OnSeasonPassUpdated, not from the popup's result. Apart from that, the rewards list
 * builds one row per configured rank and redraws on each profile refresh, with SeasonPrize drawing
 * the chests and gems both for the rows and for the player's best rank.
 */
#include "game/UI/Season/SeasonPassUnlock.h"

#include "engine/base/Enums.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Shop/Paying.h"

namespace tindlewick::seasons {

COMPONENT(SeasonPassUnlockButton, Component)
COMPONENT(SeasonPassUnlockPopupController, Component)
COMPONENT(SeasonPrize, Component)
COMPONENT(SeasonRewardController, Component)
COMPONENT(SeasonPassRewardsController, Component)

using popups::PopupResult;

// ---- the offer ---------------------------------------------------------------------------------------------------
namespace {
struct Preview {    // goes on every way out
    Preview() { ui::UIInstancer::Instance()->StartPreviewSeasonPass(); }
    ~Preview() {
        // Unlike the constructor, this may run when the instancer is already gone, hence the test.
        if (auto* spawner = ui::UIInstancer::Instance()) spawner->StopPreviewSeasonPass();
    }
};
}

Task<PopupResult> OfferPremiumPass() {
    // Has to be a named local: a temporary would end the preview before the popup opens.
    Preview preview;
    co_return co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::UnlockSeasonPass);
}

static void ShowPrice(shop::ShopButtonAppearance& button, iap::PurchaseSubsystem& shop) {
    auto variants = shop.GetProductVariantsByProductType(iap::ProductType::BattlePass);
    // The first variant sets the price; with none on offer the button keeps what it showed.
    if (!variants.empty()) button.Init(variants.front().price.amount, variants.front().price.type, 1, false);
}

Task<> SeasonPassUnlockButton::Start() {
    _seasonSubsystem->OnSeasonPassUpdated.add(this, &SeasonPassUnlockButton::Refresh);
    Refresh();
    return {};
}
void SeasonPassUnlockButton::Refresh() {
    const bool isPremium = _seasonSubsystem->seasonPass().premium;
    SetActiveSafe(_offer, !isPremium);
    SetActiveSafe(_unlocked, isPremium);
    ShowPrice(*_price, *_purchaseSubsystem);
}
Task<> SeasonPassUnlockButton::StartUnlock() {
    // Held until the popup has closed, so a second press meanwhile opens nothing.
    auto offering = _offering.take();
    if (offering) co_await OfferPremiumPass();
}

void SeasonPassUnlockPopupController::Created() {
    _purchaseSubsystem->OnPurchaseUpdated.add(this, [this](const auto& purchase, iap::PurchaseStatus status) {
        // Listens for the purchase itself, so the popup closes with Yes whichever way the pass was
        // paid for; other products and unfinished states are passed over.
        if (status == iap::PurchaseStatus::Finished && purchase.productIdentifier.type == iap::ProductType::BattlePass)
            find<popups::Popup>()->Yes();
    });
}

Task<> SeasonPassUnlockPopupController::Start() {
    _rewardBox->Init(PremiumRewards());
    _seasonSubsystem->OnSeasonPassUpdated.add(this, [this] { _rewardBox->Init(PremiumRewards()); });
    ShowPrice(*_price, *_purchaseSubsystem);
    return {};
}

// Things of one kind are counted together; what is rare goes first.
std::vector<wire::RewardDefinition> SeasonPassUnlockPopupController::PremiumRewards() const {
    std::vector<wire::RewardDefinition> sums;
    for (auto& level : _seasonSubsystem->seasonPass().levels) {
        auto& slot = level.premiumSlot;
        if (slot.type == wire::RewardType::None) continue;
        // Type and data must both match: 100 and 150 of the same thing become one entry of 250,
        // added to the copy in sums and not to the pass.
        auto same = std::ranges::find_if(
            sums, [&](auto& it) { return it.type == slot.type && it.rewardData == slot.rewardData; });
        if (same != sums.end()) same->amount += slot.amount;
        else sums.push_back(slot);
    }
    // Ordered by rarity from the top, chests first among equals; the stable sort leaves other ties
    // in the order of the levels.
    std::ranges::stable_sort(sums, std::ranges::greater(), [](auto& it) {
        return std::pair(rewards::RewardsSubsystem::GetRarity(it.type, it.rewardData),
                         it.type == wire::RewardType::Chest);
    });
    // Cut only after sorting, so that the rarest entries are the ones that stay.
    if (int(sums.size()) > _mostRewards) sums.resize(std::size_t(_mostRewards));
    return sums;
}

Task<> SeasonPassUnlockPopupController::HandlePurchase() {
    // On this path the popup stays open under the confirmation, and the listener from Created ends
    // it.
    if (_purchaseSubsystem->IsIAPAvailable())    // right here; elsewhere the shop knows the ways to pay
        if (auto products = _purchaseSubsystem->GetProductsByType(iap::ProductType::BattlePass); !products.empty())
            co_return co_await shop::OpenConfirm(
                _purchaseSubsystem->GetShopVariantsFromProduct(products.front()).at(0));
    // The popup is closed before the shop opens, and whoever awaits the offer gets its answer
    // first.
    co_await find<popups::Popup>()->CancelAndWait();
    co_await ui::UIInstancer::Instance()->SpawnMainMenuFunction(
        mainmenu::MainMenuFunction::Shop, {{"tab", std::string(nameOf(iap::ProductType::BattlePass))}});
}

// ---- what ranks bring --------------------------------------------------------------------------------------------
void SeasonPrize::Init(const wire::SeasonRewards& rewards) {
    int chests = 0;
    // Amounts of all kinds are added up, but the picture is that of the first: entries of 2 and 3
    // show it with "x5". A sum above zero also proves that chests[0] exists.
    for (auto& chest : rewards.chests) chests += chest.amount;
    if (chests > 0) _chest->setSprite(_itemsConfig->GetAppearance(rewards.chests[0].nftType, items::Level::None).image);
    SetActiveSafe(_chestsContainer, chests > 0);
    SetActiveSafe(_gemsContainer, rewards.gems > 0);
    SetActiveSafe(_noRewardsContainer, chests < 1 && rewards.gems < 1);
    _chestAmountText->setText("x" + culture().format(chests, "N0"));
    _gemAmountText->setText("x" + culture().format(rewards.gems, "N0"));
}

void SeasonRewardController::Init(wire::Rank rank, const wire::SeasonRewards& rewards) {
    _rank = rank;
    _value = rewards;
    _rankIcon->Init(rank);
    if (auto appearance = _ranksConfig->GetAppearance(rank)) _rankName->setText(appearance->name.GetValue());
    SetActiveSafe(_highlightedImage, rank == _profileSubsystem->profile().maxRankSeason);
    _prize->Init(rewards);

    auto& ranks = _configSubsystem->server().rankInformation;
    auto* own = ranks.find(rank);
    auto* first = ranks.find(wire::Rank::PeasantI);
    // Without both entries, or with a base of zero, there is no ratio to show, and the two texts
    // below stay as they are.
    if (!own || !first || first->tokenPercentage == 0) return;
    // The multiplier is relative to PeasantI: 200 against its 100 reads "x2".
    _tokenMultiplierText->setText("x" + culture().format(own->tokenPercentage / first->tokenPercentage, "0.##"));
    _maxAncientPowerText->setText(culture().format(own->maxAncientPower, "N0"));
}

Task<> SeasonPassRewardsController::Start() {
    _eventHub->OnProfileRefreshed.add(this, &SeasonPassRewardsController::Init);
    Init();
    co_await scope.join();
    // Scrolling needs the finished layout, so it waits a frame. It happens just once; later
    // refreshes leave the list where the player has moved it.
    co_await NextFrame();    // the rows have their places
    for (auto& row : _rewardControllers)
        if (row->Rank() == _profileSubsystem->profile().maxRankSeason) _list->showInMiddle(*row->find<Rect>());
}

void SeasonPassRewardsController::Init() {
    auto& ranks = _configSubsystem->server().rankInformation;
    const auto best = _profileSubsystem->profile().maxRankSeason;
    auto* info = ranks.find(best);
    if (auto own = _commanderConfig->GetAppearance(_profileSubsystem->profile().commanderType))
        _commander->setSprite(own->portraitLarge);
    _rankIcon->Init(best);
    // A best rank that the configuration doesn't know gets an empty set of rewards.
    _prize->Init(info ? info->seasonRewards : wire::SeasonRewards{});

    std::size_t i = 0;
    for (auto& [rank, information] : ranks) {
        // Rows are reused by position: a refresh with as many ranks as before creates none and
        // only fills them anew.
        if (i == _rewardControllers.size())
            _rewardControllers.push_back(Instantiate<SeasonRewardController>(*_rowTemplate, _rows.get()));
        _rewardControllers[i++]->Init(rank, information.seasonRewards);
    }
}

}
