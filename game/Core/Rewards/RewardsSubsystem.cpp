/*
 * Keeps the daily login streak and the advertisement rewards, and claims both from the server.
 * Setup connects server events to reloads; Read fetches both answers and replaces the stored
 * state, which the getters then serve as copies. A claim waits for the sign-in, calls the server,
 * loads again and then raises its events, so that listeners find the new state.
 */
#include "game/Core/Rewards/RewardsSubsystem.h"

#include "engine/base/Collections.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::rewards {

DATA_ASSET(RewardsSubsystem, communication::PlayerStore)

using wire::RewardSourceType;

void RewardsSubsystem::Setup() {
    PlayerStore::Setup();
    _listening.on(server().OnRewardsReceived, this, &RewardsSubsystem::HandleRewardsReceived);
    _listening.on(server().OnDayChange, this, &RewardsSubsystem::KeepUp);
    Follow(RewardSourceType::DailyLogin);
    Follow(RewardSourceType::WatchedAd);
}

Task<> RewardsSubsystem::Read() {
    const int asked = _answers.ask();
    auto streak = co_await rpc().GetDailyLoginRewards();
    auto advertisements = co_await rpc().AdGetRewards();
    // Reads can overlap. The check follows both calls, so an outdated pair is dropped whole and
    // the streak and the definitions come from the same read.
    if (!_answers.isNews(asked)) co_return;
    _streak = std::move(streak);
    _adRewardDefinitions = std::move(advertisements.adRewards);
}

void RewardsSubsystem::CleanUp() {
    _streak = {};
    _adRewardDefinitions.clear();
}

Task<> RewardsSubsystem::LoadData(bool withEvent) {
    co_await _signedIn.join();
    try {
        co_await Read();
        // Not reached when Read throws, so listeners hear of successful loads only.
        if (withEvent) OnLoaded();
    } catch (const std::exception&) { ShowFailure(std::current_exception()); }
}

std::vector<DailyLoginReward> RewardsSubsystem::GetDailyLoginRewards() const {
    auto rewards = _streak.dailyLoginRewards;
    // Sorts a copy; the stored streak keeps the server's order.
    stableSort(rewards, [](auto& a, auto& b) { return a.day < b.day; });
    return rewards;
}

bool RewardsSubsystem::IsUnclaimed() const {
    return Contains(_streak.dailyLoginRewards, wire::RewardClaimState::Claimable, &DailyLoginReward::state);
}

std::optional<wire::AdRewardDefinition> RewardsSubsystem::GetAdRewardByType(AdClaimRewardType type) const {
    auto* definition = _adRewardDefinitions.find(type);
    return definition ? std::optional(*definition) : std::nullopt;
}

Task<> RewardsSubsystem::ClaimReward(bool lateSignIn) {
    co_await _signedIn.join();
    auto working = _working.take();
    OnClaimStart();
    // Counts in the streak as it is at each call, so it gives another number once a read has
    // replaced it.
    auto claimed = [this] {
        return std::ranges::count(_streak.dailyLoginRewards, wire::RewardClaimState::Claimed, &DailyLoginReward::state);
    };
    const auto before = claimed();
    std::exception_ptr failure;
    bool isRefused = false;
    try {
        co_await rpc().ClaimDailyLoginRewards(lateSignIn);
        co_await LoadData(true);
    } catch (const wire::RpcException& refusal) {
        failure = std::current_exception();
        // Without an inner exception the server itself has said no, and there is nothing to find
        // out by reading again.
        isRefused = !refusal.inner;
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure && !isRefused) {    // only the answer may be lost: nobody is asked to pay again before it is known
        _answers.ask();
        KeepUp().forget();
        co_await Until([this] { return !_answers.isBehind(); });
    }
    // The streak decides, not the exception: with 2 days claimed before and 3 after the reload,
    // the claim got through and counts as a success although its answer was lost.
    if (failure && claimed() == before) {
        player::playerMessages().ShowErrorMessage(failure);
        OnClaimRewardsFailed();
    } else {
        _profileSubsystem->KeepUp().forget();
        OnDailyLoginRewardsClaimed();
    }
    OnClaimCompleted();
}

Task<wire::ClaimRewardsResponse> RewardsSubsystem::ClaimAdRewards(AdClaimRewardType type) {
    co_await _signedIn.join();
    auto working = _working.take();
    try {
        auto response = co_await rpc().AdClaimReward(type);
        // A failed read is shown in there and doesn't undo the claim: the response is still
        // returned.
        co_await LoadData(false);
        OnAdRewardsClaimed();
        co_return response;
    } catch (const std::exception&) {
        ShowFailure(std::current_exception());
        OnAdRewardsFailed();
    }
    co_return {};
}

}
