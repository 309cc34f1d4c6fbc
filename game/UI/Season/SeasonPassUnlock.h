#pragma once

#include "engine/widgets/ScrollView.h"
#include "game/Core/Season/SeasonSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Standing/Ranks.h"
#include "game/UI/Shop/Prices.h"

namespace tindlewick::seasons {

/// Shows the season's book on its stage, and what it would bring. Yes: it was bought.
Task<popups::PopupResult> OfferPremiumPass();

/// The way to the premium pass, as long as it wasn't bought.
class SeasonPassUnlockButton : public Component {
public:
    Task<> StartUnlock();

private:
    Task<> Start() override;
    void Refresh();
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<SeasonSubsystem> _seasonSubsystem;
    Ref<SceneObject> _offer, _unlocked;
    Ref<shop::ShopButtonAppearance> _price;
    FIELDS(_purchaseSubsystem, _seasonSubsystem, _offer, _unlocked, _price)
    OPERATIONS(StartUnlock)
    Busy _offering;
};

/// Stands beside the popup of that offer, and ends it when the pass was bought.
class SeasonPassUnlockPopupController : public Component {
public:
    Task<> HandlePurchase();

private:
    void Created() override;
    Task<> Start() override;
    std::vector<wire::RewardDefinition> PremiumRewards() const;

    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<SeasonSubsystem> _seasonSubsystem;
    Ref<items::RewardBox> _rewardBox;
    Ref<shop::ShopButtonAppearance> _price;
    int _mostRewards = 8;
    FIELDS(_purchaseSubsystem, _seasonSubsystem, _rewardBox, _price, _mostRewards)
    OPERATIONS(HandlePurchase)
};

/// What a rank brings at the season's end: chests and gems, or that it brings nothing.
class SeasonPrize : public Component {
public:
    void Init(const wire::SeasonRewards& rewards);

private:
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Image> _chest;
    Ref<Text> _chestAmountText, _gemAmountText;
    Ref<SceneObject> _chestsContainer, _gemsContainer, _noRewardsContainer;
    FIELDS(_itemsConfig, _chest, _chestAmountText, _gemAmountText, _chestsContainer, _gemsContainer,
           _noRewardsContainer)
};

/// What one rank brings: at the season's end, and in each match.
class SeasonRewardController : public Component {
public:
    void Init(wire::Rank rank, const wire::SeasonRewards& rewards);
    wire::Rank Rank() const { return _rank; }
    const wire::SeasonRewards& Value() const { return _value; }
    bool Claimable() const { return _rank < _profileSubsystem->profile().maxRankSeason; }

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<standing::RankIcon> _rankIcon;
    Ref<Text> _rankName, _maxAncientPowerText, _tokenMultiplierText;
    Ref<SeasonPrize> _prize;
    Ref<SceneObject> _highlightedImage;
    FIELDS(_configSubsystem, _ranksConfig, _profileSubsystem, _rankIcon, _rankName, _maxAncientPowerText,
           _tokenMultiplierText, _prize, _highlightedImage)

    wire::Rank _rank = wire::Rank::None;
    wire::SeasonRewards _value;
};

/// The rewards of all ranks, and of the best one that the player had this season.
class SeasonPassRewardsController : public Component {
private:
    Task<> Start() override;
    void Init();
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<standing::CommanderConfig> _commanderConfig;
    Ref<Image> _commander;
    Ref<standing::RankIcon> _rankIcon;
    Ref<SeasonPrize> _prize;
    Ref<SceneObject> _rows;
    Asset<SceneObject> _rowTemplate;
    Ref<ScrollView> _list;
    FIELDS(_profileSubsystem, _configSubsystem, _eventHub, _commanderConfig, _commander, _rankIcon, _prize, _rows,
           _rowTemplate, _list)
    std::vector<Ref<SeasonRewardController>> _rewardControllers;
};

}
