#pragma once

#include "engine/widgets/ScrollView.h"
#include "game/UI/BattleTower/Ranks.h"

namespace tindlewick::battletower {

/// The best hundred. The first three have places of their own, and whoever opens it sees where he stands.
class BattleTowerLeaderboardController : public Component {
public:
    Task<> Init();

private:
    void Enabled() override { _isOpening = true; }

    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Ref<SceneObject> _leaderboardEntryContainer, _contentContainer, _loadingContainer;
    std::vector<Ref<BattleTowerPlayer>> _polePositions;    // by their step
    Asset<SceneObject> _leaderboardEntryPrefab;
    FIELDS(_battleTowerSubsystem, _leaderboardEntryContainer, _contentContainer, _loadingContainer, _polePositions,
           _leaderboardEntryPrefab)
    std::vector<Ref<BattleTowerPlayer>> _rows;
    Latest _loading;
    bool _isOpening = true;
};

/// What one step of a rank earns.
class BattleTowerBracketEntry : public Component {
public:
    void Init(BattleTowerRank rank, const wire::BattleTowerBracket& bracket, bool isOwn);

private:
    Ref<BattleTowerStats> _battleTowerStats;
    Ref<Text> _bracketRewardLimitText;
    Ref<SceneObject> _own, _ownLabel;
    FIELDS(_battleTowerStats, _bracketRewardLimitText, _own, _ownLabel)
};

class BattleTowerRewardsController : public Component {
public:
    void Init();

private:
    void Enabled() override { _isOpening = true; }

    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<SceneObject> _rewardEntryContainer;
    Asset<SceneObject> _bracketEntryPrefab;
    FIELDS(_battleTowerSubsystem, _configSubsystem, _rewardEntryContainer, _bracketEntryPrefab)
    std::vector<Ref<BattleTowerBracketEntry>> _rows;
    bool _isOpening = true;
};

struct BattleTowerResultAppearance {
    LocalizedString WinResultString, LoseResultString, DrawResultString;
    Sprite WinImage, LoseImage, DrawImage;
    FIELDS(WinResultString, LoseResultString, DrawResultString, WinImage, LoseImage, DrawImage)
};

/// How a battle ended, as its player sees it.
class BattleTowerBattleResult : public Component {
public:
    void Init(const BattleTowerHistoryEntry& entry);

private:
    Ref<Image> _resultImage;
    Maybe<Text> _resultString;
    Map<wire::BattleTowerType, BattleTowerResultAppearance> _resultAppearances;
    Map<wire::MatchResultType, Color> _matchResultColors;
    FIELDS(_resultImage, _resultString, _resultAppearances, _matchResultColors)
};

/// A battle: against whom, and how it ended; in the history also when, and on which floor.
class BattleTowerHistoryEntryController : public Component {
public:
    void Init(const BattleTowerHistoryEntry& entry);

private:
    Maybe<Text> _playerName, _timestamp;
    Maybe<BattleTowerRankController> _battleTowerRankController;
    Ref<BattleTowerBattleResult> _battleTowerBattleResult;
    Maybe<BattleTowerPortrait> _portrait;
    FIELDS(_playerName, _timestamp, _battleTowerRankController, _battleTowerBattleResult, _portrait)
};
using BattleRows = std::vector<Ref<BattleTowerHistoryEntryController>>;

/// The last battles, attacks and defences.
class BattleTowerHistoryController : public Component {
public:
    Task<> Init();

private:
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Ref<SceneObject> _historyEntryContainer, _empty;
    Asset<SceneObject> _historyEntryPrefab;
    FIELDS(_battleTowerSubsystem, _historyEntryContainer, _empty, _historyEntryPrefab)
    BattleRows _rows;
    Latest _loading;
};

/// The latest battles, in sight of whoever looks for the next one. A press shows them all.
class BattleTowerRecentBattlesController : public Component {
public:
    void Init();
    Task<> ShowHistory();

private:
    Task<> Start() override;
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Ref<SceneObject> _recentBattlesContainer;
    Asset<SceneObject> _recentBattlesPrefab;
    FIELDS(_battleTowerSubsystem, _recentBattlesContainer, _recentBattlesPrefab)
    OPERATIONS(ShowHistory)
    BattleRows _rows;
    Busy _showing;
};

}
