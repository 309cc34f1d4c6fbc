/*
 * Holds an object that carries its own count: copies raise it, moves pass it on untouched, and the
 * last holder to go deletes the object. As the count sits in the object, a raw pointer to one that
 * is held can be wrapped again.
 */
#pragma once

#include <concepts>
#include <utility>

namespace tindlewick {

/// Shares what counts its own holders in `count`. The count is not atomic: it stays on the application's thread.
template <class T> class Counted {
public:
    Counted() = default;
    explicit Counted(T* object) : _object(object) {
        if (object) ++object->count;
    }
    Counted(const Counted& other) : Counted(other._object) {}
    Counted(Counted&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
    template <std::derived_from<T> U> Counted(Counted<U> other) : _object(other.release()) {}
    // The parameter leaves with the old object and gives up its share, which also makes
    // self-assignment harmless.
    Counted& operator=(Counted other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }
    ~Counted() {
        if (_object && --_object->count == 0) drop(_object);
    }
    T* operator->() const { return _object; }
    T* get() const { return _object; }
    // The count stays raised, so the taker owes one decrement.
    T* release() { return std::exchange(_object, nullptr); }
    explicit operator bool() const { return _object; }

private:
    [[gnu::noinline]] static void drop(T* object) noexcept { delete object; }
    T* _object = nullptr;
};

}
