#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::items {

/// Below a piece that was won: whom it makes stronger, and by how much. Where nobody gains, it is silent.
class Helps : public Component {
private:
    void Created() override;
    void show();

    Asset<ItemSubsystem> _itemSubsystem;
    LocalizedString _isBetter, _isStronger;    // both name {hero}, the second an {amount} too
    FIELDS(_itemSubsystem, _isBetter, _isStronger)
    Item _item;
};

}
