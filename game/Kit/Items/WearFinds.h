#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/AttributesConfig.h"
#include "game/Core/Items/Beneficiary.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::items {

/// The button below what was found, for all who gain by a piece of it: one press, and they wear it. It is there only
/// while somebody gains, and then it is lit instead of the one beside it. What they have gained takes their place for a
/// moment.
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
    Ref<Text> _text;
    LocalizedString _one, _several;    // what it says: one names the {hero}
    Ref<Image> _other;                 // the plate of the button beside it
    Ref<SceneObject> _face;
    Ref<Text> _growth;
    float _duration = 0.7f;
    int _stay = 1500;    // milliseconds
    int _most = 3;       // heroes who are told of
    FIELDS(onWorn, _itemSubsystem, _attributesConfig, _text, _one, _several, _other, _face, _growth, _duration, _stay,
           _most)
    OPERATIONS(Wear)
    std::vector<Item> _found;
    std::vector<Beneficiary::Gain> _gains;    // by it
    Sprite _plate;
    Busy _wearing;
};

}
