#pragma once

#include "game/Board/Board.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Input/GameplayInputProvider.h"
#include "game/Core/Match/MatchSubsystem.h"

// What a click or tap on the match screen means.
namespace tindlewick {
class Camera;
}

namespace tindlewick::flow {

using board::BoardCoordinates, entities::Pawn;

ENUM(Clicked, std::int32_t, Tile = 0, UI, Void)
ENUM(Click, std::int32_t, Void = 0, Move, Attack, Heal, Unit, Skill, Obstacle)
/// Why a pawn can't strike somebody now, or go somewhere.
ENUM(Refusal, std::int32_t, None = 0, Struck, Held, Tired, Far, Near, Hidden, Commander, Skill, SkillNear, SkillHidden, Walk,
     Resting, Blocked, FarTired, ApproachHarm, HealFar, HealTired)

struct RaycastResult {
    Ref<board::Tile> tile;
    Clicked clicked = Clicked::Void;
    bool isFigure = false;    ///< who stands on that square is seen there, not the square
    float behind = 0;         ///< how far behind the middle of that square the pointer lies on the ground
    static RaycastResult Void() { return {}; }
    static RaycastResult UI() { return {{}, Clicked::UI}; }
    static RaycastResult From(board::Tile* tile) { return {tile, Clicked::Tile}; }
};

/// Finds what lies under the pointer: the interface, a square of the board, or nothing.
class RaycastService : public SingleAsset {
public:
    RaycastResult Cast(input::ClickOrTouchContext context) const;
    /// The same, whatever widget lies above.
    RaycastResult CastOnBoard(input::ClickOrTouchContext context) const;
    /// The squares of all whose figures are drawn under the pointer, the front one first, and at last the one on which
    /// it lies.
    std::vector<RaycastResult> CastThrough(input::ClickOrTouchContext context) const;
    /// The square of him whose sign floats there: his class, his flame, or that he can be struck.
    RaycastResult CastOnSigns(input::ClickOrTouchContext context) const;
    /// And of him whom a finger just misses.
    RaycastResult CastBeside(input::ClickOrTouchContext context) const;
    bool CheckForUI(input::ClickOrTouchContext context) const;

private:
    Camera* camera() const;
    std::vector<Pawn*> figures() const;    ///< those placed for the fight too, while they are

    Asset<match::MatchSubsystem> _matchSubsystem;
    float _distance = 1000;
    std::int32_t _layer = -1;    // a bit for each that holds squares
    float _edge = 0.0025f;       // around every figure, of the screen's height
    float _beside = 0.2f;        // squares
    FIELDS(_matchSubsystem, _distance, _layer, _edge, _beside)
};

/// What a square is to a pawn, or to a side. Whoever asks has asked IsVoid first.
class ClickService : public SingleAsset {
public:
    bool IsVoid(const RaycastResult& result) const;
    bool IsZone(const RaycastResult& result, wire::Player player) const;
    bool IsUnit(const RaycastResult& result) const;
    bool IsGhost(const RaycastResult& result) const;
    bool IsObstacle(const RaycastResult& result) const;
    Task<bool> IsMove(Ref<Pawn> pawn, RaycastResult result) const;
    bool IsAttack(const Pawn* pawn, const RaycastResult& result) const;
    bool IsHeal(const Pawn* pawn, const RaycastResult& result) const;
    bool IsSkill(const Pawn* pawn, const RaycastResult& result) const;    ///< a target of the one that it has chosen
    Refusal WhyNoAttack(const Pawn& pawn, const Pawn& target) const;
    /// Why he can't heal a friend who needs it; None where nobody would expect it of him.
    Refusal WhyNoHeal(const Pawn& pawn, const Pawn& target) const;
    /// The nearest square to which he can go and still strike what stands on another, or heal a friend there; none
    /// where that doesn't help.
    board::Tile* FindStand(const Pawn& pawn, const board::Tile& target) const;
    /// What there is to say of such a square: a mage may strike a friend from there, too.
    Refusal HowFrom(const Pawn& pawn, const Pawn& target, const board::Tile& stand) const;
    /// Over the one who was meant, or over a square.
    void Explain(Refusal refusal, const Pawn& target, board::Tile* place = nullptr) const;

    /// The way that a pawn would go there now; without steps when it can't.
    Task<board::Path> FindWay(Ref<Pawn> pawn, BoardCoordinates target) const;

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Map<Refusal, LocalizedString> _refusals;
    FIELDS(_matchSubsystem, _configSubsystem, _refusals)
};

}
