#pragma once

#include "game/Kit/Items/ItemPools.h"
#include "game/UI/Forge/SocketPopups.h"

namespace tindlewick::forge {

/// How many gems of a kind and level are to be made: the first level out of dust, all others out of three of the level
/// below. It only asks.
class ForgeCreateGemsPopupController : public Component {
public:
    Promise<PopupResult> Open(items::ItemType type);
    int Amount() const { return _amount; }
    void SetMinAmount() { SetAmount(1); }
    void SetMaxAmount() { SetAmount(_maxAmount); }
    void DecrementAmount() { SetAmount(_amount - 1); }
    void IncrementAmount() { SetAmount(_amount + 1); }

private:
    void Init();
    Pin<items::ItemView> viewOf(const items::ItemType& type);
    void SetAmount(int value);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<SceneObject> _inputs;
    Ref<items::UniversalItemElement> _inputGem, _outputGem;
    Ref<items::DustController> _dustController;
    Ref<Text> _title, _amountText, _confirmText;
    Ref<Selectable> _minButton, _maxButton, _decrementButton, _incrementButton, _confirmButton;
    LocalizedString _createTitle, _forgeTitle, _createAmount, _forgeAmount;
    Color _unavailableColor{1, 0, 0, 1};
    FIELDS(_configSubsystem, _itemSubsystem, _inputs, _inputGem, _outputGem, _dustController, _title, _amountText,
           _confirmText, _minButton, _maxButton, _decrementButton, _incrementButton, _confirmButton, _createAmount,
           _forgeAmount, _createTitle, _forgeTitle, _unavailableColor)
    OPERATIONS(SetMinAmount, SetMaxAmount, DecrementAmount, IncrementAmount)
    items::ItemType _type;
    int _amount = 1, _maxAmount = 0;
};

}
