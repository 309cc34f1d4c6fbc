#pragma once

#include "engine/base/BigInteger.h"
#include "protocol/Attributes.h"

// Characters that a player owns, and the rules of their kinds.
namespace tindlewick::heroes {

using wire::PawnType, wire::SkillType;

ENUM(HeroType, std::int32_t, None = 0, MercenaryKnight, MercenaryArcher, MercenaryMage, MercenaryCleric)
ENUM(Rarity, std::int32_t, Common = 0, Uncommon, Rare, Epic, Legendary)

/// The price of one breakthrough.
struct LevelUpCost {
    BigInteger zelt;
    Map<items::Rarity, std::int32_t> dust;
    std::int32_t premiumCurrency = 0, runestones = 0;
    FIELDS(zelt, dust, premiumCurrency, runestones)
};

struct HeroDefinition {
    HeroType heroType{};
    PawnType class_{};
    Rarity rarity{};
    Map<std::int32_t, items::HeroAttributes> mileStones;    ///< by level
    std::vector<std::int32_t> levelExperienceSteps;         ///< entry L: the experience that fills level L
    Map<std::int32_t, LevelUpCost> levelUpCost;             ///< the breakthroughs, by the level where each is due
    Map<std::int32_t, SkillType> skill;                     ///< what is unlocked, by level
    FIELDS(heroType, class_, rarity, mileStones, levelExperienceSteps, levelUpCost, skill)

    /// Between the milestones around that level.
    items::HeroAttributes GetAttributes(int level) const;
    std::vector<std::pair<int, SkillType>> skills() const;    ///< from the lowest level up
};

ENUM(SkillState, std::int32_t, None = 0, Unlockable, Locked, Unlocked)

struct Hero {
    std::string id, nftId;
    std::int32_t level = 0;
    float exp = 0;
    PawnType type{};
    std::string name;    ///< given by the player, if any
    HeroType heroType{};
    std::shared_ptr<const HeroDefinition> definition;    ///< the hero store links it; all below needs it
    FIELDS(id, nftId, level, exp, type, name, heroType)

    bool isMaxLevel() const { return level == 30; }
    std::vector<SkillType> unlockedSkills() const;
    items::HeroAttributes GetAttributes() const { return GetAttributes(level); }
    items::HeroAttributes GetAttributes(int atLevel) const { return definition->GetAttributes(atLevel); }
    bool CurrentLevelFull() const;
    int GetLevelExperienceRequirement() const;
    void ApplyChanges(const Hero& hero);    ///< from a server's answer, which has no definition
    std::optional<std::pair<int, SkillType>> GetNextSkill() const;
    std::optional<std::pair<int, LevelUpCost>> GetNextBreakthrough() const;
    std::string GetLevelText() const;
    /// With the level of the skill, -1 when heroes of this kind don't have it.
    std::pair<SkillState, int> GetSkillState(SkillType skill) const;
};

}
