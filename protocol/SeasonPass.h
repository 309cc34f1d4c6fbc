/*
 * Holds the season pass as the server sends it: levels with a free and a premium slot each, both
 * of them rewards with a claim state.
 */
#pragma once

#include "protocol/Rewards.h"

namespace tindlewick::seasons {

ENUM(SlotState, std::int32_t, Default = 0, Claimable, Claimed)

struct SeasonPassLevelSlot : wire::RewardDefinition {
    // Repeated in the slot, so a slot can be handled without its SeasonPassLevel.
    std::int32_t level = 0;
    SlotState state{};
    bool premium = false;
    FIELDS_OF(wire::RewardDefinition, level, state, premium)
};
struct SeasonPassLevel {
    SeasonPassLevelSlot freeSlot, premiumSlot;
    std::int32_t level = 0, xp = 0;    ///< reached with that much in all
    FIELDS(freeSlot, premiumSlot, level, xp)
};
struct BackendSeasonPass {
    std::vector<SeasonPassLevel> levels;    ///< ascending
    std::int32_t xp = 0;
    bool purchasedPremium = false;
    FIELDS(levels, xp, purchasedPremium)
};

}
