#pragma once

#include "game/Board/Entities/Parts.h"
#include "game/Board/Tile.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::board {
class Board;
}

namespace tindlewick::entities {

using board::ObstacleBehaviourType;

/// The piece of a structure of touching obstacles. A template that is Single fits any place in it.
ENUM(ObstacleShape, std::int32_t, Single = 0, Middle, Corner, T, Cross, End)

class Destructible;
class Explosive;

/// One obstacle on the board. Its template names what it does and which piece of a structure it is.
class Obstacle : public Component {
public:
    void Setup(const board::Obstacle& record, board::Tile* tile);    ///< no tile: it stands on bare ground

    const Guid& id() const { return _id; }
    board::Tile* tile() const { return _tile.get(); }
    board::BoardCoordinates coordinates() const { return _tile ? _tile->coordinates() : _coordinates; }
    bool HasBehaviour(ObstacleBehaviourType behaviour) const;
    bool HasBehaviours(const board::ObstacleBehaviours& behaviours) const;    ///< just these
    ObstacleShape shape() const { return _shape; }
    std::optional<match::ServerObstacle> server() const;

    void Select();
    void Deselect();
    Task<> Target();
    void Untarget();
    bool targeted() const;
    Destructible* destructible() const { return _destructible.get(); }
    Explosive* explosive() const { return _explosive.get(); }

private:
    void Created() override;
    Task<> Start() override;
    void Destroyed() override;
    match::Match* match() const;
    board::Board* board() const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    ObstacleShape _shape = ObstacleShape::Single;
    std::vector<ObstacleBehaviourType> _behaviours;
    FIELDS(_matchSubsystem, _shape, _behaviours)

    Guid _id;
    board::BoardCoordinates _coordinates;
    Ref<board::Tile> _tile;
    Ref<Selectable> _selectable;
    Ref<Targetable> _targetable;
    Ref<Destructible> _destructible;
    Ref<Explosive> _explosive;
};

}
