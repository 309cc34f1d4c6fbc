#include "game/UI/Inventory/Pets.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Inventory/InventoryController.h"

namespace tindlewick::inventory {

COMPONENT(InventoryPetController, TabContent)
COMPONENT(InventoryPetDetailsController, Component)

using items::EquipState, items::ItemSubsystem, items::ItemType;

// ---- the kinds ---------------------------------------------------------------------------------------------------
void InventoryPetController::Activate() {
    TabContent::Activate();
    _listening.on(_itemSubsystem->OnItemsUpdated, this, &InventoryPetController::BuildItems);
    _listening.on(_itemSubsystem->OnChestTransactionUpdated, this, &InventoryPetController::BuildItems);
    _petsGridController->Reset();
    _open = {};
    BuildItems();
    ChooseFirst(*_petsGridController);
}

void InventoryPetController::Deactivate() {
    TabContent::Deactivate();
    ui::UIInstancer::Instance()->StopPreviewPet();
}

void InventoryPetController::BuildItems() {
    items::ItemViews views;
    for (auto kind : ItemSubsystem::PetTypes()) {
        const auto types = _itemSubsystem->GetItemTypesByNFTTypes({kind});
        if (!types.empty()) views.push_back(TypeToView(types[0]));
    }
    std::ranges::stable_sort(
        views, {}, [](auto& view) { return std::pair(view->isMissing, view->item.itemType.identifier.type); });
    for (auto& view : views) view->OnItemClicked.add(this, &InventoryPetController::HandleItemClicked);
    _petsGridController->Initialize(std::move(views));
}

Pin<ItemView> InventoryPetController::TypeToView(const ItemType& type) const {
    auto view = Create<ItemView>(Item{type, {}});
    view->itemCount = int(_itemSubsystem->GetNFTItemsByIdentifier(type.identifier, false, false).size());
    view->showItemCount = view->isGroup = view->forceNftFrame = true;
    view->golden = _itemSubsystem->ItemTypeHasGoldenItems({type.identifier}, false);
    view->isMissing = view->itemCount < 1;
    view->selected = hasDetails() && type.identifier.type == _open;
    return view;
}

void InventoryPetController::HandleItemClicked(Ref<ItemView> view) {
    const auto type = view->item.itemType;
    _open = type.identifier.type;
    view->selected = true;
    OpenDetails<InventoryPetDetailsController>(*_petDetailsSliderTemplate).Open(type);
    KeepInSight(_petsGridController, type.identifier).forget();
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
    InitItemGrid();
}

}
