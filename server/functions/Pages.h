/*
 * Cuts one page out of a vector for calls that list things, and sets the upper limit for the
 * length of a page.
 */
#pragma once

#include "protocol/ItemCalls.h"
#include "server/World.h"

#include <algorithm>
#include <charconv>

namespace tindlewick::server {

inline constexpr int longestPage = 1000;

/// One page of a list, whose cursor is the place of the next entry.
template <class T>
std::optional<std::string> page(const std::vector<T>& all, const wire::ReadAllRequest& request, std::vector<T>& shown) {
    std::size_t start = 0;
    // Digits must reach to the end of the text, so "12x" is refused. An absent or empty cursor
    // starts at 0.
    if (auto cursor = request.cursor.value_or(""); !cursor.empty())
        if (std::from_chars(cursor.data(), cursor.data() + cursor.size(), start).ptr != cursor.data() + cursor.size())
            throw Refusal(wire::ErrorCode::Generic, "Invalid cursor");
    start = std::min(start, all.size());
    // With 5 entries, cursor 2 and amount 2, entries 2 and 3 are shown and "4" is returned. An
    // amount below 1 counts as 1.
    auto end = std::min(all.size(), start + std::size_t(std::clamp(request.amount, 1, longestPage)));
    shown.assign(all.begin() + std::ptrdiff_t(start), all.begin() + std::ptrdiff_t(end));
    if (end == all.size()) return {};
    return std::to_string(end);
}

}
