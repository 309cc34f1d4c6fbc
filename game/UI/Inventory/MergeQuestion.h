#pragma once

#include "game/Kit/Items/ItemAttributes.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::inventory {

/// A plain question before three pieces merge: what goes, what comes, and what that is worth. Merging on the spiral is
/// InventoryMergeItemsPopupController.
class InventoryMergeItemsController : public Component {
public:
    Promise<player::PopupResult> Open(std::vector<items::Item> oldItems, const items::Item& finalItem);
    Task<> ConfirmMerge();
    void Close();
    void LockElements() { _cancelButton->setInteractable(false); }
    void UnLockElements() { _cancelButton->setInteractable(true); }    ///< the button's onEndLoad is bound to it

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    Maybe<items::ItemAttributesController> _attributesController;
    std::vector<Ref<items::UniversalItemElement>> _oldItems;
    Ref<items::UniversalItemElement> _newItem;
    Maybe<popups::Popup> _mergeItemPopup;
    Ref<loading::Loadable> _mergeLoadable;
    Ref<Selectable> _cancelButton;
    FIELDS(_itemSubsystem, _attributesController, _oldItems, _newItem, _mergeItemPopup, _mergeLoadable, _cancelButton)
    OPERATIONS(ConfirmMerge, Close, LockElements, UnLockElements)

    std::vector<items::Item> _pieces;
};

}
