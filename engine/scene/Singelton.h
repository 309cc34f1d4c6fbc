#pragma once

#include "engine/scene/Component.h"

namespace tindlewick {

/// A component that is reached by its type, because it exists once. Another one takes itself away while the first
/// lives.
///
///     class Environments : public Singelton<Environments> { … };        COMPONENT(Environments, Component)
///     Environments::Instance()->…
template <class T> class Singelton : public Component {
public:
    static T* Instance() {
        return Application::current().get<First>().living.get();
    }    ///< none: it is gone, or to come

protected:
    void Created() override {
        auto& living = Application::current().get<First>().living;
        if (living && living.get() != this) Destroy(Ref<Component>(this));
        else living = static_cast<T*>(this);
    }

private:
    struct First {
        Ref<T> living;
    };
};

}
