/*
 * Keeps what a renderer shows and tells the application's World when that changes. The world lists
 * a renderer from Enabled to Disabled. Setters store their values before they call changed(), so
 * the world finds the new ones in place.
 */
#include "engine/graphics/Renderer.h"

#include "engine/graphics/World.h"

namespace tindlewick {

COMPONENT(Renderer, Component)
COMPONENT(MeshRenderer, Renderer)
COMPONENT(SkinnedRenderer, Renderer)

static World& world() { return Application::current().get<World>(); }

void Renderer::Enabled() { world().add(*this); }
void Renderer::Disabled() { world().remove(*this); }
void Renderer::changed() {
    // Negative while the world doesn't list it: then a setter only stores.
    if (_entry >= 0) world().change(*this);
}

// The first call copies the shared material, or the world's plain one for this model where none is
// set. Don't keep the reference across setMaterial(), which drops that copy.
Material& Renderer::material() {
    if (!_own) {
        _own = (_material ? *_material : world().plain(_model.get())).copy();
        changed();
    }
    return *_own;
}

void Renderer::setMaterial(const Material* material) {
    _own = {};
    _material = const_cast<Material*>(material);
    // One that was made by code has no file that keeps it.
    _keptMaterial = material && material->path().empty() ? Pin<const Object>(material) : Pin<const Object>();
    changed();
}

void Renderer::setModel(const Model* model) {
    _model = const_cast<Model*>(model);
    _keptModel = model && model->path.empty() ? Pin<const Object>(model) : Pin<const Object>();
    changed();
}

void Renderer::setPart(std::string part) {
    _part = std::move(part);
    changed();
}

void SkinnedRenderer::setSide(int side) {
    _side = side;
    for (auto* below : object().findAllBelow<Renderer>()) world().change(*below);    // the tools in its hands too
}

void Renderer::setCastsShadow(bool casts) {
    _castsShadow = casts;
    changed();
}

Bounds Renderer::localBounds() const {
    if (!_model) return {};
    // A part that the model lacks falls back to the bounds of the whole model.
    auto* part = _part.empty() ? nullptr : _model->part(_part);
    return part ? Bounds::of(part->low, part->high) : Bounds::of(_model->low, _model->high);
}
Bounds Renderer::bounds() const { return localBounds().placed(transform().matrix()); }

}
