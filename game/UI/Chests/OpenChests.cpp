/*
 * Lets the player choose how many chests to open and then opens them. The slider reports each
 * change to the popup, which multiplies it into the number of items to expect. Open prepares both
 * and returns the popup's promise; OpenChest sends the request and then answers the popup with
 * yes.
 */
#include "game/UI/Chests/OpenChests.h"

namespace tindlewick::chests {

COMPONENT(InventoryOpenChestItemSliderController, Component)
COMPONENT(InventoryConfirmOpenChestController, Component)

constexpr int mostAtOnce = 50;    // the server opens no more

// ---- how many -----------------------------------------------------------------------------------------------------
void InventoryOpenChestItemSliderController::Created() {
    _slider->onValueChanged.add(this, [this](float) {
        ShowAmount();
        OnAmountChanged(Amount());
    });
}

void InventoryOpenChestItemSliderController::Setup(int maxAmount, int amount, int minAmount) {
    _slider->setRange(float(minAmount), float(maxAmount));
    // Set silently, so listeners hear nothing; Open passes on the first amount itself.
    _slider->setValueSilently(float(amount));
    _amountDesc->SetSubstitution("{maxAmount}", std::to_string(maxAmount));
    ShowAmount();
}

void InventoryOpenChestItemSliderController::ShowAmount() {
    _amountDesc->SetSubstitution("{amount}", std::to_string(Amount()));
    _slider->setInteractable(_interactable);
    // The buttons lock at their own end of the range, so this has to run after a change of value,
    // range or interactability.
    _less->setInteractable(_interactable && _slider->value() > _slider->least());
    _more->setInteractable(_interactable && _slider->value() < _slider->most());
}

void InventoryOpenChestItemSliderController::SetInteractable(bool value) {
    _interactable = value;
    ShowAmount();
}

// ---- the popup ----------------------------------------------------------------------------------------------------
void InventoryConfirmOpenChestController::Created() {
    _itemSlider->OnAmountChanged.add(this, &InventoryConfirmOpenChestController::OnAmountChanged);
}

Promise<player::PopupResult> InventoryConfirmOpenChestController::Open(items::Item chest, int maxAmount) {
    // Stored first, because OnAmountChanged looks up the chest's data through it.
    _chest = std::move(chest);
    _chestCard->Init(Create<items::ItemView>(items::Item{_chest.itemType, {}}));
    const int most = std::min(maxAmount, mostAtOnce);
    // Of 80 chests 50 can be chosen, from 1 to 50, starting at 50. A single chest gets the range 0
    // to 1 instead of 1 to 1, which would have no length, and the slider is locked at 1.
    _itemSlider->Setup(most, most, most > 1 ? 1 : 0);
    _itemSlider->SetInteractable(most > 1);
    OnAmountChanged(most);
    _chestName->SetRef(_itemsConfig->GetAppearance(_chest).name);
    return find<popups::Popup>()->Show();
}

void InventoryConfirmOpenChestController::OnAmountChanged(int amount) {
    auto* data = _itemSubsystem->GetChestData(_chest.itemType.identifier.type);
    // Three chests of five items each announce 15; a chest without data announces 0.
    _containItemsLocalizationEvent->SetSubstitution("{amount}", std::to_string(amount * (data ? data->itemAmount : 0)));
}

Task<> InventoryConfirmOpenChestController::OpenChest() {
    co_await scope.join();
    // A second press during the request is ignored.
    if (_confirmButtonLoadable->isLoading()) co_return;
    {
        // The button is held until this block ends, before the popup is answered.
        auto waiting = _confirmButtonLoadable->Hold();
        _itemSlider->SetInteractable(false);
        // A cancellation is passed on and ends the task; other errors are shown to the player.
        try {
            co_await _itemSubsystem->OpenChests(_chest.nftItem, std::max(_itemSlider->Amount(), 1));
        } catch (const Cancelled&) { throw; } catch (const std::exception&) {
            player::playerMessages().ShowErrorMessage(std::current_exception());
        }
    }
    find<popups::Popup>()->Yes();
}

}
