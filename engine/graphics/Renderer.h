#pragma once

#include "engine/graphics/Material.h"
#include "engine/motion/Model.h"
#include "engine/scene/Component.h"
#include "engine/scene/Shapes.h"

namespace tindlewick {

class World;

/// Shows a model at its object's place, to every camera that sees the object's layer. Those of one mesh and one shader
/// are drawn together, whatever the values of their materials.
class Renderer : public Component {
public:
    Material& material();    ///< its own: a copy from the first call on
    const Material* sharedMaterial() const { return _own ? _own.get() : _material.get(); }
    /// For all who share it; the next call of material() copies it anew. None: as the model is painted.
    void setMaterial(const Material* material);

    const Model* model() const { return _model.get(); }
    void setModel(const Model* model);
    const std::string& part() const { return _part; }
    void setPart(std::string part);    ///< of the model; "": all

    Bounds localBounds() const;    ///< of the model at rest
    Bounds bounds() const;         ///< in the world

    bool castsShadow() const { return _castsShadow; }
    void setCastsShadow(bool casts);
    void setGlowing(bool glowing) { _glowing = glowing; }    ///< its lights shine, where the model has some
    bool isGlowing() const { return _glowing; }

protected:
    void Enabled() override;
    void Disabled() override;
    void changed();    ///< it is another mesh now, or drawn otherwise

private:
    friend class World;
    Asset<Model> _model;
    std::string _part;
    Asset<Material> _material;
    bool _castsShadow = true, _glowing = true;
    FIELDS(_model, _part, _material, _castsShadow, _glowing)

    Pin<const Object> _keptModel, _keptMaterial;    // those without a file
    Pin<Material> _own;
    int _entry = -1;    // in the world, while it is active
};

/// What doesn't bend: pieces of the board, tools, merged meshes.
class MeshRenderer : public Renderer {};

/// A figure. It takes its pose from the Posed component beside or above it, and its colours from a row of the palette:
/// the same mesh serves both armies.
class SkinnedRenderer : public Renderer {
public:
    int side() const { return _side; }
    void setSide(int side);    ///< blue, red, green, violet

private:
    friend class World;
    int _side = 0;
    FIELDS(_side)
};

}
