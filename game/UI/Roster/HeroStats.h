#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Heroes/HeroLevelController.h"
#include "game/Kit/Items/Attributes.h"
#include "game/Kit/Items/DustController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/UI/Roster/HeroSkills.h"

namespace tindlewick::roster {

using heroes::LevelUpCost;

ENUM(CostType, std::int32_t, ZELT = 0, PremiumCurrency, Runestones, Dust)

/// One kind of payment for a breakthrough: what the player has, and what it takes.
class BreakthroughCosts : public Component {
public:
    // Each shows itself, and tells whether the player can pay it.
    bool InitZELT(const LevelUpCost& cost);
    bool InitPremiumCurrency(const LevelUpCost& cost);
    bool InitRuneStones(const LevelUpCost& cost);
    bool InitDust(const LevelUpCost& cost);    ///< of the first rarity that it takes

private:
    bool show(std::string has, std::string costs, bool isEnough);
    bool show(int has, int costs);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Image> _icon;
    Ref<Text> _amountText, _costText;
    FIELDS(_configSubsystem, _profileSubsystem, _itemSubsystem, _itemsConfig, _icon, _amountText, _costText)
};

using CostWidgets = Map<CostType, Ref<BreakthroughCosts>>;
bool ShowCosts(const CostWidgets& widgets, const LevelUpCost& cost);    ///< whether the player can pay them all

/// One of a hero's numbers: what it is in a match, and what his next level adds.
class HeroNumber : public Component {
public:
    struct Values {
        items::AttributeSet inMatch, next;
        bool hasNextLevel = false;
    };
    void Show(const Values& values);

private:
    Maybe<Text> _inMatch, _gain;
    bool _isReward = false;    // a reward is there only where there is one
    FIELDS(_inMatch, _gain, _isReward)
};

/// Tells beside a hero's own numbers what he is worth in a match, with all that he wears there, and what his next level
/// adds. Where that takes more than experience, it tells the price before it is due.
class NextLevelController : public Component {
public:
    void Init(const Hero& hero);

private:
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<Text> _level, _rewardLevel, _costLevel;    // {level}
    Ref<Text> _meaning;                            // of the numbers
    LocalizedString _complete, _limited;           // the second where his rank counts items only up to {level}
    Ref<SceneObject> _rewards, _costs;
    CostWidgets _breakthroughCosts;
    FIELDS(_armorySubsystem, _itemSubsystem, _level, _rewardLevel, _costLevel, _meaning, _complete, _limited, _rewards,
           _costs, _breakthroughCosts)
};

/// What the next level brings where it has a price, and that price.
class HeroBreakthroughController : public Component {
public:
    void Init(const Hero& hero, const LevelUpCost& breakthroughCost);
    void Show();
    void Hide();
    loading::Loadable& breakthroughButton() const { return *_breakthroughButton; }

private:
    Ref<Text> _currentLevelText, _breakthroughLevelText, _oldAPText, _newAPText;
    Ref<items::ItemAttributesController> _oldAttributes, _attributeController;
    Ref<SceneObject> _skills;
    Ref<cards::HeroSkillDisplay> _lockedSkill, _unlockedSkill;
    Ref<Rect> _contentContainer;
    Ref<OpacityGroup> _backgroundCanvas;
    CostWidgets _breakthroughCosts;
    Ref<loading::Loadable> _breakthroughButton;
    kit::AnimationSettings _animationSettings{.duration = 0.25f, .easing = Ease::OutCubic};
    FIELDS(_currentLevelText, _breakthroughLevelText, _oldAPText, _newAPText, _oldAttributes, _attributeController,
           _skills, _lockedSkill, _unlockedSkill, _contentContainer, _backgroundCanvas, _breakthroughCosts,
           _breakthroughButton, _animationSettings)
    OPERATIONS(Hide)
};

/// How strong a hero is, and the three ways to make him stronger: runestones fill his level, a full level leads to the
/// next, and some levels have a price.
class HeroStatsDetailController : public Component {
public:
    void Init(std::shared_ptr<Hero> hero);
    void HandleState();
    int GetRuneStoneMaxAmount() const;      ///< that fill the level
    int GetRuneStoneSpendAmount() const;    ///< that are taken at once

    Task<> ApplyRunestone();
    Task<> LevelUpHero();
    void OpenBreakthrough();
    Task<> BreakthroughHero();
    Event<SkillTab> OnSkillClicked;

private:
    void Created() override;
    void Enabled() override;
    static Task<> Explain(Ref<items::AttributeController> row);
    bool isShown(const Hero& hero) const { return _hero && _hero->id == hero.id; }
    void showRunestones();
    void showAttributes(int sinceLevel);
    void HandleHeroLevelUp(std::shared_ptr<Hero> hero);
    void HandleBreakthrough(std::shared_ptr<Hero> hero);
    void CelebrateSkill(const Hero& hero) const;

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<HeroBreakthroughController> _heroBreakthroughController;
    Ref<NextLevelController> _nextLevel;
    Ref<items::ItemAttributesController> _attributeController;
    Ref<cards::HeroLevelController> _heroLevelController;
    Ref<Text> _apText, _apGain, _priceText;
    std::vector<Ref<cards::HeroSkillDisplay>> _skills;
    Ref<Toggle> _showAll;    // every number in a table, in place of those that matter
    Ref<SceneObject> _strengths;
    std::vector<Ref<SceneObject>> _shortly, _fully;    // what is seen without it, and with it
    Ref<loading::Loadable> _applyRunestoneLoadable, _levelUpLoadable;
    Ref<SceneObject> _maxLevelContainer, _breakthroughContainer, _consumeContainer, _levelUpContainer,
        _levelingContainer;
    Ref<Text> _breakthroughText;    // names the level as {level}
    Event<> _onFed, _onLevelUp;     // for what is heard
    FIELDS(_profileSubsystem, _configSubsystem, _heroesSubsystem, _eventHub, _heroBreakthroughController, _nextLevel,
           _attributeController, _heroLevelController, _apText, _apGain, _priceText, _skills, _showAll, _strengths,
           _shortly, _fully, _applyRunestoneLoadable, _levelUpLoadable, _maxLevelContainer, _breakthroughContainer,
           _consumeContainer, _levelUpContainer, _levelingContainer, _breakthroughText, _onFed, _onLevelUp)
    OPERATIONS(ApplyRunestone, LevelUpHero, OpenBreakthrough, BreakthroughHero)

    std::shared_ptr<Hero> _hero;
    int _shownLevel = 0;    // whose numbers are read
};

}
