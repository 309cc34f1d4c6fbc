/*
 * Shows one pawn of the army, or a class as a preview, with its figure, item slots and attributes,
 * and lets the player change it. Select and Preview both run through InitItems, which fills _items
 * and _attributes; slots, figure and comparisons are drawn from these. Clicking a slot opens the
 * item selection, whose events try an item on, take it back or equip it. Edits to equipment and
 * place go through Change, which waits for its turn at the army subsystem and redraws the pawn if
 * saving fails. Actions on a pawn do nothing during a preview.
 */
#include "game/UI/Armory/ArmoryPawnDisplay.h"

#include "engine/localization/LocalizationSettings.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Popovers/ItemPopovers.h"
#include "game/UI/Armory/PawnPopups.h"
#include "protocol/Faces.h"

namespace tindlewick::armory {

COMPONENT(ArmoryPawnDisplay, Component)
COMPONENT(ArmoryPawnTypeSelector, Component)

using items::Item, items::ItemView, items::ItemSubsystem, wire::PawnType;

void ArmoryPawnDisplay::Created() {
    // InitSlot looks its slot up here without a check, so any category handed to it needs a card
    // in _slotControls.
    for (auto& [category, card] : _slotControls)
        _pawnItemSlots.set(category, std::make_shared<items::ItemSlot>(*card, category));
    _itemSelection->onSelect.add(this, &ArmoryPawnDisplay::HandleItemEquip);
    _itemSelection->onPreSelect.add(this, &ArmoryPawnDisplay::HandleItemEquipPreview);
    _itemSelection->onCancel.add(this, &ArmoryPawnDisplay::HandleItemEquipCanceled);
    _attributesControl->OnAttributeClicked.add(this, &ArmoryPawnDisplay::HandleAttributeClicked);
    // A save can fill or free the support, which decides whether a pawn may still be moved there.
    _armorySubsystem->OnPawnsSaved.add(this, &ArmoryPawnDisplay::ShowButtons);
    _typeSelector->OnSelected.add(this, &ArmoryPawnDisplay::Preview);
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(this, [this](Ref<localization::Locale>) {
        // A preview keeps its texts as they are; for a pawn ShowPawn is enough, as the figure has
        // no words on it.
        if (IsPreview() || !_display.armoryPawn) return;
        CloseSelection();
        ShowPawn();
    });
    _canvasGroup->setAlpha(0);
    ShowBadges({});
}

void ArmoryPawnDisplay::Disabled() {
    CloseSelection();
    if (auto* stage = _mainMenuSubsystem->PawnPreview()) stage->StopPreview();
}

// ---- who is shown -------------------------------------------------------------------------------------------------
void ArmoryPawnDisplay::Select(const cards::HeroDisplay& heroDisplay) {
    if (heroDisplay.IsEmpty() || !heroDisplay.armoryPawn) return;
    // Worked out before _display is overwritten below, as it compares the old pawn with the new
    // one.
    const bool isSame = !IsPreview() && _display.armoryPawn && _display.armoryPawn->id == heroDisplay.armoryPawn->id;
    // The same pawn arriving again, with fresh data for instance, leaves an open selection alone.
    if (!isSame) CloseSelection();
    _typeSelector->Hide();
    _type = PawnType::None;
    _display = heroDisplay;
    ShowPawn();
    // A new figure is placed for another pawn, after a preview or when there is none; otherwise
    // the standing one only changes its clothes.
    if (!isSame || !_previewPawn) PlaceFigure(_display.armoryPawn->type);
    else ArmFigure();
    Show();
}

void ArmoryPawnDisplay::ShowPawn() {
    ShowButtons();
    InitItems();
    const bool isLed = _display.hero && _display.hero->definition;
    if (_display.hero) _name->setText(_heroesSubsystem->GetHeroName(*_display.hero));
    else if (auto* look = _pawnConfig->GetAppearance(_display.armoryPawn->type)) _name->SetRef(look->name);
    SetActiveSafe(&_levelText->object(), isLed);
    if (isLed) _levelText->SetSubstitution("{level}", std::to_string(_display.hero->level));
}

void ArmoryPawnDisplay::Preview(PawnType type) {
    if (type == _type) return;
    CloseSelection();
    // Set before InitItems, which picks the starter items by this type.
    _type = type;
    InitItems();
    if (auto* look = _pawnConfig->GetAppearance(type)) _name->SetRef(look->name);
    SetActiveSafe(&_levelText->object(), false);
    PlaceFigure(type);
    Show();
}

// First that of whoever is looked at.
void ArmoryPawnDisplay::OpenClasses() {
    if (_display.armoryPawn) _typeSelector->setDefault(_display.armoryPawn->type);
    _typeSelector->Show();
}

void ArmoryPawnDisplay::CloseClasses() {
    _typeSelector->Hide();
    // Hands over a copy, because Select assigns its parameter to _display. Coming from a preview,
    // Select doesn't take the pawn for the same one and places its figure anew.
    if (_display.armoryPawn) Select(cards::HeroDisplay(_display));
    else Hide(false);
}

void ArmoryPawnDisplay::ShowButtons() {
    // With no pawn this counts as core, so the button towards the support is the one shown.
    const bool isCore = !_display.armoryPawn || _display.armoryPawn->isCore;
    SetActiveSafe(&_moveToCoreButton->object(), !isCore);
    SetActiveSafe(&_moveToSupportButton->object(), isCore);
    _moveToSupportButton->setInteractable(!_armorySubsystem->IsSupportFull());
    _unequipAllButton->setInteractable(
        _display.armoryPawn
        && std::ranges::any_of(_display.armoryPawn->equipment, [](auto& worn) { return !worn.second.empty(); }));
}

void ArmoryPawnDisplay::Show() {
    auto fade = [this](OpacityGroup& group, bool isShown, float seconds) {
        // A fade still under way is ended first, or two would pull at the same alpha. Whether the
        // group takes input changes at once, not at the end of the fade.
        killTweens(&group);
        group.setInteractable(isShown);
        group.setTakesPointer(isShown);
        group.tweenAlpha(isShown, seconds).ease(_fadeEasing);
    };
    fade(*_canvasGroup, true, _fadeDuration);
    fade(*_selectedActionsCanvasGroup, !IsPreview(), _fadeDuration);
    fade(*_previewActionsCanvasGroup, IsPreview(), _fadeDuration);
    for (auto& part : _ofPawnsOnly) SetActiveSafe(part, !IsPreview());
    if (_turnPreview) _turnPreview->canTurn = !IsPreview();
}

void ArmoryPawnDisplay::Hide(bool instant) {
    if (auto* stage = _mainMenuSubsystem->PawnPreview()) stage->StopPreview();
    killTweens(_canvasGroup.get());
    _canvasGroup->setInteractable(false);
    _canvasGroup->setTakesPointer(false);
    _canvasGroup->tweenAlpha(0, instant ? 0 : _fadeDuration).ease(_fadeEasing);
    // Forgets the previewed class, or Preview would take the same class for one already shown and
    // return at once.
    _type = PawnType::None;
}

void ArmoryPawnDisplay::ShowBadges(const std::vector<Category>& slots) {
    for (auto& [category, badge] : _displaySlotBadges) SetActiveSafe(badge, std::ranges::count(slots, category) > 0);
}

// ---- the figure. Without a stage, in a picture of the screen alone, there is none.
void ArmoryPawnDisplay::PlaceFigure(PawnType type) {
    auto* stage = _mainMenuSubsystem->PawnPreview();
    // A preview belongs to no hero and takes look 0; a pawn's look comes from its hero's id.
    const int look = IsPreview() ? 0 : heroes::faceOf(_display.armoryPawn->heroId);
    _previewPawn = stage ? stage->StartPreview(type, IsPreview(), look) : nullptr;
    if (!_previewPawn) return;
    ArmFigure();
    _previewPawn->animations().SetStance(animations::Stance::Idle);    // nothing before his face
}

void ArmoryPawnDisplay::ArmFigure() {
    if (!_previewPawn) return;
    for (auto& item : _items) _previewPawn->Equip(item);
}

// ---- what it wears ------------------------------------------------------------------------------------------------
items::AttributeSet ArmoryPawnDisplay::AttributesOf(const std::vector<Item>& items) const {
    // The hero counts only for a pawn that has one; in a preview the numbers come from the items
    // alone.
    return _armorySubsystem->attributesOf(items, !IsPreview() && _display.hero ? &*_display.hero : nullptr);
}

void ArmoryPawnDisplay::InitItems() {
    _items.clear();
    if (!IsPreview()) _items = items::GetItems(*_display.armoryPawn, *_itemSubsystem);
    else
        for (auto& [category, card] : _slotControls)
            _items.push_back(_itemSubsystem->GetDefaultBrokenItem(_type, category));
    _attributes = AttributesOf(_items);
    const auto limit = _armorySubsystem->limitOf(_items);
    SetActiveSafe(_limit->object().parent(), limit.has_value());
    if (limit) _limit->SetSubstitution("{level}", std::to_string(int(*limit)));
    // While a slot is open the rows may be comparing with an item being tried, so they are left
    // alone; HandleItemEquipCanceled writes the new _attributes when the choice ends.
    if (!_selectedItemSlot) {
        _attributesControl->InitControls(_attributes);
        _armoryBlessing->Init(_attributes);
    }
    for (auto& [category, card] : _slotControls) {
        auto item = std::ranges::find(_items, category, [](auto& item) { return item.itemType.category; });
        // A category in which nothing is worn still gets a card, with the unidentified item.
        InitSlot(category, item != _items.end() ? *item : ItemSubsystem::UnidentifiedItem());
    }
}

void ArmoryPawnDisplay::InitSlot(Category category, const Item& item) {
    auto& slot = **_pawnItemSlots.find(category);
    // Closing a card puts the starter item in its place, so a starter item itself has nothing to
    // close.
    const bool isClosable = !IsPreview() && !ItemSubsystem::TypeIsBrokenItem(item.itemType.identifier.type);
    // A card that would look the same is kept. That is also why, after Equip has drawn an item
    // ahead, the redraw that follows a save needn't build its card again.
    if (auto& shown = slot.itemView(); shown && shown->item.nftItem.id == item.nftItem.id
                                       && shown->item.itemType.identifier == item.itemType.identifier
                                       && shown->closable == isClosable)
        return;
    auto view = Create<ItemView>(item);
    view->showItemDetails = false;
    view->showEquipmentDetails = true;
    view->closable = isClosable;
    view->selected = _selectedItemSlot == category;
    // The limit of this item alone, while the label in InitItems shows that of the whole outfit.
    view->countedLevel = _armorySubsystem->limitOf({item});
    view->OnItemClicked.add(this, [this, category](auto&) { HandleSlotClicked(category); });
    view->OnItemCloseClicked.add(this, [this, category](auto&) {
        // An open choice for this slot was built around the item that now goes, so it closes
        // first.
        if (_selectedItemSlot == category) CloseSelection();
        Equip(_itemSubsystem->GetDefaultBrokenItem(_display.armoryPawn->type, category)).forget();
    });
    slot.AddItem(view);
    slot.itemController().Init(view);
}

// ---- choosing something else
void ArmoryPawnDisplay::HandleSlotClicked(Category category) {
    if (IsPreview()) return;
    // Remembered now, because the cancelling below empties _selectedItemSlot. With the head slot
    // open, a click on it only closes the list, while a click on the weapon slot deselects the
    // head and opens the weapons.
    const bool wasSelected = _selectedItemSlot == category;
    if (_selectedItemSlot) HandleItemEquipCanceled();
    if (wasSelected) return _itemSelection->Close();

    auto& slot = **_pawnItemSlots.find(category);
    _selectedItemSlot = category;
    slot.Select();
    _itemSelection->Close();    // it builds upon the filter that goes now
    _choice.emplace(true);
    _choice->UpdateTypes(_display.armoryPawn->type, true).UpdateCategories(category, true);
    if (_filter) _filter->Init(*_choice);
    // The worn item goes along as the preselected one, which keeps it in a list that otherwise
    // leaves out worn items.
    _itemSelection->Open(Create<ArmoryViewBuilder>(*_choice, slot.itemView()->item), _itemDetails);
}

void ArmoryPawnDisplay::HandleItemEquipPreview(const Ref<ItemView>& view) {
    // Tries the item on in a copy: _items and _attributes remain what is really worn, and
    // cancelling goes back to them.
    auto items = _items;
    std::erase_if(items, [&](auto& item) { return item.itemType.category == view->item.itemType.category; });
    items.push_back(view->item);
    const auto attributes = AttributesOf(items);
    _attributesControl->InitControls(_attributes, attributes);
    _armoryBlessing->Preview(_attributes, attributes);
    if (_previewPawn) _previewPawn->PutOn(view->item);
}

void ArmoryPawnDisplay::HandleItemEquipCanceled() {
    _attributesControl->InitControls(_attributes);
    _armoryBlessing->Init(_attributes);
    // The slot is emptied in the same step as it is read, so a second call finds none and
    // deselects nothing.
    if (auto category = std::exchange(_selectedItemSlot, std::nullopt)) (*_pawnItemSlots.find(*category))->Deselect();
    ArmFigure();    // he may have tried something
}

void ArmoryPawnDisplay::CloseSelection() {
    if (!_selectedItemSlot) return;
    _itemSelection->Close();
    HandleItemEquipCanceled();
}

Task<> ArmoryPawnDisplay::HandleItemEquip(Ref<ItemView> view) {
    // Copied before the selection closes, as the view comes from its list.
    const Item item = view->item;
    // Has to come before Equip: closing dresses the figure in the old _items again and would undo
    // the new item on it.
    CloseSelection();
    auto equipping = Equip(item);
    if (_previewPawn) {
        auto& moves = _previewPawn->animations();
        item.itemType.category == Category::Weapon ? moves.TriggerChangeWeapon() : moves.TriggerChangeArmor();
    }
    co_await equipping;
}

// ---- changing it --------------------------------------------------------------------------------------------------
Task<> ArmoryPawnDisplay::Change(Edit edit, bool moved) {
    co_await scope.join();
    if (IsPreview() || !_display.armoryPawn) co_return;
    // The id is kept because another pawn may be on display by the time the waits below are over.
    const auto id = _display.armoryPawn->id;
    auto turn = co_await _armorySubsystem->MyTurn();
    // Looked up again once it is this edit's turn, so that it builds on what earlier edits have
    // saved. If a weapon and then a helmet are chosen quickly, the second edit starts from the
    // pawn as the first has left it. A pawn gone by then ends it quietly.
    auto* held = _armorySubsystem->First([&](auto& pawn) { return pawn.id == id; }, _armorySubsystem->GetMode());
    if (!held) co_return;
    // The edit works on a copy, so a failed save leaves the pawn held by the subsystem untouched.
    auto pawn = *held;
    edit(pawn);
    std::exception_ptr failure;
    try {
        co_await _armorySubsystem->Change(pawn, moved);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (!failure) co_return;
    player::playerMessages().ShowErrorMessage(failure);
    // Equip has drawn the new item ahead of the save, so card and figure go back to what _display
    // holds, unless another pawn is shown by now.
    if (_display.armoryPawn->id == id) ShowPawn(), ArmFigure();    // as it is still
}

// Not a coroutine itself: card and figure change within the call, and only the saving is left to
// the returned task.
Task<> ArmoryPawnDisplay::Equip(Item item) {
    const auto category = item.itemType.category;
    InitSlot(category, item);
    if (_previewPawn) _previewPawn->PutOn(item);
    return Change([category, id = item.nftItem.id](ArmoryPawn& pawn) { pawn.equipment.set(category, id); }, false);
}

Task<> ArmoryPawnDisplay::UnequipAll() {
    CloseSelection();
    // Clears the ids where closing a single card sets a starter item, and draws nothing ahead as
    // Equip does.
    return Change(
        [](ArmoryPawn& pawn) {
            for (auto& [category, item] : pawn.equipment) item.clear();
        },
        false);
}

Task<> ArmoryPawnDisplay::Move(bool isCore) {
    return Change([isCore](ArmoryPawn& pawn) { pawn.isCore = isCore; }, true);
}

Task<> ArmoryPawnDisplay::Resign() {
    co_await scope.join();
    if (IsPreview() || !_display.armoryPawn) co_return;
    // The pawn is copied before the question, so the answer concerns the one asked about even if
    // the display has moved on.
    const auto pawn = *_display.armoryPawn;
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_resignPopup);
    auto answer = co_await popup.findBelow<ArmoryResignPawnPopup>()->Show(_name->text());
    if (answer != player::PopupResult::Yes) co_return;
    // The turn is taken only after the answer; an open popup would otherwise hold up the other
    // edits.
    auto turn = co_await _armorySubsystem->MyTurn();
    std::exception_ptr failure;
    try {
        co_await _armorySubsystem->Resign(pawn);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
}

Task<> ArmoryPawnDisplay::ChangeName() {
    co_await scope.join();
    if (IsPreview() || !_display.hero) co_return;
    const auto heroId = _display.hero->id;
    const auto before = _name->text();
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_renamePopup);
    auto name = co_await popup.findBelow<ArmoryRenamePawnPopup>()->Show(before);
    // An unchanged name ends here and nothing is sent.
    if (name == before) co_return;
    std::exception_ptr failure;
    try {
        co_await _heroesSubsystem->Rename(heroId, name);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
}

Task<> ArmoryPawnDisplay::HandleAttributeClicked(Ref<items::AttributeController> row) {
    co_await scope.join();
    auto popover = co_await ui::UIInstancer::Instance()->SpawnAttributePopover();
    if (!popover || !row) co_return;
    popover->OverridePopover(row->popoverOffsetXOverride(), row->popoverOffsetYOverride());
    // These rows sum up the whole pawn, so no single item's stack is handed over as in the item
    // details.
    popover->Init(row->attribute(), row->rect().toScreen());
}

// ---- classes ------------------------------------------------------------------------------------------------------
void ArmoryPawnTypeSelector::Created() {
    for (auto& [type, toggle] : _typeToggles)
        toggle->onValueChanged.add(this, [this, type = type](bool on) {
            // A toggle also reports being switched off, which happens to the former class and must
            // not select it.
            if (on) Select(type);
        });
    SetActiveSafe(&object(), false);
}

void ArmoryPawnTypeSelector::Show() {
    SetActiveSafe(&object(), true);
    // Switched on silently because Select follows directly; the toggle's own handler would call it
    // a second time, or not at all if the toggle was already on.
    if (auto* toggle = _typeToggles.find(_default)) (*toggle)->SetIsOnWithoutNotify(true);
    Select(_default);
}

void ArmoryPawnTypeSelector::Hide() { SetActiveSafe(&object(), false); }

}
