#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/AttributesConfig.h"
#include "game/Core/Items/Beneficiary.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::items {

/// The button below what was found, for whoever gains most by a piece of it: one press, and he wears it. It is there
/// only while somebody gains, and then it is lit instead of the one beside it. What he has gained takes their place for
/// a moment.
class WearFinds : public Component {
public:
    void Offer(std::vector<Item> found);
    Task<> Wear();
    Event<> onWorn;    ///< and seen

private:
    void Created() override;
    void show();
    void tell(float share);

    Asset<ItemSubsystem> _itemSubsystem;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Ref<Text> _text;      // names the {hero}
    Ref<Image> _other;    // the plate of the button beside it
    Ref<SceneObject> _face, _growth;
    Ref<Text> _name, _gains;
    float _duration = 0.7f;
    int _stay = 1500;    // milliseconds
    FIELDS(onWorn, _itemSubsystem, _attributesConfig, _text, _other, _face, _growth, _name, _gains, _duration, _stay)
    OPERATIONS(Wear)
    std::vector<Item> _found;
    std::optional<Item> _best;
    std::optional<Beneficiary::Gain> _gain;    // by it
    Sprite _plate;
    Busy _wearing;
};

}
