/*
 * Declares the inventory's tab for chests and the details shown for one kind of them. The tab
 * supplies the kinds and a view for each type, the details take a type through Open and fill their
 * grid from it. Which views go into the grid depends on the Open or Sell tab, and the two
 * operations for the selection are tasks, so they can wait without holding up the frame.
 */
#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/Kit/TabController.h"
#include "game/UI/Inventory/KindHeader.h"
#include "game/UI/Inventory/KindsTab.h"

namespace tindlewick::chests {

using items::ItemView;

/// Chests count as long as the player still has to deal with them.
class InventoryChestController : public inventory::KindsTab {
    std::vector<items::ItemType> Kinds() const override;
    Pin<ItemView> TypeToView(const items::ItemType& type) const override;
};

ENUM(ChestDetailTab, std::int32_t, Open = 0, Sell)

class InventoryChestDetailTabController : public kit::TabController<ChestDetailTab> {};

/// The chests of one kind: opened ones to look into, those that open, and the closed stack to open or to sell.
class InventoryChestDetailsController : public inventory::KindDetails {
public:
    void Open(items::ItemType type) override;
    Task<> OpenSelected();
    Task<> SellSelected();

private:
    void Enabled() override;
    void InitItemGrid();
    items::ItemViews viewsToOpen();
    items::ItemViews viewsToSell();
    items::ItemViews stacks(bool onlyTokens);
    Pin<ItemView> viewOf(const wire::PendingChest& chest) const;
    void HandleItemClicked(Ref<ItemView> view);
    void SelectItem(Pin<ItemView> view);
    // The chest comes by value, so the coroutine has its own copy to work on however long it is
    // suspended.
    Task<> ClaimChest(wire::PendingChest chest);
    Task<> ShowOpened(std::vector<std::string> knownOpenings);
    std::vector<std::string> openings() const;
    // Asks the tab controller each time, so there is no second copy of the choice to keep in step.
    // With Sell as the current key it is false.
    bool isToOpen() const { return _chestTabController->GetCurrentKey() == ChestDetailTab::Open; }

    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<inventory::KindHeader> _header;
    Ref<items::ItemGridController> _itemGridController;
    Ref<InventoryChestDetailTabController> _chestTabController;
    Ref<Selectable> _openButton, _sellButton;
    Ref<Text> _itemAmount;    // of one chest
    Map<items::Rarity, Ref<Text>> _chances;
    Map<items::Rarity, Ref<Image>> _shares;
    LocalizedString _itemViewActionString;
    Asset<SceneObject> _sellItemTemplate, _confirmOpenTemplate;
    FIELDS(_itemSubsystem, _header, _itemGridController, _chestTabController, _openButton, _sellButton, _itemAmount,
           _chances, _shares, _itemViewActionString, _sellItemTemplate, _confirmOpenTemplate)
    OPERATIONS(OpenSelected, SellSelected)

    items::ItemType _itemType;
    Pin<ItemView> _currentElement;
    Busy _claiming;
    Latest _awaiting;    // what was opened last
};

}
