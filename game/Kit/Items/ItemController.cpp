/*
 * Draws one item card from an ItemView and passes the player's taps back to that view. Init binds
 * the card to a view and paints what depends on the item; showState paints what depends on the
 * view's flags and runs again after taps, checks and changed settings. Its helpers share the
 * widgets' active flags, so their order matters: sockets first, then the marks that give way to
 * them, then the room that all of these need. The mark of what is worn shares the card's view and
 * sends its own click back through the card.
 */
#include "game/Kit/Items/ItemController.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Theme.h"
#include "game/Core/Audio/AudioController.h"

namespace tindlewick::items {

COMPONENT(ItemController, Component)
COMPONENT(EquippedItemController, Component)

using appearances::BorderState, appearances::GoldConfigElement;

// ---- binding -----------------------------------------------------------------------------------------------------
vec2 ItemController::originScale() const {
    // During a tween the transform holds a scale from halfway, so the one remembered from Init is
    // given instead.
    return isTweening(&object()) ? _originScale : vec2(transform().localScale());
}

void ItemController::Init(Pin<ItemView> view, vec2 scale) {
    _originScale = scale;
    // The old view lets go of the card before it is replaced; otherwise its updates would still
    // reach a card that shows something else. The new view must not be null, as it is used at
    // once.
    if (_itemView) _itemView->OnItemUpdated.remove(this, &ItemController::UpdateItem);
    _itemView = std::move(view);
    _itemView->OnItemUpdated.add(this, &ItemController::UpdateItem);
    SetDefaultRarity(_itemView->item.itemType.rarity);
    showImage(_itemView->item);
    if (_itemView->isMissing) _itemImage->setAlpha(0.5f);
    if (_itemLevel)
        _itemLevel->setText(_itemsConfig->GetLevelAppearance(_itemView->item.itemType.identifier.level).sign);
    showState();
}

void ItemController::Created() {
    // ShowQualityInPercent decides about class signs and empty sockets, so a changed setting
    // repaints the card, once it has a view.
    _settingsSubsystem->OnSettingsChanged.add(this, [this] {
        if (_itemView) showState();
    });
}
void ItemController::Destroyed() { killTweens(&object()); }

LocalizedString ItemController::GetLocalizedItemName() const {
    if (_itemView) return _itemsConfig->GetAppearance(_itemView->item.itemType).name;
    logError("[ItemController]: Item not initialized.");
    return {};
}
std::string ItemController::GetItemName() const {
    auto name = GetLocalizedItemName();
    return name.IsEmpty() ? "" : name.GetValue();
}

// ---- what it shows -----------------------------------------------------------------------------------------------
void ItemController::showImage(const Item& item) {
    // An item without a type has no picture of its own and gets that of its rarity.
    if (item.itemType.identifier.type == NftType::None)
        return SetImage(_itemsConfig->GetRarityAppearance(item.itemType.rarity).itemImage);
    auto& appearance = _itemsConfig->GetAppearance(item);
    appearances::showOnCard(*_itemImage, appearance.image, appearance.color, _pictureSize);
}
void ItemController::SetImage(Sprite sprite) { appearances::showOnCard(*_itemImage, sprite); }

void ItemController::SetDefaultRarity(Rarity rarity) {
    auto& appearance = _itemsConfig->GetRarityAppearance(rarity);
    _rarityBackground->setSprite(appearance.backgroundImage);
    _borderImage->setColor(appearance.color);
    // Common keeps the colour the text had, which doesn't show: showState hides the level of
    // common items.
    if (_itemLevel && rarity != Rarity::Common) _itemLevel->setColor(appearance.fontColor);
}

// Takes both scene objects and components, and passes over widgets that a template leaves out.
template <class T> static void show(const Ref<T>& widget, bool isShown) {
    if constexpr (std::same_as<T, SceneObject>) SetActiveSafe(widget, isShown);
    else if (widget) SetActiveSafe(&widget->object(), isShown);
}

// Needs a view; callers check for one or have just set it.
void ItemController::showState() {
    auto& view = *_itemView;
    auto& type = view.item.itemType;
    show(_itemImage, view.showItemImage);
    show(_closeButton, view.closable && !view.pending && (!_closesOnlyChosen || view.selected));
    show(_checkableToggle, view.checkable);
    if (_checkableToggle) _checkableToggle->SetIsOnWithoutNotify(view.checked);
    if (_selectionToggle) _selectionToggle->SetIsOnWithoutNotify(view.selected);
    const bool isGrey = view.disabled || view.pending;
    // A missing item greys the images of this list but not its own picture, which Init has made
    // half transparent instead.
    for (auto& image : _disabledImageList) image->setGrey(isGrey || view.isMissing);
    _itemImage->setGrey(isGrey);
    show(_pendingContainer, view.pending);
    // The text is written even for a count of 1, and then hidden below: 3 shows as x3, 1 as
    // nothing.
    if (_itemCountText && view.showItemCount) {
        _itemCountText->setText(fmt::format("x{}", view.itemCount));
        _itemCountText->setColor(view.isMissing ? Theme::current().color("dim") : view.countColor);
    }
    show(_itemCountText, view.showItemCount && view.itemCount != 1);
    show(_itemDetailsContainer, view.showItemDetails);
    const bool isLoose =
        ItemSubsystem::TypeIsChest(type.identifier.type) || ItemSubsystem::TypeIsPet(type.identifier.type);
    // What is of the first level leaves its picture free.
    const auto untold = view.isGroup ? Level::None : Level::One;
    // A single item tells its level from the one above Level::One. A group starts at Level::One
    // itself, but needs showLevelOnGroup as well.
    const bool hasLevel = !isLoose && !view.isMissing && type.rarity != Rarity::Common && type.identifier.level > untold
                          && (!view.isGroup || view.showLevelOnGroup);
    show(_itemLevel, hasLevel);
    showClass();
    showSockets();
    showFrame();
    showMarks();
    makeRoom();
    showAction();
}

// In the foot there is no room for it beside how well a thing is made.
void ItemController::showClass() {
    auto& view = *_itemView;
    const auto& type = view.item.itemType;
    const auto kind = type.identifier.type;
    const bool hasClass =
        !ItemSubsystem::TypeIsChest(kind) && !ItemSubsystem::TypeIsPet(kind) && !ItemSubsystem::TypeIsGem(kind);
    // An empty sprite stands for no class, and hides both signs further down.
    const auto icon = hasClass && view.showPawnType ? _itemsConfig->pawnIcon(type.pawnType) : Sprite{};
    const bool hasDetails = _settingsSubsystem->settings().ShowQualityInPercent();
    for (auto& sign : {_pawnTypeIcon, _classInFoot}) {
        if (!sign) continue;
        sign->setSprite(icon);
        sign->setColor(_itemsConfig->pawnColor(type.pawnType));
    }
    // The two signs exclude each other: this one needs quality not to be in percent, the other
    // needs it to be.
    show(_classInFoot, icon && view.isClassInFoot && view.isEquipment() && !hasDetails);
    // The parent is switched, so whatever else lies in it comes and goes with the icon.
    if (_pawnTypeIcon)
        SetActiveSafe(_pawnTypeIcon->object().parent(),
                      icon && !view.wearer && (view.showItemDetails || view.isEquipment()) && hasDetails);
}

// On a small card one sign can be read, and two can't: its gems weigh more than who wears it.
void ItemController::showMarks() {
    auto& view = *_itemView;
    // Reads what showSockets has just switched, so it has to run after it.
    const bool hasSockets = std::ranges::any_of(_sockets, [](auto& one) { return one->object().isActiveSelf(); });
    const bool isLocked = view.equipState != EquipState::NotEquipped;
    if (_equippedItemController) {
        // Init switches the mark on for a wearer as well. That's why hiding it beside gems comes
        // afterwards; a mark with an equip state stays.
        _equippedItemController->Init(_itemView);
        if (hasSockets && !isLocked) SetActiveSafe(&_equippedItemController->object(), false);
    }
    const bool isBetter = view.isBetter && !view.wearer && !view.checkable;    // they'd cover it
    show(_better, isBetter);
    if (!hasSockets) return;
    constexpr float below = 66;    // another mark
    auto& sockets = *_sockets.front()->rect().above();
    // The place is remembered once, before the first move. Measured anew each time, the sockets
    // would sink by another 66 with every repaint; so a top of 0 gives -66 with a mark and 0 again
    // without.
    if (!_top) _top = sockets.at().y;
    sockets.setAtY(*_top - (isLocked || isBetter || view.checkable ? below : 0));
}

void ItemController::makeRoom() {
    auto isShown = [](const auto& mark) { return mark && mark->object().isActiveSelf(); };
    // Goes by the active flags, so the sockets and marks must be settled before.
    const bool isMarked = isShown(_equippedItemController) || isShown(_better) || isShown(_checkableToggle)
                          || std::ranges::any_of(_sockets, isShown);
    auto& place = _itemImage->rect();
    // As with the sockets, the first place is kept, so that repeated calls don't push the picture
    // further aside.
    if (!_middle) _middle = place.at().x;
    place.setAtX(*_middle + (isMarked ? _aside : 0));
}

std::vector<std::optional<Item>> ItemController::GetSocketedGems(const ItemView& view) const {
    if (!view.offer) return _itemSubsystem->GetSocketedGems(view.item);
    std::vector<std::optional<Item>> gems;
    // One entry for each socket, in the order of the sockets, with a gap where no gem has its id.
    // Sockets 7 and 9 with gem 9 alone give a gap and then the gem.
    for (auto& socket : view.offer->sockets) {
        auto gem = std::ranges::find(view.offer->socketedGems, socket, &NFTItem::id);
        gems.push_back(gem != view.offer->socketedGems.end() ? _itemSubsystem->NFTToItem(*gem) : std::nullopt);
    }
    return gems;
}

void ItemController::showSockets() {
    const bool hasDetails = _settingsSubsystem->settings().ShowQualityInPercent();
    const bool hasSockets = _itemView->showSockets && (!_itemView->gems.empty() || hasDetails);
    // Gems named by the view come before those looked up for the item. An empty list hides every
    // socket.
    auto gems = !hasSockets                ? std::vector<std::optional<Item>>()
                : !_itemView->gems.empty() ? _itemView->gems
                                           : GetSocketedGems(*_itemView);
    for (std::size_t i = 0; i < _sockets.size(); ++i) {
        // With three sockets and a list of a gem and a gap, the first is shown, the second only
        // with details, the third not at all.
        SetActiveSafe(&_sockets[i]->object(), i < gems.size() && (gems[i] || hasDetails));    // empty ones say little
        if (i >= gems.size()) continue;
        // The socket's own image is the frame; the gem is drawn by its first child.
        auto* gem = _sockets[i]->object().children()[0]->find<Image>();
        gem->setSprite(gems[i] ? _itemsConfig->GetAppearance(*gems[i]).image : Sprite{});
    }
}

void ItemController::showFrame() {
    // Each force flag works on one kind: forceDefaultFrame takes the blessed frame from an NFT,
    // forceNftFrame gives it to anything else. Gold beats both below.
    bool isBlessed = _itemView->ItemIsNFT() ? !_itemView->forceDefaultFrame : _itemView->forceNftFrame;
    bool isGolden = _itemView->golden || _itemView->item.nftItem.isGold();
    SetActiveSafe(&_borderImage->object(), _itemView->showBorder);
    _borderImage->setSprite(_itemsConfig->GetBorderImage(isGolden    ? BorderState::Gold
                                                         : isBlessed ? BorderState::Blessed
                                                                     : BorderState::Soulbound));
    _borderImage->setMaterial(isGolden ? _itemsConfig->goldMaterial() : nullptr);
    if (_closeButton) _closeButton->setSprite(_itemsConfig->GetQualitySprite(GoldConfigElement::CloseButton, isGolden));
    for (auto& socket : _sockets)
        socket->setSprite(_itemsConfig->GetQualitySprite(GoldConfigElement::Socket, isGolden));
    show(_goldSparkle, isGolden);
    show(_nftSparkle, !_itemView->showBorder && _itemView->showNftSparkles);
}

void ItemController::showAction() {
    if (!_actionButton) return;
    auto& action = _itemView->action;
    SetActiveSafe(&_actionButton->object(),
                  action && !_itemView->pending && action->state.buttonState != ActionButtonState::Hidden);
    // Without an action the button is hidden by now, and there is no state to read.
    if (!action) return;
    _actionButton->setInteractable(action->state.buttonState == ActionButtonState::Enabled);
    if (_actionText) _actionText->SetRef(action->actionName);
}

void ItemController::UpdateView() {
    if (_itemView) Init(_itemView);
}

void ItemController::RefreshItem() {
    if (!_itemView) return;
    showState();
    if (!_itemView->action) return;
    auto& state = _itemView->action->state;
    // Neither a step nor a reset is asked for, so a running tween is left alone.
    if (state.scaleModifierOnExecute == 0 && !state.resetScale) return;
    // The step is added to the present scale, so it builds up: 1 with a step of 0.1 becomes 1.1,
    // and 1.2 after the next. A reset goes before the step and is used up by it.
    auto scale = state.resetScale ? vec3(_originScale, 1) : transform().localScale() + state.scaleModifierOnExecute;
    state.resetScale = false;
    tweenLocalScale(transform(), scale, 0.1f);
}

// ---- what its player does. An empty card takes no taps. -----------------------------------------------------------
void ItemController::FireItemClicked() {
    if (!_itemView) return;
    _itemView->FireItemClicked();
    // Whoever listens may have changed the view's flags, for instance selected.
    showState();
}
void ItemController::FireActionClicked() {
    if (!_itemView) return;
    _itemView->FireActionClicked();
    RefreshItem();
}
void ItemController::FireItemCloseClicked() {
    if (_itemView) _itemView->FireItemCloseClicked();
}
void ItemController::FireItemChecked(bool isChecked) {
    if (!_itemView) return;
    // Stored before the event, so that listeners find the new value in the view. The repaint sets
    // the toggle without notice and so doesn't come back here.
    _itemView->checked = isChecked;
    _itemView->FireItemChecked(isChecked);
    showState();
}

// ---- moves -------------------------------------------------------------------------------------------------------
void ItemController::ResetScale() {
    // A tween left running would overwrite the scale set here.
    killTweens(&object());
    transform().setLocalScale({_originScale, 1});
}

Task<> ItemController::AnimateShow(float delay) {
    killTweens(&object());
    // Shrunk to nothing before the delay starts, so the card stays unseen until its turn.
    transform().setLocalScale(vec3(0));
    co_await tweenLocalScale(transform(), {_originScale, 1}, _animationDuration).ease(_animationEase).delay(delay);
}

Task<> ItemController::AnimateImage(Item item) {
    auto& image = *_itemImage;
    // Changes the picture alone; the view keeps its item, and the next Init paints that one again.
    showImage(item);
    image.setAlpha(0);
    image.transform().setLocalScale(vec3(2));
    // Not awaited, as it runs beside the scaling and takes the same half second.
    image.tweenAlpha(1, 0.5f).ease(Ease::OutQuint);
    co_await tweenLocalScale(image.transform(), vec3(1), 0.5f).ease(Ease::OutQuint);
}

// ---- the mark of what is worn ------------------------------------------------------------------------------------
void EquippedItemController::Init(Pin<ItemView> itemView) {
    _itemView = std::move(itemView);
    auto state = _itemView->equipState;
    SetActiveSafe(&object(), state != EquipState::NotEquipped || _itemView->wearer);
    bool isGolden = _itemView->golden || _itemView->item.nftItem.isGold();
    // The wearer's face takes the place of the lock, except when the item is ready to unlock: then
    // the lock has to be seen.
    const bool hasFace = _face && _itemView->wearer && state != EquipState::ReadyToUnlock;
    show(_face, hasFace);
    if (hasFace) _face->setSprite(_itemView->wearer);
    for (auto& [key, lock] : _equipStateConfig) {
        // At most the lock of the present state is on, and none beside a face.
        SetActiveSafe(&lock->object(), key == state && !hasFace);
        lock->setSprite(_itemsConfig->GetQualitySprite(
            key == EquipState::Equipped ? GoldConfigElement::Lock : GoldConfigElement::UnlockReady, isGolden));
    }
}

Task<> EquippedItemController::HandleClick() {
    // Held for the length of the shake, and compared afterwards with what the card has by then.
    auto view = _itemView;
    if (auto* sound = _equipStateSounds.find(view->equipState)) audio::AudioController::PlayEffect(*sound);
    auto* lock = _equipStateConfig.find(view->equipState);
    // The face is shaken if it is shown, else the lock of this state. With neither, the click goes
    // through at once.
    if (auto mark = _face && _face->object().isActiveSelf() ? Ref(_face.get()) : lock ? *lock : Ref<Image>()) {
        killTweens(&mark->object(), true);
        co_await shakePosition(mark->transform(), _shakeDuration, {.strength = vec3(_shakeStrength, 0)});
    }
    if (view.get() == _itemView.get())    // a list may have given the card another item meanwhile
        findAbove<ItemController>()->FireItemClicked();
}

}
