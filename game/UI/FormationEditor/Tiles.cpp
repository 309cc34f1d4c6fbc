/*
 * Runs the squares of the formation board and the commander's tile. Whoever arrives on a square or
 * leaves it goes through SetFormationEntry, which marks the square dirty, redraws it and reports
 * the change. A drag moves only the picture; the entries change in OnDrop, which runs on the
 * square that receives the figure. There letGo ends the drag on the square it came from, and
 * comeFrom lets the pictures glide to their resting places.
 */
#include "game/UI/FormationEditor/Tiles.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"
#include "game/Core/Audio/AudioController.h"

namespace tindlewick::formationeditor {

COMPONENT(TileController, Component)
COMPONENT(CommanderTileController, Component)

// ---- a square -----------------------------------------------------------------------------------------------------
void TileController::Created() {
    // Read before anything moves the figure, since all later drags and glides are reckoned from
    // this place.
    _rest = _figure->rect().at();
    find<Toggle>()->onValueChanged.add(this, [this](bool) {
        show();
        OnTileClicked(this);
    });
    show();
}

void TileController::show() {
    // A type without a picture hides the figure, while the order mark and the close button go by
    // HasPawn.
    auto* figure = _figures.find(_entry.type);
    _figure->object().setActive(figure);
    if (figure) _figure->setSprite(*figure);
    showOrder();
    _close->setActive(HasPawn() && IsSelected());
}

// Whoever acts at another time now is counted anew, one after the other.
void TileController::showOrder() {
    constexpr float seconds = 0.2f, apart = 0.05f;
    auto& mark = *_order->object().parent();
    mark.find<Image>()->setSprite(IsSelected() ? "ChosenMark" : "CornerMark");
    // Asked before setActive changes it. A mark that was hidden gets its number and full size at
    // once; only one that was already showing is counted over.
    const bool isCounted = mark.isActiveSelf() && HasPawn();
    mark.setActive(HasPawn());
    // A mere change of selection ends here and leaves a count that is still running alone.
    if (isCounted && _shownOrder == _entry.order) return;
    _shownOrder = _entry.order;
    killTweens(&mark);
    auto tell = [this] { _order->setText(std::to_string(_shownOrder)); };
    if (!isCounted) return mark.transform().setLocalScale(vec3(1)), tell();
    // Order 1 starts at once, order 3 after 0.05 * 2 = 0.1 seconds, so the numbers change in turn.
    tweenShare(
        tell, [&mark](float share) { mark.transform().setLocalScale(vec3(between(1.4f, 1, share))); }, seconds)
        .delay(apart * float(_shownOrder - 1))
        .target(&mark);
}

void TileController::SetFormationEntry(FormationEntry entry) {
    const bool had = HasPawn();
    // The entry may come from another square, whose coordinates must not come along.
    entry.coordinates = _entry.coordinates;
    _entry = std::move(entry);
    isDirty = true;
    show();
    // When one pawn replaces another, as in a swap, neither event is raised.
    if (had == HasPawn()) return;
    if (!had) comeFrom(_rest + vec2(0, 60), 0.25f, Ease::OutCubic);
    (had ? OnPawnRemoved : OnPawnAdded)(this);
}

void TileController::Clear() {
    SetFormationEntry({.type = PawnType::None});
    find<Toggle>()->setIsOn(false);
}

// Only order and type are carried over and the other fields fall back to their defaults. The pawn
// stays, so no event is raised.
void TileController::Unequip() { SetFormationEntry({.order = _entry.order, .type = _entry.type}); }

void TileController::FireTileCloseClicked() { OnTileCloseClicked(this); }

void TileController::SwitchPawns(TileController& other) {
    // A copy, because the next line overwrites _entry.
    auto mine = _entry;
    SetFormationEntry(other._entry);
    other.SetFormationEntry(std::move(mine));
}

// ---- dragging ----------------------------------------------------------------------------------------------------
// The figure rises over all others and leaves its square to the pointer's drop.
void TileController::OnBeginDrag(PointerEvent& event) {
    if (!HasPawn()) return;
    _isDragged = true;
    // The last sibling is drawn over the others: among 12 children that is index 11.
    object().setSiblingIndex(int(object().parent()->children().size()) - 1);
    // Otherwise the pointer would keep finding the dragged square and not the one beneath it.
    find<OpacityGroup>()->setTakesPointer(false);
    killTweens(&_figure->object());
    // comeFrom gives its glides the Image as target, not the object. One that still ran would pull
    // the figure away from the pointer.
    killTweens(_figure.get());
    tweenLocalScale(_figure->transform(), vec3(1.1f), 0.12f);
    OnDrag(event);
}

void TileController::OnDrag(PointerEvent& event) {
    if (!_isDragged) return;
    // Both points are converted first, so the way is in the square's own units. From a rest of (0,
    // 10), a way of (50, -30) puts the figure at (50, 4), with the lift of 24 included.
    const auto moved = find<Rect>()->fromScreen(event.position) - find<Rect>()->fromScreen(event.pressPosition);
    _figure->rect().setAt(_rest + moved + vec2(0, 24));
    aimAt(event.hovered ? event.hovered->findAbove<TileController>() : nullptr);
}

void TileController::aimAt(TileController* target) {
    if (_target == target) return;
    if (_target) _target->glow(false);
    _target = target;
    if (_target) _target->glow(true);
}

bool TileController::letGo() {
    // Only the first call after a drag began does the work. After a drop OnEndDrag gets false here
    // and doesn't start a second glide over the one from OnDrop.
    if (!std::exchange(_isDragged, false)) return false;
    aimAt(nullptr);
    find<OpacityGroup>()->setTakesPointer(true);
    killTweens(&_figure->object());
    tweenLocalScale(_figure->transform(), vec3(1), 0.2f).ease(Ease::OutBack);
    return true;
}

void TileController::comeFrom(vec2 place, float seconds, Ease ease) {
    killTweens(_figure.get());
    _figure->rect().setAt(place);
    moveTo(_figure->rect(), _rest, seconds).ease(ease).target(_figure.get());
}

void TileController::OnEndDrag(PointerEvent&) {
    if (letGo()) comeFrom(_figure->rect().at(), 0.2f, Ease::OutBack);
}

void TileController::OnDrop(PointerEvent& event) {
    auto* from = event.dragged ? event.dragged->findAbove<TileController>() : nullptr;
    if (!from || !from->HasPawn()) return;
    from->letGo();
    // Turns a place seen from the other square into one seen from here. With that square at x 100
    // and this one at 300, the way is -200, and a figure carried to 180 there starts at -20 here.
    const vec2 way = from->find<Rect>()->at() - find<Rect>()->at(), carried = from->_figure->rect().at() + way;
    if (from != this) {
        if (HasPawn()) {
            SwitchPawns(*from);
            // The one who makes room sets out from where he stood, which seen from the other
            // square is the way reversed.
            from->comeFrom(_rest - way, 0.3f, Ease::OutQuint);
        } else {
            // OnPawnAdded is raised here before Clear raises OnPawnRemoved on the other square.
            SetFormationEntry(from->_entry);
            from->Clear();
        }
    }
    comeFrom(carried, 0.2f, Ease::OutBack);
    audio::AudioController::PlayEffect(_dropSound);
    Select();
}

// ---- the commander ------------------------------------------------------------------------------------------------
void CommanderTileController::Created() {
    find<Toggle>()->onValueChanged.add(this, [this](bool) { OnTileClicked(this); });
    Clear();
    // Clear has just set the mark, but the default commander is no change by the player.
    isDirty = false;
}

void CommanderTileController::SetFormationCommander(wire::ProfileCommander commander) {
    _commander = std::move(commander);
    isDirty = true;
    // For a type without an appearance the earlier portrait and name stay.
    if (auto look = _commanderConfig->GetAppearance(_commander.type)) {
        _portrait->setSprite(look->portraitSquare);
        _name->setText(look->name);
    }
    const auto pet = _itemSubsystem->GetItemByNFTId(_commander.pet.value_or(""));
    _petName->SetRef(pet ? _itemsConfig->GetAppearance(*pet).name : _noPet);
    // A new view each time, so that it carries one click handler however often the commander
    // changes.
    auto view = Create<items::ItemView>(pet.value_or(items::ItemSubsystem::UnidentifiedItem()));
    view->showItemDetails = false;
    view->OnItemClicked.add(this, [this](auto&) { HandlePetClicked(); });
    _petItemController->Init(view);
}

void CommanderTileController::HandlePetClicked() {
    // Comes first, so that whoever hears OnPetClicked finds the commander selected.
    find<Toggle>()->setIsOn(true);
    OnPetClicked(this);
}

}
