#include "game/UI/FormationEditor/Panels.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "game/Core/Items/MatchItems.h"

namespace tindlewick::formationeditor {

COMPONENT(TurnOrderTileController, Component)
COMPONENT(FormationTurnOrderController, Component)
COMPONENT(PawnController, Component)
COMPONENT(CommanderController, Component)

using namespace items;

// ---- one turn -----------------------------------------------------------------------------------------------------
void TurnOrderTileController::Created() {
    find<Toggle>()->onValueChanged.add(this, [this](bool on) {
        if (on) OnClicked(this);
    });
}

void TurnOrderTileController::Show(Ref<TileController> tile) {
    _tile = tile;
    auto& toggle = *find<Toggle>();
    toggle.setIsDisabled(!tile);
    toggle.SetIsOnWithoutNotify(tile && tile->IsSelected());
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
    if (_tile) _pawnImage->rect().setAt(rect.fromScreen(event.position) - rect.fromScreen(event.pressPosition));
}
void TurnOrderTileController::OnEndDrag(PointerEvent& event) {
    find<OpacityGroup>()->setAlpha(1);
    _pawnImage->rect().setAt({0, 0});
    auto* target = _tile && event.hovered ? event.hovered->findAbove<TurnOrderTileController>() : nullptr;
    if (target && target != this) OnSwitch(this, target);
}

// ---- all turns ----------------------------------------------------------------------------------------------------
void FormationTurnOrderController::Created() {
    for (std::size_t i = 0; i < _turnOrderTiles.size(); ++i) {
        auto& slot = *_turnOrderTiles[i];
        slot.Init(int(i) + 1);
        slot.OnClicked.add(this, [](const Ref<TurnOrderTileController>& clicked) { clicked->tile()->Select(); });
        slot.OnSwitch.add(this, &FormationTurnOrderController::HandleTurnOrderSwitch);
    }
    _formationPawnController->OnChanged.add(this, &FormationTurnOrderController::RenderTurnOrder);
    RenderTurnOrder();
}

void FormationTurnOrderController::RenderTurnOrder() {
    const auto order = _formationPawnController->ComputeTurnOrder();
    const auto most = std::size_t(_configSubsystem->gameplay().maxPawnsInFormation);
    for (std::size_t i = 0; i < _turnOrderTiles.size(); ++i)
        _turnOrderTiles[i]->Show(i < std::min(order.size(), most) ? order[i] : nullptr);
}

void FormationTurnOrderController::HandleTurnOrderSwitch(Ref<TurnOrderTileController> from,
                                                         Ref<TurnOrderTileController> to) {
    Ref<TileController> moved = from->tile();
    if (to->tile()) _formationPawnController->SwitchTurns(*moved, *to->tile());
    else _formationPawnController->ActLast(*moved);
    moved->Select();
}

// ---- what there is to wear ------------------------------------------------------------------------------------------
ItemViews FormationItems::Build(const ItemSubsystem& itemSubsystem, bool initial) {
    Filter filter(false);
    filter.UpdateCategories(_category, true).UpdateTypes(_pawnType, true);
    auto found = itemSubsystem.GetItemsByFilter(filter);
    std::erase_if(found, [&](auto& item) {
        auto& id = item.nftItem.id;
        return id != _worn && std::ranges::count(_taken, id);
    });
    std::ranges::stable_sort(found, {}, [](auto& item) {
        return std::tuple(-int(item.itemType.rarity), item.itemType.identifier.type,
                          -int(item.itemType.identifier.level), -item.nftItem.quality);
    });
    if (_category != Category::Pets)
        std::ranges::move(itemSubsystem.GetBrokenItems(_pawnType, _category, true), std::back_inserter(found));
    ItemViews views;
    for (auto& item : found) {
        auto view = Create<ItemView>(item);
        view->showEquipmentDetails = true;
        view->selected = initial && item.nftItem.id == _worn;
        views.push_back(view);
    }
    return views;
}

// ---- the chosen pawn ------------------------------------------------------------------------------------------------
static std::string& itemOf(FormationEntry& entry, Category category) {
    switch (category) {
    case Category::Head: return entry.head;
    case Category::Chest: return entry.chest;
    case Category::Legs: return entry.legs;
    case Category::Feet: return entry.feet;
    default: return entry.weapon;
    }
}

void PawnController::Created() {
    _formationController->OnChanged.add(this, &PawnController::ShowPawn);
    _equipItemController->onPreSelect.add(this, [this](const Ref<ItemView>& view) {
        if (!_selectedItemSlot) return;
        _attributesController->InitPreview(attributesWith(*_selectedItemSlot, nullptr),
                                           attributesWith(*_selectedItemSlot, &view->item));
    });
    _equipItemController->onSelect.add(this, [this](const Ref<ItemView>& view) {
        if (!_selectedItemSlot) return;
        Equip(*std::exchange(_selectedItemSlot, {}), view->item.nftItem.id);
        _equipItemController->Close();
    });
    _equipItemController->onCancel.add(this, [this] {
        if (std::exchange(_selectedItemSlot, {})) _attributesController->ResetPreview();
    });
    ShowPawn();
}

void PawnController::ShowPawn() {
    auto* tile = _formationController->selected();
    const bool isPawn = tile && tile->HasPawn();
    _noTileContainer->setActive(!tile && !_formationController->commander().IsSelected());
    _createContainer->setActive(tile && !isPawn);
    _pawnContainer->setActive(isPawn);
    if (!isPawn) return;

    bool wearsSomething = false;
    for (auto& [category, card] : _itemSlots) {
        auto view = Create<ItemView>(itemIn(category));
        view->showEquipmentDetails = true;
        view->closable = view->item.itemType.rarity != Rarity::Common;
        view->OnItemClicked.add(this, [this, category = category](auto&) { OpenItemSelection(category); });
        view->OnItemCloseClicked.add(this, [this, category = category](auto&) { Equip(category, ""); });
        card->Init(view);
        wearsSomething |= !view->item.nftItem.id.empty();
    }
    _unequipButton->setInteractable(wearsSomething);
    const auto sum = attributesWith(Category::Weapon, nullptr);
    _attributesController->InitControls(sum);
    _ancientPower->setText(culture().format(sum.numbers().ancientPower, "N0"));
    if (auto* look = _displayPawnConfig->GetAppearance(tile->formationEntry().type)) _name->SetRef(look->name);
}

// Of one that is no longer owned, what everybody starts with.
Item PawnController::itemIn(Category category) const {
    auto entry = _formationController->selected()->formationEntry();
    auto& id = itemOf(entry, category);
    if (id == "+") return _itemSubsystem->GetBrokenItemPlus(entry.type, category);
    auto owned = id.empty() ? std::nullopt : _itemSubsystem->GetItemByNFTId(id);
    return owned ? *owned : _itemSubsystem->GetDefaultBrokenItem(entry.type, category);
}

ItemAttributeAggregate PawnController::attributesWith(Category category, const Item* instead) const {
    std::vector<Item> worn;
    for (auto& [slot, card] : _itemSlots) worn.push_back(instead && slot == category ? *instead : itemIn(slot));
    return AggregateAttributes(worn, *_itemSubsystem);
}

void PawnController::CreatePawnOnSelectedTile(PawnType pawnType) {
    if (auto* tile = _formationController->selected()) _formationController->CreatePawn(*tile, pawnType);
}

void PawnController::OpenItemSelection(Category category) {
    auto entry = _formationController->selected()->formationEntry();
    _selectedItemSlot = category;
    _equipItemController->Open(Create<FormationItems>(category, entry.type, itemOf(entry, category),
                                                      _formationController->GetItemsInFormation()));
}

void PawnController::Equip(Category category, std::string itemId) {
    auto* tile = _formationController->selected();
    if (!tile) return;
    auto entry = tile->formationEntry();
    itemOf(entry, category) = std::move(itemId);
    tile->SetFormationEntry(std::move(entry));
    _formationController->OnChanged();
}

void PawnController::ClearPawnEquipment() {
    if (auto* tile = _formationController->selected()) tile->Unequip();
    _formationController->OnChanged();
}

// ---- the chosen commander -------------------------------------------------------------------------------------------
void CommanderController::Created() {
    _formationController->OnChanged.add(this, &CommanderController::Preview);
    _equipItemController->onSelect.add(this, [this](const Ref<ItemView>& view) {
        if (!std::exchange(_isChoosing, false)) return;
        auto& tile = _formationController->commander();
        tile.SetFormationCommander({tile.Commander().type, view->item.nftItem.id});
        _equipItemController->Close();
        _formationController->OnChanged();
    });
    _equipItemController->onCancel.add(this, [this] { _isChoosing = false; });
    Preview();
}

void CommanderController::Preview() {
    auto& tile = _formationController->commander();
    auto* stage = _mainMenuSubsystem->CommanderPreview();
    const bool isOpen = tile.IsSelected();
    _commanderContainer->setActive(isOpen);
    _stage->setActive(isOpen);
    if (isOpen != _isOpen) _board->tweenAlpha(isOpen ? 0.4f : 1, 0.2f);
    if (!isOpen && _isOpen && stage) stage->Clear();
    _isOpen = isOpen;
    if (!isOpen) return;

    const auto& commander = tile.Commander();
    if (auto look = _commanderConfig->GetAppearance(commander.type)) {
        _name->setText(look->name);
        _text->SetRef(look->description);
    }
    const auto pet =
        _itemSubsystem->GetItemByNFTId(commander.pet.value_or("")).value_or(ItemSubsystem::UnidentifiedItem());
    auto view = Create<ItemView>(pet);
    view->closable = pet.itemType.identifier.type != NftType::None;
    view->OnItemClicked.add(this, [this](auto&) { OpenPets(); });
    view->OnItemCloseClicked.add(this, [this](auto&) {
        auto& owner = _formationController->commander();
        owner.SetFormationCommander({owner.Commander().type, ""});
        _formationController->OnChanged();
    });
    _petItemSlotController->Init(view);
    if (!stage) return;
    if (stage->type() != commander.type) stage->SetType(commander.type).forget();
    stage->SetPet(pet);
}

void CommanderController::OpenPets() {
    _isChoosing = true;
    _equipItemController->Open(Create<FormationItems>(Category::Pets, PawnType::Commander,
                                                      _formationController->commander().Commander().pet.value_or(""),
                                                      _formationController->GetItemsInFormation()));
}

void CommanderController::step(int by) {
    auto& tile = _formationController->commander();
    constexpr int types = 4;    // after None
    const int next = (int(tile.Commander().type) - 1 + by + types) % types + 1;
    tile.SetFormationCommander({wire::CommanderType(next), tile.Commander().pet});
    _formationController->OnChanged();
}

}
