#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/BattleTower/BattleTowerSubsystem.h"
#include "game/Kit/Standing/RanksConfig.h"

namespace tindlewick::battletower {

using wire::BattleTowerRank, wire::CommanderType;

constexpr int floorsOfTower = 3;    ///< of each below the summit

/// "3h 5m"
std::string HoursAndMinutes(std::chrono::milliseconds duration);

/// A rank of the tower: its picture, and its step with or without the rank's name.
class BattleTowerRankController : public Component {
public:
    void Init(BattleTowerRank rank, int subRank, bool showRankName);

private:
    Asset<appearances::BattleTowerRanksConfig> _ranksConfig;
    Ref<Image> _image;
    Maybe<Text> _rankName;
    std::vector<LocalizedString> _floors;    // from the top; else its name is followed by the step
    FIELDS(_ranksConfig, _image, _rankName, _floors)
};

/// What all lists of the tower tell of a place: the army's power, the crystals a day, the rank.
class BattleTowerStats : public Component {
public:
    /// Below 0, earnings and step stay as they are.
    void Init(int playerPower, int playerRewardPerDay, BattleTowerRank rank, int subRank, bool showRankName);

private:
    void ShowFloor(BattleTowerRank rank, int subRank);
    Asset<appearances::BattleTowerRanksConfig> _ranksConfig;
    Maybe<Text> _playerPowerText, _playerRewardPerHourText;
    Maybe<Text> _perDayText;    // the same in a sentence
    Maybe<Text> _floorText;
    std::vector<LocalizedString> _floors;    // from the top, as its steps are counted
    Maybe<Image> _wall;                      // of what that tower is built
    Maybe<BattleTowerRankController> _battleTowerRankController;
    FIELDS(_ranksConfig, _playerPowerText, _playerRewardPerHourText, _perDayText, _floorText, _floors, _wall,
           _battleTowerRankController)
};

/// A commander before his colour.
class BattleTowerPortrait : public Component {
public:
    /// Two opponents with the same one needn't look like twins.
    void Init(CommanderType type, bool isOwn = false, bool isSecond = false);

private:
    Asset<standing::CommanderConfig> _commanderConfig;
    Ref<Image> _commanderImage;
    Maybe<Image> _commanderBackgroundImage;
    Map<CommanderType, Sprite> _others;    // somebody else of that trade
    FIELDS(_commanderConfig, _commanderImage, _commanderBackgroundImage, _others)
};

/// A player of the tower, wherever he is shown: who he is, how strong, and what his place earns.
class BattleTowerPlayer : public Component {
public:
    void Init(const BattleTowerLeaderboardEntry& entry, bool showRankName = false, bool isSecond = false);
    bool isOwn() const { return _isOwn; }    ///< the player himself

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Text> _playerName;
    Maybe<Text> _position;
    Ref<BattleTowerPortrait> _portrait;
    Ref<BattleTowerStats> _battleTowerStats;
    Maybe<SceneObject> _own;
    FIELDS(_configSubsystem, _profileSubsystem, _playerName, _position, _portrait, _battleTowerStats, _own)
    bool _isOwn = false;
};

/// The tower on its tile in the hub: the player's rank, and whether something waits there.
class BattleTowerMiniController : public Component {
public:
    void Init();

private:
    Task<> Start() override;
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<SceneObject> _notificationBadge;
    Ref<BattleTowerRankController> _battleTowerRankController;
    FIELDS(_battleTowerSubsystem, _communicationSubsystem, _notificationBadge, _battleTowerRankController)
};

int TicketsNow(const BattleTowerSubsystem& tower, UtcTime now);    ///< attempts that the player has

}
