#pragma once

#include "game/Core/Input/InputSubsystem.h"
#include "game/Flow/Clicks.h"

namespace tindlewick::tutorial {

using actions::ActionType;
using board::BoardCoordinates, entities::Pawn, wire::Player;

ENUM(CapturePointLocation, std::int32_t, Top = 0, Center, Bottom)

/// What a lesson asks about the board of the running match.
class BoardQueryService : public SingleAsset {
public:
    using Coordinates = std::vector<BoardCoordinates>;

    Coordinates Obstacles() const;
    BoardCoordinates FindCapturePointCoordinates(CapturePointLocation location) const;
    /// Those who can walk there, nearest first; somebody may stand there.
    std::vector<Ref<Pawn>> FindClosestPawnsTo(BoardCoordinates coordinates, Player player, wire::PawnType type) const;
    /// Of the free ones among these squares the nearest to the reference; `occupied` counts as taken. One without a
    /// way there comes before all others.
    BoardCoordinates FindClosestUnoccupiedCoordinates(const Coordinates& coordinates, BoardCoordinates reference,
                                                      const Coordinates& occupied = {}) const;
    /// The shortest way to where the pawn can attack or heal the target from; without steps when there is none.
    board::Path FindPathTo(ActionType action, const Pawn& pawn, BoardCoordinates target,
                           const std::function<bool(const board::Path&)>& predicate = {}) const;

    /// Where a hand points so that the one who stands there is meant, and not who hides a part of him.
    vec3 FindPlaceToClick(BoardCoordinates coordinates) const;
    bool IsSeen(BoardCoordinates square) const;    ///< its middle: nobody stands before it

    // Until the player clicks there, also where only the lesson's blocker lies above. They end with the lesson.
    Promise<> WaitForCoordinateClick(BoardCoordinates coordinates, Scope& lesson);
    /// Any of these; where two of them lie under the finger, the first of all is meant, or who stands before.
    Promise<> WaitForChoice(Coordinates squares, std::shared_ptr<std::optional<BoardCoordinates>> chosen,
                            Scope& lesson);
    /// Tells of everybody on whom the player taps, until the answer is called.
    std::function<void()> OnSquareClicked(std::function<void(const board::Tile&)> tell);
    std::function<void()> OnPawnClicked(std::function<void(const Pawn&)> tell);
    Promise<> WaitForPawnClick(Ref<Pawn> pawn, Scope& lesson);

private:
    match::Match& match() const;
    board::Board& board() const;
    /// What stands there, and the square itself: whoever stands before it may hide it.
    std::vector<board::Tile*> tilesUnder(input::ClickOrTouchContext click) const;
    Promise<> waitForClick(Scope& lesson, std::function<bool(const std::vector<board::Tile*>& under)> isMeant);

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<input::InputSubsystem> _inputSubsystem;
    Asset<flow::RaycastService> _raycastService;
    FIELDS(_matchSubsystem, _inputSubsystem, _raycastService)
};

}
