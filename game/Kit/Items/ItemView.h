#pragma once

#include "engine/base/Event.h"
#include "engine/localization/LocalizedReference.h"
#include "engine/widgets/Sprite.h"
#include "protocol/AttributeStack.h"

namespace tindlewick::items {

ENUM(EquipState, std::int32_t, Equipped = 0, NotEquipped, ReadyToUnlock)    ///< the last: one more press takes it off
ENUM(ActionButtonState, std::int32_t, Hidden = 0, Enabled, Disabled)

/// What a card's own button does, and how the card answers to it.
struct ItemActionState {
    ActionButtonState buttonState = ActionButtonState::Enabled;
    float scaleModifierOnExecute = 0;    ///< the card grows by it at each press …
    bool resetScale = false;             ///< … until the next one lets it shrink back
};
struct ItemAction {
    LocalizedString actionName;
    ItemActionState state;
};

/// Which item a card shows, what of it, and what its player does to it. Screens keep views and change their flags;
/// FireItemUpdated lets the card follow.
///
///     auto view = Create<ItemView>(item);
///     view->OnItemClicked.add(this, &Inventory::ShowDetails);
class ItemView : public Object {
public:
    ItemView() = default;
    explicit ItemView(Item item) : item(std::move(item)) {}

    Event<Ref<ItemView>> OnItemClicked, OnItemActionClicked, OnItemUpdated, OnItemEquippedClicked, OnItemCloseClicked;
    Event<Ref<ItemView>, bool> OnItemChecked;

    Item item;
    std::optional<Offer> offer;               // whose gems the card shows
    std::vector<std::optional<Item>> gems;    // instead of looking them up; none: an empty socket
    std::optional<ItemAction> action;
    EquipState equipState = EquipState::NotEquipped;
    Sprite wearer;                        // the face of who wears it: in place of the lock
    BigInteger price;                     // in the token's smallest unit
    std::optional<Level> countedLevel;    // where a match counts it at a lower level than its own
    int itemCount = 0;
    std::optional<Color> countColor;    // none: the usual one
    bool selected = false, disabled = false, checked = false, pending = false, golden = false, buyable = true;
    bool isMissing = false;    // a kind of which its player has none: it shows what there is to win
    bool isGroup = false, closable = false, checkable = false;
    bool showItemImage = true, showItemDetails = true, showBorder = true, showSockets = true;
    bool showItemCount = false, showLevelOnGroup = false;
    bool showPawnType = true;                // its class: not where all are of the same
    bool isClassInFoot = false;              // before its level, where one looks for what suits a hero
    bool isBetter = false;                   // one of the player's heroes would be stronger with it
    bool showEquipmentDetails = false;       // ancient power
    bool showEquipmentSocketLock = false;    // a mark on what has gems in it
    bool showQualityInPercent = false;       // where it decides
    bool showOriginalQuality = false;        // that of the thing itself, without its gems
    bool showNftSparkles = false;            // where it has no border
    bool forceDefaultFrame = false, forceNftFrame = false;

    bool ItemIsNFT() const { return item.nftItem.id.size() > 1 && !item.nftItem.nonNft; }
    bool isEquipment() const { return isEquipment(item); }
    static bool isEquipment(const Item& item) {    ///< and not a chest, a pet, a gem, or nothing
        auto type = item.itemType.identifier.type;
        return type != NftType::None && std::uint32_t(type) >> 28 <= std::uint32_t(Rarity::Legendary);
    }
    bool isOwned() const { return item.nftItem.id.size() > 1 || item.nftItem.quality > 0; }    ///< not just a kind

    void FireItemClicked();    ///< nothing while it is pending
    void FireActionClicked();
    void FireItemUpdated() { OnItemUpdated(this); }
    void FireItemCloseClicked() { OnItemCloseClicked(this); }
    void FireItemChecked(bool isChecked) { OnItemChecked(this, isChecked); }
};

}
