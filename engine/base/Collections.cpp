/*
 * Floors the values, sorts them by the fraction that was cut off and raises them from the front,
 * by one each, until the total is reached.
 */
#include "engine/base/Collections.h"

#include "engine/base/Log.h"

namespace tindlewick {

std::vector<std::pair<std::size_t, float>> DistributeWhole(std::span<const float> values, float total) {
    std::vector<std::pair<std::size_t, float>> shares;
    float sum = 0;
    for (auto value : values) {
        shares.push_back({shares.size(), std::floor(value)});
        sum += shares.back().second;
    }
    stableSort(shares, [&](auto& a, auto& b) { return values[a.first] - a.second < values[b.first] - b.second; });

    float remaining = total - sum;
    if (remaining > float(shares.size())) {
        logWarning(
            "Invalid distribution got a total of {} with {} remaining to achieve a distribution of {} but only {} "
            "elements in array",
            sum, remaining, total, shares.size());
        throw std::out_of_range("more units remain than there are elements");
    }
    // For 1.5, 2.25 and 3.25 with a total of 7 the floors add up to 6, so one unit remains; the
    // order is 1, 2, 0, and index 1 gets 3. The check above keeps `i` inside the list.
    for (std::size_t i = 0; remaining > float(i); ++i) ++shares[i].second;
    return shares;
}

}
