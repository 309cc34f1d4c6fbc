#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Kit/Standing/RanksConfig.h"

namespace tindlewick::mainmenu {

/// One of the ranks among which an opponent is looked for.
class SearchIntervalRank : public Component {
public:
    void Init(wire::Rank rank);
    wire::Rank rank() const { return _rank; }

private:
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<Image> _image;
    Ref<Text> _step;    // the tiers share a sign
    FIELDS(_ranksConfig, _image, _step)
    wire::Rank _rank = wire::Rank::None;
};

/// All of them in a row. It begins with the player's own and grows to both sides as the search does.
class IntervalRankController : public Component {
public:
    void ClearRanks();
    void AddRanks(wire::Rank leftRank, wire::Rank rightRank);    ///< None: nobody on that side
    void AddAdjacentRanks();

private:
    void Created() override;
    void Enabled() override;
    void HandleSearchBroadening();

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<SceneObject> _intervalRankPrefab;
    float _rankSpacing = 0, _moveDuration = 0.5f;
    FIELDS(_matchSubsystem, _profileSubsystem, _intervalRankPrefab, _rankSpacing, _moveDuration)
    std::vector<Ref<SearchIntervalRank>> _spawnedRanks;    // from the left
};

}
