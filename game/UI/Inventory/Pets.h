#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/Kit/Stages/Turntable.h"
#include "game/UI/Inventory/DetailContents.h"
#include "game/UI/Inventory/KindHeader.h"
#include "game/UI/Inventory/KindsTab.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::inventory {

class InventoryPetController : public KindsTab {
public:
    void Deactivate() override;

private:
    std::vector<items::ItemType> Kinds() const override { return FirstOfEach(items::ItemSubsystem::PetTypes()); }
    Pin<ItemView> TypeToView(const items::ItemType& type) const override;
};

/// The companions of one kind. The one at the commander's side can't be sold: two presses send it home.
class InventoryPetDetailsController : public KindDetails {
public:
    void Open(items::ItemType type) override;

private:
    void InitItemGrid();
    void HandleItemClicked(Ref<ItemView> view);
    Task<> HandleEquippedClick(Ref<ItemView> view);
    void SelectItem(Pin<ItemView> view);

    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<Wardrobe> _wardrobe;
    Ref<KindHeader> _header;
    Ref<Text> _descriptionText;
    Ref<stages::StageView> _stage;
    Ref<items::ItemGridController> _itemGridController;
    Ref<InventorySellContentController> _sellContentController;
    FIELDS(_itemsConfig, _itemSubsystem, _wardrobe, _header, _descriptionText, _stage, _itemGridController,
           _sellContentController)

    items::ItemType _itemType;
    std::string _currentNftId;       // stays chosen while the list is built anew
    Ref<ItemView> _readyToUnlock;    // the next press on it takes it off
};

}
