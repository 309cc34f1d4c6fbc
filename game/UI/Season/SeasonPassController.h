#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Layout.h"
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
    /// 1: in the middle, large and with its name; 0: beside that. What is far is in the dusk.
    void ShowNear(float share, float far);

private:
    void Created() override;
    void SetState();

    Asset<SeasonSubsystem> _seasonSubsystem;
    Ref<items::RewardController> _rewardController;
    Ref<Text> _slotText;
    Ref<Rect> _picture;
    Ref<Image> _image;            // in it
    Ref<OpacityGroup> _colors;    // what was taken has none, but in the middle
    Ref<Rect> _tick;              // says so
    Ref<Rect> _lock;              // of what waits for whoever buys the pass
    Ref<Text> _amount;            // beside the middle, where no name tells it
    float _letters = 46;          // of its name
    float _small = 0.45f;         // its picture, beside the middle
    float _smallTick = 0.6f;      // the tick there
    float _towardsWay = 0;        // and so much higher there: near the number of its level
    Color _dusk{0.34f, 0.28f, 0.42f, 1};
    float _lockedDusk = 0.2f;    // until the pass is bought
    Map<SlotState, Color> _stateFontColors;
    FIELDS(_seasonSubsystem, _rewardController, _slotText, _picture, _image, _colors, _tick, _lock, _amount, _letters,
           _small, _smallTick, _towardsWay, _dusk, _lockedDusk, _stateFontColors)
    OPERATIONS(ClaimReward)

    SeasonPassLevelSlot _slot;
    Color _light;    // of its picture
    bool _isShown = false;
    Busy _claiming;
};

/// A level of the pass: its number, and what it brings above and below.
class SeasonPassLevelController : public Component {
public:
    void Init(const SeasonPassLevel& level);
    void ShowReached(float xp, bool isNext);
    void SetScale(float scale);
    /// So many levels right of the middle, and moved aside for the one that is there. The farthest lie in the dusk.
    void ShowAway(float levels, float aside, float farthest);
    void SetAlpha(float alpha) { _stand->setAlpha(alpha); }
    float NumberHeight() const { return _number->at().y; }    ///< above the middle: there the way leads through
    const SeasonPassLevel& Level() const { return _level; }
    bool CanClaim() const { return _freeSlotController->CanClaim() || _premiumSlotController->CanClaim(); }
    std::array<SeasonPassLevelSlotController*, 2> Slots() const {
        return {_freeSlotController.get(), _premiumSlotController.get()};
    }

private:
    Ref<SeasonPassLevelSlotController> _premiumSlotController, _freeSlotController;
    Ref<OpacityGroup> _stand;
    Ref<Rect> _number;
    Ref<Image> _disc;
    Sprite _lockedSlot, _nextSlot, _unlockedSlot, _waitingSlot;
    Ref<Text> _slotLevelText;
    float _smallNumber = 0.8f, _largeNumber = 1.25f;    // beside the middle, and in it
    FIELDS(_premiumSlotController, _freeSlotController, _stand, _number, _disc, _lockedSlot, _nextSlot, _unlockedSlot,
           _waitingSlot, _slotLevelText, _smallNumber, _largeNumber)

    SeasonPassLevel _level;
    bool _isReached = false;
};

/// Comes to rest where a level is in the middle.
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

/// The way through the season. One level is in the middle, large; those before and after it are small and far. Below
/// them stands how far the next one is, and what waits at the end.
class SeasonPassController : public Component {
public:
    void ScrollToLevel(int level);    ///< into the middle
    SeasonPassLevelController* GetControllerByLevel(int level) const;
    void UpdateLevels();
    Task<> BuyLevel();
    Task<> ClaimAll();

private:
    Task<> Start() override;
    void Enabled() override;
    void Disabled() override;
    void LateUpdate() override;
    void BuildLevels();
    void Arrange();
    void ShowXP(float xp);
    void ShowPrice();
    void ShowGrandPrize();
    void ShowFoot(float middle);
    void LeadOn();
    void LeadToGrandPrize();
    Task<> HandleSeasonPassXpUpdated();
    Task<> HandlePurchaseCompleted(iap::PendingPurchase purchase, iap::PurchaseStatus status);
    float LevelsReached(float xp) const;
    std::optional<iap::ShopVariant> LevelVariant() const;

    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<SeasonSubsystem> _seasonSubsystem;
    Ref<SceneObject> _seasonPassLevelContainer;
    Asset<SceneObject> _levelTemplate;
    Ref<Bar> _progressSlider, _levelSlider;    // of the whole way, and to the next level
    Ref<SeasonPassLevelList> _scrollRect;
    Ref<OpacityGroup> _pendingContainer;
    Ref<SceneObject> _way;                                // to the next level
    Ref<Text> _nextLevel, _requiredXPText, _priceText;    // the first names its {level}
    Ref<Button> _unlockButton;
    Ref<SceneObject> _completed;
    Ref<OpacityGroup> _foot;    // what is to do with the level in the middle
    Ref<Button> _claim;
    Ref<Text> _claimText;
    LocalizedString _claimLabel, _claimAllLabel;
    Ref<Rect> _grandPrize;    // of the last level: the nearer one comes, the larger it is
    Ref<items::RewardController> _grandPrizeReward;
    Ref<Text> _grandPrizeName, _grandPrizeLevel;
    Ref<SceneObject> _premiumLock;    // at the upper row's name, until the pass is bought
    iap::ProductType _productType = iap::ProductType::BattlePassXp;
    kit::AnimationSettings _sliderAnimationSetting;
    float _claimingAlpha = 0.6f;
    float _levelWidth = 184, _height = 824;    // of a level; higher screens have larger ones
    float _middleRoom = 116;                   // more to each side of the one in the middle
    float _largestScale = 1.5f;
    float _rowNames = 250, _edge = 50;    // the rows stand beside their names, and nothing is cut
    float _largestPrize = 1.2f;
    FIELDS(_purchaseSubsystem, _seasonSubsystem, _seasonPassLevelContainer, _levelTemplate, _progressSlider,
           _levelSlider, _scrollRect, _pendingContainer, _way, _nextLevel, _requiredXPText, _priceText, _unlockButton,
           _completed, _foot, _claim, _claimText, _claimLabel, _claimAllLabel, _grandPrize, _grandPrizeReward,
           _grandPrizeName, _grandPrizeLevel, _premiumLock, _productType, _sliderAnimationSetting, _claimingAlpha,
           _levelWidth, _height, _middleRoom, _largestScale, _rowNames, _edge, _largestPrize)
    OPERATIONS(BuyLevel, ClaimAll, LeadToGrandPrize)

    std::vector<Ref<SeasonPassLevelController>> _levels;
    float _xp = 0;    // as it is shown
    float _width = 0, _scale = 1;
    vec2 _room{0};
    float _arrangedAt = -1;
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
