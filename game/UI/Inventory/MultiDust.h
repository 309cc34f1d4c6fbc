#pragma once

#include "game/Kit/Items/FilterController.h"
#include "game/Kit/Items/ItemGridController.h"
#include "game/UI/Inventory/BatchProgress.h"
#include "game/UI/Inventory/DustItems.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::inventory {

/// Turns many things into dust in one run: its player narrows the list, marks what may go, and confirms the sum.
class InventoryMultiDustController : public Component {
public:
    enum class FilterMode { None, Quality, Rarity };    ///< what else the list can be narrowed by
    static constexpr int weak = 25;                     ///< per cent of quality: up to there it is offered first

    static Task<> Open(std::shared_ptr<items::Filter> filter, FilterMode mode);
    void Init(std::shared_ptr<items::Filter> filter, FilterMode mode);
    Task<> Dust();
    void SelectAll() { mark(true); }
    void DeselectAll() { mark(false); }

private:
    Task<> HandleFilterUpdate();
    void HandleItemClicked(Ref<items::ItemView> view);
    void UpdateSelection();
    Pin<items::ItemView> ItemToView(const Item& item);
    std::vector<Item> checkedItems() const;
    void mark(bool isChecked);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<Wardrobe> _wardrobe;
    Ref<items::FilterController> _filterController;
    Ref<items::ItemGridController> _itemGridController;
    Map<items::Rarity, Ref<items::DustController>> _dustControllers;
    Asset<SceneObject> _confirmPopupTemplate;
    Ref<OpacityGroup> _loadingContainer;
    Ref<Text> _selectedItems;
    Ref<Selectable> _selectAllButton, _deselectAllButton;
    Ref<loading::Loadable> _startButtonLoadable;
    std::vector<Ref<SceneObject>> _qualityControls, _rarityControls;
    Ref<SceneObject> _dustingContainer;
    Ref<BatchProgress> _progress;
    FIELDS(_configSubsystem, _itemSubsystem, _wardrobe, _filterController, _itemGridController, _dustControllers,
           _confirmPopupTemplate, _loadingContainer, _selectedItems, _selectAllButton, _deselectAllButton,
           _startButtonLoadable, _qualityControls, _rarityControls, _dustingContainer, _progress)
    OPERATIONS(Dust, SelectAll, DeselectAll)

    std::shared_ptr<items::Filter> _filter;
    items::ItemViews _views;
    Latest _rebuild;
};

/// What of it can go: neither worn nor with gems in it.
std::vector<Item> Dustable(const items::Filter& filter, const items::ItemSubsystem& itemSubsystem,
                           const Wardrobe& wardrobe);

/// Tells the sum before they go.
class InventoryMultiDustConfirmPopupController : public Component {
public:
    Promise<PopupResult> Open(int itemAmount, int dustAmount);

private:
    Ref<Text> _explanation;
    FIELDS(_explanation)
};

}
