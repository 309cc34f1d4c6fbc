#pragma once

#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Quests/QuestSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Standing/RanksConfig.h"
#include "game/UI/Armory/Training.h"

// What the player can reach next, said where he reaches it.
namespace tindlewick::mainmenu {

ENUM(NextStep, std::int32_t, Lessons = 0, Star, Power, Summit, Chest, Things, Heroes, Gifts)

struct NextStepText {
    LocalizedString goal, way;
    Sprite icon;
    bool leads = false;    // a press goes there, or does it
    FIELDS(goal, way, icon, leads)
};

/// Above the great button, one thing at a time: what makes the army stronger at once, by a press; else what the next
/// victory brings. A star, and how many of them make the next rank; or what keeps the star away.
class NextStarController : public Component {
public:
    NextStep Step() const;
    void Init();
    Task<> Go();

private:
    void Created() override;
    Task<> Start() override;
    const wire::RankingInformation* informationOf(wire::Rank rank) const;
    std::vector<armory::Fitting> fittings() const;    ///< for empty places
    Task<> PutOn();
    Task<> TakeGifts();    ///< all that the journal has for him

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Asset<quests::QuestSubsystem> _questSubsystem;
    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Ref<Text> _goal, _way;    // they name {amount}, {rank} and {hero}
    Ref<Image> _icon;
    Ref<SceneObject> _arrow;
    Ref<armory::HeroTraining> _training;
    Map<NextStep, NextStepText> _texts;
    FIELDS(_armorySubsystem, _configSubsystem, _profileSubsystem, _eventHub, _ranksConfig, _itemSubsystem,
           _heroesSubsystem, _rewardsSubsystem, _questSubsystem, _achievementsSubsystem, _goal, _way, _icon, _arrow,
           _training, _texts)
    OPERATIONS(Go)
    Busy _going;
};

/// On the way to the journal: that rewards wait there or, once all are claimed, what tomorrow's visit brings.
class TomorrowController : public Component {
public:
    void Init();

private:
    Task<> Start() override;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Ref<items::RewardController> _reward;
    Ref<SceneObject> _waiting, _tomorrow;
    FIELDS(_rewardsSubsystem, _reward, _waiting, _tomorrow)
};

/// Shows its object while a hero can take his next level for nothing.
class HeroReadyBadge : public Component {
public:
    void Init();

private:
    Task<> Start() override;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<SceneObject> _badge;
    FIELDS(_heroesSubsystem, _eventHub, _badge)
};

}
