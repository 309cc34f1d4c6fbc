#pragma once

#include "game/UI/BattleTower/Ranks.h"

namespace tindlewick::battletower {

/// The best hundred. The first three have places of their own.
class BattleTowerLeaderboardController : public Component {
public:
    Task<> Init();

private:
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Ref<SceneObject> _leaderboardEntryContainer, _contentContainer, _loadingContainer;
    std::vector<Ref<BattleTowerPlayer>> _polePositions;    // by their step
    Asset<SceneObject> _leaderboardEntryPrefab;
    FIELDS(_battleTowerSubsystem, _leaderboardEntryContainer, _contentContainer, _loadingContainer, _polePositions,
           _leaderboardEntryPrefab)
    std::vector<Ref<BattleTowerPlayer>> _rows;
    Latest _loading;
};

/// What one step of a rank earns.
class BattleTowerBracketEntry : public Component {
public:
    void Init(BattleTowerRank rank, const wire::BattleTowerBracket& bracket, bool isOwn);

private:
    Ref<BattleTowerStats> _battleTowerStats;
    Ref<Text> _bracketRewardLimitText;
    Ref<SceneObject> _own;
    FIELDS(_battleTowerStats, _bracketRewardLimitText, _own)
};

class BattleTowerRewardsController : public Component {
public:
    void Init();

private:
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<SceneObject> _rewardEntryContainer;
    Asset<SceneObject> _bracketEntryPrefab;
    FIELDS(_battleTowerSubsystem, _configSubsystem, _rewardEntryContainer, _bracketEntryPrefab)
    std::vector<Ref<BattleTowerBracketEntry>> _rows;
};

struct BattleTowerResultAppearance {
    LocalizedString WinResultString, LoseResultString, DrawResultString;
    FIELDS(WinResultString, LoseResultString, DrawResultString)
};

/// How a battle ended, as its player sees it.
class BattleTowerBattleResult : public Component {
public:
    void Init(const BattleTowerHistoryEntry& entry);

private:
    Ref<Text> _resultString;
    Map<wire::BattleTowerType, BattleTowerResultAppearance> _resultAppearances;
    Map<wire::MatchResultType, Color> _matchResultColors;
    FIELDS(_resultString, _resultAppearances, _matchResultColors)
};

class BattleTowerHistoryEntryController : public Component {
public:
    void Init(const BattleTowerHistoryEntry& entry);

private:
    Ref<Text> _playerName, _timestamp;
    Ref<BattleTowerRankController> _battleTowerRankController;
    Ref<BattleTowerBattleResult> _battleTowerBattleResult;
    Ref<BattleTowerPortrait> _portrait;
    FIELDS(_playerName, _timestamp, _battleTowerRankController, _battleTowerBattleResult, _portrait)
};

/// The last battles, attacks and defences.
class BattleTowerHistoryController : public Component {
public:
    Task<> Init();

private:
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Ref<SceneObject> _historyEntryContainer, _empty;
    Asset<SceneObject> _historyEntryPrefab;
    FIELDS(_battleTowerSubsystem, _historyEntryContainer, _empty, _historyEntryPrefab)
    std::vector<Ref<BattleTowerHistoryEntryController>> _rows;
    Latest _loading;
};

}
