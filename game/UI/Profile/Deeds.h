#pragma once

#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/BattleTower/BattleTowerSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::profile {

/// What the player has come to: his strongest heroes, his best rank, what he has won, felled and achieved, his tower
/// and his place among all.
class Deeds : public Component {
public:
    void Show();

private:
    void ShowHeroes();
    int counted(achievements::AchievementGroup deed) const;    ///< 0: more than is known
    int achieved() const;

    Asset<ProfileSubsystem> _profileSubsystem;
    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<battletower::BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<appearances::BattleTowerRanksConfig> _towerConfig;
    Ref<Text> _bestRank, _place, _victories, _matches, _felled, _achieved, _tower, _towerPlace;
    Ref<Image> _bestRankImage, _towerImage;
    LocalizedString _winsText, _matchesText;    // who has won nothing yet reads how much he has played
    Ref<SceneObject> _hall;
    std::vector<Ref<cards::HeroDisplayController>> _heroes;
    FIELDS(_profileSubsystem, _achievementsSubsystem, _battleTowerSubsystem, _heroesSubsystem, _armorySubsystem,
           _ranksConfig, _towerConfig, _bestRankImage, _towerImage, _bestRank, _place, _victories, _matches, _felled,
           _achieved, _tower, _towerPlace, _winsText, _matchesText, _hall, _heroes)
};

}
