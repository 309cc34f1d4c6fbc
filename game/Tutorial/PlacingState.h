#pragma once

#include "game/Tutorial/Lesson.h"

namespace tindlewick::tutorial {

/// The player sets one hero on the board by hand; buttons set the others, and end his turns.
class PlacingState : public Lesson {
public:
    TutorialStateId GetId() const override { return TutorialStateId::Placing; }

private:
    using Placements = Map<Guid, BoardCoordinates>;

    Task<> Teach() override;
    TutorialStateId Next() const override { return TutorialStateId::Playing; }

    Task<> PlayerFirstPlacingTurn();
    Task<> OpponentPlacingTurns();
    Task<> PlayerSecondPlacingTurn();
    Task<> PlaceOthers(Placements placements);
    Task<> ExplainArmory();
    Task<> ClickOnFilter(cards::Filter filter, Speech speech);
    Task<> PlaceOne();    ///< whom he likes
    Task<> PlaceOpponents(CapturePointLocation near, int amount);
    /// Free squares of a side's zone for some who aren't placed yet, each as near to the point as it can be.
    void choose(Placements& placements, wire::Player player, CapturePointLocation near, int amount) const;
    std::vector<BoardCoordinates> closeTo(BoardCoordinates proposed, const wire::GameplayPawn& pawn) const;
    /// As near to the point as it can be; for a knight of the player, to where he will wait beside it.
    BoardCoordinates squareFor(const wire::GameplayPawn& pawn, wire::Player player, CapturePointLocation near,
                               const Placements& placements) const;
    Task<> WaitForGhosts(std::size_t amount);    ///< of the side on turn
};

}
