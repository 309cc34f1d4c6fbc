#pragma once

#include "game/Core/Communication/Types/Rewards.h"
#include "game/UI/Items/ItemController.h"

namespace tindlewick::items {

/// Something that is given and is no item: an icon, how much of it, and what it is called.
class RewardController : public Component {
public:
    void Init(Sprite background, Sprite icon, std::optional<Color> color, int amount, const std::string& name);

private:
    Ref<Image> _backgroundImage, _icon;
    Ref<Text> _amountText, _rewardName;
    FIELDS(_backgroundImage, _icon, _amountText, _rewardName)
};

/// Shows what the player has just received, until it is closed.
class AddItemsController : public Component {
public:
    void InitRewards(const wire::ReceivedReward& rewards);
    void Close();
    Event<> OnClose;

private:
    struct Appearance {
        Sprite icon;
        std::optional<Color> color;
        LocalizedString name;
        FIELDS(icon, color, name)
    };
    void Created() override;
    void AddItem(Item item, int amount = 1);
    void AddReward(const Appearance& appearance, int amount, const appearances::RarityAppearance* rarity = nullptr);

    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<SceneObject> _panel, _rewardsContainer;
    Asset<SceneObject> _itemTemplate, _rewardTemplate;
    Map<wire::RewardType, Appearance> _rewards;
    Map<assets::EnergyType, Appearance> _energies;
    Map<wire::BoosterType, Appearance> _boosters;
    float _animationDuration = 0.25f;
    FIELDS(OnClose, _itemsConfig, _panel, _rewardsContainer, _itemTemplate, _rewardTemplate, _rewards, _energies,
           _boosters, _animationDuration)
    OPERATIONS(Close)
};

}
