/*
 * Paints pawns as small cards, and the look of a class on other widgets. A card can be filled from
 * an ArmoryPawn, whose power is added up from what it wears, or from a GameplayPawn, which brings
 * its own power and name. Both ways meet in show, which reads class and core flag from
 * _armoryPawn, so that field has to be set before show is called.
 */
#include "game/Kit/Heroes/PawnCard.h"

#include "engine/base/Culture.h"

namespace tindlewick::pawns {

COMPONENT(PawnCard, cards::ChoosableCard)
COMPONENT(PawnCardElement, Component)
COMPONENT(PawnCardGridController::Grid, kit::PooledScrollRectController)
COMPONENT(PawnCardGridController::Choice, PawnCardGridController::Grid)
COMPONENT(PawnCardGridController, PawnCardGridController::Choice)
COMPONENT(PawnAppearance, Component)

// ---- the card -----------------------------------------------------------------------------------------------------
void PawnCard::Created() {
    // The pawns are read when the toggle changes, so a card that has been filled anew reports the
    // one it holds now.
    _toggle->onValueChanged.add(this,
                                [this](bool on) { (on ? OnSelected : OnDeselected)(_armoryPawn, _gameplayPawn); });
    _emptyToggle->onValueChanged.add(this, [this](bool on) { (on ? OnEmptySelected : OnEmptyDeselected)(); });
}

void PawnCard::Init(const ArmoryPawn& pawn) {
    // A card that showed a match pawn before must not hand that one on with its events.
    _armoryPawn = pawn, _gameplayPawn.reset();
    const bool isEmpty = wire::IsEmptyArmoryPawn(pawn);
    SetActiveSafe(&_emptyToggle->object(), isEmpty);
    // An empty place has no class and no items to look up, so only its own toggle is shown.
    if (isEmpty) return;
    auto worn = items::GetItems(pawn, *_itemSubsystem);
    show(items::AggregateAttributes(worn, *_itemSubsystem).values.ancientPower, worn);
    if (auto* look = _pawnConfig->GetAppearance(pawn.type)) _name->SetRef(look->name);
}

void PawnCard::Init(const GameplayPawn& pawn, bool allowSelectionWhenDisabled) {
    _allowSelectionWhenDisabled = allowSelectionWhenDisabled;
    _gameplayPawn = pawn;
    // The match pawn is kept in this form too, because show, showState, Select and armoryPawn()
    // work on it alone.
    _armoryPawn = {.id = pawn.id, .type = pawn.type, .equipment = pawn.equipment, .isCore = pawn.isCore};
    SetActiveSafe(&_emptyToggle->object(), false);
    show(pawn.ancientPower, items::GetItems(pawn, *_itemSubsystem));
    _name->setText(pawn.name);
}

void PawnCard::show(int ancientPower, const std::vector<items::Item>& worn) {
    showState();
    _supportIcon->setActive(!_armoryPawn.isCore);
    _ancientPower->setText(culture().format(ancientPower, "N0"));
    if (auto* look = _pawnConfig->GetAppearance(_armoryPawn.type)) {
        _icon->setSprite(look->icon);
        // A class without a portrait made for cards falls back on its general one.
        _portrait->setSprite(look->cardPortrait ? look->cardPortrait : look->portrait);
    }
    constexpr int finestQuality = 255;
    for (auto& [category, indicator] : _itemIndicators) {
        // The first worn item of a category fills its indicator. An indicator without an item is
        // hidden, so that a card used again doesn't keep the last pawn's equipment.
        auto item = std::ranges::find(worn, category, [](auto& item) { return item.itemType.category; });
        SetActiveSafe(&indicator->object(), item != worn.end());
        if (item != worn.end()) indicator->Init(item->itemType.rarity, item->nftItem.quality >= finestQuality);
    }
}

void PawnCard::showState() {
    // Being disabled outranks the role: a disabled core pawn gets the same background as a
    // disabled support pawn.
    find<Image>()->setSprite(!IsEnabled()         ? _disabledBackground
                             : _armoryPawn.isCore ? _coreBackground
                                                  : _supportBackground);
    _edge->setSprite(IsEnabled() ? "CardEdge" : "CardEdgeOff");
}

// ---- the list -----------------------------------------------------------------------------------------------------
PawnCard* PawnCardGridController::GetCard(const Guid& pawnId) const {
    // A null id finds nothing. Without this test it would match a card whose pawn has no id
    // either.
    return cardOf([&](auto& card) { return pawnId && card.armoryPawn().id == pawnId; });
}
void PawnCardGridController::Select(const ArmoryPawn& pawn) {
    // Takes effect only while the pawn has a card.
    if (auto* card = GetCard(pawn.id)) card->Select();
}

// ---- a class in any widget ----------------------------------------------------------------------------------------
void PawnAppearance::Init(wire::PawnType type) {
    _type = type;
    // The type is already stored, so type() tells the new class even if the config has no look for
    // it. The widgets then keep what they showed.
    auto* look = _displayPawnConfig->GetAppearance(type);
    if (!look) return;
    if (_background) _background->setColor(look->color);
    if (_portrait) _portrait->setSprite(_useCardPortrait && look->cardPortrait ? look->cardPortrait : look->portrait);
    if (_icon) _icon->setSprite(look->icon);
    if (_name) _name->SetRef(look->name);
}

}
