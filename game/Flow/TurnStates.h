#pragma once

#include "game/Core/Player/PlayerMessages.h"
#include "game/Flow/MatchState.h"

// What a tap means while a side has its turn.
namespace tindlewick::flow {

using PlayerState = MatchState<PlayerTurnStateId>;
using OpponentState = MatchState<OpponentTurnStateId>;

// ---- the own turn --------------------------------------------------------------------------------------------------
class ChoosePhaseState : public PlayerState {
public:
    PlayerTurnStateId GetId() const override { return PlayerTurnStateId::ChoosePhase; }
    void Enter(State* prev) override;
};

/// Ghosts of picked pawns are put into the side's zone, one by one or all at once.
class PlacingState : public PlayerState {
public:
    PlayerTurnStateId GetId() const override { return PlayerTurnStateId::Placing; }
    void Enter(State* prev) override;
    void Leave(State* next) override;
    void Update() override;

private:
    board::Tile* FindMeant(vec2 place) const;
    void HandleClickOrTouch(input::ClickOrTouchContext context);
    void HandleDropped(vec2 place);
    bool IsFree(const board::Tile& square) const;
    void dropShadow();
    void HandleVoidClick();
    void HandlePawnClick(Pawn& pawn);
    Task<> HandlePlaceClick(BoardCoordinates coordinates);
    void HandleRemoveClick(const Pawn& ghost);
    void HandlePawnSelected(wire::GameplayPawn pawn);
    Task<> HandlePawnDeselected(wire::GameplayPawn pawn);
    Task<> HandleAutoPlaceClicked();
    Task<> HandleActionConfirmed(ActionPtr action);

    std::vector<BoardCoordinates> _zone;
    std::optional<wire::GameplayPawn> _selectedArmoryPawn;    // the one chosen in the list
    std::optional<vec2> _carriedTo;                           // pulled out of it, and not yet let go
    Ref<entities::Ghost> _shadow;                             // where he would stand
    Busy _placing, _autoPlacing;
};

/// The player looks around, plans what a pawn does, and confirms it by a second tap or with the button.
class PlanningState : public PlayerState {
public:
    PlayerTurnStateId GetId() const override { return PlayerTurnStateId::Planning; }
    void Enter(State* prev) override;
    void Leave(State* next) override;

private:
    Task<> HandleClickOrTouch(input::ClickOrTouchContext context);
    struct Meant {
        RaycastResult result;
        Click click = Click::Void;
    };
    Task<Meant> FindMeant(input::ClickOrTouchContext context) const;
    Task<Meant> FindBehindHats(std::vector<RaycastResult> found) const;
    Task<Click> Classify(RaycastResult result) const;
    void HandleVoidClick();
    void HandleUnitClick(Pawn* pawn);
    void HandleObstacleClick(entities::Obstacle* obstacle);
    bool isApproachTo(const board::Tile* target) const;
    Task<> Approach(Ref<board::Tile> stand, Ref<board::Tile> target);
    void planWalk(Pawn& pawn, const board::Path& way, ActionPtr then = nullptr);
    void GoOn(ActionPtr next);    ///< with what the walk was for
    Task<> HandleMoveClick(Ref<board::Tile> tile);
    void HandleAttackClick(board::Tile& tile);
    void HandleHealClick(Pawn& target);
    void HandleSkillSelected(Ref<Pawn> pawn, wire::SkillType skill);
    void HandleSkillClick(Pawn& pawn, board::Tile& tile);
    void OfferOwnSkill(const Pawn& pawn);    ///< plans the chosen one, if it is for the pawn's own square
    bool Aim(Pawn& pawn, wire::SkillType skill, board::Tile& tile);    ///< false where it can't be aimed
    Task<> HandleSkillDeselected(Ref<Pawn> pawn, wire::SkillType skill);
    void HandleStaminaUpdated(int previous, int updated);
    void HandleActionPlanningStarted(ActionPtr action);
    Task<> HandleActionConfirmed(ActionPtr action);

    bool mayAct(const Pawn* pawn) const;    ///< it is the player's, and not busy
    bool isBusy(const Pawn* pawn) const;
    Pawn* whoHasToStand(const Meant& meant) const;    ///< before such a tap can be carried out
    bool canStillAct(const Pawn& pawn) const;
    Pawn* stayingPawn() const;
    void look(Pawn& pawn);
    void choose(Pawn& pawn);
    bool isOnGhost(const RaycastResult& result, vec2 place) const;
    bool
    refuseWalk(board::Tile* tile) const;    ///< says why the chosen pawn doesn't go there; false when there is none
    void clearPreview();
    void untarget() const;
    void deselectObstacle() const;
    void confirm() const;        ///< what is planned
    void confirmWalk() const;    ///< only that; a blow behind it leaves the plan

    Color _jumpColor1{1, 1, 1, 1}, _jumpColor2{1, 1, 1, 1};    // of the ghost that doesn't walk there
    float _ghostsHead = 0.05f;                                 // from the middle of the square behind him
    float _ghostsWidth = 0.3f;                                 // to each side, in squares
    float _hatsTip = -0.25f;                                   // likewise, over the square that it covers
    FIELDS(_jumpColor1, _jumpColor2, _ghostsHead, _ghostsWidth, _hatsTip)

    std::optional<board::Path> _path;    // of the move that is planned
    Ref<entities::Ghost> _ghost;         // at its end
    Ref<Pawn> _unhealed;                 // whom the player didn't want to heal just now
    Ref<Pawn> _striker;                  // who does his last deed or walks to it: taps no longer mean what he can do
    Latest _tapped;
    struct {
        vec2 place{0};
        double time = -1;
    } _choice;    // the tap that chose somebody
};

/// The player asked to give up: a question, and then the end, or back to the turn.
template <class TId> class SurrenderState : public MatchState<TId> {
public:
    using State = fsm::State<TId>;
    TId GetId() const override { return TId::Surrender; }
    void Enter(State* prev) override;
    void Leave(State* next) override;

private:
    Task<> Ask(Ref<Pawn> commander);
    Task<player::PopupResult> AskPlayer();
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_communicationSubsystem, _profileSubsystem)
};
using PlayerSurrenderState = SurrenderState<PlayerTurnStateId>;
using OpponentSurrenderState = SurrenderState<OpponentTurnStateId>;

class PlayerTurnStateMachine : public fsm::StateMachine<PlayerTurnStateId> {
private:
    PlayerTurnStateId GetDefaultState() const override { return PlayerTurnStateId::ChoosePhase; }
    std::vector<State*> GetStates() override { return {&*_choosePhase, &*_placing, &*_planning, &*_surrender}; }

    Asset<ChoosePhaseState> _choosePhase;
    Asset<PlacingState> _placing;
    Asset<PlanningState> _planning;
    Asset<PlayerSurrenderState> _surrender;
    FIELDS(_choosePhase, _placing, _planning, _surrender)
};

// ---- the other side's turn -----------------------------------------------------------------------------------------
class ChooseDriverState : public OpponentState {
public:
    OpponentTurnStateId GetId() const override { return OpponentTurnStateId::ChooseDriver; }
    void Enter(State* prev) override;
};

/// The player inspects the board meanwhile.
class SelectionState : public OpponentState {
public:
    OpponentTurnStateId GetId() const override { return OpponentTurnStateId::Selection; }
    void Enter(State* prev) override;

private:
    void HandleClickOrTouch(input::ClickOrTouchContext context);
    void HandleActionConfirmed(ActionPtr action);
};

/// The computer's turn of a match on this device: it does one thing, and goes on when that has been seen.
class ComputeTurnState : public SelectionState {
public:
    OpponentTurnStateId GetId() const override { return OpponentTurnStateId::ComputeTurn; }
    void Enter(State* prev) override;

private:
    Task<> Play();
    Asset<commands::CommandsSubsystem> _commandsSubsystem;
    float _delay = 1, _pause = 0.4f;    // seconds before the first thing, and before each of the others
    FIELDS(_commandsSubsystem, _delay, _pause)
};

class OpponentTurnStateMachine : public fsm::StateMachine<OpponentTurnStateId> {
private:
    OpponentTurnStateId GetDefaultState() const override { return OpponentTurnStateId::ChooseDriver; }
    std::vector<State*> GetStates() override { return {&*_chooseDriver, &*_selection, &*_computeTurn, &*_surrender}; }

    Asset<ChooseDriverState> _chooseDriver;
    Asset<SelectionState> _selection;
    Asset<ComputeTurnState> _computeTurn;
    Asset<OpponentSurrenderState> _surrender;
    FIELDS(_chooseDriver, _selection, _computeTurn, _surrender)
};

}
