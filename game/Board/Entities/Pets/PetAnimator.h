#pragma once

#include "game/Board/Stage/Figure.h"

namespace tindlewick::pets {

ENUM(Stance, std::int32_t, Standing = 0, Sitting, Sleeping, Ground, Fly)

/// How a companion holds itself. From one stance to the next it goes by way of those between, and there it stays until
/// it is told otherwise; single movements lead back to the stance.
class PetAnimator : public Component {
public:
    Stance CurrentStance() const { return _stance; }    ///< the one that it has or goes to
    void setCurrentStance(Stance stance) { _stance = stance; }
    /// Only from the stance in which that movement begins; else nothing happens.
    void Trigger(const std::string& clip, Stance from);

private:
    struct Pose {
        std::string loop, into, outOf;    // no clip out of it: the one into it, backwards
        FIELDS(loop, into, outOf)
    };
    void Enabled() override;
    void Update() override;
    int placeOf(Stance stance) const;
    void settle();

    Map<Stance, Pose> _stances;    // neighbours lead to each other
    float _blend = 0.15f;
    FIELDS(_stances, _blend)

    Stance _stance = Stance::Standing;
    int _place = 0;    // the stance in which it is, or that it is just reaching
    bool _isMoving = false;
};

}
