#pragma once

#include "engine/base/Application.h"
#include "engine/base/ObjectInfo.h"
#include "engine/scene/Transform.h"

namespace tindlewick {

class SceneObject;

/// What a scene object does. For one component, in this order: constructed (which nobody may notice) → Created →
/// Enabled → whatever its maker calls → Start → updates → Disabled → Destroyed.
class Component : public Object {
public:
    SceneObject& object() const { return *_object; }
    Transform& transform() const;
    bool isEnabled() const { return _enabled; }    ///< its own switch
    void setEnabled(bool enabled);
    bool isActive() const { return _active; }    ///< enabled, and its object and all above it are active
    bool isStarted() const { return _started; }

    template <class T> T* find() const;                             ///< beside it, by base type too
    template <class T> T* findBelow(bool inactive = true) const;    ///< in its object first, then below
    template <class T> T* findAbove() const;                        ///< in its object first, then above

    /// Ends with the component: flows that joined, promises and subscriptions made for it.
    Scope scope;

protected:
    virtual void Created() {}    ///< inside the call that makes it, once the whole tree is copied
    virtual void Enabled() {}
    virtual Task<> Start() { return {}; }    ///< before its first update; nobody waits for it
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void Disabled() {}
    virtual void Moved() {}        ///< its object got another parent, or another place among its siblings
    virtual void Destroyed() {}    ///< handles still read

private:
    friend class SceneObject;
    friend class Scenes;
    friend class Copier;
    friend class TemplateLoader;
    friend struct ComponentAccess;
    Ref<SceneObject> _object;
    bool _enabled = true, _active = false, _created = false, _started = false, _queued = false, _doomed = false;
};

/// Which steps of the frame a component takes part in; the others cost it nothing.
enum class Step : std::uint32_t { FixedUpdate = 1, Update = 2, LateUpdate = 4, Start = 8 };

struct ComponentAccess {
    // A step that can't be seen from here is private, and so surely overridden.
    template <class T> static constexpr std::uint32_t overrides() {
        std::uint32_t steps = 0;
        if constexpr (!requires { requires std::is_same_v<decltype(&T::FixedUpdate), void (Component::*)()>; })
            steps |= 1;
        if constexpr (!requires { requires std::is_same_v<decltype(&T::Update), void (Component::*)()>; }) steps |= 2;
        if constexpr (!requires { requires std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>; })
            steps |= 4;
        if constexpr (!requires { requires std::is_same_v<decltype(&T::Start), Task<> (Component::*)()>; }) steps |= 8;
        return steps;
    }
};

template <class T, class Base> inline const ObjectType componentTypeOf =
    describeObject<T, Base>(ComponentAccess::overrides<T>());
/// In the component's source file: COMPONENT(TurnTimer, Component). Templates find it by this name.
#define COMPONENT(Class, Base)                                                                                         \
    static const ::tindlewick::RegisterObjectType TW_CAT(registerObjectType,                                           \
                                                         __COUNTER__)(::tindlewick::componentTypeOf<Class, Base>);

}

#include "engine/scene/SceneObject.h"
