/*
 * Carries out two skills of the mage, an effect on the pawns within a space and a jump to a free
 * square; both clear `spent`, so ISkill::Exec doesn't mark the mage as having acted.
 */
#include "rules/skills/ClassSkills.h"

#include "rules/Reach.h"

namespace tindlewick::rules {
using enum wire::ErrorCode;

std::optional<Error> FrostnovaSkill::refuse(MatchState& state, const PawnState& mage, BoardCoordinates square) const {
    if (state.pawnAt(square) != &mage) return Error{Generic, "Invalid target coordinates"};
    return {};
}

void FrostnovaSkill::use(Use& use) const {
    for (auto c : board::skillSpace(type()).GetTargetCoordinates(use.executor.coordinates, use.square))
        if (auto* pawn = use.state.pawnAt(c); pawn && !pawn->isCommander()) {
            applyEffects(use.rules, *pawn);
            use.shown.push_back(pawn);
        }
    use.spent = false;
}

std::optional<Error> BlinkSkill::refuse(MatchState& state, const PawnState& mage, BoardCoordinates square) const {
    if (!state.onBoard(square) || state.pawnAt(square) || state.obstacleAt(square))
        return Error{NoPawn, "Invalid target coordinates"};
    if (mage.coordinates.Distance(square) > mage.range) return Error{NotEnoughRange, "Not enough range"};
    return {};
}

void BlinkSkill::use(Use& use) const {
    auto& mage = use.executor;
    // The distance has to be taken off before the coordinates change, or it would be measured from
    // the new square and cost nothing. With a range of 5, a jump of 2 leaves 3.
    mage.setRange(mage.range - mage.coordinates.Distance(use.square));
    mage.coordinates = use.square;
    use.response.destinations.set(mage.id, use.square);
    use.spent = false;
}

}
