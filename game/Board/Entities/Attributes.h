#pragma once

#include "engine/scene/Component.h"
#include "protocol/PawnAttributes.h"

namespace tindlewick::entities {

/// What a pawn's numbers are as the board shows them; the mirror may already be ahead.
class Attributes : public Component, public items::IAttributeHolder {
public:
    void From(const wire::GameplayPawn& pawn);
    void Set(const items::PawnAttributes& attributes);    ///< tells nobody

    int hitpoints() const { return _hitpoints; }
    int maxHitpoints() const { return _maxHitpoints; }
    int range() const { return _range; }
    int maxRange() const { return _maxRange; }
    void setHitpoints(int value);    ///< tells the value as it came, then keeps it within its limits
    void setRange(int value);
    bool killed() const { return _hitpoints < 1; }
    bool fullHealth() const { return _hitpoints == _maxHitpoints; }

    items::AttributeNumbers numbers() const override;
    float GetTypeModifier(wire::PawnType type) const override;
    Promise<> WaitForHitpointsUpdated();

    Event<int, int> OnHitpointsUpdated, OnRangeUpdated;    ///< before, now
    Event<> OnKilled;
    FIELDS(OnHitpointsUpdated, OnRangeUpdated, OnKilled)

private:
    int _hitpoints = 0, _maxHitpoints = 0, _range = 0, _maxRange = 0;
    std::optional<items::PawnAttributes> _attributes;
};

}
