/*
 * Shows pawns as cards with their power, class and worn items, keeps a scrolling list of them in
 * which one can be chosen, and gives other widgets the look of a class. Both ways to fill a card
 * store the pawn first and then meet in show, which reads class and core from _armoryPawn. The
 * list passes on what its cards report and keeps the chosen pawn's id in _selected, from which
 * bind restores the mark when cards are reused.
 */
#include "game/UI/Heroes/PawnCard.h"

#include "engine/base/Culture.h"

namespace tindlewick::pawns {

COMPONENT(PawnCard, Component)
COMPONENT(PawnCardElement, Component)
COMPONENT(PawnCardGridController::Grid, grid::PooledScrollRectController)
COMPONENT(PawnCardGridController, PawnCardGridController::Grid)
COMPONENT(PawnAppearance, Component)

// ---- the card -----------------------------------------------------------------------------------------------------
void PawnCard::Created() {
    // Hands on whatever pawns the card holds at that moment, not those it had when this was set
    // up.
    _toggle->onValueChanged.add(this,
                                [this](bool on) { (on ? OnSelected : OnDeselected)(_armoryPawn, _gameplayPawn); });
    _emptyToggle->onValueChanged.add(this, [this](bool on) { (on ? OnEmptySelected : OnEmptyDeselected)(); });
    DeactivateNotification();
}

void PawnCard::Init(const ArmoryPawn& pawn) {
    // The match pawn is dropped, or a reused card would go on reporting the one it showed before.
    _armoryPawn = pawn, _gameplayPawn.reset();
    const bool isEmpty = wire::IsEmptyArmoryPawn(pawn);
    SetActiveSafe(&_emptyToggle->object(), isEmpty);
    // For an empty place the other toggle is enough, so nothing below is drawn.
    if (isEmpty) return;
    auto worn = items::GetItems(pawn, *_itemSubsystem);
    // An armory pawn carries no finished power, so it is added up from what it wears.
    show(items::AggregateAttributes(worn, *_itemSubsystem).values.ancientPower, worn);
    if (auto* look = _pawnConfig->GetAppearance(pawn.type)) _name->SetRef(look->name);
}

void PawnCard::Init(const GameplayPawn& pawn, bool allowSelectionWhenDisabled) {
    _allowSelectionWhenDisabled = allowSelectionWhenDisabled;
    _gameplayPawn = pawn;
    // Built from the match pawn because show, showPlate and the events all read _armoryPawn,
    // whichever way the card was filled.
    _armoryPawn = {.id = pawn.id, .type = pawn.type, .equipment = pawn.equipment, .isCore = pawn.isCore};
    SetActiveSafe(&_emptyToggle->object(), false);
    // The match has its own figure for the power, which is shown as it is instead of being summed
    // from the items.
    show(pawn.ancientPower, items::GetItems(pawn, *_itemSubsystem));
    _name->setText(pawn.name);
}

void PawnCard::show(int ancientPower, const std::vector<items::Item>& worn) {
    showPlate();
    _supportIcon->setActive(!_armoryPawn.isCore);
    _ancientPower->setText(culture().format(ancientPower, "N0"));
    if (auto* look = _pawnConfig->GetAppearance(_armoryPawn.type)) {
        _icon->setSprite(look->icon);
        // Not each class has a portrait made for cards; the ordinary one stands in.
        _portrait->setSprite(look->cardPortrait ? look->cardPortrait : look->portrait);
    }
    constexpr int finestQuality = 255;
    for (auto& [category, indicator] : _itemIndicators) {
        // The first worn item of a category decides what its indicator shows. A category with
        // nothing worn hides its indicator, which matters when the card showed another pawn
        // before.
        auto item = std::ranges::find(worn, category, [](auto& item) { return item.itemType.category; });
        SetActiveSafe(&indicator->object(), item != worn.end());
        // The second argument is true from a quality of 255 on: 254 gives false.
        if (item != worn.end()) indicator->Init(item->itemType.rarity, item->nftItem.quality >= finestQuality);
    }
}

void PawnCard::showPlate() {
    // Being disabled goes before the kind of pawn, so a grey core pawn looks like a grey support.
    find<Image>()->setSprite(!isEnabled()         ? _disabledBackground
                             : _armoryPawn.isCore ? _coreBackground
                                                  : _supportBackground);
    _edge->setSprite(isEnabled() ? "CardEdge" : "CardEdgeOff");
}

void PawnCard::AddTo(ToggleGroup& group) {
    _toggle->setToggleGroup(&group);
    _emptyToggle->setToggleGroup(&group);
}

void PawnCard::SetEnabled(bool value) {
    // Any flag that is left keeps the card off, whoever asks to enable it.
    if (value && _flags->any()) return;
    if (value) _grayScaleApplier->Deactivate();
    else _grayScaleApplier->Activate();
    // A grey card without flags can still be chosen if _allowSelectionWhenDisabled is true: then
    // the bracket is false, and so is the whole.
    _toggle->setIsDisabled(!value && (_flags->any() || !_allowSelectionWhenDisabled));
    showPlate();
}

void PawnCard::set(CardFlag flag, bool value, bool instant) {
    // SetEnabled is called only if Set returns true, and after it, because it asks the flags what
    // is left. Clearing one of two therefore changes nothing on the card.
    if (_flags->Set(flag, value, instant)) SetEnabled(!value);
}

// ---- the list -----------------------------------------------------------------------------------------------------
void PawnCardGridController::Created() {
    Grid::Created();
    OnElementCreated.add(this, [this](const Ref<PawnCardElement>& element) { setUp(element->card()); });
    // Adding and removing change the count without going through Initialize, so the note for an
    // empty list has to follow these as well.
    OnDataAdded.add(this, [this](auto&) { showEmpty(); });
    OnDataRemoved.add(this, [this](auto&) { showEmpty(); });
}

void PawnCardGridController::Initialize(std::vector<ArmoryPawn> pawns) {
    Grid::Initialize(std::move(pawns));
    showEmpty();
}

void PawnCardGridController::showEmpty() {
    _viewport->setActive(Count() > 0);
    _empty->setActive(Count() == 0);
}

// A card that shows another pawn now takes its mark with it, and nobody hears of that.
void PawnCardGridController::bind(Rect& element, int index, bool isNew) {
    Grid::bind(element, index, isNew);
    auto& card = element.find<PawnCardElement>()->card();
    // Must come after the base has filled the card, or the id compared would be that of the
    // previous pawn. With nobody chosen, each card is unmarked.
    card.SelectSilently(_selected && card.armoryPawn().id == *_selected);
}

// One that came back chosen would put out the others of its group.
void PawnCardGridController::Return(PawnCardElement& element) {
    element.card().SelectSilently(false);
    Grid::Return(element);
}

// Each time a card comes from the pool.
void PawnCardGridController::setUp(PawnCard& card) {
    using Self = PawnCardGridController;
    auto listen = [this](auto& event, auto method) {
        // Without this a card that comes from the pool a second time would report each choice
        // twice.
        event.remove(this, method);
        event.add(this, method);
    };
    listen(card.OnSelected, &Self::HandleSelected);
    listen(card.OnDeselected, &Self::HandleDeselected);
    listen(card.OnEmptySelected, &Self::HandleEmptySelected);
    listen(card.OnEmptyDeselected, &Self::HandleEmptyDeselected);
    card.AddTo(*_toggleGroup);
}

void PawnCardGridController::HandleSelected(ArmoryPawn pawn, std::optional<GameplayPawn>) {
    // Remembered before it is told, so listeners that rebuild the list get the right card marked.
    // The match pawn is not passed on.
    _selected = pawn.id;
    OnSelected(pawn);
}
void PawnCardGridController::HandleEmptySelected() {
    // The empty place has no pawn to remember, so cards bound from now on stay unmarked.
    _selected.reset();
    OnEmptySelected();
}
void PawnCardGridController::HandleEmptyDeselected() {
    _selected.reset();
    OnEmptyDeselected();
}

PawnCard* PawnCardGridController::GetCard(const Guid& pawnId) const {
    for (auto* element : ActiveElements())
        if (pawnId && element->data().id == pawnId) return &element->card();
    return nullptr;
}
PawnCard* PawnCardGridController::GetSelected() const {
    for (auto* element : ActiveElements())
        if (element->card().isSelected()) return &element->card();
    return nullptr;
}

void PawnCardGridController::Select(const ArmoryPawn& pawn) {
    // Only reaches a pawn that has an active card; for others nothing is chosen or remembered.
    if (auto* card = GetCard(pawn.id)) card->Select();
}
void PawnCardGridController::Deselect() {
    for (auto* element : ActiveElements()) element->card().Deselect();
}

// ---- a class in any widget ----------------------------------------------------------------------------------------
void PawnAppearance::Init(wire::PawnType type) {
    _type = type;
    auto* look = _displayPawnConfig->GetAppearance(type);
    // A type without a look leaves the widgets as they were, though _type has changed already.
    if (!look) return;
    // Each part is optional, so a widget may have just an icon or just a name.
    if (_background) _background->setColor(look->color);
    // The card portrait needs both the wish for it and a look that has one; failing either, the
    // ordinary portrait is used.
    if (_portrait) _portrait->setSprite(_useCardPortrait && look->cardPortrait ? look->cardPortrait : look->portrait);
    if (_icon) _icon->setSprite(look->icon);
    if (_name) _name->SetRef(look->name);
}

}
