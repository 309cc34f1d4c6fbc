#pragma once

#include "engine/graphics/SafeMaterial.h"

namespace tindlewick::effects {

/// A material whose shader can let its surface vanish: _Dissolve runs from 0, all there, to 1, all gone.
class DissolveMaterial : public SafeMaterial {
public:
    explicit DissolveMaterial(Material* material) : DissolveMaterial(material, {DISSOLVE, EDGE_WIDTH, EDGE_COLOR}) {}

    float Dissolve() const { return Valid() ? material()->getFloat(DISSOLVE) : 0; }
    float EdgeWith() const { return Valid() ? material()->getFloat(EDGE_WIDTH) : 0; }
    Color EdgeColor() const { return Valid() ? material()->getColor(EDGE_COLOR) : Color{0, 0, 0, 0}; }
    void setDissolve(float value) {
        if (Valid()) material()->setFloat(DISSOLVE, value);
    }
    void setEdgeWith(float value) {
        if (Valid()) material()->setFloat(EDGE_WIDTH, value);
    }
    void setEdgeColor(Color value) {
        if (Valid()) material()->setColor(EDGE_COLOR, value);
    }

protected:
    static constexpr ShaderProperty DISSOLVE = "_Dissolve", EDGE_WIDTH = "_Edge_Width", EDGE_COLOR = "_Edge_Color";
    /// For one with more properties, which names them all.
    DissolveMaterial(Material* material, std::initializer_list<ShaderProperty> needs) : SafeMaterial(material, needs) {}
};

}
