#pragma once

#include "engine/scene/Component.h"
#include "game/Core/Communication/Types/Match.h"

namespace tindlewick::entities {

/// What a pawn wears in this match, and the gems in it. A commander wears nothing.
class Equipment : public Component {
public:
    void Setup(const wire::GameplayPawn& data);
    const wire::MatchItem* ByCategory(items::Category category) const { return _items.find(category); }
    std::vector<wire::NakamaItem> GemsByCategory(items::Category category) const;

private:
    Map<items::Category, wire::MatchItem> _items;
    Map<std::string, std::vector<wire::NakamaItem>> _gems;    // by the item's token
};

}
