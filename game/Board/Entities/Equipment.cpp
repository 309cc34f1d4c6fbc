/*
 * Keeps what a pawn wears by category, and the gems in it. Setup fills both from the match's data
 * and the look-ups read them, so it has to run first.
 */
#include "game/Board/Entities/Equipment.h"

namespace tindlewick::entities {

COMPONENT(Equipment, Component)

void Equipment::Setup(const wire::GameplayPawn& data) {
    if (data.type == wire::PawnType::Commander) return;
    _class = data.type;
    _items.clear();
    // An equipped id that isn't among the pawn's items leaves its slot empty, and ByCategoryAsItem
    // then answers with the class's default item.
    for (auto& [category, id] : data.equipment)
        if (auto item = std::ranges::find(data.items, id, &wire::MatchItem::matchItemId); item != data.items.end())
            _items.set(category, *item);
    _gems = items::GetSocketedGems(data, *_itemSubsystem);
}

std::optional<items::Item> Equipment::ByCategoryAsItem(items::Category category) const {
    auto* item = ByCategory(category);
    return item ? items::ToItem(*item, *_itemSubsystem) : _itemSubsystem->GetDefaultBrokenItem(_class, category);
}

// Gems are found by the worn item's nft, so an empty slot has none, even though a default item is
// shown for it.
std::vector<items::Item> Equipment::GemsByCategory(items::Category category) const {
    auto* item = ByCategory(category);
    auto* gems = item ? _gems.find(item->nft) : nullptr;
    return gems ? *gems : std::vector<items::Item>{};
}

}
