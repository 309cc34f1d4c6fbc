#pragma once

#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::items {

/// A kind at the market.
class OfferedKind : public ItemView {
public:
    using ItemView::ItemView;
};

/// An item and what it costs: one offer, or a kind with the lowest price of all its offers (see Kit/MarketplaceCard).
class MarketplaceItemController : public Component {
public:
    void Init(Pin<ItemView> view, vec2 scale = vec2(1));
    const Pin<ItemView>& itemView() const { return _universalItem->data(); }

private:
    bool isCheapest(const ItemView& view) const;    // of several offers
    Asset<ItemSubsystem> _itemSubsystem;
    Ref<UniversalItemElement> _universalItem;
    Ref<standing::TokenText> _itemPriceText;
    Color _priceErrorColor;    // of what can't be paid
    Ref<SceneObject> _own, _cheapest;
    FIELDS(_itemSubsystem, _universalItem, _itemPriceText, _priceErrorColor, _own, _cheapest)
};

class MarketplaceItemElement : public ItemViewElement {
public:
    const Pin<ItemView>& data() const override { return find<MarketplaceItemController>()->itemView(); }
    void setData(const Pin<ItemView>& view) override { find<MarketplaceItemController>()->Init(view, scale); }
};

}
