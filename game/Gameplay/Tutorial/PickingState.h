#pragma once

#include "game/Gameplay/Tutorial/Lesson.h"
#include "game/UI/Picking/PickingStatus.h"

namespace tindlewick::cards {
class HeroDisplayController;
}

namespace tindlewick::tutorial {

/// The player picks four fighters by hand, the opponent eight by script, and one button picks the rest.
class PickingState : public Lesson {
public:
    TutorialStateId GetId() const override { return TutorialStateId::Picking; }

private:
    Task<> Teach() override;
    TutorialStateId Next() const override { return TutorialStateId::Placing; }

    Task<> PlayerFirstPickingTurn();
    Task<> OpponentPickingTurns();
    Task<> PlayerSecondPickingTurn();
    Task<> AutoPick();
    Task<> ClickOnConfirm(picking::PickingState state, Step step);
    /// Whom a side could still pick this turn, as many as it has open slots.
    std::vector<Guid> candidates(wire::Player player, bool bestFirst) const;
    bool isPicked(const Guid& pawn) const;
};

}
