/*
 * Resolves the ids in a pawn's match record into the items and gems they name, and answers from
 * the result by category. Setup fills both maps; GemsByCategory goes from category to item, and
 * from the item's nft to its gems.
 */
#include "game/Gameplay/Entities/Equipment.h"

namespace tindlewick::entities {

COMPONENT(Equipment, Component)

void Equipment::Setup(const wire::GameplayPawn& data) {
    if (data.type == wire::PawnType::Commander) return;
    _items.clear(), _gems.clear();
    // An id that data.items doesn't hold is skipped, so ByCategory finds nothing for that
    // category.
    for (auto& [category, id] : data.equipment)
        if (auto item = std::ranges::find(data.items, id, &wire::MatchItem::matchItemId); item != data.items.end())
            _items.set(category, *item);
    for (auto& [nft, ids] : data.sockets) {
        std::vector<wire::NakamaItem> gems;
        for (auto& id : ids)
            if (auto gem = std::ranges::find(data.gems, id, &wire::NakamaItem::nft); gem != data.gems.end())
                gems.push_back(*gem);
        _gems.set(nft, std::move(gems));
    }
}

std::vector<wire::NakamaItem> Equipment::GemsByCategory(items::Category category) const {
    auto* item = ByCategory(category);
    auto* gems = item ? _gems.find(item->nft) : nullptr;
    return gems ? *gems : std::vector<wire::NakamaItem>{};
}

}
