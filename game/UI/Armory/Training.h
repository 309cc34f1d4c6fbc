#pragma once

#include "engine/base/Scope.h"
#include "game/Kit/Heroes/Growth.h"

namespace tindlewick::armory {

bool CanLevelUp(const heroes::Hero& hero);    ///< for nothing: a breakthrough has its price

/// Trains all who have learnt enough with one press, and tells what has become better.
class HeroTraining : public Component {
public:
    std::vector<std::shared_ptr<heroes::Hero>> Learned() const;
    Task<> TrainAll();
    Task<> Show(std::vector<Fitting> grown, std::vector<int> levels = {});

private:
    void Created() override;
    void Init();
    ArmoryPawn pawnOf(const heroes::Hero& hero) const;

    Asset<ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<SceneObject> _growthPopup;
    Maybe<SceneObject> _button;    // there while it would do something
    FIELDS(_armorySubsystem, _heroesSubsystem, _growthPopup, _button)
    OPERATIONS(TrainAll)
    Busy _training;
};

}
