#pragma once

#include "protocol/SeasonPass.h"

namespace tindlewick::seasons {

/// The track of this season: each level is reached with so much experience, and has a reward for everybody and one for
/// who has bought the pass.
struct SeasonPass {
    std::vector<SeasonPassLevel> levels;    ///< ascending
    int currentXP = 0;
    bool premium = false;

    static SeasonPass From(BackendSeasonPass seasonPass);

    int MaxXP() const { return levels.empty() ? 0 : levels.back().xp; }
    bool Completed() const { return currentXP >= MaxXP(); }
    std::optional<SeasonPassLevel> GetCurrentLevel() const;      ///< on which the player works; at the end the last
    std::optional<SeasonPassLevel> GetClaimableLevel() const;    ///< a reward of the bought pass goes first
    int GetUnlockableLevel() const;                              ///< the number of the next one; -1 without levels
    std::optional<SeasonPassLevel> GetLevel(int level) const;
    bool HasUnclaimedRewards() const { return GetClaimableLevel().has_value(); }

    void AddXP(int xp);
    void UpdateLevels();    ///< what is reached can be claimed
    /// Marks it here, wherever the argument is from, and gives it as it is now. Throws when no level has its number.
    SeasonPassLevelSlot ClaimSlotReward(const SeasonPassLevelSlot& slot);
};

}
