/*
 * Holds the tuning values of a match behind accessors that only read. The defaults stand beside
 * the members. Numbers are returned by value and pawn attributes as a clone, but the token packs
 * as a reference into the config itself.
 */
#pragma once

#include "engine/scene/Library.h"
#include "protocol/PawnAttributes.h"
#include "protocol/Products.h"

namespace tindlewick::config {

/// What designers tune of a match, and what each class of pawn begins with.
class GameConfig : public SingleAsset {
public:
    /// A copy of one's own, or none for a class without an entry.
    std::optional<items::PawnAttributes> GetPawnAttributes(items::PawnType type) const;

    int IdleTurnsThreshold() const { return _idleTurnsThreshold; }
    int KingAppearsThreshold() const { return _kingAppearsThreshold; }
    int RegularPawnAmount() const { return _regularPawnAmount; }
    float PriestHealModifier() const { return _priestHealModifier; }
    float MageModifier1() const { return _mageModifier1; }
    float MageModifier2() const { return _mageModifier2; }
    float MageModifier3() const { return _mageModifier3; }
    float PriestModifier1() const { return _priestModifier1; }
    float PriestModifier2() const { return _priestModifier2; }
    float PriestModifier3() const { return _priestModifier3; }
    int TimerWarningThreshold() const { return _timerWarningThreshold; }
    // Not a copy: the reference is good only for as long as the config lives.
    const Map<iap::ProductType, std::int32_t>& TokenPacks() const { return _tokenPacks; }

private:
    std::int32_t _idleTurnsThreshold = 10, _kingAppearsThreshold = 5, _regularPawnAmount = 10;
    float _priestHealModifier = 4;
    // The defaults fall by 0.3 at each step, from 1 to 0.7 to 0.4, and the priest's below are the
    // same.
    float _mageModifier1 = 1, _mageModifier2 = 0.7f, _mageModifier3 = 0.4f;
    float _priestModifier1 = 1, _priestModifier2 = 0.7f, _priestModifier3 = 0.4f;
    std::int32_t _timerWarningThreshold = 15;
    // Empty unless filled, and then GetPawnAttributes finds none for any class.
    Map<items::PawnType, items::PawnAttributes> _pawnAttributes;
    Map<iap::ProductType, std::int32_t> _tokenPacks;
    // Names every member above; a new one has to be added here as well.
    FIELDS(_idleTurnsThreshold, _kingAppearsThreshold, _regularPawnAmount, _priestHealModifier, _mageModifier1,
           _mageModifier2, _mageModifier3, _priestModifier1, _priestModifier2, _priestModifier3, _timerWarningThreshold,
           _pawnAttributes, _tokenPacks)
};

}
