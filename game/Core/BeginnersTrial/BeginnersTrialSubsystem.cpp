/*
 * Keeps the list of trial rewards as the server last told it and claims single ones. Read replaces
 * the list, and the questions about claimable rewards look at that copy alone. Claim doesn't alter
 * it but has it read anew.
 */
#include "game/Core/BeginnersTrial/BeginnersTrialSubsystem.h"

#include "engine/base/Collections.h"
#include "engine/base/Json.h"
#include "protocol/RewardData.h"

namespace tindlewick::trial {

DATA_ASSET(BeginnersTrialSubsystem, communication::PlayerStore)

using wire::RewardClaimState;

void BeginnersTrialSubsystem::Setup() {
    PlayerStore::Setup();
    Follow(wire::RewardSourceType::BeginnersTrial);
}

Task<> BeginnersTrialSubsystem::Read() {
    const int asked = _answers.ask();
    auto answer = co_await rpc().GetBeginnersTrialRewards();
    // An answer overtaken by a later question must not replace newer rewards.
    if (_answers.isNews(asked)) _beginnersTrialRewards = std::move(answer);
}

Task<> BeginnersTrialSubsystem::LoadData() {
    co_await _signedIn.join();
    try {
        co_await Refresh();
    } catch (const std::exception&) { ShowFailure(std::current_exception()); }
}

bool BeginnersTrialSubsystem::HasClaimableRewards() const {
    return Contains(Rewards(), RewardClaimState::Claimable, &wire::BeginnersTrialReward::state);
}

bool BeginnersTrialSubsystem::HasClaimableRewardsFor(items::Category category) const {
    return std::ranges::any_of(Rewards(), [&](auto& it) {
        auto& data = it.reward.rewardData;
        // The order matters: a reward without data is ruled out before its JSON is parsed.
        return it.state == RewardClaimState::Claimable && !data.empty()
               && fromJson<rewards::VirtualItemRewardData>(data).slot == category;
    });
}

Task<wire::NakamaItem> BeginnersTrialSubsystem::Claim(int index) {
    co_await _signedIn.join();
    auto working = _working.take();
    wire::ClaimRewardsResponse response;
    try {
        response = co_await rpc().ClaimBeginnersTrialRewards(index);
    } catch (const std::exception&) {
        // The claim may have been carried out although its answer was lost, so the list is brought
        // up to date here too. Unlike LoadData, this passes the failure on to the caller.
        KeepUpAfter(std::current_exception());
        throw;
    }
    // Comes before the check, so that the list is renewed even when the response holds no item.
    KeepUp().forget();
    if (response.nonNfts.empty()) throw std::runtime_error(fmt::format("reward {} of the trial was no item", index));
    co_return response.nonNfts.front();
}

}
