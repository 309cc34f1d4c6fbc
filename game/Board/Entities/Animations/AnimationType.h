/*
 * Holds the words in which game code and a pawn's state machine speak to each other. What is
 * wanted is named by an enum and reaches the animator through one of the parameter ids; what is
 * playing is recognised by the tag that belongs to an AnimationType.
 */
#pragma once

#include "engine/motion/Playing.h"

namespace tindlewick::animations {

/// The families of a pawn's animations; states of its animator carry their names as tags.
ENUM(AnimationType, std::int32_t, Idle = 0, Movement, Equip, Unequip, ActionIdle, Evade, Attack, Heal, Defend, Hit, Death,
     ChangeWeapon, ChangeArmor)
std::string_view ToTag(AnimationType type);    ///< "" for any other value

// In these four enums zero is also what an unset field holds: a ToolAnimationEventParams left as
// constructed answers For as a Sword.
ENUM(Stance, std::int32_t, Idle = 0, Action)
ENUM(Idle, std::int32_t, Default = 0, Stunned, Sleeping, Shielding)
ENUM(EvadeDirection, std::int32_t, Side = 0, Back)
ENUM(ToolType, std::int32_t, Sword = 0, Shield, Bow, Arrow, Staff, Book)

/// What every pawn's animator understands, by these very names.
struct AnimationControllerParams {
    // Computed from the text at compile time, so a name changed here has to change in the state
    // machines too.
    static constexpr int CANCEL_TRIGGER = parameterId("Cancel"), INSTANT_BOOl = parameterId("Instant"),
                         CYCLE_OFFSET_FLOAT = parameterId("Cycle Offset"), MOVE_BOOL = parameterId("Move"),
                         VELOCITY_X_FLOAT = parameterId("VelocityX"), VELOCITY_Y_FLOAT = parameterId("VelocityY"),
                         ACTION_STANCE_BOOL = parameterId("Action Stance"), HIT_BOOL = parameterId("Hit"),
                         ATTACK_TRIGGER = parameterId("Attack"), HEAL_TRIGGER = parameterId("Heal"),
                         DEFEND_TRIGGER = parameterId("Defend"), EVADE_TRIGGER = parameterId("Evade"),
                         EVADE_DIRECTION_INT = parameterId("Evade Direction"), MISS_TRIGGER = parameterId("Miss"),
                         DEAD_BOOL = parameterId("Dead"), CHANGE_WEAPON_TRIGGER = parameterId("Change Weapon"),
                         CHANGE_ARMOR_TRIGGER = parameterId("Change Armor"), STUNNED_BOOL = parameterId("Stunned"),
                         SLEEPING_BOOL = parameterId("Sleeping"), SHIELDING_BOOL = parameterId("Shielding");
    // Stunned, Sleeping and Shielding have a bool above, Default has none; callers must be ready
    // for an empty result.
    static std::optional<int> GetIdleParam(Idle idle);
};

}
