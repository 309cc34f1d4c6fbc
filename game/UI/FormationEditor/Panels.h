/*
 * These panels show and edit the formation that the board holds, and keep only what is open or
 * shown at the moment, not a copy of the formation. They reach the tiles through
 * FormationPawnController. A turn slot changes nothing itself: it reports clicks and drops to
 * FormationTurnOrderController, which passes them on to the board. For each opening of an item
 * list a new FormationItems is made, which decides what can be picked.
 */
#pragma once

#include "game/Kit/Items/ItemEquipmentController.h"
#include "game/Kit/Stages/Previews.h"
#include "game/UI/Armory/ArmoryItems.h"
#include "game/UI/FormationEditor/FormationBoard.h"

// What lies around the board: who acts when, and what the chosen one is and wears.
namespace tindlewick::formationeditor {

/// One turn: dropped on another one they change places, dropped on an empty one its pawn acts last.
class TurnOrderTileController : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    // The number belongs to the slot and stays; Show changes only whose turn it is.
    void Init(int turnOrder) { _turnOrderText->setText(std::to_string(turnOrder)); }
    void Show(Ref<TileController> tile);
    // Null while no pawn has this turn.
    TileController* tile() const { return _tile.get(); }
    Event<Ref<TurnOrderTileController>> OnClicked;
    // First the slot that was dragged, which has a tile, then the one it was dropped on, which may
    // be empty.
    Event<Ref<TurnOrderTileController>, Ref<TurnOrderTileController>> OnSwitch;

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    void Created() override;
    Asset<cards::DisplayPawnConfig> _displayPawnConfig;
    Ref<Image> _pawnImage, _turnOrderFrame;
    Ref<Text> _turnOrderText;
    FIELDS(_displayPawnConfig, _pawnImage, _turnOrderFrame, _turnOrderText)
    Ref<TileController> _tile;
};

class FormationTurnOrderController : public Component {
private:
    void Created() override;
    void RenderTurnOrder();
    void HandleTurnOrderSwitch(Ref<TurnOrderTileController> from, Ref<TurnOrderTileController> to);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<FormationPawnController> _formationPawnController;
    // In the sequence of the turns: the slot at index 0 shows who acts first. Pawns beyond the end
    // of this list are not shown.
    std::vector<Ref<TurnOrderTileController>> _turnOrderTiles;
    FIELDS(_configSubsystem, _formationPawnController, _turnOrderTiles)
};

/// All that a player has for one place, and that nobody else in the formation wears.
class FormationItems : public items::ItemSelectionController::ViewBuilder {
public:
    // Holds what was worn and taken at the moment of opening. It does not follow later edits, so
    // it must be made anew each time.
    FormationItems(items::Category category, PawnType pawnType, std::string worn, std::vector<std::string> taken)
        : _category(category), _pawnType(pawnType), _worn(std::move(worn)), _taken(std::move(taken)) {}
    // With initial set, the view of the worn item is marked as selected.
    items::ItemViews Build(const items::ItemSubsystem& itemSubsystem, bool initial) override;

private:
    items::Category _category;
    PawnType _pawnType;
    // Stays in the list although _taken names it too.
    std::string _worn;
    // Ids from the whole formation, with empty strings for bare places and possibly duplicates; it
    // is only searched.
    std::vector<std::string> _taken;
};

/// One speaks at a time.
class Voice {
public:
    // The body is in Panels.cpp, where its callers are. A call from another source file would need
    // the body here or an explicit instantiation.
    template <class K> void Say(const Map<K, Asset<audio::SoundEffect>>& words, K who);

private:
    // Null before the first words, and after a call that found none.
    Pin<audio::SoundEffectController> _said;
};

/// The chosen pawn with what it wears; on an empty square, who could stand there.
class PawnController : public Component {
public:
    // Does nothing without a chosen square. The new pawn acts last and wears no items of its own
    // yet.
    void CreatePawnOnSelectedTile(PawnType pawnType);
    void ClearPawnEquipment();

private:
    void Created() override;
    void ShowPawn();
    void OpenItemSelection(items::Category category);
    void CloseItemSelection();
    // An empty itemId takes off what is worn there. Closes the open list in either case.
    void Equip(items::Category category, std::string itemId);
    // With instead null, the attributes of everything as it is worn; otherwise as if that item
    // were in the place of category.
    items::AttributeSet attributesWith(items::Category category, const items::Item* instead) const;
    // Needs a chosen tile, and gives an item even if the place is bare.
    items::Item itemIn(items::Category category) const;

    Asset<cards::DisplayPawnConfig> _displayPawnConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Ref<FormationPawnController> _formationController;
    Ref<items::ItemAttributesController> _attributesController;
    Ref<items::ItemSelectionController> _equipItemController;
    Ref<items::ItemDetailsController> _itemDetails;
    Ref<SceneObject> _noTileContainer, _pawnContainer, _createContainer;
    // Its keys decide which places are drawn and also which count for the attributes: a category
    // left out here is missing from both.
    Map<items::Category, Ref<items::ItemEquipmentController>> _itemSlots;
    Ref<Selectable> _unequipButton;
    Ref<Text> _name;
    Map<PawnType, Asset<audio::SoundEffect>> _selectionSoundEffects;
    FIELDS(_displayPawnConfig, _itemSubsystem, _armorySubsystem, _formationController, _attributesController,
           _equipItemController, _itemDetails, _noTileContainer, _pawnContainer, _createContainer, _itemSlots,
           _unequipButton, _name, _selectionSoundEffects)
    OPERATIONS(CreatePawnOnSelectedTile, ClearPawnEquipment)
    std::optional<items::Category> _selectedItemSlot;    // for which an item is looked for
    // What the last ShowPawn drew. A difference means that another square was chosen, and the item
    // list closes.
    Ref<TileController> _shownTile;
    Voice _voice;
};

/// The chosen commander on his stage, and his companion.
class CommanderController : public Component {
public:
    void Next() { step(1); }
    void Previous() { step(-1); }

private:
    void Created() override;
    void Preview();
    // Goes round through the commander types and keeps the pet.
    void step(int by);
    void OpenPets();
    // Also the way to take a pet off, by passing the unidentified item.
    void SetPet(const items::Item& pet);

    Asset<standing::CommanderConfig> _commanderConfig;
    // Its CommanderPreview may be null; the panel is then filled without a stage.
    Asset<stages::MainMenuSubsystem> _mainMenuSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<FormationPawnController> _formationController;
    Ref<items::ItemSelectionController> _equipItemController;
    Ref<items::ItemDetailsController> _itemDetails;
    Ref<SceneObject> _commanderContainer, _stage;
    Ref<OpacityGroup> _board;    // makes room for him
    Ref<items::ItemController> _petItemSlotController;
    Ref<Text> _name, _text;
    Map<wire::CommanderType, Asset<audio::SoundEffect>> _selectionSoundEffects, _equipSoundEffects;
    FIELDS(_commanderConfig, _mainMenuSubsystem, _itemSubsystem, _formationController, _equipItemController,
           _itemDetails, _commanderContainer, _stage, _board, _petItemSlotController, _name, _text,
           _selectionSoundEffects, _equipSoundEffects)
    OPERATIONS(Next, Previous)
    bool _isChoosing = false;
    wire::CommanderType _shown{};    // None while the panel is about somebody else
    Voice _voice;
};

}
