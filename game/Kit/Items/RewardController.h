#pragma once

#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Items/NotificationRewards.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Shine.h"
#include "protocol/RewardData.h"

namespace tindlewick::items {

using rewards::MiscReward;

/// Picture and plate of what is given and is no item: currencies, energies, boosters, dust.
class MiscRewardController : public Component {
public:
    void Init(const MiscReward& reward);    ///< nothing changes for what has no appearance
    void InitDust(Rarity rarity);

private:
    void show(Sprite icon, Rarity rarity);
    Asset<appearances::RewardsConfig> _rewardsConfig;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Image> _backgroundImage, _borderImage, _icon;
    FIELDS(_rewardsConfig, _itemsConfig, _backgroundImage, _borderImage, _icon)
};

/// What is known of a piece of equipment, in one line: how well it is made, and how strong.
class EquipmentFacts : public Component {
public:
    void Init(const ItemView& view);
    Event<Item> onInit;
    const std::optional<Item>& item() const { return _item; }    ///< for who wakes later, as its page is shown

private:
    Asset<ItemSubsystem> _itemSubsystem;
    Ref<QualityContainer> _stars;
    Ref<AttributeContainer> _power;
    FIELDS(_itemSubsystem, _stars, _power)
    std::optional<Item> _item;
};

/// One thing that a player gets, of whatever kind: its picture, how much of it or for how long, and its name
/// (see Kit/Reward).
class RewardController : public Component {
public:
    /// As it was promised: type, and data that hangs on the type. What is known of an item comes back.
    std::optional<rewards::NFTRewardData> Init(wire::RewardType type, const std::string& rewardData, int amount);
    void Init(const wire::RewardDefinition& reward) { Init(reward.type, reward.rewardData, reward.amount); }

    void InitEquipment(Pin<ItemView> itemView, int amount);
    void InitGem(Pin<ItemView> itemView, int amount);    ///< one that chance chooses
    void InitChest(Pin<ItemView> chestView, int amount);
    void InitDust(Rarity rarity, int amount);
    void InitMisc(const MiscReward& reward, int amount);
    void InitMisc(wire::RewardType type, int amount) { InitMisc(MiscReward{type}, amount); }
    void InitBooster(const MiscReward& reward, std::chrono::milliseconds duration, int amount);
    void SetAmountText(std::string text);    ///< "" for none
    std::string AmountText() const { return _amountText->text(); }

    /// Claimable ones glow, claimed ones are grey with a tick.
    void SetClaimState(wire::RewardClaimState state);

    std::string GetName() const { return _name; }
    wire::RewardType GetRewardType() const { return _rewardType; }
    ItemController* itemController() const { return _item->itemController(); }    ///< none for what is no item
    Event<Ref<RewardController>> onClick;

    Rarity rarity() const { return _rarity; }
    /// Golden things are worth more than any rarity.
    int worth() const { return int(_rarity) + (_isGolden ? 10 : 0); }
    Color light() const;                             ///< in which it shines
    void setCardSize(float size, float room = 0);    ///< before it is told what it shows; it may take more room across
    void Shine(bool isOn, float size);               ///< a light behind its card, so many times as large
    void TellRarity();                               ///< of an item, below its name
    void LayBare();                                  ///< without a card, beside one that is presented
    /// So many to its right, and so far, on a plate so wide. Its name gets so much smaller.
    void StandBeside(int place, float away, float room, float letters, float lower);
    bool tellsFacts() const { return _facts && _facts->object().isActiveSelf(); }    ///< below its name
    float NameWidth() const;
    float cardSize() const { return _card ? _card->height() : 0; }
    vec2 BrightestOnScreen() const;    ///< of what is presented: there the light is behind it
    /// So many times as large as its card, and without it, its facts below its name; until it shows another.
    void Present(float size);
    float rise() const;               ///< how far its picture then reaches above where it is no larger than usual
    void LayPlate(float size = 1);    ///< below the words of what is presented, or below all that stands beside it
    float overhang() const;           ///< how far its picture then reaches below its card
    std::vector<Ref<Rect>> captions() const;    ///< all that stands below its card

private:
    void Created() override;
    void showItem(const Pin<ItemView>& view, wire::RewardType type, int amount, std::string name);
    void showMisc(wire::RewardType type, const LocalizedString* name);
    void showAmount(int amount, bool isCurrency = false);
    void showName(std::string name);
    void layOnCard(bool isOnCard, bool isPresented = false);
    void showFree(float size);    ///< its picture, so large
    void lightBrightest();        ///< the light is behind what shines most

    Asset<ItemSubsystem> _itemSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<appearances::RewardsConfig> _rewardsConfig;
    Ref<UniversalItemElement> _item;
    Ref<MiscRewardController> _miscRewardController;
    Ref<Text> _amountText;
    Maybe<Text> _rewardName, _rarityName;
    Maybe<OpacityGroup> _picture;
    Maybe<Image> _free;                   // its picture without a card
    Maybe<Image> _plate;                  // behind what names it
    Sprite _plateBelow, _plateBeside;     // what is presented, and what comes with it
    Asset<SceneObject> _factsTemplate;    // made for the few that are presented
    Maybe<SceneObject> _claimable, _claimed;
    Maybe<kit::Shine> _shine;
    Maybe<Rect> _card;
    Map<PawnType, vec2> _heads;                    // of long weapons, from the middle of their pictures
    Map<Rarity, LocalizedString> _anyItemNames;    // of one that only chance will choose
    std::string _times = "x";                      // before how many they are
    bool _hasPlainFrame = false;                   // also for what stays with its player
    FIELDS(onClick, _itemSubsystem, _itemsConfig, _rewardsConfig, _item, _miscRewardController, _amountText,
           _rewardName, _rarityName, _picture, _free, _plate, _plateBelow, _plateBeside, _factsTemplate, _claimable,
           _claimed, _shine, _card, _heads, _anyItemNames, _times, _hasPlainFrame)

    wire::RewardType _rewardType{};
    Rarity _rarity{};
    bool _isGolden = false, _isPresented = false;
    float _size = 0;       // of what is presented, in cards
    vec2 _brightest{0};    // from the middle of its picture
    float _lower = 0;      // than usual, beside what is presented
    float _aside = 0;      // how far its picture is from the middle
    float _room = 0;       // of its plate, if others stand beside it
    std::string _name;
    Ref<EquipmentFacts> _facts;
};

/// Its card. It can be pressed only where somebody has an answer to that.
class RewardButton : public Button {
public:
    bool isInteractable() const override {
        auto* reward = findAbove<RewardController>();
        return reward && reward->onClick.size() && Button::isInteractable();
    }
};

/// As many rewards as there are, in a row or grid: its widgets are made when they are needed, and kept.
class RewardBox : public Component {
public:
    void Init(const std::vector<wire::RewardDefinition>& rewardDefinitions, bool hideWhenEmpty = true);
    void Init(const rewards::NotificationRewards& rewards);    ///< what was received
    void Clear();
    const std::vector<Ref<RewardController>>& Rewards() const { return _rewardControllers; }
    void setCardSize(float size, float room = 0);    ///< from the next time on

private:
    RewardController& next();
    void arrange();
    void honourBest();
    void surround(RewardController& best);
    Asset<SceneObject> _template;
    Ref<SceneObject> _container;
    int _columns = 6;              // of a grid, at most; its rows are equally long
    bool _presentsBest = false;    // of what was received, if it is in one row
    float _presentedSize = 1.52f;
    FIELDS(_template, _container, _columns, _presentsBest, _presentedSize)
    std::vector<Ref<RewardController>> _rewardControllers, _spare;
    float _cardSize = 0, _room = 0;    // as the template has it
};

}
