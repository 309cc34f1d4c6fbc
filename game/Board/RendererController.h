#pragma once

#include "game/Board/Board.h"
#include "game/Board/TileRendererContext.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::config {
class ConfigSubsystem;
}

namespace tindlewick::board {

class PathRenderer;
class TileRenderer;

/// Decides what the board highlights: the pawns that can still act, a zone to place in, the blast of a barrel, what a
/// pawn reaches, and what its plan would lead to. Whatever changes on the board has it look anew at who is selected and
/// what is planned, so that what is lit is what is possible.
class RendererController : public Component {
public:
    void Clear();    ///< in one's own turn the pawns that can still act stay lit
    void RenderSelectables();
    void RenderZone(const std::vector<Player>& players);
    /// While one looks for a place for him: how far he would walk from there, and strike. None: he is held nowhere.
    void RenderHeld(const Pawn* pawn, BoardCoordinates square = BoardCoordinates::Invalid);
    void RenderAction(const actions::ActionPtr& action);
    void RenderPawnPreview(Pawn* pawn);
    void RenderObstaclePreview(entities::Obstacle* obstacle);

private:
    Task<> Start() override;
    void Draw(const TileRendererContextBuilder& builder);

    void HandlePlanned(actions::ActionPtr action);
    Task<> Refresh();

    void RenderMove(const actions::MoveAction& move);
    void RenderAttackOrHeal(const actions::Action& action);
    void RenderSkill(Pawn& pawn, wire::SkillType skill, std::optional<BoardCoordinates> target);
    void RenderRemove(const actions::RemoveAction& remove);

    match::Match* match() const { return _matchSubsystem->match(); }
    Pawn* selectedPawn() const;
    Pawn* ActingPawn(BoardCoordinates origin) const;
    int GetStamina(const Pawn& pawn) const;
    Coordinates MoveSquares(Pawn& pawn) const;
    bool MayMeet(ActionType type, Pawn& pawn) const;
    struct Approach {
        Coordinates met, from;    ///< whom, and where he stands then
    };
    Approach AfterAWalk(ActionType type, const Pawn& pawn) const;
    Approach ReachOfHeld() const;
    bool IsSomebodyMissing() const;    ///< who could still be placed this turn
    bool IsValidTarget(const actions::Action& action, BoardCoordinates coordinates) const;
    Coordinates GetExplosionActionables(BoardCoordinates coordinates) const;
    Coordinates Breakable(const Coordinates& squares) const;
    Coordinates Obstacles() const;
    Coordinates Pawns() const;
    Coordinates Ghosts() const;

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<TileRenderer> _tileRenderer;
    Ref<PathRenderer> _pathRenderer;
    float _selectedPawnTileDesaturation = 0.5f;    // of pawns that one can't command now
    float _besideShare = 0.35f;    // how far others step back while one is chosen; all the way once he aims
    static constexpr float _leavingShare = 1.5f;    // of whom his ghost stands for already
    Color _zoneLine, _moveLine, _strikeLine;        // round what whoever is held can do
    FIELDS(_configSubsystem, _matchSubsystem, _tileRenderer, _pathRenderer, _selectedPawnTileDesaturation, _besideShare,
           _zoneLine, _moveLine, _strikeLine)

    actions::ActionPtr _placing;    // or taking back, as long as it is planned
    Ref<const Pawn> _held;          // over that square, as it is planned
    BoardCoordinates _heldOver;
    Latest _refreshing;
};

}
