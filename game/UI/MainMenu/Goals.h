#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Standing/RanksConfig.h"

// What the player can reach next, said where he reaches it.
namespace tindlewick::mainmenu {

ENUM(NextStep, std::int32_t, Lessons = 0, Star, Power, Summit)

struct NextStepText {
    LocalizedString goal, way;
    FIELDS(goal, way)
};

/// Above the great button: what the next victory brings. A star, and how many of them make the next rank; or what keeps
/// the star away.
class NextStarController : public Component {
public:
    NextStep Step() const;
    void Init();

private:
    void Created() override;
    const wire::RankingInformation* informationOf(wire::Rank rank) const;

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<Text> _goal, _way;    // they name {amount} and {rank}
    Map<NextStep, NextStepText> _texts;
    FIELDS(_armorySubsystem, _configSubsystem, _profileSubsystem, _eventHub, _ranksConfig, _goal, _way, _texts)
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

bool CanLevelUp(const heroes::Hero& hero);    ///< for nothing: a breakthrough has its price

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
