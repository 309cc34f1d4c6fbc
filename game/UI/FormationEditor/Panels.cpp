/*
 * Draws the panels beside the board and turns what is pressed in them into edits of its tiles.
 * Each panel redraws on OnChanged of the board; an edit writes a whole entry back and leads to
 * OnChanged again, so the panel that made it is redrawn the same way. The pawn and the commander
 * panel each answer an item list only while their own choice is open, told by _selectedItemSlot
 * and _isChoosing. These are therefore set before the list opens and reset before it closes.
 */
#include "game/UI/FormationEditor/Panels.h"

#include "game/Core/Audio/AudioController.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Kit/Heroes/SkillCards.h"

namespace tindlewick::formationeditor {

COMPONENT(TurnOrderTileController, Component)
COMPONENT(FormationTurnOrderController, Component)
COMPONENT(PawnController, Component)
COMPONENT(CommanderController, Component)

using namespace items;

// ---- one turn -----------------------------------------------------------------------------------------------------
void TurnOrderTileController::Created() {
    // Only switching on is a click. A toggle also goes off when another one is chosen, and that
    // must not select its pawn.
    find<Toggle>()->onValueChanged.add(this, [this](bool on) {
        if (on) OnClicked(this);
    });
}

void TurnOrderTileController::Show(Ref<TileController> tile) {
    _tile = tile;
    auto& toggle = *find<Toggle>();
    toggle.setIsDisabled(!tile);
    // Drawing only mirrors the choice. With a notification it would raise OnClicked and select the
    // tile again in the middle of a redraw.
    toggle.SetIsOnWithoutNotify(tile && tile->IsSelected());
    // Null for an empty slot and also for a type without an appearance: both are drawn as an empty
    // well.
    auto* look = tile ? _displayPawnConfig->GetAppearance(tile->formationEntry().type) : nullptr;
    _pawnImage->object().setActive(look);
    _turnOrderFrame->object().setActive(look);
    find<Image>()->setSprite(look ? "HeroCard" : "Well");
    if (look) _pawnImage->setSprite(look->cardPortrait ? look->cardPortrait : look->portrait);
}

void TurnOrderTileController::OnBeginDrag(PointerEvent&) {
    if (_tile) find<OpacityGroup>()->setAlpha(0.6f);
}
void TurnOrderTileController::OnDrag(PointerEvent& event) {
    auto& rect = *find<Rect>();
    // Both points go through the slot's own rect, so the portrait moves by the distance since the
    // press, in local units, and does not jump to the pointer.
    if (_tile) _pawnImage->rect().setAt(rect.fromScreen(event.position) - rect.fromScreen(event.pressPosition));
}
void TurnOrderTileController::OnEndDrag(PointerEvent& event) {
    // Undone before the target is looked at, so that the slot is restored wherever the drag ends.
    find<OpacityGroup>()->setAlpha(1);
    _pawnImage->rect().setAt({0, 0});
    // Searches upwards, because the pointer is usually over something inside the slot, such as its
    // portrait. A drag that began on an empty slot finds no target.
    auto* target = _tile && event.hovered ? event.hovered->findAbove<TurnOrderTileController>() : nullptr;
    if (target && target != this) OnSwitch(this, target);
}

// ---- all turns ----------------------------------------------------------------------------------------------------
void FormationTurnOrderController::Created() {
    for (std::size_t i = 0; i < _turnOrderTiles.size(); ++i) {
        auto& slot = *_turnOrderTiles[i];
        slot.Init(int(i) + 1);
        // Counts on Show, which disables the toggle of a slot without a tile: tile() would be null
        // there.
        slot.OnClicked.add(this, [](const Ref<TurnOrderTileController>& clicked) { clicked->tile()->Select(); });
        slot.OnSwitch.add(this, &FormationTurnOrderController::HandleTurnOrderSwitch);
    }
    _formationPawnController->OnChanged.add(this, &FormationTurnOrderController::RenderTurnOrder);
    RenderTurnOrder();
}

void FormationTurnOrderController::RenderTurnOrder() {
    const auto order = _formationPawnController->ComputeTurnOrder();
    const auto most = std::size_t(_configSubsystem->gameplay().maxPawnsInFormation);
    // Slots past the last pawn get null and become empty. Pawns beyond the allowed number keep
    // their turn but are not shown: with 12 pawns and a limit of 10, the last two have no slot.
    for (std::size_t i = 0; i < _turnOrderTiles.size(); ++i)
        _turnOrderTiles[i]->Show(i < std::min(order.size(), most) ? order[i] : nullptr);
}

void FormationTurnOrderController::HandleTurnOrderSwitch(Ref<TurnOrderTileController> from,
                                                         Ref<TurnOrderTileController> to) {
    // Taken before the edit: SwitchTurns raises OnChanged, the slots are filled anew, and
    // from->tile() would then be the other pawn.
    Ref<TileController> moved = from->tile();
    if (to->tile()) _formationPawnController->SwitchTurns(*moved, *to->tile());
    else _formationPawnController->ActLast(*moved);
    moved->Select();
}

// ---- what there is to wear ------------------------------------------------------------------------------------------
ItemViews FormationItems::Build(const ItemSubsystem& itemSubsystem, bool initial) {
    const bool isPet = _category == Category::Pets;    // these are for no class, and of any rarity
    Filter filter(isPet);
    filter.UpdateCategories(_category, true);
    if (!isPet) filter.UpdateTypes(_pawnType, true);
    auto found = itemSubsystem.GetItemsByFilter(filter);
    // What is taken covers the whole formation, this pawn included, so its own item has to be let
    // through. With "a" and "b" taken and "b" worn, only "a" goes.
    std::erase_if(found, [&](auto& item) {
        auto& id = item.nftItem.id;
        return id != _worn && std::ranges::count(_taken, id);
    });
    // Tuples compare from left to right and upwards, and a minus turns one part round: highest
    // rarity first, then by type, then highest level, then best quality.
    std::ranges::stable_sort(found, {}, [](auto& item) {
        return std::tuple(-int(item.itemType.rarity), item.itemType.identifier.type,
                          -int(item.itemType.identifier.level), -item.nftItem.quality);
    });
    if (!isPet) {
        // They follow all owned items, whatever their rarity, and are not compared with what is
        // taken, so several pawns can wear the same kind.
        auto starters = itemSubsystem.GetBrokenItems(_pawnType, _category, true);
        std::ranges::stable_sort(starters, std::greater(), [](auto& item) { return item.itemType.identifier.type; });
        std::ranges::move(starters, std::back_inserter(found));
    }
    ItemViews views;
    for (auto& item : found) {
        auto view = Create<ItemView>(item);
        view->showEquipmentDetails = true;
        // Marked only in the first build; views built later start without a mark.
        view->selected = initial && item.nftItem.id == _worn;
        views.push_back(view);
    }
    return views;
}

// The previous voice stops even if there are no words for the new one. Then _said is null and it
// stays silent, rather than the old voice going on.
template <class K> void Voice::Say(const Map<K, Asset<audio::SoundEffect>>& words, K who) {
    if (_said) _said->Stop();
    auto* effect = words.find(who);
    _said = effect ? audio::AudioController::ApplyEffect(*effect) : nullptr;
    if (_said) _said->Play().forget();
}

// ---- the chosen pawn ------------------------------------------------------------------------------------------------
static std::string& itemOf(FormationEntry& entry, Category category) {
    // Gives a reference into the entry, for reading and writing. Callers pass a copy, so a change
    // reaches the board only through SetFormationEntry.
    switch (category) {
    case Category::Head: return entry.head;
    case Category::Chest: return entry.chest;
    case Category::Legs: return entry.legs;
    case Category::Feet: return entry.feet;
    // Besides the weapon this also catches categories that a pawn has no place for, such as Pets.
    default: return entry.weapon;
    }
}

void PawnController::Created() {
    _formationController->OnChanged.add(this, &PawnController::ShowPawn);
    _attributesController->OnAttributeClicked.add(
        this, [](const Ref<AttributeController>& row) { cards::Explain(row->attribute(), row->rect().toScreen()); });
    _equipItemController->onPreSelect.add(this, [this](const Ref<ItemView>& view) {
        if (!_selectedItemSlot) return;
        // First the attributes as worn now, then the same with the looked-at item in the open
        // slot.
        _attributesController->InitPreview(attributesWith(*_selectedItemSlot, nullptr),
                                           attributesWith(*_selectedItemSlot, &view->item));
    });
    _equipItemController->onSelect.add(this, [this](const Ref<ItemView>& view) {
        // Equip takes both by value, which it needs, as it empties _selectedItemSlot before using
        // them.
        if (_selectedItemSlot) Equip(*_selectedItemSlot, view->item.nftItem.id);
    });
    _equipItemController->onCancel.add(this, [this] {
        // Redraws only if a slot was still open; if CloseItemSelection emptied it before, there is
        // nothing left to undo.
        if (std::exchange(_selectedItemSlot, {})) ShowPawn();
    });
    ShowPawn();
}

void PawnController::ShowPawn() {
    auto* tile = _formationController->selected();
    const bool isPawn = tile && tile->HasPawn();
    // The list was made for one pawn, so it closes when another square is chosen or the pawn is
    // gone. With the same pawn it stays open, which OpenItemSelection relies on when it calls
    // this.
    if (std::exchange(_shownTile, tile) != tile || !isPawn) CloseItemSelection();
    // While the commander is chosen none of the three containers is shown.
    _noTileContainer->setActive(!tile && !_formationController->commander().IsSelected());
    _createContainer->setActive(tile && !isPawn);
    _pawnContainer->setActive(isPawn);
    // Everything below reads the entry of the chosen tile and needs a pawn there.
    if (!isPawn) return;

    bool wearsSomething = false;
    for (auto& [category, card] : _itemSlots) {
        auto view = Create<ItemView>(itemIn(category));
        view->showEquipmentDetails = true;
        view->selected = _selectedItemSlot == category;
        view->closable = view->item.itemType.rarity != Rarity::Common;
        view->OnItemClicked.add(this, [this, category = category](auto&) { OpenItemSelection(category); });
        // An empty id bares the place; itemIn then shows the default broken item for it.
        view->OnItemCloseClicked.add(this, [this, category = category](auto&) { Equip(category, ""); });
        card->Init(view);
        wearsSomething |= !view->item.nftItem.id.empty();
    }
    _unequipButton->setInteractable(wearsSomething);
    // An open slot keeps its preview. Without a replacement item the category passed here has no
    // effect.
    if (!_selectedItemSlot) _attributesController->InitControls(attributesWith(Category::Weapon, nullptr));
    if (auto* look = _displayPawnConfig->GetAppearance(tile->formationEntry().type)) _name->SetRef(look->name);
}

// Of one that is no longer owned, what everybody starts with.
Item PawnController::itemIn(Category category) const {
    // A copy, since itemOf wants something it may change. The chosen tile must exist.
    auto entry = _formationController->selected()->formationEntry();
    auto& id = itemOf(entry, category);
    if (id == "+") return _itemSubsystem->GetBrokenItemPlus(entry.type, category);
    // If the id is not found among the owned items only the display falls back: the entry keeps
    // the id.
    auto owned = id.empty() ? std::nullopt : _itemSubsystem->GetItemByNFTId(id);
    return owned ? *owned : _itemSubsystem->GetDefaultBrokenItem(entry.type, category);
}

AttributeSet PawnController::attributesWith(Category category, const Item* instead) const {
    std::vector<Item> worn;
    // One item for each slot of the panel. With a helmet as the replacement for Head, the helmet
    // counts instead of the worn one and the other slots stay as they are.
    for (auto& [slot, card] : _itemSlots) worn.push_back(instead && slot == category ? *instead : itemIn(slot));
    return _armorySubsystem->attributesOf(worn, nullptr);
}

void PawnController::CreatePawnOnSelectedTile(PawnType pawnType) {
    auto* tile = _formationController->selected();
    if (!tile) return;
    _formationController->CreatePawn(*tile, pawnType);
    _voice.Say(_selectionSoundEffects, pawnType);
}

// A second press on the same slot closes the list.
void PawnController::OpenItemSelection(Category category) {
    // Closed first, because ShowPawn reads _selectedItemSlot to decide which slot is marked.
    if (_selectedItemSlot == category) return CloseItemSelection(), ShowPawn();
    auto entry = _formationController->selected()->formationEntry();
    // Set before drawing, so that ShowPawn marks the slot and leaves the attributes to the
    // preview.
    _selectedItemSlot = category;
    ShowPawn();
    _equipItemController->Open(Create<FormationItems>(category, entry.type, itemOf(entry, category),
                                                      _formationController->GetItemsInFormation()),
                               _itemDetails);
}

void PawnController::CloseItemSelection() {
    // Emptied before Close, so that a cancel raised by closing finds no open slot.
    if (std::exchange(_selectedItemSlot, {})) _equipItemController->Close();
}

void PawnController::Equip(Category category, std::string itemId) {
    CloseItemSelection();
    auto* tile = _formationController->selected();
    if (!tile) return;
    auto entry = tile->formationEntry();
    itemOf(entry, category) = std::move(itemId);
    tile->SetFormationEntry(std::move(entry));
    // Raised by hand, since the board listens to its tiles only for clicks and for pawns that come
    // or go, not for changed items.
    _formationController->OnChanged();
}

void PawnController::ClearPawnEquipment() {
    CloseItemSelection();
    if (auto* tile = _formationController->selected()) tile->Unequip();
    _formationController->OnChanged();
}

// ---- the chosen commander -------------------------------------------------------------------------------------------
void CommanderController::Created() {
    _formationController->OnChanged.add(this, &CommanderController::Preview);
    _formationController->commander().OnPetClicked.add(this, [this](auto&) { OpenPets(); });
    _equipItemController->onSelect.add(this, [this](const Ref<ItemView>& view) {
        if (!_isChoosing) return;
        _voice.Say(_equipSoundEffects, _formationController->commander().Commander().type);
        SetPet(view->item);
    });
    _equipItemController->onCancel.add(this, [this] {
        if (std::exchange(_isChoosing, false)) Preview();
    });
    Preview();
}

void CommanderController::Preview() {
    auto& tile = _formationController->commander();
    auto* stage = _mainMenuSubsystem->CommanderPreview();
    const auto& commander = tile.Commander();
    // Remembers whom the last call showed, None if the commander was not chosen. Coming from None
    // fades the board and gives him a voice; a second call for the same one does neither.
    const auto shown = std::exchange(_shown, tile.IsSelected() ? commander.type : wire::CommanderType::None);
    const bool isOpen = tile.IsSelected(), wasOpen = shown != wire::CommanderType::None;
    _commanderContainer->setActive(isOpen);
    _stage->setActive(isOpen);
    // Only when the panel opens or closes, or each change on the board would start the fade again.
    if (isOpen != wasOpen) _board->tweenAlpha(isOpen ? 0.4f : 1, 0.2f);
    if (!isOpen) {
        if (std::exchange(_isChoosing, false)) _equipItemController->Close();
        if (wasOpen && stage) stage->Clear();
        return;
    }

    if (auto look = _commanderConfig->GetAppearance(commander.type)) {
        _name->setText(look->name);
        _text->SetRef(look->description);
    }
    // Without a pet, or with one that is no longer owned, the slot shows the unidentified item,
    // which has no cross.
    const auto pet =
        _itemSubsystem->GetItemByNFTId(commander.pet.value_or("")).value_or(ItemSubsystem::UnidentifiedItem());
    auto view = Create<ItemView>(pet);
    view->selected = _isChoosing;
    view->closable = pet.itemType.identifier.type != NftType::None;
    view->OnItemClicked.add(this, [this](auto&) { OpenPets(); });
    view->OnItemCloseClicked.add(this, [this](auto&) { SetPet(ItemSubsystem::UnidentifiedItem()); });
    _petItemSlotController->Init(view);
    // Not on every redraw: after a new pet this would cut off the words that were just said about
    // it.
    if (shown != commander.type) _voice.Say(_selectionSoundEffects, commander.type);
    if (!stage) return;
    // Compared with the stage itself, so that one already showing this commander is not set up
    // again.
    if (stage->type() != commander.type) stage->SetType(commander.type).forget();
    stage->SetPet(pet);
}

// A second press closes the list.
void CommanderController::OpenPets() {
    _isChoosing = !_isChoosing;
    Preview();
    // Asked again after Preview, which resets _isChoosing if the commander is not chosen. Then no
    // list may open.
    if (!_isChoosing) return _equipItemController->Close();
    // The pawn type only fills the parameter: for Pets, Build filters by no type and adds no
    // starters.
    _equipItemController->Open(Create<FormationItems>(Category::Pets, PawnType::Commander,
                                                      _formationController->commander().Commander().pet.value_or(""),
                                                      _formationController->GetItemsInFormation()),
                               _itemDetails);
}

void CommanderController::SetPet(const Item& pet) {
    if (std::exchange(_isChoosing, false)) _equipItemController->Close();
    auto& tile = _formationController->commander();
    tile.SetFormationCommander({tile.Commander().type, pet.nftItem.id});
    _formationController->OnChanged();
}

void CommanderController::step(int by) {
    auto& tile = _formationController->commander();
    constexpr int types = 4;    // after None
    // Counts from 0 for the remainder and back from 1 afterwards, so None is left out. One on from
    // 4 is (3 + 1 + 4) % 4 + 1 = 1, one back from 1 is (0 - 1 + 4) % 4 + 1 = 4.
    const int next = (int(tile.Commander().type) - 1 + by + types) % types + 1;
    tile.SetFormationCommander({wire::CommanderType(next), tile.Commander().pet});
    // Preview hears this and brings the new commander on stage, with his voice.
    _formationController->OnChanged();
}

}
