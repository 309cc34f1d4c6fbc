#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Text.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/PooledGridController.h"
#include "game/Kit/Standing/RanksConfig.h"

// How far the friends have come whom the player brought, and the chests that he gets for it.
namespace tindlewick::greetings {

/// One rank on a friend's way. Where it brings chests, one lies there: open once he has reached it.
class RefRankMilestoneController : public Component {
public:
    void Init(vec2 anchoredPosition, wire::Rank rank, bool completed);

private:
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Image> _rankImage;
    Ref<SceneObject> _closedRewardImage, _openRewardImage;
    Ref<Text> _rewardAmountText;
    Color _reachedColor, _aheadColor;
    FIELDS(_ranksConfig, _configSubsystem, _rankImage, _closedRewardImage, _openRewardImage, _rewardAmountText,
           _reachedColor, _aheadColor)
};

struct Referee : wire::RefWithRank {
    friend bool operator==(const Referee& a, const Referee& b) { return a.referee == b.referee && a.rank == b.rank; }
};

/// One friend: his name, which the server is asked for, and all ranks in a row.
class RefWithRankController : public kit::PooledElement<Referee> {
public:
    Task<> Init(Referee ref);
    const Referee& data() const override { return _ref; }
    void setData(const Referee& ref) override { Init(ref).forget(); }

private:
    void InstantiateRankMilestones(wire::Rank current);
    vec2 ComputeRelativeSliderValueOffsetFor(wire::Rank rank) const;

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<Text> _usernameText, _rankText;
    Ref<Bar> _slider;
    Asset<SceneObject> _rankMilestonePrefab;
    FIELDS(_profileSubsystem, _ranksConfig, _usernameText, _rankText, _slider, _rankMilestonePrefab)

    Referee _ref;
    Map<wire::Rank, Ref<RefRankMilestoneController>> _milestones;
    Latest _asking;
};

/// All of them, who has come farthest first.
class RefereeListController : public kit::PooledGridController<Referee, RefWithRankController> {
    Task<> Start() override;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_profileSubsystem)
};

}
