#pragma once

#include "engine/base/Event.h"
#include "game/Core/Communication/Types/AttributeStack.h"

namespace tindlewick::items {

ENUM(EquipState, std::int32_t, Equipped = 0, NotEquipped, ReadyToUnlock)

/// Which item a card shows, what of it, and what its player does to it. Screens keep views and change their flags;
/// FireItemUpdated lets the card follow.
class ItemView : public Object {
public:
    Event<Ref<ItemView>> OnItemClicked, OnItemUpdated, OnItemEquippedClicked, OnItemCloseClicked;
    Event<Ref<ItemView>, bool> OnItemChecked;

    Item item;
    std::optional<Offer> offer;               // whose gems the card shows
    std::vector<std::optional<Item>> gems;    // instead of looking them up; none: an empty socket
    EquipState equipState = EquipState::NotEquipped;
    int itemCount = 0;
    bool selected = false, disabled = false, checked = false, pending = false, golden = false;
    bool isGroup = false, closable = false, checkable = false;
    bool showItemImage = true, showItemDetails = true, showBorder = true, showSockets = true;
    bool showItemCount = false, showLevelOnGroup = false;
    bool showOriginalQuality = false;    // that of the thing itself, without its gems
    bool forceDefaultFrame = false, forceNftFrame = false;

    bool ItemIsNFT() const { return item.nftItem.id.size() > 1 && !item.nftItem.nonNft; }
    void FireItemClicked();    ///< nothing while it is pending
    void FireItemUpdated() { OnItemUpdated(this); }
};

}
