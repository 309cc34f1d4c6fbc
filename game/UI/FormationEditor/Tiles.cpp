#include "game/UI/FormationEditor/Tiles.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::formationeditor {

COMPONENT(TileController, Component)
COMPONENT(CommanderTileController, Component)

// ---- a square -----------------------------------------------------------------------------------------------------
void TileController::Created() {
    _rest = _figure->rect().at();
    find<Toggle>()->onValueChanged.add(this, [this](bool) {
        show();
        OnTileClicked(this);
    });
    show();
}

void TileController::show() {
    auto* figure = _figures.find(_entry.type);
    _figure->object().setActive(figure);
    if (figure) _figure->setSprite(*figure);
    _order->object().parent()->setActive(HasPawn());
    _order->setText(std::to_string(_entry.order));
    _close->setActive(HasPawn() && IsSelected());
}

void TileController::SetFormationEntry(FormationEntry entry) {
    const bool had = HasPawn();
    entry.coordinates = _entry.coordinates;
    _entry = std::move(entry);
    isDirty = true;
    show();
    if (had != HasPawn()) (had ? OnPawnRemoved : OnPawnAdded)(this);
}

void TileController::Clear() {
    SetFormationEntry({.type = PawnType::None});
    find<Toggle>()->setIsOn(false);
}

void TileController::Unequip() { SetFormationEntry({.order = _entry.order, .type = _entry.type}); }

void TileController::FireTileCloseClicked() { OnTileCloseClicked(this); }

void TileController::SwitchPawns(TileController& other) {
    auto mine = _entry;
    SetFormationEntry(other._entry);
    other.SetFormationEntry(std::move(mine));
}

// ---- dragging: the figure rises over all others and leaves its square to the pointer's drop
// ------------------------------
void TileController::OnBeginDrag(PointerEvent& event) {
    if (!HasPawn()) return;
    _isDragged = true;
    object().setSiblingIndex(int(object().parent()->children().size()) - 1);
    find<OpacityGroup>()->setTakesPointer(false);
    killTweens(&_figure->object());
    tweenLocalScale(_figure->transform(), vec3(1.1f), 0.12f);
    OnDrag(event);
}

void TileController::OnDrag(PointerEvent& event) {
    if (!_isDragged) return;
    const auto moved = find<Rect>()->fromScreen(event.position) - find<Rect>()->fromScreen(event.pressPosition);
    _figure->rect().setAt(_rest + moved + vec2(0, 24));
}

void TileController::OnEndDrag(PointerEvent&) {
    if (!std::exchange(_isDragged, false)) return;
    find<OpacityGroup>()->setTakesPointer(true);
    tweenLocalScale(_figure->transform(), vec3(1), 0.2f).ease(Ease::OutBack);
    tweenTo([this] { return _figure->rect().at(); }, [this](vec2 at) { _figure->rect().setAt(at); }, _rest, 0.2f)
        .ease(Ease::OutBack)
        .target(&_figure->object());
}

void TileController::OnDrop(PointerEvent& event) {
    auto* from = event.dragged ? event.dragged->findAbove<TileController>() : nullptr;
    if (!from || !from->HasPawn()) return;
    if (from != this) {
        if (HasPawn()) SwitchPawns(*from);
        else {
            SetFormationEntry(from->_entry);
            from->Clear();
        }
        from->_figure->rect().setAt(_rest);    // nobody flies back
    }
    Select();
}

// ---- the commander ------------------------------------------------------------------------------------------------
void CommanderTileController::Created() {
    find<Toggle>()->onValueChanged.add(this, [this](bool) { OnTileClicked(this); });
    Clear();
    isDirty = false;
}

void CommanderTileController::SetFormationCommander(wire::ProfileCommander commander) {
    _commander = std::move(commander);
    isDirty = true;
    if (auto look = _commanderConfig->GetAppearance(_commander.type)) {
        _portrait->setSprite(look->portraitSquare);
        _name->setText(look->name);
    }
    auto pet = _itemSubsystem->GetItemByNFTId(_commander.pet.value_or(""));
    _pet->object().setActive(bool(pet));
    if (pet) _pet->SetRef(_itemsConfig->GetAppearance(*pet).name);
}

}
