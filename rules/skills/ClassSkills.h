#pragma once

#include "rules/skills/Skill.h"

// Three skills for each class. Those that only strike one target with other numbers are rows in ClassSkills.cpp.
namespace tindlewick::rules {

// ---- knight ------------------------------------------------------------------------------------------------------
/// Runs up to the target before it strikes. Nothing needs to be free on the way.
class ChargeSkill : public StrikeSkill {
public:
    ChargeSkill() : StrikeSkill(SkillType::Charge, "charge", true) {}

protected:
    void use(Use& use) const override;
};

/// Takes friends along that stand beside the target.
class MightySlashSkill : public AimedSkill {
public:
    MightySlashSkill() : AimedSkill(SkillType::MightySlash, "mighty slash") {}
    std::optional<wire::Attack> Preview(const Rules& rules, MatchState& state, PawnState& attacker,
                                        const Target& aimed) const override;

protected:
    void use(Use& use) const override;
};

class ProtectingShieldSkill : public ISkill {
public:
    ProtectingShieldSkill() : ISkill(SkillType::ProtectingShield) {}

protected:
    std::optional<Error> refuse(MatchState& state, const PawnState& knight, BoardCoordinates square) const override;
    void use(Use& use) const override;
};

// ---- archer ------------------------------------------------------------------------------------------------------
/// Hits all that stands on the way, friends too, by their place in the line.
class ShootThroughSkill : public AimedSkill {
public:
    ShootThroughSkill() : AimedSkill(SkillType::ShootThrough, "shot") {}
    static std::vector<Target> GetTargets(MatchState& state, const PawnState& executor, const Target& target);
    std::optional<wire::Attack> Preview(const Rules& rules, MatchState& state, PawnState& attacker,
                                        const Target& target) const override;

protected:
    std::optional<Error> refuse(MatchState& state, const PawnState& archer, BoardCoordinates square) const override;
    void use(Use& use) const override;
};

// ---- mage: may still act after these two -------------------------------------------------------------------------
class FrostnovaSkill : public ISkill {
public:
    FrostnovaSkill() : ISkill(SkillType::Frostnova) {}

protected:
    std::optional<Error> refuse(MatchState& state, const PawnState& mage, BoardCoordinates square) const override;
    void use(Use& use) const override;
};

class BlinkSkill : public ISkill {
public:
    BlinkSkill() : ISkill(SkillType::Blink) {}

protected:
    std::optional<Error> refuse(MatchState& state, const PawnState& mage, BoardCoordinates square) const override;
    void use(Use& use) const override;
};

// ---- cleric ------------------------------------------------------------------------------------------------------
class HealingSkill : public ISkill {
    using ISkill::ISkill;

protected:
    wire::Hit heal(const Rules& rules, const PawnState& cleric, const PawnState& target) const;
};

/// Heals the friends around and hurts the foes.
class HealingNovaSkill : public HealingSkill {
public:
    HealingNovaSkill() : HealingSkill(SkillType::HealingNova) {}
    std::optional<wire::Attack> Preview(const Rules& rules, MatchState& state, PawnState& cleric,
                                        const Target& target) const override;

protected:
    std::optional<Error> refuse(MatchState& state, const PawnState& cleric, BoardCoordinates square) const override;
    void use(Use& use) const override;
};

/// Heals one pawn anywhere and frees it from all but stuns and defiance.
class CleanseSkill : public HealingSkill {
public:
    CleanseSkill() : HealingSkill(SkillType::Cleanse) {}
    std::optional<wire::Attack> Preview(const Rules& rules, MatchState& state, PawnState& cleric,
                                        const Target& target) const override;

protected:
    std::optional<Error> refuse(MatchState& state, const PawnState& cleric, BoardCoordinates square) const override;
    void use(Use& use) const override;
};

class CurseSkill : public ISkill {
public:
    CurseSkill() : ISkill(SkillType::Curse) {}

protected:
    std::optional<Error> refuse(MatchState& state, const PawnState& cleric, BoardCoordinates square) const override;
    void use(Use& use) const override;
};

}
