#pragma once

#include "game/Core/Communication/Remote/Social.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::ranking {

/// One player in the ranking.
class RankingItemController : public Component {
public:
    void Setup(const net::LeaderboardRecord& record, bool isOwn);
    void SetRank(wire::Rank rank);

private:
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<Text> _rankPositionText, _userNameText, _scoreText;
    Ref<Image> _backgroundImage, _rankImage;
    Sprite _backgroundSpriteHighlighted;
    FIELDS(_ranksConfig, _rankPositionText, _userNameText, _scoreText, _backgroundImage, _rankImage,
           _backgroundSpriteHighlighted)
};

/// Where the player stands: his rank, what it allows and brings, and who is just before and behind him. It opens
/// itself.
class RankingController : public Component {
public:
    /// Five ranks with the player's own in the middle, as far as there are any; the best first.
    static std::vector<net::LeaderboardRecord> BuildPlayerRankItems(std::vector<net::LeaderboardRecord> records,
                                                                    const std::string& userId);

private:
    Task<> Start() override;
    Task<> Init();
    Task<> ShowEstimation();
    Task<> ShowRows();
    void ToggleLoading(bool isLoading);

    Asset<standing::RanksConfig> _ranksConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<standing::RankIcon> _rankController;
    Ref<Text> _rankName, _maxAncientPower, _tokenRewards;
    Ref<SceneObject> _rankingItemsContainer, _loadingContainer, _nobody;
    Asset<SceneObject> _rankingItemPrefab;
    FIELDS(_ranksConfig, _profileSubsystem, _configSubsystem, _communicationSubsystem, _rankController, _rankName,
           _maxAncientPower, _tokenRewards, _rankingItemsContainer, _loadingContainer, _nobody, _rankingItemPrefab)
};

}
