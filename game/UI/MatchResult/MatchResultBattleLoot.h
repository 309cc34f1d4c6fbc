#pragma once

#include "engine/widgets/Bar.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/UI/MatchResult/CoinReward.h"
#include "game/UI/MatchResult/LootController.h"
#include "game/UI/MatchResult/MatchResultContent.h"

namespace tindlewick::results {

/// The modifiers that shaped a side's rewards, the best first.
std::vector<wire::MatchScoreModifier> RewardModifiers(const wire::MatchScore& score);
float QualityOf(const wire::MatchScore& score);    ///< their product: how well the side fought, 0 to 1

using Boosters = Map<wire::BoosterType, wire::Booster>;

/// Tokens as they are shown: what the match gave, and what a booster added. Only whole per cents count.
struct BoostedTokens {
    BigInteger tokens, bonus;
    static BoostedTokens From(const BigInteger& all, const Boosters& boosters);
};

/// Tokens and experience of the season, and what boosters added to them.
class MatchResultRewardsController : public Component {
public:
    void Load();    ///< until it is known
    void Init(const BigInteger& rewards, int seasonPassXp, const Boosters& boosters);
    Tween CountUp(float seconds);    ///< from nothing to what it is

private:
    void show(float share);
    Ref<SceneObject> _rewardsContainer, _coins, _loadingContainer, _zeltBonus, _xpBonus;
    Ref<standing::TokenText> _rewardText, _zeltBonusText, _xpRewards, _xpBonusText;
    FIELDS(_rewardsContainer, _coins, _loadingContainer, _zeltBonus, _xpBonus, _rewardText, _zeltBonusText, _xpRewards,
           _xpBonusText)
    bool _initialized = false;
    BigInteger _tokens;
    int _xp = 0;
    float _counted = 0;    // share of both that is shown
};

/// How well the player fought and what that earned. Tokens are claimed here or left lying for the hub. Without any,
/// what was found is all there is to see: the rest stood on the banner.
class MatchResultBattleLoot : public MatchResultContent {
public:
    void Init(const wire::MatchResultResponse& response) override;
    void HandleMatchResultUpdated(const wire::MatchResultResponse& response) override;
    bool IsNecessary() const override { return MatchResultContent::IsNecessary() && (hasTokens() || _hasLoot); }
    Task<> ClaimGoldRewards();
    void SkipGoldRewards();
    void OpenRewardDetails();    ///< why it is what it is

private:
    void Created() override;
    OpacityGroup* actions() const override { return _actionsCanvas.get(); }
    Task<> Play() override;
    void Leave() override { _lootController->HideInstant(); }
    bool isTutorial() const { return match().type() == match::MatchType::Tutorial; }
    bool hasTokens() const;    ///< or may still get some
    void HandleValueChanged(float value);
    void OfferCoins(const BigInteger& tokens);
    const wire::PlayerMatchResult& own() const;
    Task<> FlyCoins();
    Task<> ShowLoot();

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Bar> _gameQualitySlider;
    Ref<Rect> _questMark;
    Gradient _qualityValueGradient;
    kit::AnimationSettingsFloat _sliderAnimation;
    Ref<SceneObject> _questProgressLockedContainer, _questProgressUnlockedContainer;
    Ref<MatchResultRewardsController> _matchResultRewards;
    Ref<loading::Loadable> _cashGameLoadable;
    Ref<Text> _cashGameCostText, _ticketsLeft;
    Ref<Text> _withTicket, _withoutTicket;    // on their buttons: how many {coins} each brings
    LocalizedString _someCoins;               // in place of the second, if any are left then
    LocalizedString _noTicketText;            // in place of that
    Ref<SceneObject> _tickets;                // what claiming takes
    Ref<LootController> _lootController;
    Ref<OpacityGroup> _panel, _actionsCanvas;
    Ref<SceneObject> _noCashgameActions, _cashgameActions;
    Ref<CoinRewardHandler> _coinRewardHandler, _coinRewardHandlerBooster;
    Ref<CoinRewardReceiver> _coinRewardReceiver;
    Asset<SceneObject> _rewardDetailsPrefab;
    FIELDS(_configSubsystem, _assetsSubsystem, _communicationSubsystem, _profileSubsystem, _gameQualitySlider,
           _questMark, _qualityValueGradient, _sliderAnimation, _questProgressLockedContainer,
           _questProgressUnlockedContainer, _matchResultRewards, _cashGameLoadable, _cashGameCostText, _ticketsLeft,
           _withTicket, _withoutTicket, _someCoins, _noTicketText, _tickets, _lootController, _panel, _actionsCanvas,
           _noCashgameActions, _cashgameActions, _coinRewardHandler, _coinRewardHandlerBooster, _coinRewardReceiver,
           _rewardDetailsPrefab)
    OPERATIONS(ClaimGoldRewards, SkipGoldRewards, OpenRewardDetails)
    wire::MatchResultResponse _response;
    bool _hasLoot = false;
    Busy _claiming;
};

}
