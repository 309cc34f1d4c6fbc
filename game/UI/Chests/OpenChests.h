#pragma once

#include "engine/widgets/Slider.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::chests {

/// How many: a slider between a minus and a plus.
class InventoryOpenChestItemSliderController : public Component {
public:
    void Setup(int maxAmount, int amount, int minAmount);
    int Amount() const { return int(std::lround(_slider->value())); }
    void SetInteractable(bool value);
    Event<int> OnAmountChanged;    ///< only when the player chose

private:
    void Created() override;
    void ShowAmount();
    void Add() { _slider->setValue(_slider->value() + 1); }
    void Subtract() { _slider->setValue(_slider->value() - 1); }
    Ref<Text> _amountDesc;
    Ref<Slider> _slider;
    Ref<Selectable> _less, _more;
    FIELDS(OnAmountChanged, _amountDesc, _slider, _less, _more)
    OPERATIONS(Add, Subtract)
    bool _interactable = true;
};

/// Asks how many of a stack are to be opened, and has the server open them. What was in them comes with the chests
/// that the store then counts as opening.
class InventoryConfirmOpenChestController : public Component {
public:
    Promise<player::PopupResult> Open(items::Item chest, int maxAmount);
    Task<> OpenChest();

private:
    void Created() override;
    void OnAmountChanged(int amount);

    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<Text> _chestName, _containItemsLocalizationEvent;
    Ref<loading::Loadable> _confirmButtonLoadable;
    Ref<items::UniversalItemElement> _chestCard;
    Ref<InventoryOpenChestItemSliderController> _itemSlider;
    FIELDS(_itemsConfig, _itemSubsystem, _chestName, _containItemsLocalizationEvent, _confirmButtonLoadable, _chestCard,
           _itemSlider)
    OPERATIONS(OpenChest)
    items::Item _chest;
};

}
