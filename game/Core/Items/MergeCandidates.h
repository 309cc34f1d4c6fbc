#pragma once

#include "protocol/Items.h"

// Three items of one kind merge into one of the next level, at 1.1 times their average quality and never above the
// best of them. Which three are merged decides how much quality is lost.
namespace tindlewick::items {

using MergeMatch = std::array<Item, 3>;    ///< the best one first

/// All triples worth merging. Undershoot allows partners that lower the quality, overshoot some that are too good.
/// Throws for a quality outside 0 to 255.
std::vector<MergeMatch> FindAllMergeItems(const std::vector<Item>& items, bool includeUndershoot,
                                          bool includeOvershoot);

/// What the three become, to show it before. Its instance keeps the old level.
Item GetMergeResultItem(const Item& item1, const Item& item2, const Item& item3);
inline Item GetMergeResultItem(const MergeMatch& match) { return GetMergeResultItem(match[0], match[1], match[2]); }

}
