#pragma once

#include "game/Core/Match/Action.h"
#include "rules/Reach.h"

namespace tindlewick::board {

using Coordinates = std::vector<BoardCoordinates>;
using actions::ActionType;

/// One highlight of the whole board: what can be reached, what is aimed at, and for whom. Excluded squares stay unlit;
/// elsewhere a target outranks what can be reached, and that outranks what can be selected.
class TileRendererContext {
public:
    wire::PawnType pawnType = wire::PawnType::None;    ///< whose colours it has
    std::optional<BoardCoordinates> origin;
    float desaturation = 0;    ///< of all of it
    bool isAim = false;        ///< of a plan for somebody: whoever it doesn't concern steps back

    bool Can(ActionType type) const { return _actionFlags.find(type) && *_actionFlags.find(type); }
    bool IsExcluded(BoardCoordinates one) const { return isIn(_excludes, one); }
    bool IsSelectable(BoardCoordinates one) const { return !IsExcluded(one) && isIn(_selectables, one); }
    bool IsActionableFor(ActionType type, BoardCoordinates one) const { return isLit(_actionables, type, one); }
    bool IsExtendedActionableFor(ActionType type, BoardCoordinates one) const {
        return isLit(_extendedActionables, type, one);
    }
    bool IsConcerned(BoardCoordinates one) const {
        return one == origin || std::ranges::any_of(_targets, [&](auto& list) { return isIn(list.second, one); });
    }
    /// While somebody is to be placed, all else steps back.
    bool IsBesideZone(BoardCoordinates one) const {
        auto* zone = _actionables.find(ActionType::Place);
        return zone && !isIn(*zone, one) && !IsTargetFor(ActionType::Place, one);
    }
    /// Somebody could be struck from there after the walk.
    bool IsVantage(BoardCoordinates one) const { return !IsExcluded(one) && isIn(_vantages, one); }
    bool IsTargetFor(ActionType type, BoardCoordinates one) const { return isLit(_targets, type, one); }
    /// In reach of the shape of that action, whoever stands there.
    bool IsSpaceCoordinatesFor(ActionType type, BoardCoordinates one) const {
        return isLit(_spaceCoordinates, type, one);
    }

private:
    friend class TileRendererContextBuilder;
    using ByAction = Map<ActionType, Coordinates>;
    static bool isIn(const Coordinates& all, BoardCoordinates one) { return std::ranges::find(all, one) != all.end(); }
    bool isLit(const ByAction& all, ActionType type, BoardCoordinates one) const {
        auto* list = all.find(type);
        return list && !IsExcluded(one) && isIn(*list, one);
    }

    Map<ActionType, bool> _actionFlags;
    ByAction _actionables, _extendedActionables, _targets, _spaceCoordinates;
    Coordinates _selectables, _vantages, _excludes, _obstacles;
};

/// Actionables replace those given before for the same action; all else adds up.
class TileRendererContextBuilder {
public:
    using Builder = TileRendererContextBuilder;
    Builder& Pawn(wire::PawnType type);
    Builder& Origin(BoardCoordinates coordinates);
    Builder& Aim();
    Builder& ActionFlag(ActionType type, bool value);    ///< whether it can be done now
    /// Where sight is needed, nothing behind an obstacle belongs to it.
    Builder& Space(ActionType type, const CoordinateSpace* space, bool needsSight = false);
    Builder& Actionables(ActionType type, Coordinates coordinates);
    Builder& ExtendedActionables(ActionType type, const Coordinates& coordinates);
    Builder& Targets(ActionType type, const Coordinates& coordinates);
    Builder& Target(ActionType type, BoardCoordinates coordinates) { return Targets(type, {coordinates}); }
    Builder& Selectable(const Coordinates& coordinates);
    Builder& Vantages(const Coordinates& coordinates);
    Builder& Exclude(const Coordinates& coordinates);
    Builder& Obstacles(const Coordinates& coordinates);
    Builder& OverallDesaturation(float percentage);

    Coordinates GetActionables(ActionType type) const;
    Coordinates GetTargets(ActionType type) const;
    TileRendererContext Build() const;

private:
    TileRendererContext _context;
    struct Shape {
        const CoordinateSpace* space = nullptr;
        bool needsSight = false;
    };
    Map<ActionType, Shape> _spaces;
};

}
