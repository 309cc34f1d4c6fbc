#pragma once

#include "engine/scene/Component.h"
#include "game/Core/Items/MatchItems.h"

namespace tindlewick::entities {

/// What a pawn wears in this match, and the gems in it. A commander wears nothing.
class Equipment : public Component {
public:
    void Setup(const wire::GameplayPawn& data);
    const wire::MatchItem* ByCategory(items::Category category) const { return _items.find(category); }
    /// What everybody wears where the slot is empty.
    std::optional<items::Item> ByCategoryAsItem(items::Category category) const;
    std::vector<items::Item> GemsByCategory(items::Category category) const;

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    FIELDS(_itemSubsystem)

    wire::PawnType _class{};
    Map<items::Category, wire::MatchItem> _items;
    items::SocketedGems _gems;
};

}
