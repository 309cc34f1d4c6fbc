#pragma once

#include "engine/widgets/Text.h"
#include "game/Kit/Heroes/Growth.h"

namespace tindlewick::inventory {

/// What one wants to know of a piece first: whom it makes stronger, and by what. He puts it on with one press. Where
/// nobody gains, it tells who wears it, and leads to the army.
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
    Ref<cards::GrowthRow> _gains;
    LocalizedString _isBetter, _isWorn, _isUseless;
    FIELDS(_armorySubsystem, _heroesSubsystem, _equip, _toArmy, _equipText, _reason, _gains, _isBetter, _isWorn,
           _isUseless)
    OPERATIONS(PutOn, OpenArmy)

    std::vector<armory::Fitting> _fittings;
    Busy _puttingOn;
};

}
