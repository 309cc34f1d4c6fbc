#include "game/Board/Weapons/Armor.h"

namespace tindlewick::tools {

DATA_ASSET(ArmorLooks, DataAsset)
COMPONENT(Armor, Component)

const Model* ArmorLooks::Get(items::NftType armor) const {
    auto* model = _models.find(armor);
    return model ? model->get() : nullptr;
}

void Armor::Wear(items::NftType armor) {
    auto* shown = find<MeshRenderer>();
    if (auto* model = _looks->Get(armor)) (shown ? *shown : object().add<MeshRenderer>()).setModel(model);
    else if (shown) Destroy(shown);
}

}
