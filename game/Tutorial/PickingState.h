#pragma once

#include "game/Tutorial/Lesson.h"
#include "game/UI/Picking/PickingStatus.h"

namespace tindlewick::tutorial {

/// How one wins is said first. Then the player picks one hero of each class, by hand or by a button. The other four
/// come by themselves.
class PickingState : public Lesson {
public:
    TutorialStateId GetId() const override { return TutorialStateId::Picking; }

private:
    Task<> Teach() override;
    TutorialStateId Next() const override { return TutorialStateId::Placing; }

    Task<> ExplainGoal();
    Task<> PlayerFirstPickingTurn();
    Task<> OpponentPickingTurns();
    Task<> PlayerSecondPickingTurn();
    Task<> FillSlots();
    /// Whom a side could still pick this turn, as many as it has open slots.
    std::vector<Guid> candidates(wire::Player player, bool bestFirst) const;
    std::vector<PawnType> pickedTypes() const;    ///< of the player, this turn
};

}
