#pragma once

#include "engine/base/Scope.h"
#include "game/UI/Armory/Training.h"

namespace tindlewick::armory {

/// Dresses the whole main army with one press, each thing for whoever gains most by it, and tells what has become
/// better.
class BestItems : public Component {
public:
    Task<> PutOnBest();

private:
    void Created() override;
    void Enabled() override { Offer().forget(); }
    Task<> Offer();    // its button is there while it would do something
    std::vector<Fitting> Better();

    Asset<ArmorySubsystem> _armorySubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<SceneObject> _best;
    Ref<HeroTraining> _training;    // shows who has grown
    FIELDS(_armorySubsystem, _itemSubsystem, _best, _training)
    OPERATIONS(PutOnBest)
    std::optional<std::vector<items::Item>> _things;    // what there is to wear; none: it has changed
    Busy _puttingOn;
    Latest _offer;
};

}
