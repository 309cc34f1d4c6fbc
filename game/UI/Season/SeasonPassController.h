#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/ScrollView.h"
#include "game/Core/Season/SeasonSubsystem.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/TabController.h"

namespace tindlewick::seasons {

/// One reward of a level. A press claims it; one of the premium row leads to the premium pass first.
class SeasonPassLevelSlotController : public Component {
public:
    void Init(const SeasonPassLevelSlot& slot, int level);
    const SeasonPassLevelSlot& Slot() const { return _slot; }
    bool CanClaim() const;
    Task<> ClaimReward();
    void Present();    ///< as something to long for: without a card, in its own light, and with what is in it

private:
    void Created() override;
    void SetState();

    Asset<SeasonSubsystem> _seasonSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<items::RewardController> _rewardController;
    Ref<SceneObject> _notificationBadge;
    Ref<SceneObject> _lock;          // while the pass isn't bought to which it belongs
    Ref<SceneObject> _claimPlace;    // as long as something of its row can be claimed, all of them keep room for it
    Ref<Text> _slotText;
    Ref<Text> _inside;    // of a chest: names {amount} and the best {rarity}; else only how rare it is
    Map<SlotState, Color> _stateFontColors;
    FIELDS(_seasonSubsystem, _itemSubsystem, _itemsConfig, _rewardController, _notificationBadge, _lock, _claimPlace,
           _slotText, _inside, _stateFontColors)
    OPERATIONS(ClaimReward)

    SeasonPassLevelSlot _slot;
    bool _isShown = false;
    Busy _claiming;
};

/// A level of the pass: its number, and what it brings above and below.
class SeasonPassLevelController : public Component {
public:
    void Init(const SeasonPassLevel& level);
    void ShowReached(float xp, bool isNext);
    void SetScale(float scale);
    const SeasonPassLevel& Level() const { return _level; }
    std::array<SeasonPassLevelSlotController*, 2> Slots() const {
        return {_freeSlotController.get(), _premiumSlotController.get()};
    }

private:
    Ref<SeasonPassLevelSlotController> _premiumSlotController, _freeSlotController;
    Ref<Image> _disc;
    Sprite _lockedSlot, _nextSlot, _unlockedSlot, _waitingSlot;
    Ref<Text> _slotLevelText;
    float _waitingSize = 1.25f;    // of its number, beside the others
    FIELDS(_premiumSlotController, _freeSlotController, _disc, _lockedSlot, _nextSlot, _unlockedSlot, _waitingSlot,
           _slotLevelText, _waitingSize)

    SeasonPassLevel _level;
    bool _isReached = false;
};

/// Comes to rest where whole levels are seen.
class SeasonPassLevelList : public ScrollView {
public:
    void setLevelWidth(float width) { _levelWidth = width; }
    void OnBeginDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    void Update() override;
    float _levelWidth = 0;
    float _before = 0, _way = 0, _rest = 0;    // where it was, where that led, and how long it has stood
    bool _isDragged = false;
};

/// All levels beside each other, on one bar. At its left stands what is for the whole pass: the way to the premium row,
/// how far the next level is, and its price.
class SeasonPassController : public Component {
public:
    void ScrollToLevel(int level, bool toMiddle = false);    ///< else to the left edge
    SeasonPassLevelController* GetControllerByLevel(int level) const;
    void UpdateLevels();
    Task<> BuyLevel();
    Task<> ClaimAll();

private:
    Task<> Start() override;
    void Enabled() override;
    void Disabled() override;
    void BuildLevels();
    void ShowXP(float xp);
    void ShowPrice();
    Task<> HandleSeasonPassXpUpdated();
    Task<> HandlePurchaseCompleted(iap::PendingPurchase purchase, iap::PurchaseStatus status);
    float Way(float xp) const;
    float PositionOf(int level, bool toMiddle) const;
    void ScrollTo(float position);
    void ShowAhead();
    void LeadAhead();
    std::optional<iap::ShopVariant> LevelVariant() const;

    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<SeasonSubsystem> _seasonSubsystem;
    Ref<SceneObject> _seasonPassLevelContainer;
    Asset<SceneObject> _levelTemplate;
    Ref<Bar> _progressSlider, _levelSlider;    // of the whole way, and to the next level
    Ref<SeasonPassLevelList> _scrollRect;
    Ref<Rect> _ahead;    // the next level, pinned to the edge behind which it lies; else the last one
    Ref<SeasonPassLevelController> _aheadLevel, _lastLevel;
    Ref<Text> _aheadTitle, _aheadWay, _lastWay;    // the ways name {xp} and {level}
    Ref<SceneObject> _lastLight;                   // of the last level
    Ref<OpacityGroup> _pendingContainer;
    Ref<SceneObject> _way;                                // to the next level
    Ref<Text> _nextLevel, _requiredXPText, _priceText;    // the first names its {level}
    Ref<Button> _unlockButton;
    Ref<SceneObject> _completed, _claimFree, _claimPremium;
    iap::ProductType _productType = iap::ProductType::BattlePassXp;
    kit::AnimationSettings _sliderAnimationSetting;
    int _aheadColumns = 2;    // what is pinned to the edge is as wide as so many levels
    float _peek = 46;         // of the level behind it: the row goes on
    float _claimingAlpha = 0.6f;
    float _levelWidth = 236, _rewardHeight = 324;         // of a level, and of each of its rewards
    float _numberHeight = 176;                            // between them
    float _smallestLevel = 0.9f, _largestLevel = 1.6f;    // higher screens have larger rewards
    float _prizeHeight = 910;                             // which the last one needs, with its title
    FIELDS(_purchaseSubsystem, _seasonSubsystem, _seasonPassLevelContainer, _levelTemplate, _progressSlider,
           _levelSlider, _scrollRect, _ahead, _aheadLevel, _lastLevel, _aheadTitle, _aheadWay, _lastWay, _lastLight,
           _pendingContainer, _way, _nextLevel, _requiredXPText, _priceText, _unlockButton, _completed, _claimFree,
           _claimPremium, _productType, _sliderAnimationSetting, _aheadColumns, _peek, _claimingAlpha, _levelWidth,
           _rewardHeight, _numberHeight, _smallestLevel, _largestLevel, _prizeHeight)
    OPERATIONS(BuyLevel, ClaimAll, LeadAhead)

    std::vector<Ref<SeasonPassLevelController>> _levels;
    float _xp = 0;    // as it is shown
    int _aheadXp = -1;
    bool _isLastAhead = false;
    int _columns = 1;    // of levels, in view
    Scope _listening{scope};
    Latest _moving;
    Busy _buying, _claiming;
};

ENUM(SeasonPassTab, std::int32_t, Pass = 0, Quests, RankRewards)

class SeasonPassTabController : public kit::TabController<SeasonPassTab> {
public:
    void ChangeTo(SeasonPassTab tab) override {
        MoveToKeyTransform(tab);
        FireChangeKey(tab);
    }
};

/// The screen: the pass, its quests, and what ranks bring at the end of the season.
class SeasonPassFunctionController : public Component {
private:
    Task<> Start() override;
    void Destroyed() override;
    void ShowBadges();
    void HandleKeyChange(SeasonPassTab key);

    Asset<SeasonSubsystem> _seasonSubsystem;
    Asset<quests::QuestSubsystem> _questSubsystem;
    Ref<SeasonPassTabController> _seasonPassTabController;
    Map<SeasonPassTab, Ref<SceneObject>> _pages;
    Ref<SceneObject> _passNotificationBadge, _questNotificationBadge;
    Ref<SceneObject> _seasonEnd;    // the quests have a countdown of their own
    FIELDS(_seasonSubsystem, _questSubsystem, _seasonPassTabController, _pages, _passNotificationBadge,
           _questNotificationBadge, _seasonEnd)
};

}
