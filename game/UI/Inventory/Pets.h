#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/Kit/Stages/Turntable.h"
#include "game/UI/Inventory/DetailContents.h"
#include "game/UI/Inventory/KindHeader.h"
#include "game/UI/Inventory/TabContent.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::inventory {

/// Every kind of companion, with how many of it there are; those that the player has come first.
class InventoryPetController : public TabContent {
public:
    void Activate() override;
    void Deactivate() override;

private:
    void BuildItems();
    Pin<ItemView> TypeToView(const items::ItemType& type) const;
    void HandleItemClicked(Ref<ItemView> view);
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<items::ItemGridController> _petsGridController;
    Asset<SceneObject> _petDetailsSliderTemplate;
    FIELDS(_itemSubsystem, _petsGridController, _petDetailsSliderTemplate)
    items::NftType _open{};    // the kind in the panel beside
};

/// The companions of one kind. The one at the commander's side can't be sold: two presses send it home.
class InventoryPetDetailsController : public Component {
public:
    void Open(items::ItemType type);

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
