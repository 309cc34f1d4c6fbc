#pragma once

#include "game/UI/MatchResult/MatchResultContent.h"

namespace tindlewick::results {

/// What a rank brings: its emblem, how strong armies are, the coins of a victory, and the chests at a season's end.
class RankUpController : public Component {
public:
    void Setup(wire::Rank rank);

private:
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Image> _rankImage;
    Ref<Text> _rankName, _ancientPowerText, _tokenMultiplierText, _seasonRewardText;
    Ref<SceneObject> _seasonRewardsContainer, _noSeasonRewardsContainer;
    FIELDS(_ranksConfig, _configSubsystem, _rankImage, _rankName, _ancientPowerText, _tokenMultiplierText,
           _seasonRewardText, _seasonRewardsContainer, _noSeasonRewardsContainer)
};

/// Only for who has just reached a new rank.
class MatchResultRankedRankUp : public MatchResultContent {
public:
    void Init(const wire::MatchResultResponse& response) override;
    bool IsNecessary() const override { return MatchResultContent::IsNecessary() && _matchSubsystem->didRankUp; }
    bool canBeLeftOut() const override { return false; }

private:
    Task<> Play() override;
    bool leavesByTap() const override { return true; }
    Ref<RankUpController> _rankUpController;
    Ref<kit::PulseAnimator> _pulseAnimator;
    FIELDS(_rankUpController, _pulseAnimator)
};

}
