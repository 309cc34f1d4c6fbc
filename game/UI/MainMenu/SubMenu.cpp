/*
 * Decides for each tile of the hub whether it is there and how many things wait behind it.
 * SubMenuController::Init does this for all of them: it asks IsVisible and waiting, then sets
 * sprite, badge and number. The derived tiles mostly supply those answers and, in Created,
 * subscribe Init to the events that can change them. Two do more when pressed: the chest tile
 * opens chests and shows what was in them, and the daily boost is claimed after an advertisement.
 */
#include "game/UI/MainMenu/SubMenu.h"

#include "engine/base/Culture.h"
#include "engine/base/Waits.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/Assets/WatchAdOffer.h"
#include "game/Kit/OnlyWith.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MainMenu/Hub.h"

namespace tindlewick::mainmenu {

COMPONENT(SubMenuController, Component)
COMPONENT(SubMenuChestsController, SubMenuController)
COMPONENT(SubMenuDailyBoostController, SubMenuController)
COMPONENT(SubMenuJournal, SubMenuController)
COMPONENT(SubMenuReferralsController, SubMenuController)
COMPONENT(SubMenuShopController, SubMenuController)
COMPONENT(SubMenuTutorialController, SubMenuController)
COMPONENT(SubMenuVIPSystemController, SubMenuController)

Task<> SubMenuController::Start() {
    // Kept before the first Init, which may replace the sprite and needs this one to go back to.
    // Events subscribed in Created can run Init earlier still; it then finds nothing kept and
    // leaves the sprite alone.
    _backgroundImage = find<Image>()->sprite();
    Init();
    co_return;
}

void SubMenuController::Init() {
    auto* screen = find<kit::OnlyWith>();
    auto* start = find<QuietStart>();
    // Both helpers are optional: a tile without them is ruled by IsVisible alone.
    const bool isVisible = IsVisible() && (!screen || screen->isMet()) && (!start || !start->IsAway());
    SetActiveSafe(&object(), isVisible);
    // OnShown is called for a hidden tile too, so whatever depends on it learns of both outcomes.
    if (!isVisible) return OnShown();
    // A tile marked as the next step gets neither highlight nor badge from its count. The amount
    // text below asks waiting again and isn't affected by this zero.
    const int amount = _isNextStep ? 0 : waiting();
    if (_backgroundImageHighlighted && _backgroundImage)
        find<Image>()->setSprite(amount > 0 ? _backgroundImageHighlighted : _backgroundImage);
    SetActiveSafe(_notifyImage, amount > 0 && _showNotifyImage);
    if (_amountText) _amountText->setText(IsHighlighted() ? culture().format(waiting(), "N0") : "");
    // 12 is written as 9+, 4 as 4, and a single one as an exclamation mark.
    if (_notifyImage)
        _notifyImage->findBelow<Text>()->setText(amount > 9 ? "9+" : amount > 1 ? std::to_string(amount) : "!");
    OnShown();
}

// ---- chests
void SubMenuChestsController::Created() {
    _itemSubsystem->OnChestTransactionUpdated.add(this, &SubMenuController::Init);
    _itemSubsystem->OnItemsUpdated.add(this, &SubMenuController::Init);
}

bool SubMenuChestsController::IsVisible() const {
    return !IsHighlighted() || !KnowsHowToPlay(_profileSubsystem->profile());
}

int SubMenuChestsController::open() const {
    int chests = 0;
    // Each finished transaction counts for at least one: if GetChests gives 2 and 0, the sum is 3.
    // So open() is above zero as soon as any transaction has finished.
    for (auto& opened : _itemSubsystem->GetChestTransactions().finishedChestTransactions)
        chests += std::max(opened.GetChests(true), 1);
    return chests;
}
int SubMenuChestsController::closed() const {
    int chests = 0;
    // Adds up what is in the stacks, not the stacks themselves: stacks of 2 and 3 make 5 closed
    // chests.
    for (auto& type : _itemSubsystem->GetItemTypesByNFTTypes(items::ItemSubsystem::ChestTypes()))
        for (auto& stack : _itemSubsystem->GetNFTItemsByIdentifier(type.identifier, false, true))
            chests += int(stack.amount);
    return chests;
}

// Who has but a few needn't choose among them. The first is seen while the others still open.
Task<> SubMenuChestsController::OpenAll() {
    co_await scope.join();
    // A cancellation is passed on and not shown as an error. Any other failure ends the loop but
    // not the method, since stacks sent before it may still be opening.
    try {
        for (auto& type : _itemSubsystem->GetItemTypesByNFTTypes(items::ItemSubsystem::ChestTypes()))
            for (auto& stack : _itemSubsystem->GetNFTItemsByIdentifier(type.identifier, false, true))
                if (stack.amount > 0) co_await _itemSubsystem->OpenChests(stack, int(stack.amount));
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
    }
    constexpr int patience = 15'000;
    // Ends when a chest is open or when nothing is pending any more, as after a failure. The race
    // limits the wait to 15 seconds, so callers must ask open() again.
    auto opened = Until(
        [this] { return open() > 0 || _itemSubsystem->GetChestTransactions().pendingChestTransactions.empty(); }, 50);
    co_await Race({opened, Delay(patience)});
}

Task<> SubMenuChestsController::StartOpenChest() {
    co_await scope.join();
    auto opening = _opening.take();
    // Presses that come while an earlier one is still being handled do nothing.
    if (!opening) co_return;
    auto& instancer = *ui::UIInstancer::Instance();
    // Zero is not few: without closed chests there is nothing to open, and the steps below decide
    // by open() alone.
    const bool isFew = closed() > 0 && closed() <= fewChests;
    if (isFew && open() > 0) OpenAll().forget();    // they are ready once that one has been seen
    else if (isFew) {
        // Nothing can be shown yet, so here the opening is awaited, unlike above.
        co_await OpenAll();
        // Who has gone elsewhere meanwhile stays there, and the tile lights up once they are open.
        if (open() == 0 || instancer.GetCurrentMainMenuFunction() != MainMenuFunction::None) co_return;
    }
    // With none open, this is reached when there are no closed chests or more than fewChests. The
    // player then chooses in the inventory, if that function is available.
    if (open() == 0 && ui::UIInstancer::HasMainMenuFunction(MainMenuFunction::Inventory)) {
        co_await instancer.SpawnMainMenuFunction(MainMenuFunction::Inventory, {{"tab", "Chests"}});
        co_return;
    }
    auto screen = co_await instancer.SpawnClaimChest();
    if (!screen) co_return;
    co_await WaitFor::Frames(1);
    // Tested again, because the screen may have gone during the frame that was waited.
    if (screen) co_await screen->AnimateNextChest();
}

// ---- the daily boost
void SubMenuDailyBoostController::Created() {
    _rewardsSubsystem->OnAdRewardsClaimed.add(this, &SubMenuController::Init);
    _rewardsSubsystem->OnLoaded.add(this, &SubMenuController::Init);
    // A new day can change the answer without any claim or load on this device.
    _communicationSubsystem->nakama().notifications().OnDayChange.add(this, &SubMenuController::Init);
}

bool SubMenuDailyBoostController::IsVisible() const {
    // Both must hold: the reward is claimable, and an advertisement can be earned at this place.
    // Without such a reward the tile is hidden.
    auto reward = _rewardsSubsystem->GetAdRewardByType(rewards::AdClaimRewardType::DailyBooster);
    return reward && reward->claimable == wire::RewardClaimState::Claimable
           && _adsSubsystem->CanEarn(ads::AdLocation::DailyBooster);
}

Task<> SubMenuDailyBoostController::ClaimReward() {
    // Held through the advertisement and the claim, so one offer can't be started twice.
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    // The claim is sent only if Earn reports success; an advertisement that earns nothing leaves
    // the reward as it was.
    if (co_await assets::WatchAdOffer::Earn(assets::AssetType::ZELTBooster, 1, ads::AdLocation::DailyBooster))
        co_await _rewardsSubsystem->ClaimAdRewards(rewards::AdClaimRewardType::DailyBooster);
}

// ---- the others
void SubMenuJournal::Created() {
    _eventHub->OnProfileRefreshed.add(this, &SubMenuController::Init);
    _questSubsystem->OnQuestsLoaded.add(this, &SubMenuController::Init);
    _achievementsSubsystem->OnAchievementsLoaded.add(this, &SubMenuController::Init);
    _rewardsSubsystem->OnDailyLoginRewardsClaimed.add(this, &SubMenuController::Init);
    _rewardsSubsystem->OnLoaded.add(this, &SubMenuController::Init);
}
int SubMenuJournal::waiting() const {
    int quests = 0;
    for (auto interval : {quests::QuestInterval::Daily, quests::QuestInterval::Weekly})
        quests += int(std::ranges::count_if(_questSubsystem->GetQuests(interval), &quests::Quest::IsClaimable));
    // HasClaimableQuests sets a floor: if the daily and weekly quests give 0 but it says yes, 1 is
    // counted. Achievements count by category, so 3 quests and 2 categories make 5, before the
    // login reward is added.
    return std::max<int>(quests, _questSubsystem->HasClaimableQuests())
           + int(_achievementsSubsystem->GetClaimableCategories().size()) + _rewardsSubsystem->IsUnclaimed();
}

void SubMenuShopController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &SubMenuController::Init);
    _rewardsSubsystem->OnAdRewardsClaimed.add(this, &SubMenuController::Init);
    _rewardsSubsystem->OnLoaded.add(this, &SubMenuController::Init);
}
int SubMenuShopController::waiting() const {
    auto reward = _rewardsSubsystem->GetAdRewardByType(rewards::AdClaimRewardType::ShopSoulbound);
    // Yes or no becomes 1 or 0, so a free offer shows as an exclamation mark and never as a
    // number.
    return reward && reward->claimable == wire::RewardClaimState::Claimable
           && _adsSubsystem->CanEarn(ads::AdLocation::ShopFree);
}

void SubMenuReferralsController::Created() { _eventHub->OnProfileRefreshed.add(this, &SubMenuController::Init); }
int SubMenuReferralsController::waiting() const {
    auto& rewards = _profileSubsystem->profile().refRewards;
    // No rewards and a negative amount both count as nothing waiting.
    return rewards ? std::max(rewards->amount, 0) : 0;
}

void SubMenuTutorialController::Created() { _eventHub->OnProfileRefreshed.add(this, &SubMenuController::Init); }
// One thing waits until the completion has been claimed, then none.
int SubMenuTutorialController::waiting() const { return !_profileSubsystem->profile().claimedTutorialCompletion; }

void SubMenuVIPSystemController::Created() { _vipSubsystem->OnVipSystemUpdate.add(this, &SubMenuController::Init); }

}
