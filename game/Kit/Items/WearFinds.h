#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::items {

/// The button below what was found, for whoever gains most by a piece of it: one press, and he wears it. It is there
/// only while somebody gains, and then it is lit instead of the one beside it.
class WearFinds : public Component {
public:
    void Offer(std::vector<Item> found);
    void Wear();

private:
    void Created() override;
    void show();

    Asset<ItemSubsystem> _itemSubsystem;
    Ref<Text> _text;      // names the {hero}
    Ref<Image> _other;    // the plate of the button beside it
    FIELDS(_itemSubsystem, _text, _other)
    OPERATIONS(Wear)
    std::vector<Item> _found;
    std::optional<Item> _best;
};

}
