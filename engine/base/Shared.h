#pragma once

#include "engine/base/Type.h"

namespace tindlewick {

/// A record that many hold and nobody changes: copying it costs no more than a pointer.
template <class T> class Shared {
public:
    Shared() = default;
    Shared(T value) : _value(std::make_shared<const T>(std::move(value))) {}
    /// Something inside the record: it keeps the whole alive.
    template <class Part> Shared<Part> part(const Part& part) const {
        Shared<Part> shared;
        shared._value = std::shared_ptr<const Part>(_value, &part);
        return shared;
    }
    explicit operator bool() const { return _value != nullptr; }
    const T& operator*() const { return *_value; }
    const T* operator->() const { return _value.get(); }

private:
    template <class> friend class Shared;
    friend struct Describe<Shared>;
    std::shared_ptr<const T> _value;
};

template <class T> struct Describe<Shared<T>> {
    static constexpr OptionalOps ops{
        [](void* o) -> void* {
            auto made = std::make_shared<T>();
            static_cast<Shared<T>*>(o)->_value = made;
            return made.get();
        },
        [](void* o) { static_cast<Shared<T>*>(o)->_value = nullptr; },
        [](void* o) -> void* { return const_cast<T*>(static_cast<Shared<T>*>(o)->_value.get()); }};
    static constexpr Type type() {
        auto t = plain<Shared<T>>(Kind::Optional);
        t.item = &typeOf<T>;
        t.ops = &ops;
        return t;
    }
};

}
