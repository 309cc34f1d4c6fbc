#pragma once

#include "protocol/MatchResponses.h"
#include "protocol/PawnAttributes.h"

// The client's copy of what the match's judge holds. Only the response handlers change it. What others read from it
// stays as it was when they asked: hold it across a wait, or ask again for the present.
namespace tindlewick::match {

using board::BoardCoordinates;
using wire::Player;

/// A pawn on the board or its ghost. What the mirror doesn't model (name, items, hero) stands in `ref`.
struct ServerPawn {
    std::shared_ptr<const wire::GameplayPawn> ref;
    Guid id;
    BoardCoordinates coordinates;
    wire::PawnType type{};
    Player player{};
    std::vector<wire::SkillType> skills;
    std::vector<wire::SkillState> skillStates;
    std::vector<wire::StatusEffect> statusEffects;
    items::PawnAttributes attributes;

    static ServerPawn From(const wire::GameplayPawn& pawn);
    bool Inactive() const;    ///< done for this turn, or held by an effect
    void setInactive(bool inactive) { _inactive = inactive; }
    bool Killed() const { return attributes.killed(); }
    const wire::SkillState* skillState(wire::SkillType type) const;
    const wire::StatusEffect* statusEffect(wire::StatusEffectType type) const;

private:
    bool _inactive = false;
};

struct ServerObstacle {
    Guid id;
    BoardCoordinates coordinates;
    board::ObstacleBehaviours behaviours;
    static ServerObstacle From(const board::Obstacle& obstacle) {
        return {obstacle.id, obstacle.coordinates, obstacle.behaviours};
    }
};

struct ServerCapturePoint {
    Guid id;
    std::vector<BoardCoordinates> zone;
    Player capturedBy{};
    static ServerCapturePoint From(const board::CapturePoint& point) {
        return {point.id, point.zone, point.capturedBy};
    }
    std::optional<BoardCoordinates> coordinates() const {
        return zone.size() == 1 ? std::optional(zone[0]) : std::nullopt;
    }
};

class ServerState {
public:
    ServerState();

    // ---- reading
    template <class T> using Snapshot = std::shared_ptr<const T>;
    std::vector<Snapshot<ServerPawn>> Pawns() const {
        return {_pawns.begin(), _pawns.end()};
    }    ///< with commanders, without dead ones
    std::vector<Snapshot<ServerPawn>> Ghosts() const { return {_ghosts.begin(), _ghosts.end()}; }
    std::vector<ServerObstacle> Obstacles() const { return _obstacles; }
    std::vector<ServerCapturePoint> CapturePoints() const { return _capturePoints; }
    std::vector<wire::PickingSlot> GetPickingSlots(Player player) const;
    // Nothing when there is none.
    Snapshot<ServerPawn> GetPawn(const Guid& id) const;
    Snapshot<ServerPawn> GetPawnAt(BoardCoordinates coordinates) const;
    Snapshot<ServerPawn> GetGhost(const Guid& id) const;
    Snapshot<ServerPawn> GetGhostAt(BoardCoordinates coordinates) const;
    std::optional<ServerObstacle> GetObstacle(const Guid& id) const;
    std::optional<ServerObstacle> GetObstacleAt(BoardCoordinates coordinates) const;
    std::optional<ServerCapturePoint> GetCapturePoint(const Guid& id) const;
    std::optional<ServerCapturePoint> GetCapturePointAt(BoardCoordinates coordinates) const;
    int stamina = 0;    ///< of the side on turn
    Player ActivePlayer() const { return _activePlayer; }

    // ---- what the match and its handlers do
    void SetPickingSlots(Player player, std::vector<wire::PickingSlot> slots) {
        _pickingSlots.set(player, std::move(slots));
    }
    void ClearCapturePoints() { _capturePoints.clear(); }
    void AddCapturePoints(const std::vector<board::CapturePoint>& points);
    void CapturePoint(BoardCoordinates coordinates, Player player);
    void ClearObstacles() { _obstacles.clear(); }
    void AddObstacles(const std::vector<board::Obstacle>& obstacles);
    void ClearGhosts(Player player);
    void AddGhosts(const std::vector<wire::GameplayPawn>& ghosts);
    void RemoveGhosts(const std::vector<wire::GameplayPawn>& ghosts);
    void RemoveGhost(const Guid& id);
    void ClearPawns(Player player);
    void AddPawns(const std::vector<wire::GameplayPawn>& pawns);

    void setActivePlayer(Player player) { _activePlayer = player; }
    void ChangeTurn(Player player, int stamina);    ///< everyone may act and walk again
    void Reposition(const Guid& id, BoardCoordinates coordinates, int range);
    void SetInactive(const Guid& id, bool inactive);
    void SetStatusEffects(const Guid& id, std::vector<wire::StatusEffect> effects);
    void SetSkillStates(const Guid& id, std::vector<wire::SkillState> skills);
    void SetHitpoints(const Guid& id, wire::TargetType type, std::optional<int> hitpoints);    ///< who falls, leaves
    void ApplyHitpoints(const wire::Attack& attack);    ///< its hits, then the attacks that they set off

private:
    using PawnList = std::vector<std::shared_ptr<ServerPawn>>;
    ServerPawn* pawn(const Guid& id);    // to write to: a copy of its own when somebody holds the present one
    Player _activePlayer{};
    Map<Player, std::vector<wire::PickingSlot>> _pickingSlots;
    std::vector<ServerCapturePoint> _capturePoints;
    std::vector<ServerObstacle> _obstacles;
    PawnList _ghosts, _pawns;
};

}
