#pragma once

#include "engine/scene/SceneObject.h"

namespace tindlewick {

class Collider;

/// What touches, and where; a touch that just ended has no points.
struct Contact {
    Ref<Collider> other;
    std::vector<vec3> points;
    SceneObject* object() const;
    FIELDS(other, points)
};

ENUM(ColliderShape, std::int32_t, Box = 0, Sphere, Capsule)

/// Gives an object a surface for rays and contacts. Without a Body it stands in the way and moves with its object.
/// Contacts are told after the step, and only while both are still there and on.
class Collider : public Component {
public:
    ~Collider() override;

    Event<Contact> OnCollisionEnter, OnCollisionStay, OnCollisionExit;
    Event<Contact> OnTriggerEnter, OnTriggerExit;

    bool isTrigger() const { return _isTrigger; }
    void setTrigger(bool isTrigger);    ///< lets others through and only reports them
    vec3 center() const { return _center; }
    vec3 size() const { return _size; }
    void setBox(vec3 center, vec3 size);

protected:
    void Enabled() override;
    void Disabled() override;

private:
    friend class Physics;
    ColliderShape _shape = ColliderShape::Box;
    vec3 _center{0}, _size{1};    // of a sphere and a capsule x is the width, y the height
    bool _isTrigger = false;
    FIELDS(_shape, _center, _size, _isTrigger)

    struct Solid;
    std::unique_ptr<Solid> _solid;    // while it is on
};

/// Lets physics move an object with a collider. Under a moving parent it goes along, and still touches things.
class Body : public Component {
public:
    bool isKinematic() const { return _isKinematic; }
    void setKinematic(bool isKinematic);    ///< moved by others only
    bool useGravity() const { return _useGravity; }
    void setGravity(bool useGravity);
    vec3 velocity() const { return _velocity; }
    void setVelocity(vec3 velocity);
    void setAngularVelocity(vec3 radians);

private:
    friend class Physics;
    float _mass = 1, _drag = 0;
    bool _isKinematic = false, _useGravity = true;
    FIELDS(_mass, _drag, _isKinematic, _useGravity)
    vec3 _velocity{0}, _angularVelocity{0};
};

struct RayHit {
    Ref<Collider> collider;
    vec3 point{0}, normal{0};
    float distance = 0;
    SceneObject* object() const;
};

constexpr int allLayers = -1;
/// The nearest collider on the layers whose bits are set; the ray passes through `without`.
std::optional<RayHit> Raycast(vec3 origin, vec3 direction, float distance, int layers = allLayers,
                              const Collider* without = nullptr);
/// From now on the colliders of these two objects pass through each other, or no longer do.
void IgnoreCollision(SceneObject& one, SceneObject& other, bool ignore = true);

}
