/*
 * Finds the one shared object for a skill type. The objects are made at the first call and live
 * until the program ends, so callers may keep the pointer but don't own it. A type that isn't in
 * the list gives null.
 */
#include "rules/skills/ClassSkills.h"

namespace tindlewick::rules {

const ISkill* SkillsService::find(SkillType type) {
    static const ChargeSkill charge;
    static const MightySlashSkill mightySlash;
    static const ProtectingShieldSkill protectingShield;
    static const StrikeSkill stunShot(SkillType::StunShot, "stun shot", true);
    static const ShootThroughSkill shootThrough;
    static const StrikeSkill highShot(SkillType::HighShot, "high shot", false);
    static const StrikeSkill fireball(SkillType::Fireball, "fireball", true);
    static const FrostnovaSkill frostnova;
    static const BlinkSkill blink;
    static const HealingNovaSkill healingNova;
    static const CleanseSkill cleanse;
    static const CurseSkill curse;
    // A new skill must be entered here as well as declared above, or find() won't know it.
    static const ISkill* const all[] = {&charge,       &mightySlash, &protectingShield, &stunShot,
                                        &shootThrough, &highShot,    &fireball,         &frostnova,
                                        &blink,        &healingNova, &cleanse,          &curse};
    auto found = std::ranges::find(all, type, &ISkill::type);
    return found == std::end(all) ? nullptr : *found;
}

}
