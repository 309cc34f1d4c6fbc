/*
 * Declares the two kinds of tile from which a formation is put together: squares that hold one
 * entry each, and the commander with his companion. Both keep their data themselves, leave the
 * selection to the Toggle beside them and raise events that hand over the tile. Both also set
 * isDirty with each change of their data, so whoever loads a formation into them has to reset it
 * afterwards.
 */
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Audio/SoundEffect.h"
#include "game/Core/Formations/FormationSubsystem.h"
#include "game/Kit/Heroes/AppearanceConfigs.h"
#include "game/Kit/Items/ItemController.h"
#include "game/Kit/Standing/RanksConfig.h"

namespace tindlewick::formationeditor {

using board::BoardCoordinates, formations::Formation, wire::FormationEntry, wire::PawnType;

/// A square of the board and who begins there. Whoever stands on it can be dragged to another one: to an empty one, or
/// to change places.
class TileController : public Component,
                       public BeginDragHandler,
                       public DragHandler,
                       public EndDragHandler,
                       public DropHandler {
public:
    // The one way to change the coordinates, as SetFormationEntry puts the old ones back. It
    // neither redraws nor marks the square dirty.
    void Place(BoardCoordinates coordinates) { _entry.coordinates = coordinates; }
    const BoardCoordinates& Coordinates() const { return _entry.coordinates; }
    const FormationEntry& formationEntry() const { return _entry; }
    void SetFormationEntry(FormationEntry entry);    ///< the square stays its own
    void Clear();
    void Unequip();
    void SwitchPawns(TileController& other);
    // The type alone decides; order and coordinates may be set on an empty square too.
    bool HasPawn() const { return _entry.type != PawnType::None; }

    bool IsSelected() const { return find<Toggle>()->isOn(); }
    void Select() { find<Toggle>()->setIsOn(true); }
    void FireTileCloseClicked();
    bool isDirty = false;    ///< changed since it was loaded

    // OnTileClicked follows a change of the toggle in either direction, so a listener has to ask
    // IsSelected. The two pawn events come after the entry has been replaced and the square
    // redrawn.
    Event<Ref<TileController>> OnTileClicked, OnTileCloseClicked, OnPawnAdded, OnPawnRemoved;

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnDrop(PointerEvent& event) override;

private:
    void Created() override;
    void show();
    void showOrder();
    // Called on the square aimed at by the one that is dragged, which may also be the same square.
    void glow(bool isTarget) { find<Image>()->setSprite(isTarget ? "FormationTarget" : "FormationSquare"); }
    // Sets the figure at the place, seen from this square, and lets it glide to _rest.
    void comeFrom(vec2 place, float seconds, Ease ease);
    void aimAt(TileController* target);
    // True only if a drag was under way, so it may be called twice.
    bool letGo();

    // A type that is missing here is shown without a figure.
    Map<PawnType, Sprite> _figures;
    Ref<Image> _figure;
    Ref<Text> _order;
    Ref<SceneObject> _close;
    Asset<audio::SoundEffect> _dropSound;
    FIELDS(_figures, _figure, _order, _close, _dropSound)
    OPERATIONS(FireTileCloseClicked)

    FormationEntry _entry{.type = PawnType::None};
    vec2 _rest{0};    // where the figure stands
    // Compared with the entry's order to tell whether the mark has to count again.
    int _shownOrder = 0;
    // Set only where a pawn was picked up, so OnDrag on an empty square does nothing.
    bool _isDragged = false;
    Ref<TileController> _target;    // where it would land now
};

/// The commander of the formation, with his companion. A press on that one means the companion alone.
class CommanderTileController : public Component {
public:
    void SetFormationCommander(wire::ProfileCommander commander);
    void HandlePetClicked();
    // Goes the usual way and so marks the tile dirty as well.
    void Clear() { SetFormationCommander({_defaultType, ""}); }
    const wire::ProfileCommander& Commander() const { return _commander; }
    bool IsSelected() const { return find<Toggle>()->isOn(); }
    void Deselect() { find<Toggle>()->setIsOn(false); }
    bool isDirty = false;
    Event<Ref<CommanderTileController>> OnTileClicked, OnPetClicked;

private:
    void Created() override;
    Asset<standing::CommanderConfig> _commanderConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Image> _portrait;
    Ref<Text> _name, _petName;
    Ref<items::ItemController> _petItemController;
    // Stands in the place of the companion's name when no item is found for him.
    LocalizedString _noPet;
    wire::CommanderType _defaultType = wire::CommanderType::Ruvor;
    FIELDS(_commanderConfig, _itemSubsystem, _itemsConfig, _portrait, _name, _petName, _petItemController, _noPet,
           _defaultType)
    wire::ProfileCommander _commander;
};

}
