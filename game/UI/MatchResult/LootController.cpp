/*
 * Shows what was found in a match and, where it is allowed, one item more. Init fills the boxes
 * and hides the page; Show fades it in, fits the rewards to the space and frees the actions once
 * they have played. The extra item is fetched at once for players with the RemoveAds feature and
 * offered for a rewarded ad to others. Both ways end in AddAdditionalLootDropItem, which needs the
 * match id that Init has stored.
 */
#include "game/UI/MatchResult/LootController.h"

#include "engine/motion/TransformTweens.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Popovers/RewardPopovers.h"
#include "game/UI/MatchResult/PlayerRankController.h"

namespace tindlewick::results {

COMPONENT(LootController, hud::MatchWidget)

static constexpr auto place = wire::AdLocation::Lootdrop;

// Read before Show sets the scale to 0 and then to a fitted one; it stays the upper limit for each
// later fit.
void LootController::Created() { _originRewardsScale = _rewardsContainer->transform().localScale().x; }

void LootController::Init(std::string matchId, const wire::ReceivedReward& loot) {
    _matchId = std::move(matchId);
    const auto found = rewards::NotificationRewards::From(loot, *_itemSubsystem);
    _loot->setCardSize(196, 320);
    _loot->Init(found.value_or(rewards::NotificationRewards()));
    _wear->Offer(found ? found->items : std::vector<items::Item>());
    if (found) popovers::ExplainRewards(*_loot, *found);
    _extraLoot->Clear();
    HandleExtraLoot();
    HideInstant();
}

void LootController::HideInstant() {
    for (auto* group : {&*_backgroundCanvas, &*_actionsCanvas}) {
        group->setAlpha(0);
        group->setInteractable(false);
    }
    object().setActive(false);
}

Task<> LootController::Show() {
    co_await scope.join();
    object().setActive(true);
    _rewardsContainer->transform().setLocalScale(vec3(0));
    _backgroundCanvas->setInteractable(true);
    co_await _backgroundCanvas->tweenAlpha(1, 0.3f);
    auto& rewards = *_rewardsContainer->find<Rect>();
    // The smallest of three limits wins. With an original scale of 1 and rewards 1000 high, 620 /
    // 1000 gives 0.62, unless 95% of the parent's width asks for less.
    const float scale = std::min(
        {_originRewardsScale, _mostHeight / rewards.height(), 0.95f * rewards.above()->width() / rewards.width()});
    _rewardsContainer->transform().setLocalScale(vec3(scale));
    co_await _show->Play(_loot->Rewards());
    Application::current().get<items::SeenLoot>().isSeen = true;
    co_await Pause(500);
    _actionsCanvas->setInteractable(true);
    co_await _actionsCanvas->tweenAlpha(1, 0.3f);
}

// ---- one more
void LootController::HandleExtraLoot() {
    _extraLootItem->setActive(false);
    if (match().type() == match::MatchType::Tutorial || match().mode() == wire::GameMode::Training) return;
    // Not awaited, so Init goes on and the item turns up when the server has answered.
    if (_profileSubsystem->CheckFeatureUnlocked(wire::VipFeatureType::RemoveAds)) AddAdditionalLootDropItem().forget();
    else _extraLootItem->setActive(_adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, place));
}

Task<> LootController::ClaimSoulboundAdRewards() {
    co_await scope.join();
    auto claiming = _claiming.take();
    // A second press while a claim is running gets nothing from take() and ends here, as does an
    // ad for which ShowAd gives false.
    if (!claiming || !co_await _adsSubsystem->ShowAd(ads::AdType::Rewarded, place)) co_return;
    std::exception_ptr failure;
    try {
        co_await AddAdditionalLootDropItem();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
}

Task<> LootController::AddAdditionalLootDropItem() {
    co_await scope.join();
    auto found = co_await _communicationSubsystem->nakama().rpc().AdClaimExtraLootdrop(_matchId);
    // Reached only when the server has answered. If the call throws, the offer stays visible and
    // can be tried again.
    _extraLootItem->setActive(false);
    _matchSubsystem->AddLootDrop(found);
    auto rewards = rewards::NotificationRewards::From(found, *_itemSubsystem);
    if (!rewards) co_return;
    _extraLoot->Init(*rewards);
    popovers::ExplainRewards(*_extraLoot, *rewards);
    // All are shrunk first, or the later ones would stand at full size while the first still
    // grows. By default each takes 0.3 seconds to grow and 0.3 more before the next.
    for (auto& reward : _extraLoot->Rewards()) reward->transform().setLocalScale(vec3(0));
    for (auto reward : _extraLoot->Rewards()) {
        co_await tweenLocalScale(reward->transform(), vec3(1), _lootAnimationDuration).ease(Ease::OutBack);
        co_await Pause(300);
    }
}

}
