#pragma once

#include "engine/base/Object.h"

namespace tindlewick {

/// A reference for who hands something on without knowing its class. Whoever takes it says what it is; of another class
/// it is as good as gone:
///
///     Ref<Board> board = gameplay().Board;      gameplay().HUD.as<HeadUpDisplay>()->Surrender();
class AnyRef : public Handle {
public:
    AnyRef() = default;
    AnyRef(std::nullptr_t) {}
    template <std::derived_from<Object> T> AnyRef(T* object) { assign(static_cast<Object*>(object), object); }
    template <class T> AnyRef(const Ref<T>& ref) : AnyRef(ref.get()) {}

    template <class T> Ref<T> as() const {
        auto* object = this->object();
        auto* typed = dynamic_cast<T*>(object);
        if (object && !typed) missingReference(__PRETTY_FUNCTION__);
        return typed;
    }
    template <class T> operator Ref<T>() const { return as<T>(); }
};

}
