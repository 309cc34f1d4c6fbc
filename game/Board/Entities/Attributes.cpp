/*
 * Keeps the hitpoints and range a pawn shows within their limits and tells listeners of changes.
 * From goes through the setters and so raises events, while Set writes the fields directly. Other
 * numbers come from the stored PawnAttributes.
 */
#include "game/Board/Entities/Attributes.h"

namespace tindlewick::entities {

COMPONENT(Attributes, Component)

void Attributes::From(const wire::GameplayPawn& pawn) {
    // Comes before the hitpoints, because the setter limits them by it.
    _maxHitpoints = pawn.maxHitpoints;
    setHitpoints(pawn.hitpoints);
    _maxRange = pawn.maxRange;
    setRange(pawn.range);
    _attributes = items::PawnAttributes::From(pawn);
}

void Attributes::Set(const items::PawnAttributes& attributes) {
    _attributes = attributes;
    _hitpoints = attributes.hitpoints(), _maxHitpoints = attributes.maxHitpoints();
    _range = _maxRange = attributes.maxRange();
}

void Attributes::setHitpoints(int value) {
    // With 3 of 10 left, setting -2 tells (3, -2) and then stores 0; while the listeners run,
    // hitpoints() still gives 3.
    OnHitpointsUpdated(_hitpoints, value);
    _hitpoints = std::max(0, std::min(value, _maxHitpoints));
    // Raised on each call that ends at 0, even if it was 0 before.
    if (_hitpoints == 0) OnKilled();
}

void Attributes::setRange(int value) {
    // Unlike the hitpoints, this tells the limited value: from 1 with a maximum of 3, setting 5
    // tells (1, 3).
    const int before = std::exchange(_range, std::max(0, std::min(value, _maxRange)));
    OnRangeUpdated(before, _range);
}

items::AttributeNumbers Attributes::numbers() const {
    auto numbers = _attributes ? _attributes->numbers() : items::AttributeNumbers{};
    numbers.hitpoints = _hitpoints;
    return numbers;
}

float Attributes::GetTypeModifier(wire::PawnType type) const {
    return _attributes ? _attributes->GetTypeModifier(type) : 0;
}

Promise<> Attributes::WaitForHitpointsUpdated() {
    Promise<> updated{scope};
    // Shared because the remover exists only after add has returned, while the listener needs it
    // to take itself off at the first update.
    auto undo = std::make_shared<std::function<void()>>();
    *undo = OnHitpointsUpdated.add(this, [updated, undo](int, int) {
        if (auto remove = std::exchange(*undo, nullptr)) remove();
        updated.Resolve();
    });
    return updated;
}

}
