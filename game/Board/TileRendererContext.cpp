/*
 * Gathers what a highlight knows of the board and works out which squares the shape of an action
 * reaches. The builder's setters only store; the reckoning waits for Build, so origin, spaces and
 * obstacles may come in any order. Build works on a copy, so the builder can be filled further and
 * built again.
 */
#include "game/Board/TileRendererContext.h"

namespace tindlewick::board {

using Builder = TileRendererContextBuilder;

// Doesn't look for duplicates: a square given twice is listed twice.
static void append(Coordinates& to, const Coordinates& more) { to.insert(to.end(), more.begin(), more.end()); }

Builder& Builder::Pawn(wire::PawnType type) {
    _context.pawnType = type;
    return *this;
}
Builder& Builder::Origin(BoardCoordinates coordinates) {
    _context.origin = coordinates;
    return *this;
}
Builder& Builder::Aim() {
    _context.isAim = true;
    return *this;
}
Builder& Builder::ActionFlag(ActionType type, bool value) {
    _context._actionFlags.set(type, value);
    return *this;
}
Builder& Builder::Space(ActionType type, const CoordinateSpace* space, bool needsSight) {
    // Only the pointer is kept, so the space must live until the last Build has run. Null leaves
    // the type as it was.
    if (space) _spaces.set(type, {space, needsSight});
    return *this;
}
Builder& Builder::Actionables(ActionType type, Coordinates coordinates) {
    // Sets the whole list of the type, whereas ExtendedActionables and Targets add to theirs with
    // each call.
    _context._actionables.set(type, std::move(coordinates));
    return *this;
}
Builder& Builder::ExtendedActionables(ActionType type, const Coordinates& coordinates) {
    append(_context._extendedActionables.slot(type), coordinates);
    return *this;
}
Builder& Builder::Targets(ActionType type, const Coordinates& coordinates) {
    append(_context._targets.slot(type), coordinates);
    return *this;
}
Builder& Builder::Selectable(const Coordinates& coordinates) {
    append(_context._selectables, coordinates);
    return *this;
}
Builder& Builder::Vantages(const Coordinates& coordinates) {
    append(_context._vantages, coordinates);
    return *this;
}
Builder& Builder::Exclude(const Coordinates& coordinates) {
    append(_context._excludes, coordinates);
    return *this;
}
Builder& Builder::Obstacles(const Coordinates& coordinates) {
    append(_context._obstacles, coordinates);
    return *this;
}
Builder& Builder::OverallDesaturation(float percentage) {
    _context.desaturation = percentage;
    return *this;
}

static Coordinates listOf(const Map<ActionType, Coordinates>& all, ActionType type) {
    auto* list = all.find(type);
    // A type that was never given yields an empty list. The result is a copy, so changing it
    // leaves the builder alone.
    return list ? *list : Coordinates();
}
Coordinates Builder::GetActionables(ActionType type) const { return listOf(_context._actionables, type); }
Coordinates Builder::GetTargets(ActionType type) const { return listOf(_context._targets, type); }

TileRendererContext Builder::Build() const {
    auto context = _context;
    // A space is measured from the origin, so without one the spaces are passed over and
    // _spaceCoordinates gets nothing.
    if (context.origin)
        for (auto& [type, shape] : _spaces) {
            auto squares = shape.space->GetCoordinates(*context.origin, context._obstacles);
            // One obstacle between origin and square is enough to drop the square. A space that
            // needs no sight keeps all that GetCoordinates gave.
            if (shape.needsSight)
                std::erase_if(squares, [&](auto& square) {
                    return std::ranges::any_of(context._obstacles, [&](auto& wall) {
                        return wall.IsBetween(*context.origin, square, Alignment::All);
                    });
                });
            context._spaceCoordinates.set(type, std::move(squares));
        }
    return context;
}

}
