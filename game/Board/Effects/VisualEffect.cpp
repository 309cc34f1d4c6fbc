/*
 * Places copies of an effect's template in the scene, and takes effects away once their particles
 * have stopped playing.
 */
#include "game/Board/Effects/VisualEffect.h"

#include "engine/graphics/ParticleSystem.h"

namespace tindlewick::effects {

COMPONENT(ParticleSystemDestroyer, Component)

SceneObject* VisualEffectDefinition::Instantiate(Space space, std::optional<int> layer) const {
    if (!_prefab) return nullptr;
    auto* parent = Parent.get();
    // Without a parent, Self means the same as World. A parent is handed on in either case; only
    // the reading of the place differs.
    bool own = parent && space == Space::Self;
    auto* made = tindlewick::Instantiate(*_prefab, own ? parent->transform().toWorld(Position) : Position,
                                         own ? parent->transform().rotation() * Rotation : Rotation, parent);
    made->transform().setLocalScale(Scale);
    if (layer) SetLayerRecursively(*made, *layer);
    return made;
}

void ParticleSystemDestroyer::Created() {
    // Without this, LateUpdate would find nothing playing and take the whole object away.
    if (!findBelow<ParticleSystem>()) Destroy(Ref<Component>(this));    // the object may be more than an effect
}
void ParticleSystemDestroyer::LateUpdate() {
    for (auto* particles : object().findAllBelow<ParticleSystem>(false))
        if (particles->isPlaying()) return;
    Destroy(&object());
}

}
