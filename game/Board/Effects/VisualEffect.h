#pragma once

#include "engine/scene/Library.h"

namespace tindlewick::effects {

/// Which template an effect is, and where it appears. The template is authored; who shows the effect says where:
///
///     _impactEffect.SetPosition(point).SetScale(vec3(0.5f)).Instantiate();
class VisualEffectDefinition {
public:
    enum class Space { World, Self };    ///< Self: the place is told as the parent sees it

    VisualEffectDefinition& SetPrefab(Asset<SceneObject> prefab) { return _prefab = prefab, *this; }
    VisualEffectDefinition& SetParent(Ref<SceneObject> parent) { return Parent = parent, *this; }
    VisualEffectDefinition& SetPosition(vec3 position) { return Position = position, *this; }
    VisualEffectDefinition& SetRotation(quat rotation) { return Rotation = rotation, *this; }
    VisualEffectDefinition& SetRotation(vec3 degrees) { return SetRotation(fromEuler(degrees)); }
    VisualEffectDefinition& SetScale(vec3 scale) { return Scale = scale, *this; }

    SceneObject* Instantiate(Space space = Space::Self, std::optional<int> layer = {}) const;    ///< none: no template
    template <class T> T* Instantiate(Space space = Space::Self, std::optional<int> layer = {}) const {
        auto* made = Instantiate(space, layer);
        return made ? made->template find<T>() : nullptr;
    }
    bool HasPrefab() const { return bool(_prefab); }

    Ref<SceneObject> Parent;
    vec3 Position{0};
    quat Rotation{1, 0, 0, 0};
    vec3 Scale{1};

private:
    Asset<SceneObject> _prefab;
    FIELDS(_prefab)
};

/// Takes its object away once no particle of it or below it flies any more.
class ParticleSystemDestroyer : public Component {
private:
    void Created() override;
    void LateUpdate() override;
};

}
