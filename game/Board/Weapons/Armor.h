#pragma once

#include "engine/graphics/Renderer.h"
#include "protocol/NftType.h"

namespace tindlewick::tools {

/// What shows of which armour.
class ArmorLooks : public DataAsset {
public:
    const Model* Get(items::NftType armor) const;    ///< none: plain clothes

private:
    Map<items::NftType, Asset<Model>> _models;
    FIELDS(_models)
};

/// A shoulder of somebody. It shows what he wears on his chest.
class Armor : public Component {
public:
    void Wear(items::NftType armor);

private:
    Asset<ArmorLooks> _looks;
    FIELDS(_looks)
};

}
