#pragma once

#include "game/Core/Communication/PlayerStore.h"

namespace tindlewick::trial {

/// Rewards for the first matches of a new player, each claimed once. Its place in the list is its index.
class BeginnersTrialSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData();    ///< shows why it failed

    const std::vector<wire::BeginnersTrialReward>& Rewards() const { return _beginnersTrialRewards.rewards; }
    const std::vector<wire::ClaimedBeginnersTrialRewards>& Claimed() const { return _beginnersTrialRewards.claimed; }
    bool HasClaimableRewards() const;
    bool HasClaimableRewardsFor(items::Category category) const;    ///< an item for that slot

    Task<wire::NakamaItem> Claim(int index);    ///< the item that it brought

    Event<> OnLoaded;

    void Setup() override;

private:
    Task<> Read() override;
    void TellLoaded() override { OnLoaded(); }
    void CleanUp() override { _beginnersTrialRewards = {}; }

    wire::GetBeginnersTrialRewardsResponse _beginnersTrialRewards;
};

}
