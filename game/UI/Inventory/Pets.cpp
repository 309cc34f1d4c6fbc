/*
 * Shows the kinds of pets as cards in a tab, and for one kind a panel with a preview, its single
 * pets and their sale. The panel's Open sets the kind, then InitItemGrid builds the list, and
 * builds it again whenever the items change. Since each build makes new views, the choice is kept
 * as an id in _currentNftId and not as a view.
 */
#include "game/UI/Inventory/Pets.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Inventory/InventoryController.h"

namespace tindlewick::inventory {

COMPONENT(InventoryPetController, KindsTab)
COMPONENT(InventoryPetDetailsController, KindDetails)

using items::EquipState, items::ItemSubsystem, items::ItemType;

// The preview that the details panel started in Open would outlast the tab if it were not stopped
// here.
void InventoryPetController::Deactivate() {
    KindsTab::Deactivate();
    ui::UIInstancer::Instance()->StopPreviewPet();
}

// The card stands for the whole kind: its item has a type but empty NFT data, and the count tells
// how many there are.
Pin<ItemView> InventoryPetController::TypeToView(const ItemType& type) const {
    auto view = Create<ItemView>(Item{type, {}});
    view->itemCount = int(_itemSubsystem->GetNFTItemsByIdentifier(type.identifier, false, false).size());
    view->showItemCount = view->isGroup = true;
    view->golden = _itemSubsystem->ItemTypeHasGoldenItems({type.identifier}, false);
    return view;
}

// ---- one of them -------------------------------------------------------------------------------------------------
void InventoryPetDetailsController::Open(ItemType type) {
    _itemType = type;
    _header->Init(type);
    auto& description = _itemsConfig->GetAppearance(type).description;
    SetActiveSafe(&_descriptionText->object(), !description.IsEmpty());
    if (!description.IsEmpty()) _descriptionText->SetRef(description);
    _itemSubsystem->OnItemsUpdated.add(this, &InventoryPetDetailsController::InitItemGrid);
    InitItemGrid();
    const bool flies = items::ToPet(type.identifier.type) == items::Pet::Zuver;
    _stage->SetLevel(flies ? scenes::Level::ZuverPreview : scenes::Level::RovizPreview);
    ui::UIInstancer::Instance()->StartPreviewPet(type.identifier.type);
    find<slideins::SlideIn>()->Show();
}

void InventoryPetDetailsController::InitItemGrid() {
    // The first press belonged to a view of the old list, so after a rebuild taking off needs two
    // presses again.
    _readyToUnlock = {};
    const auto worn = _wardrobe->Worn();
    items::ItemViews views;
    Pin<ItemView> chosen;
    for (auto& pet : _itemSubsystem->GetNFTItemsByIdentifier(_itemType.identifier, true, false)) {
        auto item = _itemSubsystem->NFTToItem(pet);
        if (!item) continue;
        auto view = Create<ItemView>(std::move(*item));
        view->showItemDetails = false;
        view->forceNftFrame = true;
        view->equipState = worn.contains(pet.id) ? EquipState::Equipped : EquipState::NotEquipped;
        view->wearer = _wardrobe->FaceOf(pet.id);
        view->pending = _itemSubsystem->ItemIsPending(pet.id);
        view->OnItemClicked.add(this, &InventoryPetDetailsController::HandleItemClicked);
        view->OnItemEquippedClicked.add(this, &InventoryPetDetailsController::HandleEquippedClick);
        // The choice survives only if the pet is still listed, not pending and not worn. Otherwise
        // chosen stays null, and SelectItem below clears both the id and the sale panel.
        if (pet.id == _currentNftId && !view->pending && view->equipState == EquipState::NotEquipped) {
            view->selected = true;
            chosen = view;
        }
        views.push_back(std::move(view));
    }
    SetActiveSafe(&_sellContentController->object(), !views.empty());    // who has none has nothing to sell
    SelectItem(chosen);
    _itemGridController->Initialize(std::move(views));
}

// The id must be read before the view is moved into the sale panel. Null means that nothing is
// chosen.
void InventoryPetDetailsController::SelectItem(Pin<ItemView> view) {
    _currentNftId = view ? view->item.nftItem.id : "";
    _sellContentController->SetItemSelected(std::move(view));
}

void InventoryPetDetailsController::HandleItemClicked(Ref<ItemView> view) {
    view->selected = !view->selected;
    SelectItem(view->selected ? Pin<ItemView>(view.get()) : nullptr);
}

Task<> InventoryPetDetailsController::HandleEquippedClick(Ref<ItemView> view) {
    co_await scope.join();
    if (!IsUnlocked(_readyToUnlock, *view, *_itemGridController, "Inventory/Accompanies")) co_return;
    co_await _wardrobe->TakeOff(std::move(view));
    // Runs after a failure as well, since TakeOff reports the error itself; the new views drop the
    // pending flag that it set on the old one.
    InitItemGrid();
}

}
