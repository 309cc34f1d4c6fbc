#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Armory/ArmorySubsystem.h"

namespace tindlewick::cards {

/// Below a piece that was won: whom it makes stronger, and by how much. Where nobody gains, it is silent.
class Helps : public Component {
private:
    void Created() override;
    void show(const items::Item& item);

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    LocalizedString _isBetter, _isStronger;    // both name {hero}, the second an {amount} too
    FIELDS(_armorySubsystem, _heroesSubsystem, _isBetter, _isStronger)
};

}
