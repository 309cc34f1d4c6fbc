/*
 * Maps a pawn type or a skill to the shape of squares it reaches. The shapes are constants that
 * callers share by reference, and a type without one gets the same `nowhere`, so a caller needs no
 * null check.
 */
#include "rules/Reach.h"

namespace tindlewick::board {

// A const at namespace scope would be private to this source; the extern declaration in the header
// makes it visible to others.
const ChargeSkillCoordinateSpace chargeSpace;

namespace {
const CoordinateSpace nowhere;
}

const CoordinateSpace& attackSpace(wire::PawnType type) {
    // Built on the first call and kept until the program ends, so the returned references stay
    // valid.
    static const AreaCoordinateSpace knight(1), cleric(2);
    static const RingCoordinateSpace archer(2);
    static const CrossCoordinateSpace mage(3);
    switch (type) {
    case wire::PawnType::Knight: return knight;
    case wire::PawnType::Archer: return archer;
    case wire::PawnType::Mage: return mage;
    case wire::PawnType::Cleric: return cleric;
    default: return nowhere;
    }
}

const CoordinateSpace& healSpace(wire::PawnType type) {
    // A cleric heals exactly as far as it attacks: changing its attack shape changes both.
    return type == wire::PawnType::Cleric ? attackSpace(type) : nowhere;
}

const CoordinateSpace& skillSpace(wire::SkillType type) {
    using enum wire::SkillType;
    static const MightySlashCoordinateSpace mightySlash;
    static const StunShotSkillCoordinateSpace stunShot(2);
    static const ShootThroughSkillCoordinateSpace shootThrough;
    static const HighShotSkillCoordinateSpace highShot(3);
    static const FireballSkillCoordinateSpace fireball(2);
    static const FrostnovaSkillCoordinateSpace frostnova;
    static const HealingnovaSkillCoordinateSpace healingnova;
    static const CurseSkillCoordinateSpace curse(2);
    switch (type) {
    case Charge: return chargeSpace;
    case MightySlash: return mightySlash;
    case StunShot: return stunShot;
    case ShootThrough: return shootThrough;
    case HighShot: return highShot;
    case Fireball: return fireball;
    case Frostnova: return frostnova;
    case HealingNova: return healingnova;
    case Curse: return curse;
    default: return nowhere;
    }
}

}
