/*
 * Describes achievements: their categories, the kinds of deeds they count, and one step of such a
 * kind with its texts, rewards and state. The state isn't stored as such but worked out from
 * progress, maxRequired and the two dates. A step is first open, then claimable once progress
 * reaches the threshold, and completed only after its reward has been claimed.
 */
#pragma once

#include "protocol/Rewards.h"

namespace tindlewick::achievements {

// Members without a number count on from the one before, so a new one in the middle shifts the
// values of all that follow.
ENUM(AchievementCategory, std::int32_t, Gameplay = 0, Progress, Collection, GettingStarted, Heroes, Secrets)
/// The kinds; a claim sends the member's name.
ENUM(AchievementGroup, std::int32_t,
     None = 0, MatchesPlayed, MatchesWon, RankedMatchesPlayed, RankedMatchesWon, BattleTowerMatchesPlayed,
     BattleTowerMatchesWon, DominationPointDamage, PawnsKilled, PawnsKilledKnight, PawnsKilledArcher, PawnsKilledMage,
     PawnsKilledCleric, UseSkill, UseSkillKnight, UseSkillArcher, UseSkillMage, UseSkillCleric, CleanseDebuffs,
     PawnsKilledAttack, PawnsKilledSkills, PawnsHealed, MatchWinPawnsKilled, ReachRank, ReachBattleTowerRank,
     ReachAncientPower, PlayOnDays, AccountAge, ReachVipLevel, CompleteSeasonPassFree, CompleteSeasonPassPremium,
     CompleteSeasonPassLevels, CompleteSeasonPassQuestsDaily, CompleteSeasonPassQuestsWeekly,
     CompleteSeasonPassQuestsAllDaily, CompleteSeasonPassQuestsAllWeekly, ItemTypeCollection, ItemCollection,
     SoulboundTypeCollection, SoulboundCollection, MergeItemLevel2Uncommon, MergeItemLevel2Rare, MergeItemLevel2Epic,
     MergeItemLevel2Legendary, MergeItemLevel3Uncommon, MergeItemLevel3Rare, MergeItemLevel3Epic,
     MergeItemLevel3Legendary, MergeItemLevel4Uncommon, MergeItemLevel4Rare, MergeItemLevel4Epic,
     MergeItemLevel4Legendary, MergeItemLevel5Uncommon, MergeItemLevel5Rare, MergeItemLevel5Epic,
     MergeItemLevel5Legendary, GemCollection, GemTypeCollection, OpenChests, SellItems, SellItemRevenue,
     SpendMarketplace, PetCollection, PetTypeCollection, PetTypeDozCollection, PetTypeZazeCollection,
     PetTypeZuverRedCollection, PetTypeZuverBlueCollection, PetTypeZuverGreenCollection, PetTypeZuverBlackCollection,
     PetTypeZuverWhiteCollection, PetTypeRovizUncommon1Collection, PetTypeRovizUncommon2Collection,
     PetTypeRovizUncommon3Collection, PetTypeRovizUncommon4Collection, BeginnerTrialMatches, EquipItem,
     CompleteTutorial, SpendRunestones, LevelUpHero, ReachLevelKnight, ReachLevelArcher, ReachLevelMage,
     ReachLevelCleric, RecycleHero, EquipGoldRarityHero, EquipGoldHero, EquipNftHero, GetLucky, ReceiveLootdrop,
     TrippleStatusEffect, TrippleFriendlyFire, WinMatchOneClass, WinMatchTwoClass, WinMatchThreeClass,
     WinMatchFourClass, ChangeUsername, ClaimLoginRewards, WinWithoutDP, FullLevelArmy, RenameHero,
     WinWithoutUnitLoss, WinWithOneUnitLeft, WinWithLessHp, LandConsecutiveCrits, WinWithMaxHp, HealEnemy,
     WinWithCommanderHitsOnly, FullNftArmy, ClaimZelt, PremiumSeasonpass)

/// One step of a kind.
struct Achievement {
    std::string id;
    AchievementGroup type{};
    AchievementCategory category{};
    std::string descriptionId, hiddenDescriptionId, titleId, hiddenTitleId;
    // With both at their default of 0 a step counts as claimable, since 0 >= 0.
    std::int32_t progress = 0, maxRequired = 0;
    std::vector<wire::RewardDefinition> rewards;
    float completionPercentage = 0;                             ///< the share of players who reached it
    // Absent, not 0, until it happens: the methods below test for presence and don't look at the
    // time.
    std::optional<std::int64_t> completionDate, claimedDate;    ///< milliseconds since 1970
    std::int32_t step = 0, maxInGroup = 0;                      ///< its place in its kind, known once all are there
    // Leaves out step and maxInGroup, which therefore have to be filled in separately. The
    // threshold has another name here than in the code.
    FIELDS(id, type, category, descriptionId, hiddenDescriptionId, titleId, hiddenTitleId, progress,
           (maxRequired, as("threshold")), rewards, completionPercentage, completionDate, claimedDate)

    bool isClaimed() const { return claimedDate.has_value(); }
    // Goes by progress alone and doesn't ask for completionDate.
    bool isClaimable() const { return !isClaimed() && progress >= maxRequired; }
    // Needs both dates, so a step that is reached but unclaimed isn't completed yet.
    bool isCompleted() const { return completionDate && claimedDate; }
    float progressPercent() const {
        // Unclaimed progress beyond the threshold stays at 100: 12 of 10 is claimable. Below it
        // the ratio counts, so 3 of 12 gives 25. The test for maxRequired < 1 also keeps the
        // division from a zero.
        return isClaimable() || maxRequired < 1 ? 100 : float(progress) / float(maxRequired) * 100;
    }
};

}
