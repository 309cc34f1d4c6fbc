/*
 * Shows each invited friend as a row with his name, his rank and a bar with milestones.
 * RefereeListController sorts the friends and hands them to the pooled grid, which fills rows
 * through setData and so through Init. Each Init builds the milestones anew and then asks the
 * server for the name. Bar and milestones share one scale, from 0 to Grandmaster.
 */
#include "game/UI/Greetings/Referees.h"

#include "engine/base/Enums.h"

namespace tindlewick::greetings {

COMPONENT(RefRankMilestoneController, Component)
COMPONENT(RefWithRankController, Component)
COMPONENT(RefereeListController::Grid, kit::PooledScrollRectController)
COMPONENT(RefereeListController, RefereeListController::Grid)

using wire::Rank;

void RefRankMilestoneController::Init(vec2 anchoredPosition, Rank rank, bool completed) {
    find<Rect>()->setAt(anchoredPosition);
    // Without an appearance the image keeps its sprite. The reduced image is preferred where there
    // is one.
    if (auto appearance = _ranksConfig->GetAppearance(rank))
        _rankImage->setSprite(appearance->imageReduced ? appearance->imageReduced : appearance->image);
    _rankImage->setColor(completed ? _reachedColor : _aheadColor);
    auto* rewards = _configSubsystem->server().rankRefRewards.find(rank);
    // A rank may be missing from the rewards or have an empty list; either way chest and amount
    // are hidden, and front() isn't touched.
    const bool isRewarded = rewards && !rewards->empty();
    SetActiveSafe(_openRewardImage, isRewarded && completed);
    SetActiveSafe(_closedRewardImage, isRewarded && !completed);
    SetActiveSafe(&_rewardAmountText->object(), isRewarded);
    if (isRewarded) _rewardAmountText->setText(fmt::format("{}x", rewards->front().amount));
}

// A row is used for one friend after the other: what is asked for an earlier one comes too late.
Task<> RefWithRankController::Init(Referee ref) {
    co_await scope.join();
    co_await _asking.newest();
    _ref = ref;
    // Stands there until the answer comes, so that a reused row doesn't show the name of the
    // friend before.
    _usernameText->setText("…");
    auto appearance = _ranksConfig->GetAppearance(ref.rank);
    _rankText->setText(appearance ? appearance->name.GetValue() : "");
    InstantiateRankMilestones(ref.rank);
    auto friends = co_await _profileSubsystem->GetProfile(ref.referee);
    _usernameText->setText(friends.userName);
}

void RefWithRankController::InstantiateRankMilestones(Rank current) {
    // The map is emptied first, so it holds no milestone that is being destroyed.
    for (auto& [rank, milestone] : std::exchange(_milestones, {}))
        if (milestone) Destroy(&milestone->object());
    // A rank below zero counts as an empty bar.
    _slider->setValue(std::max(0.f, float(current)) / float(Rank::Grandmaster));
    for (auto rank : wire::Completed(Rank::Grandmaster)) {
        auto* milestone = Instantiate<RefRankMilestoneController>(*_rankMilestonePrefab, &_slider->object());
        milestone->object().setName(fmt::format("Milestone {}", nameOf(rank)));
        milestone->Init(ComputeRelativeSliderValueOffsetFor(rank), rank, rank <= current);
        _milestones.set(rank, milestone);
    }
}

vec2 RefWithRankController::ComputeRelativeSliderValueOffsetFor(Rank rank) const {
    // Measured from the middle of the bar: at a width of 400, a quarter of the way gives (0.25 -
    // 0.5) * 400 = -100, and Grandmaster gives 200. The width is read once, so a later change of
    // size doesn't move the milestones.
    return {_slider->find<Rect>()->width() * (float(rank) / float(Rank::Grandmaster) - 0.5f), 0};
}

Task<> RefereeListController::Start() {
    std::vector<Referee> referees;
    for (auto& one : _profileSubsystem->profile().referees) referees.push_back({one});
    // Highest rank first; friends of equal rank keep the order they have in the profile.
    std::ranges::stable_sort(referees, std::greater(), &Referee::rank);
    Initialize(std::move(referees));
    return {};
}

}
