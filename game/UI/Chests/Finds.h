#pragma once

#include "game/Core/Audio/SoundEffect.h"
#include "game/Kit/Heroes/Growth.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::chests {

/// What was in a chest, put on with one press by whoever gains most by it.
class FindsController : public Component {
public:
    void Offer(std::vector<items::Item> found);
    void Clear();
    bool IsOffering() const { return !_fittings.empty(); }
    Task<> PutOn();
    Event<> OnChanged;

private:
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Ref<SceneObject> _button, _news;
    Ref<cards::GrowthList> _rows;
    Asset<audio::SoundEffectDefinition> _sound;
    FIELDS(_armorySubsystem, _button, _news, _rows, _sound)
    OPERATIONS(PutOn)
    std::vector<armory::Fitting> _fittings;
};

}
