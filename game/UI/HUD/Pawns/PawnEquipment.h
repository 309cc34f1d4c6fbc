#pragma once

#include "game/Kit/Items/ItemEquipmentController.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// What a pawn wears, a card for each slot.
class PawnEquipment : public Panel {
public:
    void Init(const wire::GameplayPawn& pawn);

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    Map<items::Category, Ref<items::ItemEquipmentController>> _items;
    FIELDS(_itemSubsystem, _items)
};

}
