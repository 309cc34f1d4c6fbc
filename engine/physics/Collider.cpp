/*
 * Keeps a Bullet world in line with the colliders and bodies of an application. Enabling a
 * collider builds a rigid body for it, disabling takes that down, and a changed kind or box builds
 * it anew. A step first copies transforms whose version changed into Bullet, lets it simulate, and
 * then copies velocities and places of the dynamic ones back. A later pass compares the touching
 * pairs with those of the pass before and tells both sides. Raycasts copy changed transforms first
 * too, so they also see moves made since the last step.
 */
#include "engine/physics/Collider.h"

#include <btBulletDynamicsCommon.h>

namespace tindlewick {

COMPONENT(Collider, Component)
COMPONENT(Body, Component)

namespace {

btVector3 to(vec3 v) { return {v.x, v.y, v.z}; }
vec3 from(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
// Here w comes first in quat but last in btQuaternion; step() turns the order round again on the
// way back.
btTransform to(vec3 place, quat turn) { return btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), to(place)); }

}

// Members are destroyed from the last to the first, so the body goes before the compound and the
// shape. Bullet only points to those and owns neither.
struct Collider::Solid {
    std::unique_ptr<btCollisionShape> shape;
    btCompoundShape whole;    // so that its centre may lie elsewhere than the object's
    std::unique_ptr<btRigidBody> body;
    Ref<Body> moved;
    // The transform's version that Bullet last agreed with; synchronize() places the solid again
    // only when it differs.
    std::uint32_t version = 0;
    // Starts at zero so that the first place() sees a difference from an ordinary scale and hands
    // it to the shape.
    vec3 scale{0};
    bool isDynamic() const { return !body->isStaticOrKinematicObject(); }
};

/// Some dozens of solids touch at once. The default takes four megabytes, for thousands.
static btDefaultCollisionConstructionInfo fewTouch() {
    btDefaultCollisionConstructionInfo room;
    room.m_defaultMaxPersistentManifoldPoolSize = room.m_defaultMaxCollisionAlgorithmPoolSize = 256;
    return room;
}

/// The world of an application: what is solid in it, moved and compared in every fixed step.
class Physics {
public:
    explicit Physics(Application& application);

    void add(Collider& collider);
    void remove(Collider& collider);
    void refresh(Collider& collider);    // its kind or shape changed
    void drive(Body& body);              // its velocity or gravity did
    void synchronize();                  // solids stand where their objects are
    std::optional<RayHit> cast(vec3 origin, vec3 direction, float distance, int layers, const Collider* without);
    void ignore(SceneObject& one, SceneObject& other, bool ignore);

private:
    struct Touch {
        Collider *one, *other;
        Contact contact;
        auto key() const { return std::pair(one, other); }
    };
    void place(Collider& collider);
    void step(float seconds);
    void tell();
    static void tell(const Touch& touch, Event<Contact> Collider::* solid, Event<Contact> Collider::* trigger);

    // The order counts: the dispatcher is built on the configuration, and the world on all four,
    // so the world has to be made last and destroyed first.
    btDefaultCollisionConfiguration _configuration{fewTouch()};
    btCollisionDispatcher _dispatcher{&_configuration};
    btDbvtBroadphase _broadphase;
    btSequentialImpulseConstraintSolver _solver;
    btDiscreteDynamicsWorld _world{&_dispatcher, &_broadphase, &_solver, &_configuration};
    std::vector<Collider*> _all;
    int _dynamic = 0;    // of these
    std::vector<Touch> _touching;
    std::vector<std::pair<Ref<SceneObject>, Ref<SceneObject>>> _ignored;
};

Physics::Physics(Application& application) {
    _world.setGravity({0, -9.81f, 0});
    application.addPass(Moment::Physics, [this, &application] { step(application.deltaTime()); });
    application.addPass(Moment::Contacts, [this] { tell(); });
}

static Physics& physics() { return Application::current().get<Physics>(); }

// ---- solids ---------------------------------------------------------------------------------------------------------
void Physics::add(Collider& collider) {
    auto& solid = *(collider._solid = std::make_unique<Collider::Solid>());
    auto half = to(collider._size * 0.5f);
    switch (collider._shape) {
    case ColliderShape::Box: solid.shape = std::make_unique<btBoxShape>(half); break;
    case ColliderShape::Sphere: solid.shape = std::make_unique<btSphereShape>(half.x()); break;
    case ColliderShape::Capsule:
        // Bullet measures a capsule's height between the centres of its caps. A size of x 1 and y
        // 2 gives radius 0.5 and height 1, which is 2 from end to end. Where y is less than x, the
        // height stays 0 and a sphere remains.
        solid.shape = std::make_unique<btCapsuleShape>(half.x(), std::max(0.f, collider._size.y - collider._size.x));
    }
    // Small shapes get a thinner margin: half a width of 0.5 gives 0.01, one of 0.05 gives 0.005.
    solid.shape->setMargin(std::min(0.01f, half.x() * 0.1f));
    solid.moved = collider.object().find<Body>();
    auto* body = solid.moved.get();
    bool isDynamic = body && !body->_isKinematic;
    solid.whole.addChildShape(to(collider._center, quat(1, 0, 0, 0)), solid.shape.get());

    btVector3 inertia(0, 0, 0);
    if (isDynamic) solid.whole.calculateLocalInertia(body->_mass, inertia);
    // A mass of 0 tells Bullet that forces don't move it. There is no motion state, so place() and
    // step() set and read the world transform directly.
    solid.body = std::make_unique<btRigidBody>(
        btRigidBody::btRigidBodyConstructionInfo(isDynamic ? body->_mass : 0, nullptr, &solid.whole, inertia));
    auto& made = *solid.body;
    // This is the way back from a Bullet body to its collider, for contacts and rays.
    made.setUserPointer(&collider);
    // A sleeping body would not follow a velocity that drive() sets, so none may fall asleep.
    made.setActivationState(DISABLE_DEACTIVATION);
    int flags = made.getCollisionFlags();
    // Bullet marks a body without mass as static. It becomes kinematic instead, because its object
    // may still be moved through the transform.
    if (!isDynamic) flags = (flags & ~btCollisionObject::CF_STATIC_OBJECT) | btCollisionObject::CF_KINEMATIC_OBJECT;
    if (collider._isTrigger) flags |= btCollisionObject::CF_NO_CONTACT_RESPONSE;
    made.setCollisionFlags(flags);
    if (isDynamic) made.setDamping(body->_drag, 0.05f);
    place(collider);
    // What only stands has nothing to say to what only stands.
    int group = isDynamic ? btBroadphaseProxy::DefaultFilter : btBroadphaseProxy::KinematicFilter;
    // Both sides must accept a pair. A dynamic solid accepts everything, the others only the
    // default group, in which just the dynamic ones are.
    _world.addRigidBody(&made, group, isDynamic ? btBroadphaseProxy::AllFilter : btBroadphaseProxy::DefaultFilter);
    // Has to follow addRigidBody(), which gives the body the world's gravity and would undo a
    // Body's choice to have none. It also brings the velocity over when a solid is rebuilt.
    if (isDynamic) drive(*body);
    _all.push_back(&collider);
    _dynamic += isDynamic;

    std::erase_if(_ignored, [](auto& pair) { return !pair.first || !pair.second; });
    // Bullet keeps these exceptions in the bodies, and this one is new, so they are set again. The
    // collider must be in _all by now for ignore() to find it. The pair is already listed, so
    // ignore() doesn't grow the vector under this loop.
    for (auto& [one, other] : _ignored)
        if (one == &collider.object() || other == &collider.object()) ignore(*one, *other, true);
}

void Physics::remove(Collider& collider) {
    if (!collider._solid) return;
    // The other bodies may hold a bare pointer to this one in their lists of exceptions; it has to
    // go before the body does.
    for (auto* other : _all) other->_solid->body->setIgnoreCollisionCheck(collider._solid->body.get(), false);
    _world.removeRigidBody(collider._solid->body.get());
    std::erase(_all, &collider);
    // Reads the flags of the body, so it must come before the solid is dropped.
    _dynamic -= collider._solid->isDynamic();
    collider._solid = nullptr;
}

// A collider that is off needs nothing: add() reads the new values when it is enabled.
void Physics::refresh(Collider& collider) {
    if (!collider._solid) return;
    remove(collider);
    add(collider);
}

// While the collider is off or the body kinematic, the values just stay in the Body; add() passes
// them on once it makes a dynamic solid.
void Physics::drive(Body& body) {
    auto* collider = body.find<Collider>();
    if (!collider || !collider->_solid || body._isKinematic) return;
    auto& solid = *collider->_solid->body;
    solid.setLinearVelocity(to(body._velocity));
    solid.setAngularVelocity(to(body._angularVelocity));
    solid.setGravity(body._useGravity ? _world.getGravity() : btVector3(0, 0, 0));
}

void Physics::place(Collider& collider) {
    auto& solid = *collider._solid;
    auto& transform = collider.transform();
    transform.matrix();    // from here on a change above it gives another version
    solid.version = transform.version();
    if (auto scale = transform.scale(); scale != solid.scale) {
        solid.scale = scale;
        // Zero and negative factors are raised so that no shape collapses or turns inside out: (2,
        // 0, -1) becomes (2, 0.0001, 0.0001).
        solid.whole.setLocalScaling(to(glm::max(scale, vec3(1e-4f))));
    }
    solid.body->setWorldTransform(to(transform.position(), transform.rotation()));
    // Bullet works out a kinematic body's velocity from the difference between these two
    // transforms. With both equal, a new place counts as a jump and not as speed.
    solid.body->setInterpolationWorldTransform(solid.body->getWorldTransform());
}

void Physics::synchronize() {
    for (auto* collider : _all)
        if (collider->_solid->version != collider->transform().version()) {
            place(*collider);
            // Rays look through the broadphase boxes, which would otherwise stay at the old place
            // until the next step.
            _world.updateSingleAabb(collider->_solid->body.get());
        }
}

// ---- the step -------------------------------------------------------------------------------------------------------
void Physics::step(float seconds) {
    // Things that only stand, or are moved by others, have nothing to say to each other.
    if (!_dynamic) return;
    synchronize();
    // With 0 as the most substeps, Bullet takes a single step of exactly this length instead of
    // cutting time into its own fixed pieces.
    _world.stepSimulation(seconds, 0);
    for (auto* collider : _all) {
        auto& solid = *collider->_solid;
        auto* body = solid.moved.get();
        if (!body || body->_isKinematic) continue;
        body->_velocity = from(solid.body->getLinearVelocity());
        body->_angularVelocity = from(solid.body->getAngularVelocity());
        // A solid without any motion leaves its object's transform untouched, and so its version
        // too.
        if (body->_velocity == vec3(0) && body->_angularVelocity == vec3(0)) continue;
        auto& place = solid.body->getWorldTransform();
        auto turn = place.getRotation();
        auto& transform = collider->transform();
        transform.setRotation({turn.w(), turn.x(), turn.y(), turn.z()});
        transform.setPosition(from(place.getOrigin()));
        transform.matrix();
        // Bullet already stands here. Without taking over the version, synchronize() would take
        // this write for a move from outside and place the solid again.
        solid.version = transform.version();
    }
}

void Physics::tell() {
    std::vector<Touch> now;
    for (int i = 0; i < _dispatcher.getNumManifolds(); ++i) {
        auto& manifold = *_dispatcher.getManifoldByIndexInternal(i);
        Touch touch{static_cast<Collider*>(manifold.getBody0()->getUserPointer()),
                    static_cast<Collider*>(manifold.getBody1()->getUserPointer()),
                    {}};
        // Bullet keeps manifolds for pairs that are merely close. Only points at distance 0 or
        // less count: a gap of 0.005 is no touch, an overlap of 0.002 is one.
        for (int k = 0; k < manifold.getNumContacts(); ++k)
            if (auto& point = manifold.getContactPoint(k); point.getDistance() <= 0)
                touch.contact.points.push_back(from(point.getPositionWorldOnB()));
        if (!touch.contact.points.empty()) now.push_back(std::move(touch));
    }
    // The new list is stored before anyone hears of it, and the loops below run over local copies.
    auto before = std::exchange(_touching, now);
    auto has = [](auto& list, const Touch& touch) {
        return std::ranges::find(list, touch.key(), &Touch::key) != list.end();
    };

    // Hearers switch colliders off and end objects: each is looked for again before it is told anything.
    for (auto& touch : now)
        if (has(before, touch)) tell(touch, &Collider::OnCollisionStay, nullptr);
        else tell(touch, &Collider::OnCollisionEnter, &Collider::OnTriggerEnter);
    for (auto& touch : before)
        if (!has(now, touch)) tell(touch, &Collider::OnCollisionExit, &Collider::OnTriggerExit);
}

void Physics::tell(const Touch& touch, Event<Contact> Collider::* solid, Event<Contact> Collider::* trigger) {
    auto isThere = [&] {
        auto& all = physics()._all;
        return std::ranges::find(all, touch.one) != all.end() && std::ranges::find(all, touch.other) != all.end();
    };
    // Each side hears of the other. The check is repeated for the second, since the first hearer
    // may have switched either collider off.
    for (bool second : {false, true}) {
        if (!isThere()) return;
        auto *hearer = second ? touch.other : touch.one, *other = second ? touch.one : touch.other;
        // One trigger in the pair is enough to make it a trigger touch. A null event, as for a
        // trigger touch that lasts, tells nobody.
        auto event = hearer->_isTrigger || other->_isTrigger ? trigger : solid;
        if (event) guarded([&] { (hearer->*event)({other, touch.contact.points}); });
    }
}

// ---- questions ------------------------------------------------------------------------------------------------------
std::optional<RayHit> Physics::cast(vec3 origin, vec3 direction, float distance, int layers, const Collider* without) {
    synchronize();
    struct Nearest : btCollisionWorld::ClosestRayResultCallback {
        int layers;
        const Collider* without;
        Nearest(const btVector3& a, const btVector3& b, int layers, const Collider* without)
            : ClosestRayResultCallback(a, b), layers(layers), without(without) {}
        // Replaces Bullet's own group test, so standing solids and triggers are hit as well.
        // Layers 5, binary 101, let layer 2 through the test but not layer 1.
        bool needsCollision(btBroadphaseProxy* proxy) const override {
            auto* object = static_cast<btCollisionObject*>(proxy->m_clientObject);
            auto* collider = static_cast<Collider*>(object->getUserPointer());
            return collider != without && layers >> collider->object().layer & 1;
        }
    };
    auto length = glm::length(direction);
    if (length < 1e-6f) return {};
    // Only the way of the direction matters, not its length: (0, 0, 2) with distance 10 ends 10
    // away from the origin.
    Nearest nearest(to(origin), to(origin + direction * (distance / length)), layers, without);
    _world.rayTest(nearest.m_rayFromWorld, nearest.m_rayToWorld, nearest);
    if (!nearest.hasHit()) return {};
    auto* collider = static_cast<Collider*>(nearest.m_collisionObject->getUserPointer());
    // The fraction is the part of the ray before the hit: 0.25 of a distance of 10 gives 2.5.
    return RayHit{collider, from(nearest.m_hitPointWorld), from(nearest.m_hitNormalWorld),
                  nearest.m_closestHitFraction * distance};
}

void Physics::ignore(SceneObject& one, SceneObject& other, bool ignore) {
    auto same = [&](auto& pair) {
        return (pair.first == &one && pair.second == &other) || (pair.first == &other && pair.second == &one);
    };
    // The pair is remembered in either order, even while the colliders are off, so that add() can
    // apply it later.
    if (!ignore) std::erase_if(_ignored, same);
    else if (std::ranges::none_of(_ignored, same)) _ignored.push_back({&one, &other});
    for (auto* a : _all)
        for (auto* b : _all)
            if (&a->object() == &one && &b->object() == &other) {
                // Each body has its own list of exceptions, so both are changed alike.
                a->_solid->body->setIgnoreCollisionCheck(b->_solid->body.get(), ignore);
                b->_solid->body->setIgnoreCollisionCheck(a->_solid->body.get(), ignore);
            }
}

// ---- components -----------------------------------------------------------------------------------------------------
SceneObject* Contact::object() const { return other ? &other->object() : nullptr; }
SceneObject* RayHit::object() const { return collider ? &collider->object() : nullptr; }

// Defined here because destroying the unique_ptr needs the whole type of Solid, which the header
// only declares.
Collider::~Collider() = default;
void Collider::Enabled() { physics().add(*this); }
void Collider::Disabled() { physics().remove(*this); }
void Collider::setTrigger(bool isTrigger) {
    if (std::exchange(_isTrigger, isTrigger) != isTrigger) physics().refresh(*this);
}
void Collider::setBox(vec3 center, vec3 size) {
    _center = center, _size = size;
    physics().refresh(*this);
}

static void refresh(Body& body) {
    if (auto* collider = body.find<Collider>()) physics().refresh(*collider);
}
void Body::setKinematic(bool isKinematic) {
    if (std::exchange(_isKinematic, isKinematic) == isKinematic) return;
    // Cleared before the rebuild, because add() hands these velocities to a solid that becomes
    // dynamic.
    _velocity = _angularVelocity = vec3(0);
    refresh(*this);
}
void Body::setGravity(bool useGravity) {
    _useGravity = useGravity;
    physics().drive(*this);
}
void Body::setVelocity(vec3 velocity) {
    // Stored first, since drive() reads the velocity from the Body.
    _velocity = velocity;
    physics().drive(*this);
}
void Body::setAngularVelocity(vec3 radians) {
    _angularVelocity = radians;
    physics().drive(*this);
}

std::optional<RayHit> Raycast(vec3 origin, vec3 direction, float distance, int layers, const Collider* without) {
    return physics().cast(origin, direction, distance, layers, without);
}
void IgnoreCollision(SceneObject& one, SceneObject& other, bool ignore) { physics().ignore(one, other, ignore); }

}
