#pragma once

#include "engine/base/Promise.h"
#include "engine/base/Random.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fmt/format.h>
#include <functional>
#include <ranges>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

// What the game asks of lists and other ranges.
namespace tindlewick {

/// Equal ones keep their order. (The library's own version uses a function that our compiler calls deprecated.)
template <std::ranges::random_access_range R, class Less = std::ranges::less>
void stableSort(R&& range, Less less = {}) {
    auto first = std::ranges::begin(range), last = std::ranges::end(range);
    auto size = last - first;
    if (size <= 16) {
        for (auto at = first; at != last; ++at) std::rotate(std::upper_bound(first, at, *at, less), at, at + 1);
        return;
    }
    auto left = first, middle = first + size / 2, right = middle;
    stableSort(std::ranges::subrange(first, middle), less);
    stableSort(std::ranges::subrange(middle, last), less);
    std::vector<std::ranges::range_value_t<R>> merged;
    merged.reserve(std::size_t(size));
    while (left != middle || right != last) {
        bool takeRight = left == middle || (right != last && less(*right, *left));
        merged.push_back(std::move(takeRight ? *right++ : *left++));
    }
    std::ranges::move(merged, first);
}

/// The sorted values' upper middle one.
template <std::ranges::input_range R, class Select> auto Median(const R& list, Select select) {
    std::vector<std::decay_t<std::invoke_result_t<Select&, std::ranges::range_reference_t<const R>>>> values;
    for (auto& one : list) values.push_back(std::invoke(select, one));
    if (values.empty()) throw std::out_of_range("the median of nothing");
    stableSort(values);
    return values[values.size() / 2];
}

/// Lists of that many neighbours; the last one has the rest. 0 means one list of all.
template <class T> std::vector<std::vector<T>> InPackagesOf(const std::vector<T>& source, int packageSize) {
    if (packageSize < 0) throw std::invalid_argument("a package can't hold less than nothing");
    std::vector<std::vector<T>> packages;
    for (auto& one : source) {
        if (packages.empty() || (packageSize > 0 && packages.back().size() == std::size_t(packageSize)))
            packages.emplace_back();
        packages.back().push_back(one);
    }
    return packages;
}

template <class T> std::vector<T> Flatten(const std::vector<std::array<T, 3>>& triples) {
    std::vector<T> all;
    for (auto& triple : triples) all.insert(all.end(), triple.begin(), triple.end());
    return all;
}

template <class R> std::string JoinStr(const R& texts, std::string_view separator) {
    return fmt::format("{}", fmt::join(texts, separator));
}
template <std::ranges::sized_range R> bool InRange(const R& collection, int index) {
    return index >= 0 && std::size_t(index) < std::ranges::size(collection);
}

template <std::ranges::input_range R, class T, class Part = std::identity>
bool Contains(R&& range, const T& value, Part part = {}) {
    return std::ranges::find(range, value, part) != std::ranges::end(range);
}

/// Over a copy: whoever goes on may change the collection.
template <std::ranges::input_range R> void ResolveAll(const R& promises) {
    std::vector<std::ranges::range_value_t<R>> all(std::ranges::begin(promises), std::ranges::end(promises));
    for (auto& promise : all) promise.Resolve();
}

template <class T> T Pop(std::vector<T>& list) {
    if (list.empty()) throw std::logic_error("Attempting to pop item on empty list.");
    auto last = std::move(list.back());
    list.pop_back();
    return last;
}
template <class T> T PopFirst(std::vector<T>& list) {
    if (list.empty()) throw std::logic_error("Attempting to pop item on empty list.");
    auto first = std::move(list.front());
    list.erase(list.begin());
    return first;
}
template <class T> const T& RandomOf(const std::vector<T>& list, Random& random) {
    return list.at(std::size_t(random.range(0, int(list.size()))));
}
template <class T> void MoveElementToEnd(std::vector<T>& list, const T& element) {
    if (auto at = std::ranges::find(list, element); at != list.end()) std::rotate(at, at + 1, list.end());
}

/// Where `compare(entry, value)` gives 0, or -1. It is negative when the value lies before the entry.
template <class T, class V, class Compare>
int BetterBinarySearch(const std::vector<T>& sorted, const V& value, Compare compare) {
    int low = 0, high = int(sorted.size()) - 1;
    while (low <= high) {
        int middle = (low + high) / 2;
        int order = compare(sorted[std::size_t(middle)], value);
        if (order == 0) return middle;
        if (order < 0) high = middle - 1;
        else low = middle + 1;
    }
    return -1;
}

/// The whole number that each value gets so that all add up to `total`: what flooring took away goes to the smallest
/// fractions first. In the order in which it was given out: the index in `values`, and its number.
std::vector<std::pair<std::size_t, float>> DistributeWhole(std::span<const float> values, float total);

template <class T, class Select, class Deselect>
auto DistributeValues(const std::vector<T>& source, Select select, Deselect deselect, float distribution) {
    std::vector<float> values;
    for (auto& one : source) values.push_back(std::invoke(select, one));
    std::vector<std::decay_t<std::invoke_result_t<Deselect&, const T&, float>>> all;
    for (auto& [index, value] : DistributeWhole(values, distribution)) all.push_back(deselect(source[index], value));
    return all;
}

}
