#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace tindlewick {

struct ObjectInfo;
class Object;

/// Somebody used a reference whose object is gone. It ends the flow that did, never the game.
struct MissingReference : std::runtime_error {
    using runtime_error::runtime_error;
};

/// The generation of every object's slot. A handle is alive while its generation is still the slot's.
/// Numbers are handed out a thread at a time, and never move: a handle works whatever application runs.
class Slots {
public:
    static std::uint32_t take();
    static void give(std::uint32_t slot);
    static std::uint32_t& generation(std::uint32_t slot) { return _chunks[slot >> chunkBits][slot & (chunkSize - 1)]; }

private:
    static constexpr std::uint32_t chunkBits = 12, chunkSize = 1 << chunkBits, chunkCount = 1 << 14;
    static std::uint32_t _first[chunkSize];
    static std::uint32_t* _chunks[chunkCount];
    static void refill();
};

template <class T> class Pin;

/// What handles can name: scene objects, components, data assets. Made by Create, never copied.
class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    bool alive() const { return !_retired; }
    const ObjectInfo& info() const;    ///< what is described of its type: fields, operations, base
    int pins() const { return _pins; }
    static int count();    ///< living memory of this thread, for tests and leaks

protected:
    /// From here on every handle reads as none. The memory stays while somebody pins it.
    void retire();

private:
    template <class> friend class Pin;
    friend class Handle;
    friend class Life;
    friend class Copier;
    template <class T, class... A> friend Pin<T> Create(A&&...);

    std::uint32_t _slot, _generation;
    mutable int _pins = 0;
    bool _retired = false;
    mutable const ObjectInfo* _info = nullptr;
    mutable Object* _copy = nullptr;    // only while a tree is being copied
};

/// Keeps an object's memory and says nothing about whether it still takes part in the game.
/// One owner pins, everybody else refers: pins in a circle leak.
template <class T> class Pin {
public:
    Pin() = default;
    Pin(std::nullptr_t) {}
    explicit Pin(T* object) : _object(object) {
        if (!_object) return;
        if (_object->_pins == 0) throw std::logic_error("pinned before its constructor ended, or not made by Create");
        ++_object->_pins;
    }
    Pin(const Pin& other) : _object(other._object) {
        if (_object) ++_object->_pins;
    }
    Pin(Pin&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
    template <std::derived_from<T> U> Pin(Pin<U> other) : _object(other.release()) {}
    Pin& operator=(Pin other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }
    ~Pin() {
        if (_object && --_object->_pins == 0) delete _object;
    }

    T* get() const { return _object; }
    T* operator->() const { return _object; }
    T& operator*() const { return *_object; }
    explicit operator bool() const { return _object; }
    T* release() { return std::exchange(_object, nullptr); }

private:
    template <class U, class... A> friend Pin<U> Create(A&&...);
    T* _object = nullptr;
};

template <class T, class... A> Pin<T> Create(A&&... arguments) {
    Pin<T> pin;
    pin._object = new T(std::forward<A>(arguments)...);
    pin._object->_pins = 1;
    return pin;
}

[[noreturn]] void missingReference(const char* type);

/// Whether an object is still alive, for one who asks that all the time and nothing else.
class Life {
public:
    Life() = default;
    explicit Life(const Object& object) : _now(&Slots::generation(object._slot)), _then(object._generation) {}
    explicit operator bool() const { return *_now == _then; }

private:
    const std::uint32_t* _now = nullptr;
    std::uint32_t _then = 0;
};

/// A reference without its type: what the template loader and the copier turn.
class Handle {
public:
    Handle() = default;
    explicit operator bool() const { return Slots::generation(_slot) == _generation; }

    /// For described types only, which begin with their Object.
    Object* object() const { return *this ? static_cast<Object*>(_object) : nullptr; }
    void set(Object* object) { assign(object, object); }

protected:
    void assign(void* typed, const Object* object) {
        _object = typed;
        _slot = object ? object->_slot : 0;
        _generation = object ? object->_generation : 0;
    }
    void* _object = nullptr;
    std::uint32_t _slot = 0, _generation = 0;    // nothing has generation 0
};

/// Names an object without keeping it. Copies like a number, also in records; T may be incomplete where it is declared.
template <class T> class Ref : public Handle {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) { assign(const_cast<std::remove_const_t<T>*>(object), object); }
    Ref(const Pin<T>& pin) : Ref(pin.get()) {}
    template <class U>
        requires(!std::is_same_v<U, T> && std::convertible_to<U*, T*>)
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}

    T* get() const { return *this ? static_cast<T*>(_object) : nullptr; }
    T* operator->() const {
        if (*this) return static_cast<T*>(_object);
        missingReference(__PRETTY_FUNCTION__);
    }
    T& operator*() const { return *operator->(); }
    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
};

/// A reference that may name nothing: templates need not say "none". It binds itself only to a node of its name.
template <class T> class Maybe : public Ref<T> {
public:
    using Ref<T>::Ref;
};

/// A shared data asset: one live instance, whatever road leads to it. The catalog keeps it, not the reference.
template <class T> class Asset : public Ref<T> {
public:
    using Ref<T>::Ref;
};

}
