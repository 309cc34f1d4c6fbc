/*
 * Gives each slot's card the item that the pawn wears there, with its gems, or the default broken
 * item of that pawn type if the slot is empty.
 */
#include "game/UI/HUD/Pawns/PawnEquipment.h"

#include "game/Core/Items/MatchItems.h"

namespace tindlewick::hud {

COMPONENT(PawnEquipment, Panel)

void PawnEquipment::Init(const wire::GameplayPawn& pawn) {
    // Commanders have no equipment to show; the cards keep their content.
    if (pawn.type == wire::PawnType::Commander) return;
    auto equipment = items::GetEquipment(pawn, *_itemSubsystem);
    for (auto& [category, card] : _items) {
        auto view = Create<items::ItemView>();
        auto worn = std::ranges::find(equipment.items, category, [](auto& item) { return item.itemType.category; });
        view->item = worn != equipment.items.end() ? *worn : _itemSubsystem->GetDefaultBrokenItem(pawn.type, category);
        if (auto* gems = equipment.gems.find(view->item.nftItem.id)) view->gems.assign(gems->begin(), gems->end());
        card->Init(view);
    }
}

}
