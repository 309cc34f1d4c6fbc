#pragma once

#include "engine/base/MinMax.h"
#include "protocol/Protocol.h"

// What makes the computer play as it does. A strength is one set of these values, and nothing else.
namespace tindlewick::gameplay::ai {

using wire::PawnType, wire::SkillType;

struct SelectionGroup {
    std::int32_t amount = 1;    ///< how many candidates, from the front of the list, may be chosen
    MinMax::Minimal randomBonus{0, 1}, randomness{0, 2};
    FIELDS(amount, randomBonus, randomness)
};
struct HeatmapGroup {
    float dangerZoneBaseValue = 1, dangerZoneFalloff = 0.75f, safeZoneBaseValue = -1, safeZoneFalloff = 0.75f;
    FIELDS(dangerZoneBaseValue, dangerZoneFalloff, safeZoneBaseValue, safeZoneFalloff)
};
struct ThresholdGroup {
    float pushBonus = 1;    ///< the steps left to a goal from which the bonus applies
    float badAction = 1;    ///< what is worth no more than this isn't done
    FIELDS(pushBonus, badAction)
};
struct MultiplierGroup {
    float damage = 1, heal = 1, move = 1, push = 1, pushBonus = 0, dangerAwareness = 1, wounds = 1,
          targetCommanderDistance = 1, targetHpStrength = 1, targetAtkStrength = 1, targetDefStrength = 1;
    FIELDS(damage, heal, move, push, pushBonus, dangerAwareness, wounds, targetCommanderDistance, targetHpStrength,
           targetAtkStrength, targetDefStrength)
};
struct RewardGroup {
    float kill = 1, attack = 1, heal = 1, nearDeathAttack = 1, killCapturePoint = 1, attackCapturePoint = 1,
          captureNeutralCapturePoint = 1, capturePlayerCapturePoint = 1, captureOpponentCapturePoint = 1;
    float felling = 0;      ///< for a plain blow that should fell its target, whoever that is
    float rotation = 0;     ///< for whatever those do whose turn it is: everybody's comes in one of three
    float siege = 0;        ///< for a blow at somebody on a capture point
    float teamwork = 0;     ///< for a blow at somebody who falls this turn if everybody strikes him
    float pursuit = 0;      ///< for a blow at somebody who has lost all his hit points; less for less
    float reclaim = 0;      ///< for each step of whoever goes for a free point, while his side is behind
    float lastStand = 0;    ///< for any blow of the last one of a side
    float rescue = 0;       ///< for a heal but for which one blow would fell somebody next turn
    Map<PawnType, float> attackTarget;
    Map<std::int32_t, float> targetCommanderDistance;
    Map<SkillType, float> skills;    ///< those it knows, each with what it is worth beside its blow
    FIELDS(kill, attack, heal, nearDeathAttack, killCapturePoint, attackCapturePoint, captureNeutralCapturePoint,
           capturePlayerCapturePoint, captureOpponentCapturePoint, felling, rotation, siege, teamwork, pursuit, reclaim,
           lastStand, rescue, attackTarget, targetCommanderDistance, skills)

    float AttackTarget(PawnType type) const { return valueOf(attackTarget, type); }
    float TargetCommanderDistance(int distance) const { return valueOf(targetCommanderDistance, distance); }

private:
    template <class K> static float valueOf(const Map<K, float>& table, K key) {
        auto* found = table.find(key);
        return found ? *found : 0;
    }
};
struct PunishmentGroup {
    float friendlyFire = 1, leaveNeutralCapturePoint = 1, leavePlayerCapturePoint = 1, leaveOpponentCapturePoint = 1;
    float desertion = 0;       ///< for leaving a point of one's own that an opponent can be on next turn
    float sacrifice = 0;       ///< for a stop on a point where opponents can fell him before friends are near
    float vanguard = 0;        ///< for a cleric who walks before all others, or a mage who doesn't strike there
    float exposure = 0;        ///< for each opponent in reach of a step's end more than he and his friends near it
    float alignment = 0;       ///< for each friend whom one blow along a line can catch with him next turn
    float helplessness = 0;    ///< for a step's end beside each opponent whom he can't strike from there
    FIELDS(friendlyFire, leaveNeutralCapturePoint, leavePlayerCapturePoint, leaveOpponentCapturePoint, desertion,
           sacrifice, vanguard, exposure, alignment, helplessness)
};

/// How whole turns are weighed against each other, by what is left when the opponent has answered.
struct ForesightGroup {
    std::int32_t turns = 0;    ///< as many are thought out; none: each deed as it comes to mind
    float variety = 0;         ///< the random bonus by which they differ
    float hero = 0;            ///< for each who stands
    float health = 0;          ///< for all that he can have
    float commander = 0;       ///< for all of his
    float flame = 0;           ///< for each that is held
    float distance = 0;        ///< for each step from a hero to the nearest opponent, or to a flame to be won
    float walk = 0;            ///< for each that leads to no blow, unless he comes nearer by it
    float rest = 0;            ///< for whoever does nothing though it is his turn to do something
    float caution = 0;         ///< for whom the opponent can fell, besides what he is worth
    FIELDS(turns, variety, hero, health, commander, flame, distance, walk, rest, caution)
};

struct Parameters {
    SelectionGroup selection;
    HeatmapGroup heatmap;
    ThresholdGroup thresholds;
    MultiplierGroup multipliers;
    RewardGroup rewards;
    PunishmentGroup punishments;
    ForesightGroup foresight;
    FIELDS(selection, heatmap, thresholds, multipliers, rewards, punishments, foresight)
};

}
