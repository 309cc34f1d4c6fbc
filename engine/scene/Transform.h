#pragma once

#include "engine/base/Values.h"

namespace tindlewick {

class SceneObject;

/// Degrees, turned about z first, then x, then y.
quat fromEuler(vec3 degrees);
vec3 toEuler(quat rotation);
/// The turn that looks along `forward`. Along `up` itself it is one fixed turn, never none.
quat lookRotation(vec3 forward, vec3 up = {0, 1, 0});

/// Place, turn and size of a scene object, below its parent's. Left-handed: x right, y up, z forward.
class Transform {
public:
    explicit Transform(SceneObject& object) : _object(object) {}
    SceneObject& object() const { return _object; }
    Transform* parent() const;

    vec3 localPosition() const { return _position; }
    quat localRotation() const { return _rotation; }
    vec3 localScale() const { return _scale; }
    void setLocalPosition(vec3 position) { _position = position, touch(); }
    void setLocalRotation(quat rotation) { _rotation = rotation, touch(); }
    void setLocalScale(vec3 scale) { _scale = scale, touch(); }
    vec3 localEuler() const { return toEuler(_rotation); }
    void setLocalEuler(vec3 degrees) { setLocalRotation(fromEuler(degrees)); }

    vec3 position() const { return vec3(matrix()[3]); }
    quat rotation() const;
    vec3 scale() const;    ///< of parents that are turned and stretched, about right
    void setPosition(vec3 position);
    void setRotation(quat rotation);
    vec3 right() const { return rotation() * vec3(1, 0, 0); }
    vec3 up() const { return rotation() * vec3(0, 1, 0); }
    vec3 forward() const { return rotation() * vec3(0, 0, 1); }

    const glm::mat4& matrix() const;    ///< from here to the world
    void setMatrix(const glm::mat4& matrix);
    vec3 toWorld(vec3 point) const { return vec3(matrix() * vec4(point, 1)); }
    vec3 toLocal(vec3 point) const { return vec3(glm::inverse(matrix()) * vec4(point, 1)); }
    std::uint32_t version() const { return _version; }    ///< another number whenever the world matrix may have changed
    /// Set to 1 whenever the world matrix may have changed: for the one who has too many to ask. None: no longer.
    void setWatch(std::uint8_t* moved) { _watch = moved; }
    bool isWatched() const { return _watch; }

private:
    friend class SceneObject;
    friend class Scenes;
    friend class Copier;
    void touch();

    SceneObject& _object;
    vec3 _position{0}, _scale{1};
    quat _rotation{1, 0, 0, 0};
    mutable glm::mat4 _matrix{1};
    mutable bool _stale = true;
    std::uint32_t _version = 0;
    std::uint8_t* _watch = nullptr;
};

/// Where something stood, to bring it back there: in the world, or below its parent.
struct TransformSnapshot {
    enum class Space { World, Self };
    Space space;
    vec3 position;
    quat rotation;
    vec3 scale;    // always the local one

    static TransformSnapshot World(const Transform& transform);
    static TransformSnapshot Local(const Transform& transform);
    void Apply(Transform& transform) const;
};

}
