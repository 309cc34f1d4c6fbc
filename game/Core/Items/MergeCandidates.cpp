#include "game/Core/Items/MergeCandidates.h"

#include "game/Core/Player/Constants.h"

namespace tindlewick::items {
namespace {

constexpr int bestQuality = Constants::QUALITY_MAX_VALUE;

/// The items of one kind, by quality, and where each quality begins: every question for partners is two looks.
class WorkingList {
public:
    explicit WorkingList(std::vector<const Item*> items) : _items(std::move(items)) {
        std::ranges::stable_sort(_items, {}, quality);
        for (auto* item : _items) {
            if (quality(item) < 0 || quality(item) > bestQuality)
                throw std::out_of_range(fmt::format("An item of quality {} can't be merged", quality(item)));
            ++_counts[quality(item)];
        }
        for (int q = 1; q <= bestQuality; ++q) _starts[q] = _starts[q - 1] + _counts[q - 1];
    }

    std::size_t size() const { return _items.size(); }
    int best() const { return quality(_items.back()); }
    int count(int quality) const { return _counts[quality]; }
    const Item* takeBest() { return take(best(), _counts[best()] - 1); }
    const Item* takeFirst(int quality) { return take(quality, 0); }

private:
    static int quality(const Item* item) { return item->nftItem.quality; }
    const Item* take(int quality, int nth) {
        auto at = _items.begin() + _starts[quality] + nth;
        auto* item = *at;
        _items.erase(at);
        --_counts[quality];
        for (int q = quality + 1; q <= bestQuality; ++q) --_starts[q];
        return item;
    }

    std::vector<const Item*> _items;
    std::array<int, bestQuality + 1> _starts{}, _counts{};
};

using Partners = std::optional<std::pair<int, int>>;    // their qualities

/// Which way a pair may lean once one of the two has come to the end of the scale and stays there.
struct Extremes {
    bool undershoot = false, overshoot = false;
};

/// The nearest qualities around this one that both have an item. Two that lie a point apart are never a pair.
Partners partnersAround(const WorkingList& list, int ideal, Extremes extremes) {
    if (list.count(ideal) >= 2) return {{ideal, ideal}};
    for (int more : {0, 1})
        for (int distance = 1;; ++distance) {
            int high = ideal + distance + more, low = ideal - distance;
            if (high > bestQuality) {
                if (!extremes.undershoot || low < 0) break;
                high = bestQuality;
            }
            if (low < 0) {
                if (!extremes.overshoot) break;
                low = 0;
            }
            if (list.count(high) && list.count(low)) return {{high, low}};
        }
    return {};
}

/// Of a quality at which the result is as good as the best of the three.
int idealPartner(int quality) { return int(std::ceil(std::ceil(quality / 1.1 * 3 - quality) / 2)); }

Partners partnersFor(const WorkingList& list, int quality, bool undershoot, bool overshoot) {
    const int ideal = idealPartner(quality);
    if (auto found = partnersAround(list, ideal, {})) return found;
    for (bool extreme : {false, true}) {
        for (int q = ideal + 1; overshoot && q <= bestQuality; ++q)
            if (auto found = partnersAround(list, q, {.overshoot = extreme})) return found;
        for (int q = ideal - 1; undershoot && q >= 0; --q)
            if (auto found = partnersAround(list, q, {.undershoot = extreme})) return found;
    }
    return {};
}

}

std::vector<MergeMatch> FindAllMergeItems(const std::vector<Item>& items, bool includeUndershoot,
                                          bool includeOvershoot) {
    Map<ItemTypeIdentifier, std::vector<const Item*>> groups;
    for (auto& item : items) groups.slot(item.itemType.identifier).push_back(&item);

    std::vector<MergeMatch> matches;
    for (auto& [identifier, group] : groups)
        for (WorkingList list(std::move(group)); list.size() > 2;) {
            const int quality = list.best();
            auto* best = list.takeBest();    // without partners it stays as it is
            if (auto partners = partnersFor(list, quality, includeUndershoot, includeOvershoot)) {
                auto* first = list.takeFirst(partners->first);
                matches.push_back({*best, *first, *list.takeFirst(partners->second)});
            }
        }
    return matches;
}

Item GetMergeResultItem(const Item& item1, const Item& item2, const Item& item3) {
    const int qualities[] = {item1.nftItem.quality, item2.nftItem.quality, item3.nftItem.quality};
    const int best = std::ranges::max(qualities);
    if (best < 0) throw std::invalid_argument("Items without a quality can't be merged");
    const int merged = (qualities[0] + qualities[1] + qualities[2]) * Constants::QUALITY_MERGE_MULTIPLIER / 300;

    auto type = item1.itemType;
    type.identifier.level = Level(int(type.identifier.level) + 1);
    return {type,
            {.id = item1.nftItem.id, .identifier = item1.nftItem.identifier, .quality = std::clamp(merged, 0, best)}};
}

}
