#pragma once

#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Items/ItemView.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"

// What a panel about one kind of item does with the things that are chosen in it.
namespace tindlewick::inventory {

using items::Item, items::ItemView;

/// Turns what was checked into dust, once its player has confirmed it.
class InventoryDestroyContentController : public Component {
public:
    void AddItem(Item item);
    void RemoveItem(const Item& item);
    void Clear();
    Task<> OpenDestroyItems();

private:
    void Enabled() override { Clear(); }
    void UpdateDestroyButton();
    Asset<SceneObject> _dustItemsTemplate;
    Ref<Text> _destroyButtonText;
    Ref<Selectable> _destroyButton;
    Maybe<SceneObject> _whileEmpty;    // gives its room to the values of what is chosen
    FIELDS(_dustItemsTemplate, _destroyButtonText, _destroyButton, _whileEmpty)
    OPERATIONS(OpenDestroyItems)
    std::vector<Item> _items;
};

/// Offers the one that was chosen at the market.
class InventorySellContentController : public Component {
public:
    void SetItemSelected(Pin<ItemView> selectedItemView);
    Task<> OpenSellItem();

private:
    void Enabled() override { SetItemSelected({}); }
    Asset<SceneObject> _sellItemTemplate;
    Ref<Text> _sellButtonText;
    Ref<Selectable> _sellButton;
    int _itemsNeeded = 1;
    Maybe<SceneObject> _whileEmpty;
    FIELDS(_sellItemTemplate, _sellButtonText, _sellButton, _itemsNeeded, _whileEmpty)
    OPERATIONS(OpenSellItem)
    Pin<ItemView> _selectedItemView;
};

}
