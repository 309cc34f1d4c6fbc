#pragma once

#include "engine/widgets/Bar.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/FormationEditor/Tiles.h"

namespace tindlewick::formationeditor {

/// The board: where everybody begins, and in which order they act. It works on a copy and keeps nothing.
class FormationPawnController : public Component {
public:
    void LoadFormation(Formation formation);
    void ClearFormation();    ///< the commander stays
    void UnequipAll();

    void CreatePawn(TileController& tile, PawnType pawnType);    ///< acts last
    void SwitchTurns(TileController& a, TileController& b);
    void ActLast(TileController& tile);

    bool IsDirty() const;
    const std::vector<Ref<TileController>>& Tiles() const { return _tiles; }
    std::vector<Ref<TileController>> ComputeTurnOrder() const;    ///< who acts first is first
    TileController* selected() const;
    CommanderTileController& commander() const { return *_commanderTile; }
    std::vector<std::string> GetItemsInFormation() const;    ///< nobody else can have them
    int GetPawnCount() const { return int(ComputeTurnOrder().size()); }
    int GetCurrentAncientPower() const;
    Event<> OnChanged;    ///< also who is chosen

private:
    void Created() override;
    void HandlePawnRemoved();
    template <class F> void changeAll(F change);

    Asset<formations::FormationSubsystem> _formationSubsystem;
    Asset<SceneObject> _tile;
    Ref<Rect> _board;
    Ref<ToggleGroup> _choice;
    Ref<CommanderTileController> _commanderTile;
    int _rows = 3, _columns = 13;
    vec2 _square{166, 131};
    FIELDS(_formationSubsystem, _tile, _board, _choice, _commanderTile, _rows, _columns, _square)
    std::vector<Ref<TileController>> _tiles;
    int _changing = 0;    // many at once: told in the end
};

/// How far a formation is from what the player's rank asks of an army that is to win stars.
class FormationMinimumAPSliderController : public Component {
public:
    void Init(int ancientPower, int minimum);

private:
    Ref<Bar> _slider;
    Ref<SceneObject> _starToggle, _apEnoughText;
    Ref<Text> _apText, _apRequirementText;
    FIELDS(_slider, _starToggle, _apEnoughText, _apText, _apRequirementText)
};

/// Which formation is on the board, and whether it would be allowed.
class FormationSelectorController : public Component {
public:
    Task<> NextFormation() { return Step(1); }
    Task<> PreviousFormation() { return Step(-1); }
    void UpdateMetaData();
    static std::string GetLimitString(int currentValue, int maxValue);

private:
    Task<> Start() override;
    Task<> Step(int indexModifier);
    std::vector<Formation> listed() const;
    void SetCurrentFormation(const Formation& formation);

    Asset<formations::FormationSubsystem> _formationSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<FormationPawnController> _formationPawnController;
    Ref<Text> _formationNameText, _ancientPowerText, _pawnCountText;
    Ref<FormationMinimumAPSliderController> _minimumApSlider;
    std::vector<Ref<Selectable>> _arrows;
    LocalizedString _newFormation;
    Color _invalidColor{1, 0, 0, 1};
    bool _showOnlyValid = false;
    FIELDS(_formationSubsystem, _configSubsystem, _formationPawnController, _formationNameText, _ancientPowerText,
           _pawnCountText, _minimumApSlider, _arrows, _newFormation, _invalidColor, _showOnlyValid)
    OPERATIONS(NextFormation, PreviousFormation)
    std::string _currentFormation;    // its id
};

/// Asks before a plan is lost.
Task<bool> MayDrop(Ref<FormationPawnController> board);

/// The screen that plans a formation.
class FormationEditorController : public Component {
public:
    Task<> Close();
    void ClearCurrentFormation() { _formationPawnController->ClearFormation(); }
    void UnequipCurrentFormation() { _formationPawnController->UnequipAll(); }

private:
    void Created() override;
    Ref<FormationPawnController> _formationPawnController;
    std::vector<Ref<Selectable>> _forPawns;    // of use once there are any
    FIELDS(_formationPawnController, _forPawns)
    OPERATIONS(Close, ClearCurrentFormation, UnequipCurrentFormation)
    Busy _closing;
};

}
