/*
 * Holds the player's VIP state as the server last told it and answers questions about levels from
 * that copy. Claims and level-ups don't change the copy themselves: they wait for the sign-in,
 * then have it read anew, and listeners hear of it by event.
 */
#include "game/Core/VIP/VIPSubsystem.h"

#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::vip {

DATA_ASSET(VIPSubsystem, communication::PlayerStore)

void VIPSubsystem::Setup() {
    PlayerStore::Setup();
    _listening.on(server().OnVipXpReceived, this, &VIPSubsystem::HandleVipXpReceived);
    Follow(wire::RewardSourceType::VipSystem);
}

Task<> VIPSubsystem::Read() {
    // The number is taken before the request goes out, so an answer that _answers no longer counts
    // as news is dropped.
    const int asked = _answers.ask();
    auto answer = co_await rpc().GetVipSystem();
    if (_answers.isNews(asked)) _vipSystem = std::move(answer);
}

Task<> VIPSubsystem::LoadData() {
    co_await _signedIn.join();
    try {
        co_await Refresh();
    } catch (const std::exception&) { ShowFailure(std::current_exception()); }
}

std::optional<VipLevel> VIPSubsystem::GetLevel(int level) const {
    auto& levels = Config().levels;
    // Counts on levels in rising order. With 1 to 10, a question for 12 gives level 10, while 0 or
    // a gap gives nothing.
    if (levels.empty() || level >= levels.back().level) return MaxLevel();
    auto found = std::ranges::find(levels, level, &VipLevel::level);
    return found == levels.end() ? std::nullopt : std::optional(*found);
}
std::optional<VipLevel> VIPSubsystem::FirstLevel() const {
    return Config().levels.empty() ? std::nullopt : std::optional(Config().levels.front());
}
std::optional<VipLevel> VIPSubsystem::MaxLevel() const {
    return Config().levels.empty() ? std::nullopt : std::optional(Config().levels.back());
}
bool VIPSubsystem::HasClaimableLevelRewards() const {
    return std::ranges::any_of(Config().levels, [](auto& level) {
        return level.state == wire::RewardClaimState::Claimable && !level.rewards.empty();
    });
}

Task<> VIPSubsystem::ClaimLevelRewards(int level) {
    co_await _signedIn.join();
    auto working = _working.take();
    try {
        co_await rpc().ClaimVipLevelRewards(level);
    } catch (const std::exception&) {
        ShowFailure(std::current_exception());
        co_return;
    }
    co_await LoadData();
}

Task<> VIPSubsystem::FireLevelUp() {
    co_await _signedIn.join();
    co_await LoadData();
    co_await _profileSubsystem->RefreshProfile();    // it names what is unlocked
    OnVipLevelUp();
}

void VIPSubsystem::HandleVipXpReceived(int addedXp) {
    // At the top level's XP neither the message nor the event comes, but KeepUp still runs.
    auto top = MaxLevel();
    if (top && CurrentXP() < top->xp) {
        player::playerMessages().AddVipXP(addedXp);    // before the load: its bar fills from what there was
        OnVipSystemUpdate();
    }
    KeepUp().forget();
}

}
