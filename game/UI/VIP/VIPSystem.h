#pragma once

#include "game/Core/Purchases/PurchaseSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/UI/VIP/VIPWidgets.h"

namespace tindlewick::vip {

using wire::VipFeatureStatus, wire::VipLevelFeature;

/// One privilege of a level, and whether it is new there or better than before.
class VIPItemController : public Component {
public:
    void Init(const VipLevelFeature& feature);

private:
    Ref<Text> _descriptionLocalization;    // rich: [color] is that of its numbers
    Map<VipFeatureStatus, Ref<SceneObject>> _statusContainers;
    Color _upColor{0, 1, 0}, _defaultColor{1, 1, 1};
    FIELDS(_descriptionLocalization, _statusContainers, _upColor, _defaultColor)
};

/// Something that is only sold to those who have reached the level.
class VIPOfferController : public Component {
public:
    void Init(const iap::ProductVariant& productVariant, int level);
    void Clear() { SetActiveSafe(_container, false); }
    Task<> OpenConfirm();

private:
    Asset<VIPSubsystem> _vipSubsystem;
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Ref<items::RewardBox> _rewardBox;
    Ref<SceneObject> _container, _limited, _levelTooLowContainer, _levelFitContainer, _purchasedButton;
    Ref<Text> _name, _limitedText, _requiredLevel, _price;
    Ref<Button> _shopButton;
    FIELDS(_vipSubsystem, _purchaseSubsystem, _rewardBox, _container, _limited, _levelTooLowContainer,
           _levelFitContainer, _purchasedButton, _name, _limitedText, _requiredLevel, _price, _shopButton)
    OPERATIONS(OpenConfirm)
    iap::ShopVariant _shopVariant;
    int _level = 0;
    Busy _opening;
};

/// The offers of a level: the first that there are places for.
class VIPOffersController : public Component {
public:
    void Init(const VipLevel& vipLevel);

private:
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    std::vector<Ref<VIPOfferController>> _vipOfferControllers;
    std::string _unlockIdentifierPrefix = "vip";
    FIELDS(_purchaseSubsystem, _vipOfferControllers, _unlockIdentifierPrefix)
};

/// Leafs through the levels: what each allows, gives and offers.
class VipLevelController : public Component {
public:
    void Init(const VipLevel& level);
    void Refresh();    ///< the level that is shown, as it is now
    void NextLevel() { Leaf(1); }
    void PreviousLevel() { Leaf(-1); }
    Task<> ClaimLevelRewards();

private:
    Task<> Start() override;
    void Leaf(int by);

    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<VIPSubsystem> _vipSubsystem;
    Ref<VIPOffersController> _vipOffersController;
    Ref<Text> _vipLevelText;
    Ref<loading::Loadable> _loadable;
    Ref<SceneObject> _itemContainer, _unclaimedRewardsContainer, _levelZeroContainer, _generalLevelsContainer, _claimed;
    Ref<Button> _previousLevelButton, _nextLevelButton;
    Ref<SceneObject> _previousBadge, _nextBadge;    // rewards wait on that side
    Ref<items::RewardBox> _unclaimedRewardBox;
    Asset<SceneObject> _featureTemplate;
    FIELDS(_purchaseSubsystem, _vipSubsystem, _vipOffersController, _vipLevelText, _loadable, _itemContainer,
           _unclaimedRewardsContainer, _levelZeroContainer, _generalLevelsContainer, _claimed, _previousLevelButton,
           _nextLevelButton, _previousBadge, _nextBadge, _unclaimedRewardBox, _featureTemplate)
    OPERATIONS(NextLevel, PreviousLevel, ClaimLevelRewards)
    int _currentLevel = 0;
    std::vector<Ref<VIPItemController>> _features;
    Busy _claiming;
};

/// The screen: how far the player has come, and all levels.
class VIPSystemController : public Component {
public:
    void Init();
    void OpenShop();

private:
    Task<> Start() override;
    Asset<VIPSubsystem> _vipSubsystem;
    Ref<VipLevelController> _vipLevelController;
    Ref<Text> _vipLevelText, _vipNextLevelText, _vipProgressText;
    Ref<kit::PreviewProgressBar> _progressSlider;
    FIELDS(_vipSubsystem, _vipLevelController, _vipLevelText, _vipNextLevelText, _vipProgressText, _progressSlider)
    OPERATIONS(OpenShop)
    int _level = -1;
};

}
