/*
 * Works out the player's place on the season track and which rewards can be claimed. Experience is
 * compared with the threshold of each level; UpdateLevels turns that into slot states, which the
 * claim queries read. Lookups return copies, so changing a result doesn't change the pass.
 */
#include "game/Core/Season/SeasonPass.h"

namespace tindlewick::seasons {
namespace {

// UpdateLevels also marks slots without a reward, so the state alone isn't enough.
bool isClaimable(const SeasonPassLevelSlot& slot) {
    return slot.state == SlotState::Claimable && slot.type != wire::RewardType::None;
}
template <class Levels, class Test> std::optional<SeasonPassLevel> firstOf(const Levels& levels, Test test) {
    auto found = std::ranges::find_if(levels, test);
    return found == levels.end() ? std::nullopt : std::optional(*found);
}

}

SeasonPass SeasonPass::From(BackendSeasonPass seasonPass) {
    return {std::move(seasonPass.levels), seasonPass.xp, seasonPass.purchasedPremium};
}

std::optional<SeasonPassLevel> SeasonPass::GetCurrentLevel() const {
    if (levels.empty()) return {};
    // Relies on ascending levels. With thresholds 100 and 250, an experience of 100 gives the
    // second level, as the first is already reached; 250 passes both and gives the last.
    return firstOf(levels, [&](auto& level) { return currentXP < level.xp; }).value_or(levels.back());
}

std::optional<SeasonPassLevel> SeasonPass::GetClaimableLevel() const {
    if (premium)
        if (auto level = firstOf(levels, [](auto& it) { return isClaimable(it.premiumSlot); })) return level;
    return firstOf(levels, [](auto& it) { return isClaimable(it.freeSlot); });
}

int SeasonPass::GetUnlockableLevel() const {
    auto next = GetCurrentLevel();
    return next ? next->level : -1;
}

std::optional<SeasonPassLevel> SeasonPass::GetLevel(int level) const {
    return firstOf(levels, [&](auto& it) { return it.level == level; });
}

void SeasonPass::AddXP(int xp) {
    currentXP += xp;
    UpdateLevels();
}

void SeasonPass::UpdateLevels() {
    // A claimed slot stays claimed, so this can be repeated after every change.
    for (auto& level : levels)
        for (auto* slot : {&level.premiumSlot, &level.freeSlot})
            if (level.xp <= currentXP && slot->state != SlotState::Claimed) slot->state = SlotState::Claimable;
}

SeasonPassLevelSlot SeasonPass::ClaimSlotReward(const SeasonPassLevelSlot& slot) {
    // Only the number and the premium flag of the argument are used, so an outdated copy will do.
    auto level = std::ranges::find(levels, slot.level, &SeasonPassLevel::level);
    if (level == levels.end()) throw std::out_of_range(fmt::format("the season pass has no level {}", slot.level));
    auto& claimed = slot.premium ? level->premiumSlot : level->freeSlot;
    claimed.state = SlotState::Claimed;
    return claimed;
}

}
