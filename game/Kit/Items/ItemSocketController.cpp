/*
 * Keeps the state of one gem socket and draws it: locked or open, empty or filled, selected,
 * pending. Methods that change the state end in show, which sets every part anew from the fields,
 * so no part has to be updated by itself. Presses don't change the state here; they are passed on
 * as events, and whoever listens calls Lock, Unlock, SetGem or Clear.
 */
#include "game/Kit/Items/ItemSocketController.h"

#include "engine/base/Enums.h"
#include "engine/base/Percent.h"

namespace tindlewick::items {

COMPONENT(ItemSocketController, Component)

void ItemSocketController::listen(const Ref<Button>& button, Event<Ref<ItemSocketController>>& event) {
    // Not every socket has all these buttons; one that is absent is passed over.
    if (!button) return;
    // The event is held by reference and must live as long as the handler; those passed here are
    // the socket's own. Pending is checked at the time of the press, so a waiting socket ignores
    // it.
    button->onClick.add(this, [this, &event] {
        if (!_pending) event(this);
    });
}

void ItemSocketController::Created() {
    if (auto* own = find<Button>()) listen(own, onClick);
    listen(_clearButton, onClearClick);
    listen(_selectButton, onSelectClick);
    listen(_unlockButton, onUnlockClick);
    show();
}

// ---- what is in it -----------------------------------------------------------------------------------------------
void ItemSocketController::Lock(bool unlockable) {
    // Locking drops the gem and sets the price back to 0, so a caller must set the real price
    // after Lock, not before.
    _gem = {};
    _isLocked = true;
    _isUnlockable = unlockable;
    SetUnlockPrice("0");
    show();
}

void ItemSocketController::Unlock() {
    // Does nothing on a socket that is open already or was locked with unlockable false.
    if (!_isLocked || !_isUnlockable) return;
    _gem = {};
    _isLocked = false;
    show();
}

void ItemSocketController::SetGem(const std::optional<Item>& item) {
    if (_isLocked) return;
    // No item means emptying, and that raises no onGemSet. An item that isn't a gem is ignored,
    // and the gem from before stays.
    if (!item) return Clear();
    if (!ItemSubsystem::TypeIsGem(item->itemType.identifier.type)) return;
    _gem = item;
    show();
    // Raised after show, so listeners find the socket with its new look.
    onGemSet(this);
}

void ItemSocketController::Clear() {
    if (_isLocked) return;
    _gem = {};
    show();
}

void ItemSocketController::Select() {
    _isSelected = true;
    show();
}
void ItemSocketController::Deselect() {
    _isSelected = false;
    show();
}
void ItemSocketController::setPending(bool pending) {
    _pending = pending;
    show();
}

void ItemSocketController::SetUnlockPrice(std::string text, std::optional<Color> color) {
    if (!_unlockPrice) return;
    _unlockPrice->setText(std::move(text));
    _unlockPrice->setColor(color);
}

void ItemSocketController::showBoost() {
    const auto gem = _gem ? _itemSubsystem->GetGemData(_gem->itemType.identifier) : std::nullopt;
    // The parent of the text is switched, so what surrounds the text goes with it. Without data
    // for the gem the old text stays, but hidden.
    SetActiveSafe(_boost->object().parent(), gem.has_value());
    if (!gem) return;
    const auto color = appearances::markOf(_attributesConfig->GetGemAttributeColor(gem->attribute));
    // A boost of 0.15 becomes 15. It is rounded, not cut, so a product just below a whole number
    // doesn't lose one.
    const auto boost = percent(std::to_string(std::lround(gem->boost * 100)));
    _boost->setText(fmt::format("<sprite name=\"{}\" color={}> {} +{}", nameOf(gem->attribute), color,
                                _attributesConfig->GetGemAttributeName(gem->attribute), boost));
}

// ---- how it looks ------------------------------------------------------------------------------------------------
void ItemSocketController::show() {
    auto toggle = [](auto& part, bool isShown) {
        if (part) SetActiveSafe(&part->object(), isShown);
    };
    // Being selected goes before being locked: a locked socket that is selected has the selection
    // frame, and its lock still shows.
    _frame->setSprite(_isSelected ? _selectionFrame : _isLocked ? _lockedFrame : _defaultFrame);
    auto* appearance = _gem ? &_itemsConfig->GetAppearance(*_gem) : nullptr;
    // Without a gem both sprite and colour are reset, or the last gem would stay in view.
    _gemIcon->setSprite(appearance ? appearance->image : Sprite{});
    _gemIcon->setColor(appearance ? appearance->color : std::nullopt);
    if (_rarityBackground)
        _rarityBackground->setColor(
            _itemsConfig->GetRarityAppearance(_gem ? _gem->itemType.rarity : Rarity::Common).color);
    toggle(_rarityBackground, _gem.has_value());
    toggle(_gemLight, _gem.has_value());
    toggle(_lock, _isLocked);
    if (_boost) showBoost();
    SetActiveSafe(_pendingContainer, _pending);
    // Pending hides all three buttons. Otherwise clearing needs a gem, selecting an open and empty
    // socket, and unlocking a locked one that may be opened, so the last two never show together.
    toggle(_clearButton, _showClearButton && _gem && !_pending);
    toggle(_selectButton, _showActionButtons && !_isLocked && !_gem && !_pending);
    toggle(_unlockButton, _showActionButtons && _isLocked && _isUnlockable && !_pending);
}

}
