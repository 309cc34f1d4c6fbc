#pragma once

#include "engine/base/Type.h"

#include <functional>

// Small things that compare and combine.
namespace tindlewick {

/// An order by a function that gives a negative number, 0 or a positive one. Sorting and sorted sets take it as it is.
template <class T> class GenericComparer {
public:
    explicit GenericComparer(std::function<int(const T&, const T&)> lambda) : _lambda(std::move(lambda)) {}
    int Compare(const T& left, const T& right) const { return _lambda(left, right); }
    bool operator()(const T& left, const T& right) const { return Compare(left, right) < 0; }

private:
    std::function<int(const T&, const T&)> _lambda;
};

/// What counts as the same, by a function. In a hash set the hash of the items still has the first word.
template <class T> class GenericEqualityComparer {
public:
    explicit GenericEqualityComparer(std::function<bool(const T&, const T&)> predicate)
        : _predicate(std::move(predicate)) {}
    bool Equals(const T& left, const T& right) const { return _predicate(left, right); }
    std::size_t GetHashCode(const T& view) const { return std::hash<T>()(view); }
    bool operator()(const T& left, const T& right) const { return Equals(left, right); }

private:
    std::function<bool(const T&, const T&)> _predicate;
};

/// Two switches that belong together.
struct bool2 {
    bool x = false, y = false;
    FIELDS(x, y)
    friend bool operator==(const bool2&, const bool2&) = default;
};
constexpr bool And(bool2 value) { return value.x && value.y; }
constexpr bool Or(bool2 value) { return value.x || value.y; }
constexpr bool XOr(bool2 value) { return value.x != value.y; }
constexpr bool2 Negate(bool2 value) { return {!value.x, !value.y}; }

}
