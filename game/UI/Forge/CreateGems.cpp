/*
 * Runs the question of how many gems to make. Open sets the type and the texts, Init reads how
 * many can be made, and SetAmount draws whatever depends on the amount. The buttons and updates of
 * items or dust end in SetAmount too, so limit, costs and buttons stay in step.
 */
#include "game/UI/Forge/CreateGems.h"

#include "engine/base/Culture.h"
#include "game/UI/Inventory/KindHeader.h"

namespace tindlewick::forge {

COMPONENT(ForgeCreateGemsPopupController, Component)

using items::ItemView, items::Level;
using Self = ForgeCreateGemsPopupController;

Promise<PopupResult> Self::Open(items::ItemType type) {
    _type = type;
    const bool isNew = type.identifier.level == Level::One;
    _title->SetRef(isNew ? _createTitle : _forgeTitle);
    _confirmText->SetRef(isNew ? _createAmount : _forgeAmount);
    _outputGem->Init(viewOf(type));
    _itemSubsystem->OnItemsUpdated.add(this, &Self::Init);
    _itemSubsystem->OnDustUpdated.add(this, &Self::Init);
    Init();
    return find<popups::Popup>()->Show();
}

Pin<ItemView> Self::viewOf(const items::ItemType& type) {
    auto view = Create<ItemView>(items::Item{type, {}});
    view->isGroup = view->showLevelOnGroup = view->forceNftFrame = true;
    // Compared with _type, which Open therefore sets before it makes the first view.
    const bool isOutput = type.identifier == _type.identifier;
    view->OnItemClicked.add(this, [place = isOutput ? _outputGem : _inputGem](Ref<ItemView> view) {
        inventory::Explain(place->find<Rect>(), view->item).forget();
    });
    return view;
}

void Self::Init() {
    _maxAmount = _itemSubsystem->GetForgeableGemsAmount(_type);
    // An update keeps the amount chosen so far, unless the new maximum is lower.
    SetAmount(_amount);
}

void Self::SetAmount(int value) {
    // The upper limit wins: of a maximum of 5 a wish for 9 becomes 5, and with a maximum of 0 the
    // amount is 0.
    _amount = std::min(std::max(value, 1), _maxAmount);
    const bool canMake = _maxAmount > 0;
    // Where none can be made, the costs of one are still shown, in the colour of what is
    // unavailable.
    const int shown = std::max(_amount, 1);
    const auto color = canMake ? std::nullopt : std::optional(_unavailableColor);
    const auto level = _type.identifier.level;
    SetActiveSafe(_inputs, level > Level::One);
    if (level > Level::One) {
        auto below = _type;
        below.identifier.level = Level(int(level) - 1);
        auto view = viewOf(below);
        // Three of the level below go into each gem, so for 4 gems this shows 12.
        view->itemCount = 3 * shown;
        view->showItemCount = true;
        view->countColor = color;
        _inputGem->Init(view);
    }
    auto& costs = _configSubsystem->server().dustSettings;
    _dustController->Init(_type.rarity, shown * (level == Level::One ? costs.costPerGemMint : costs.costPerGemMerge),
                          color);
    _amountText->setText(fmt::format("{}/{}", culture().format(_amount, "N0"), culture().format(_maxAmount, "N0")));
    _amountText->setColor(color);
    _confirmText->SetSubstitution("{amount}", culture().format(_amount, "N0"));
    // With one or none to make there is nothing to choose, so the steps are hidden.
    for (auto* step : {&_minButton, &_decrementButton, &_incrementButton, &_maxButton})
        SetActiveSafe(&(*step)->object(), _maxAmount > 1);
    _minButton->setInteractable(_amount > 1);
    _decrementButton->setInteractable(_amount > 1);
    _maxButton->setInteractable(_amount < _maxAmount);
    _incrementButton->setInteractable(_amount < _maxAmount);
    _confirmButton->setInteractable(canMake);
}

}
