/*
 * Draws one item card from an ItemView and reports presses back to it. Init binds the view and
 * sets picture, rarity and level at once; InitViewState follows a frame later and applies the
 * view's flags, the sockets and the frame. The view is the shared state: others change its flags
 * and fire its update, and the card's own handlers redraw after they have told the view. Many
 * widgets are optional, so they are tested before use.
 */
#include "game/UI/Items/ItemController.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::items {

COMPONENT(QualityContainer, Component)
COMPONENT(ItemController, Component)

using appearances::BorderState;

// Gives stars in halves, rounded down: 75 per cent is 7.5, floored to 7, and makes 3.5 stars.
void QualityContainer::Init(float qualityValue) { _stars->setValue(std::floor(qualityValue / 10) / 2); }

// ---- binding -----------------------------------------------------------------------------------------------------
void ItemController::Init(Pin<ItemView> view) {
    // A card can be bound again; without this the former view would go on updating it.
    if (_itemView) _itemView->OnItemUpdated.remove(this, &ItemController::UpdateItem);
    _itemView = std::move(view);
    _itemImage->setSprite(_itemsConfig->GetAppearance(_itemView->item.itemType).image);
    showRarity();
    if (_itemLevel) {
        static constexpr const char* levels[] = {"", "I", "II", "III", "IV", "V"};
        // The level's number is the index, from 0 for no text to 5 for "V". A higher level would
        // need another entry.
        _itemLevel->setText(levels[int(_itemView->item.itemType.identifier.level)]);
    }
    InitViewState().forget();
    _itemView->OnItemUpdated.add(this, &ItemController::UpdateItem);
}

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
void ItemController::showRarity() {
    auto rarity = _itemView->item.itemType.rarity;
    auto& appearance = _itemsConfig->GetRarityAppearance(rarity);
    _rarityBackground->setSprite(appearance.backgroundImage);
    _borderImage->setColor(appearance.color);
    // The banner keeps its old look for common things, which is harmless as InitViewState hides it
    // for them.
    if (!_rarityLevelBanner || rarity == Rarity::Common) return;
    _rarityLevelBanner->setSprite(appearance.bannerImage);
    _rarityLevelBanner->setColor(appearance.fontColor);
}

Task<> ItemController::InitViewState() {
    co_await scope.join();
    co_await WaitFor::Frames(1);    // whoever changes several flags sees one change
    // Fetched after the wait, so if Init has bound another view meanwhile, that one is drawn.
    auto& view = *_itemView;
    auto& type = view.item.itemType;
    // Accepts components, which are shown through their object(), as well as plain scene objects;
    // a missing widget is skipped.
    auto show = [](auto& widget, bool isShown) {
        if (!widget) return;
        if constexpr (requires { widget->object(); }) SetActiveSafe(&widget->object(), isShown);
        else SetActiveSafe(widget.get(), isShown);
    };
    show(_itemImage, view.showItemImage);
    show(_closeButton, view.closable && !view.pending);
    show(_checkableToggle, view.checkable);
    // Without notification, so that drawing the state doesn't pass for a press by the player.
    if (_checkableToggle) _checkableToggle->SetIsOnWithoutNotify(view.checked);
    if (_selectionToggle) _selectionToggle->SetIsOnWithoutNotify(view.selected);
    for (auto& image : _disabledImageList) image->setGrey(view.disabled);
    show(_pendingContainer, view.pending);
    if (_itemCountText) _itemCountText->setText(fmt::format("x{}", view.itemCount));
    show(_itemCountText, view.showItemCount);
    show(_itemDetailsContainer, view.showItemDetails);

    auto icon = _itemsConfig->pawnIcon(type.pawnType);
    if (_pawnTypeIcon) {
        SetActiveSafe(_pawnTypeIcon->object().parent(), view.showItemDetails && icon);
        _pawnTypeIcon->setSprite(icon);
    }
    // The kind sits in the top four bits: 0x20000012 >> 28 gives 2. The unsigned cast makes the
    // shift fill with zeros, so a set top bit can't turn the result negative.
    bool isWorn = std::uint32_t(type.identifier.type) >> 28 <= std::uint32_t(Rarity::Legendary);    // no chest, no pet
    show(_rarityLevelBanner, isWorn && type.rarity != Rarity::Common && type.identifier.level != Level::None
                                 && (!view.isGroup || view.showLevelOnGroup));
    // A group stands for several things and has no single quality to show.
    show(_quality, !view.isGroup && view.item.nftItem.quality > 0);
    if (_quality) _quality->Init(view.item.nftItem.qualityPercent());
    showSockets();
    showFrame();
}

void ItemController::showSockets() {
    // Gems set on the view win over those that the subsystem knows for the item.
    auto gems = _itemView->gems.empty() ? _itemSubsystem->GetSocketedGems(_itemView->item) : _itemView->gems;
    if (!_itemView->showSockets) gems.clear();
    for (std::size_t i = 0; i < _sockets.size(); ++i) {
        // Two gem entries on three sockets show the first two and hide the third. Entries beyond
        // the last socket are not drawn.
        SetActiveSafe(&_sockets[i]->object(), i < gems.size());
        if (i >= gems.size()) continue;
        auto* gem = _sockets[i]->object().children()[0]->find<Image>();
        // An entry without a gem is an open socket: it stays visible, with an empty sprite.
        auto data = gems[i] ? _itemSubsystem->GetGemData(gems[i]->itemType.identifier) : std::nullopt;
        gem->setSprite(data ? _itemsConfig->gemSprite(data->attribute) : Sprite{});
    }
}

void ItemController::showFrame() {
    // Each force flag works one way only: forceDefaultFrame takes the blessed frame from an NFT,
    // forceNftFrame gives it to something that is none.
    bool isBlessed = _itemView->ItemIsNFT() ? !_itemView->forceDefaultFrame : _itemView->forceNftFrame;
    bool isGolden = _itemView->golden || _itemView->item.nftItem.isGold();
    SetActiveSafe(&_borderImage->object(), _itemView->showBorder);
    _borderImage->setSprite(_itemsConfig->GetBorderImage(isGolden    ? BorderState::Gold
                                                         : isBlessed ? BorderState::Blessed
                                                                     : BorderState::Soulbound));
    // Null matters on a card that is bound again, as it removes the gold material of the item
    // before.
    _borderImage->setMaterial(isGolden ? _itemsConfig->goldMaterial() : nullptr);
    if (_goldSparkle) SetActiveSafe(_goldSparkle.get(), isGolden);
}

// ---- what its player does ----------------------------------------------------------------------------------------
void ItemController::FireItemClicked() {
    // Listeners may change the view, as the pet list does with selected, so the card is redrawn
    // afterwards.
    _itemView->FireItemClicked();
    InitViewState().forget();
}
void ItemController::FireItemCloseClicked() { _itemView->OnItemCloseClicked(_itemView); }
void ItemController::FireItemChecked(bool isChecked) {
    // Stored before the event, so that listeners who look at the view find the new state.
    _itemView->checked = isChecked;
    _itemView->OnItemChecked(_itemView, isChecked);
    InitViewState().forget();
}

Task<> ItemController::AnimateShow(float delay) {
    // The scale is read before it is set to zero, as it is the size to grow back to. The card
    // stays invisible during the delay.
    auto scale = transform().localScale();
    transform().setLocalScale(vec3(0));
    co_await tweenLocalScale(transform(), scale, _animationDuration).ease(_animationEase).delay(delay);
}

}
