#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Armory/HeroesSubsystem.h"

namespace tindlewick::inventory {

/// What one does with a piece first: the hero who gains most from it puts it on. Where nobody gains, it tells who wears
/// it, and leads to the army.
class EquipOffer : public Component {
public:
    void Show(const items::Item& item);
    Task<> PutOn();
    void OpenArmy();
    Event<> OnPutOn;

private:
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Ref<SceneObject> _equip, _toArmy;
    Ref<Text> _equipText, _reason;    // both name {hero}
    LocalizedString _isWorn, _isUseless;
    FIELDS(_armorySubsystem, _heroesSubsystem, _equip, _toArmy, _equipText, _reason, _isWorn, _isUseless)
    OPERATIONS(PutOn, OpenArmy)

    std::vector<armory::Fitting> _fittings;
    Busy _puttingOn;
};

}
