#pragma once

#include "engine/base/Collections.h"
#include "engine/base/Type.h"

// What the game does with the declared values of an enumeration: names, lists, steps from one to the next.
namespace tindlewick {

/// As it is declared; "" for a value without a name.
template <class E> std::string_view nameOf(E value) { return enumeratorsOf<E>().name(std::int64_t(value)); }
template <class E> std::optional<E> fromName(std::string_view name) {
    auto* found = enumeratorsOf<E>().find(name);
    return found ? std::optional(E(found->value)) : std::nullopt;
}

template <class E> int ToInt(E value) {
    if (!std::in_range<int>(std::underlying_type_t<E>(value))) throw std::overflow_error("no 32-bit number");
    return int(value);
}

/// Every declared value, ascending as unsigned numbers; one with two names comes twice.
template <class E> const std::vector<E>& ToList() {
    static const auto all = [] {
        std::vector<E> values;
        for (auto& one : enumeratorsOf<E>().declared) values.push_back(E(one.value));
        stableSort(values, [](E a, E b) {
            using Unsigned = std::make_unsigned_t<std::underlying_type_t<E>>;
            return Unsigned(a) < Unsigned(b);
        });
        return values;
    }();
    return all;
}

/// Each declared name with its value.
template <class E> Map<std::string, E> ToDictionary() {
    Map<std::string, E> all;
    for (auto& one : enumeratorsOf<E>().declared) all.set(std::string(one.name), E(one.value));
    return all;
}

template <class E> int Min() { return std::ranges::min(ToList<E>() | std::views::transform(ToInt<E>)); }
template <class E> int Max() { return std::ranges::max(ToList<E>() | std::views::transform(ToInt<E>)); }
template <class E> bool IsMax(E value) { return value == ToList<E>().back(); }
/// A number from the least value on, below the greatest. It may lie in a gap between two.
template <class E> int RandomOf(Random& random) { return random.range(Min<E>(), Max<E>()); }
/// Between the first and the last declared value, gaps included.
template <class E> bool InBounds(int value) {
    return value >= ToInt(ToList<E>().front()) && value <= ToInt(ToList<E>().back());
}

/// The declared value after this one, or before it, around the end; the ignored ones are stepped over. When all are
/// ignored it stays where it is.
template <class E> E step(E from, int direction, std::initializer_list<E> ignore) {
    auto& all = ToList<E>();
    auto size = int(all.size());
    auto at = int(std::ranges::find(all, from) - all.begin());
    if (at == size) at = direction > 0 ? -1 : size;
    for (int i = 0; i < size; ++i) {
        at = (at + direction + size) % size;
        if (std::ranges::find(ignore, all[std::size_t(at)]) == ignore.end()) return all[std::size_t(at)];
    }
    return from;
}
template <class E> E Next(E from, std::initializer_list<E> ignore = {}) { return step(from, 1, ignore); }
template <class E> E Previous(E from, std::initializer_list<E> ignore = {}) { return step(from, -1, ignore); }

}
