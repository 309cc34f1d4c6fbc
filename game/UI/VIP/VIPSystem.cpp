/*
 * Fills the VIP screen from the VIP and purchase subsystems. VIPSystemController listens for VIP
 * updates, shows the progress and hands a level to VipLevelController, which passes its features
 * to VIPItemControllers and the level itself to VIPOffersController, and that one fills a
 * VIPOfferController per place. Each Init may run again on the same object, so it sets every state
 * both ways instead of counting on a fresh one.
 */
#include "game/UI/VIP/VIPSystem.h"

#include "engine/base/Collections.h"
#include "engine/base/Colors.h"
#include "engine/base/Enums.h"
#include "engine/base/Replace.h"
#include "engine/localization/LocalizationSettings.h"
#include "game/Kit/OnlyWith.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Shop/Paying.h"

namespace tindlewick::vip {

COMPONENT(VIPItemController, Component)
COMPONENT(VIPOfferController, Component)
COMPONENT(VIPOffersController, Component)
COMPONENT(VipLevelController, Component)
COMPONENT(VIPSystemController, Component)

using wire::RewardClaimState;

// ---- a privilege -------------------------------------------------------------------------------------------------
void VIPItemController::Init(const VipLevelFeature& feature) {
    auto text = localization::LocalizationSettings::Instance().Translate<std::string>("Vip", feature.id);
    if (text.empty()) logError("There is no text for the VIP feature {}", feature.id);
    replaceAll(text, "[color]", ToHexRGB(feature.status == VipFeatureStatus::Up ? _upColor : _defaultColor));
    for (auto& [key, value] : feature.stringMetaData) replaceAll(text, "[" + key + "]", value);
    // Each key stands in the text in brackets: an amount of 12.50 turns [amount] into 12.5, with
    // two decimals at most.
    for (auto& [key, value] : feature.floatMetaData)
        replaceAll(text, "[" + key + "]", Culture::technical().format(value, "0.##"));
    for (auto& [key, value] : feature.intMetaData) replaceAll(text, "[" + key + "]", std::to_string(value));
    _descriptionLocalization->setText(text);
    for (auto& [status, container] : _statusContainers) SetActiveSafe(container, status == feature.status);
}

// ---- offers ------------------------------------------------------------------------------------------------------
void VIPOfferController::Init(const iap::ProductVariant& variant, int level) {
    _level = level;
    SetActiveSafe(_container, true);
    auto rewards = variant.rewards;
    // Cuts the local copy to three; the variant keeps all its rewards.
    if (rewards.size() > 3) rewards.resize(3);
    _rewardBox->Init(rewards, false);
    const iap::ProductIdentifier identifier{iap::ProductType::Vip, variant.identifier};
    _shopVariant = {identifier, _purchaseSubsystem->GetProductVariantAppearanceByIdentifier(identifier)};
    _name->setText(_shopVariant.appearance.name.IsEmpty() ? "" : _shopVariant.appearance.name.GetValue());

    SetActiveSafe(_limited, variant.max > 0);
    _limitedText->setText(fmt::format("{} / {}", std::max(variant.remaining, 0), variant.max));
    // A max of 0 means no limit, so such an offer never sells out, whatever remains. With a max of
    // 5 and nothing remaining the text reads 0 / 5 and the purchased button takes the place of the
    // shop button.
    const bool isSoldOut = variant.max >= 1 && variant.remaining < 1;
    auto current = _vipSubsystem->CurrentLevel();
    // As long as the player's level isn't known, it counts as too low.
    const bool isTooLow = !current || current->level < level;
    auto* dialog = _shopButton->find<kit::OnlyWith>();
    SetActiveSafe(_purchasedButton, isSoldOut);
    SetActiveSafe(&_shopButton->object(), !isSoldOut && (!dialog || dialog->isMet()));
    SetActiveSafe(_levelTooLowContainer, isTooLow);
    SetActiveSafe(_levelFitContainer, !isTooLow);
    _requiredLevel->setText(VipText(level));
    _price->setText(culture().format(variant.price.premiumAmount, "N0"));
}

Task<> VIPOfferController::OpenConfirm() {
    co_await scope.join();
    // Held while the confirmation is being opened, so a second press does nothing.
    auto opening = _opening.take();
    if (!opening) co_return;
    co_await shop::OpenConfirm(_shopVariant, "vip-system");
}

void VIPOffersController::Init(const VipLevel& vipLevel) {
    // With the default prefix, level 3 looks for vip-3. Variants beyond the last place aren't
    // shown, and places without a variant are cleared, as they may still hold another level's
    // offer.
    auto variants = _purchaseSubsystem->GetProductVariantsByUnlockIdentifier(
        fmt::format("{}-{}", _unlockIdentifierPrefix, vipLevel.level));
    for (std::size_t i = 0; i < _vipOfferControllers.size(); ++i)
        if (i < variants.size()) _vipOfferControllers[i]->Init(variants[i], vipLevel.level);
        else _vipOfferControllers[i]->Clear();
}

// ---- the levels --------------------------------------------------------------------------------------------------
Task<> VipLevelController::Start() {
    _purchaseSubsystem->OnPurchaseUpdate.add(this, [this](auto&) { Refresh(); });
    return {};
}

void VipLevelController::Refresh() {
    if (auto level = _vipSubsystem->GetLevel(_currentLevel)) Init(*level);
}
void VipLevelController::Leaf(int by) {
    // Past either end there is no level to be had, and the one shown stays.
    if (auto level = _vipSubsystem->GetLevel(_currentLevel + by)) Init(*level);
}

void VipLevelController::Init(const VipLevel& level) {
    _currentLevel = level.level;
    _vipLevelText->setText(VipText(level.level));
    SetActiveSafe(_levelZeroContainer, level.level == 0);
    SetActiveSafe(_generalLevelsContainer, level.level != 0);

    SetActiveSafe(_unclaimedRewardsContainer, !level.rewards.empty());
    SetActiveSafe(_claimed, level.state == RewardClaimState::Claimed);
    SetActiveSafe(&_loadable->object(), level.state != RewardClaimState::Claimed);
    // A running claim keeps its button as it is; ClaimLevelRewards ends the loading first and then
    // refreshes, which sets it anew.
    if (!_loadable->isLoading()) _loadable->find<Button>()->setInteractable(level.state == RewardClaimState::Claimable);
    auto rewards = level.rewards;
    if (rewards.size() > 4) rewards.resize(4);
    _unclaimedRewardBox->Init(rewards, false);

    auto features = level.features;
    // Groups the features by the order of their status values; the stable sort keeps the
    // configured order within a group.
    stableSort(features, [](auto& a, auto& b) { return a.status < b.status; });
    // Elements are made when there are too few and never destroyed: after a level with five
    // features, one with three reuses the first three and hides the other two.
    while (_features.size() < features.size())
        _features.push_back(Instantiate<VIPItemController>(*_featureTemplate, _itemContainer.get()));
    for (std::size_t i = 0; i < _features.size(); ++i) {
        SetActiveSafe(&_features[i]->object(), i < features.size());
        if (i < features.size()) _features[i]->Init(features[i]);
    }
    _vipOffersController->Init(level);

    auto max = _vipSubsystem->MaxLevel();
    _nextLevelButton->setInteractable(max && level.level != max->level);
    // Leafing back ends at level 1; level 0 can't be reached this way.
    _previousLevelButton->setInteractable(level.level > 1);
    bool waitsBefore = false, waitsBehind = false;
    // Looks for rewards to claim on other levels. With level 3 shown and rewards waiting on 1 and
    // 5, both badges light up; those of level 3 itself light neither.
    for (auto& other : _vipSubsystem->Config().levels)
        if (other.state == RewardClaimState::Claimable && !other.rewards.empty() && other.level != level.level)
            (other.level < level.level ? waitsBefore : waitsBehind) = true;
    SetActiveSafe(_previousBadge, waitsBefore);
    SetActiveSafe(_nextBadge, waitsBehind);
}

Task<> VipLevelController::ClaimLevelRewards() {
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    _loadable->StartLoad(false);
    co_await _vipSubsystem->ClaimLevelRewards(_currentLevel);
    co_await scope.join();
    _loadable->EndLoad(false, true);
    // Shows whichever level is current by now, since the player may have leafed on during the
    // claim.
    Refresh();
}

// ---- the screen --------------------------------------------------------------------------------------------------
Task<> VIPSystemController::Start() {
    // Init also runs once by hand, for data that was there before anybody listened.
    _vipSubsystem->OnVipSystemUpdate.add(this, &VIPSystemController::Init);
    Init();
    return {};
}

// Somebody who leafs through the levels isn't thrown back by a load.
void VIPSystemController::Init() {
    auto current = _vipSubsystem->CurrentLevel(), next = _vipSubsystem->NextLevel();
    // Returns before _level is touched, so the first update that has both levels still brings up
    // the player's own.
    if (!current || !next) return;
    _vipLevelText->setText(VipText(current->level));
    _vipNextLevelText->setText(VipText(next->level));
    // The slider counts from the current level: with levels at 100 and 300 xp and 150 reached, it
    // stands at 50 of 200, while the text shows 150 / 300. The minimum of 1 keeps the range from
    // being empty.
    _progressSlider->SetMaxValue(float(std::max(next->xp - current->xp, 1)));
    _progressSlider->SetOnlyValue(float(_vipSubsystem->CurrentXP() - current->xp));
    _vipProgressText->setText(fmt::format("<b>{}</b> / {}", culture().format(_vipSubsystem->CurrentXP(), "N0"),
                                          culture().format(next->xp, "N0")));
    // _level starts at -1, so the first pass differs from any real level and shows the current
    // one. Later only a change of level does so; otherwise the level being looked at is refreshed.
    if (std::exchange(_level, current->level) != current->level) _vipLevelController->Init(*current);
    else _vipLevelController->Refresh();
}

void VIPSystemController::OpenShop() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(mainmenu::MainMenuFunction::Shop).forget();
}

}
