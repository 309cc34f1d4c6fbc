#pragma once

#include "engine/base/Shared.h"
#include "protocol/MatchResponses.h"

// All that a match is while it runs: plain values, so a copy is the whole match. What no rule changes is shared by all
// copies and left out of their JSON: it is written once, as MatchRecords, and the rest after every answer.
namespace tindlewick::rules {

using board::BoardCoordinates;
using wire::MatchPhase, wire::PawnType, wire::Player, wire::SkillType, wire::StatusEffectType, wire::TargetType;

using ObstacleState = board::Obstacle;
using CapturePointState = board::CapturePoint;

struct PawnState {
    Guid id;
    Shared<wire::GameplayPawn> ref;    ///< the record it came from
    BoardCoordinates coordinates;
    std::int32_t hitpoints = 0, range = 0;
    bool acted = false;    ///< this turn
    std::vector<wire::SkillState> skillStates;
    std::vector<wire::StatusEffect> statusEffects;
    FIELDS(id, coordinates, hitpoints, range, acted, skillStates, statusEffects)

    static PawnState From(Shared<wire::GameplayPawn> pawn);
    wire::GameplayPawn ToPawn() const;

    PawnType type() const { return ref->type; }
    Player player() const { return ref->player; }
    bool isCommander() const { return type() == PawnType::Commander; }
    bool killed() const { return hitpoints < 1; }
    bool fullHealth() const { return hitpoints == ref->maxHitpoints; }
    /// It has acted, or an effect lets it neither move nor act.
    bool inactive() const;
    bool has(StatusEffectType type) const;

    int hitpointsAfter(std::int64_t change) const;    ///< within what it can have
    void setHitpoints(std::int64_t value) { hitpoints = int(std::clamp<std::int64_t>(value, 0, ref->maxHitpoints)); }
    void setRange(std::int64_t value) { range = int(std::clamp<std::int64_t>(value, 0, ref->maxRange)); }
};

struct PlayerState {
    wire::Rank rank{};
    Shared<std::vector<wire::GameplayPawn>> armory;    ///< what may be picked and placed
    std::vector<wire::PickingSlot> pickingSlots;
    std::int32_t kills = 0, turns = 0;
    std::int32_t played = 0;    ///< of its turns, those in the fight
    FIELDS(rank, pickingSlots, kills, turns, played)

    const wire::GameplayPawn* armoryPawn(const Guid& id) const;
    bool picked(const Guid& id) const;
    wire::PickingSlot* openSlot();
    int pickedCount() const;
};

struct MatchState {
    Shared<board::Layout> layout;    ///< as it began
    Map<Player, PlayerState> players;
    Player currentPlayer{};
    MatchPhase phase{};
    std::vector<Box<PawnState>> ghosts, pawns;    ///< a pawn stays where it is in memory while others fall
    std::vector<Box<PawnState>> fallen;           ///< in their order
    std::vector<ObstacleState> obstacles;
    std::vector<CapturePointState> capturePoints;
    std::int32_t staminaPoints = 0;    ///< left to the current player
    std::int32_t placings = 0;         ///< ghosts for each turn of the placing phase
    std::int32_t turns = 0;
    FIELDS(players, currentPlayer, phase, ghosts, pawns, fallen, obstacles, capturePoints, staminaPoints, placings,
           turns)

    PlayerState& player(Player side);    ///< throws for a side that doesn't play
    const PlayerState& player(Player side) const;
    PawnState* pawn(const Guid& id);
    PawnState* pawnAt(BoardCoordinates square);
    PawnState* commander(Player side);
    ObstacleState* obstacle(const Guid& id);
    ObstacleState* obstacleAt(BoardCoordinates square);
    const PawnState* pawn(const Guid& id) const { return const_cast<MatchState*>(this)->pawn(id); }
    const PawnState* pawnAt(BoardCoordinates c) const { return const_cast<MatchState*>(this)->pawnAt(c); }
    const PawnState* commander(Player side) const { return const_cast<MatchState*>(this)->commander(side); }
    const ObstacleState* obstacle(const Guid& id) const { return const_cast<MatchState*>(this)->obstacle(id); }
    const ObstacleState* obstacleAt(BoardCoordinates c) const { return const_cast<MatchState*>(this)->obstacleAt(c); }
    const PawnState* ghostAt(BoardCoordinates square) const;
    bool onBoard(BoardCoordinates square) const { return square.Within(layout->boardSize); }

    void remove(const PawnState& pawn);    ///< from the board; who still refers to it may go on reading
};

struct MatchRecords {
    board::Layout layout;
    std::vector<wire::GameplayPawn> pawns;    ///< both armories and the commanders
    FIELDS(layout, pawns)

    static MatchRecords From(const MatchState& state);
    void giveTo(MatchState& state) const;    ///< one that came from its JSON
};

/// What a square or an id stands for: a pawn or an obstacle. A square that holds both, or neither, is none.
struct Target {
    TargetType type{};
    Guid id;
    BoardCoordinates coordinates = BoardCoordinates::Invalid;
    PawnState* pawn = nullptr;

    Target() = default;
    explicit Target(PawnState& pawn);
    explicit Target(const ObstacleState& obstacle);
    static Target From(BoardCoordinates square, MatchState& state);
    static Target From(const Guid& id, MatchState& state);
    bool isValid() const { return type != TargetType::None; }
    bool isPawnOf(Player player) const { return pawn && pawn->player() == player; }
};

/// A point is held where its first square is.
std::optional<BoardCoordinates> square(const CapturePointState& point);

}
