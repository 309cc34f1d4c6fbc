/*
 * Searches lists of items for groups of three to merge and checks both the choice and the merged
 * result. Every group comes back with its main item first and the two partners after it, and is
 * passed on as it is to GetMergeResultItem(). The two flags of the search admit groups whose
 * result falls short of the best item, or whose surplus would be lost.
 */
#include "game/Core/Items/MergeCandidates.h"

#include <gtest/gtest.h>

namespace tindlewick::items {
namespace {

// Ids are positions in the list, so they are unique within one call but start again at 0 in the
// next.
std::vector<Item> itemsOf(const std::vector<int>& qualities, Level level = Level::Two) {
    std::vector<Item> items;
    for (int quality : qualities) {
        auto type = ItemType::From(NftType::KnightWeaponRare1, level);
        items.push_back(
            {type, {.id = std::to_string(items.size()), .identifier = type.identifier, .quality = quality}});
    }
    return items;
}

}

TEST(MergeCandidates, ThoseThatLoseTheLeastGoTogether) {
    enum Allowed { Exact, Undershoot, Overshoot };
    struct Case {
        std::vector<int> qualities;
        Allowed needs;
        std::vector<int> match;    // and what comes of it
    };
    // The last number is the merged quality. The figures fit 1.1 times the average, rounded down
    // and capped at the best input: 50, 10, 10 average 23.3 and give 25, while three of 200 would
    // give 220 and stay at 200.
    const Case cases[] = {
        {{255, 221, 221}, Exact, {255, 221, 221, 255}},     {{90, 100, 84}, Exact, {100, 90, 84, 100}},
        {{100, 88, 87, 86}, Exact, {100, 88, 86, 100}},     {{200, 200, 200}, Overshoot, {200, 200, 200, 200}},
        {{255, 255, 255}, Overshoot, {255, 255, 255, 255}}, {{50, 10, 10}, Undershoot, {50, 10, 10, 25}},
        {{255, 200, 100}, Undershoot, {255, 200, 100, 203}}};
    for (auto& it : cases) {
        SCOPED_TRACE(testing::PrintToString(it.qualities));
        // A group that needs a flag must not turn up without it; the search below then sets just
        // that one.
        if (it.needs != Exact) EXPECT_TRUE(FindAllMergeItems(itemsOf(it.qualities), false, false).empty());
        auto matches = FindAllMergeItems(itemsOf(it.qualities), it.needs == Undershoot, it.needs == Overshoot);
        ASSERT_EQ(matches.size(), 1u);
        std::vector<int> found;
        for (auto& item : matches[0]) found.push_back(item.nftItem.quality);
        found.push_back(GetMergeResultItem(matches[0]).nftItem.quality);
        EXPECT_EQ(found, it.match);
    }
    EXPECT_TRUE(FindAllMergeItems(itemsOf({100, 88, 87}), true, true).empty()) << "partners one point apart";
    EXPECT_THROW(FindAllMergeItems(itemsOf({-1, 5, 5}), true, true), std::out_of_range);
}

TEST(MergeCandidates, OnlyOneKindAtOneLevelMergesAndNothingTwice) {
    auto items = itemsOf({10, 10, 10, 10, 10, 10, 10});
    auto others = itemsOf({10, 10}, Level::Three);
    // The two of Level Three stand in front and are too few for a group. Of the seven at Level
    // Two, six form two groups and one is left over.
    items.insert(items.begin(), others.begin(), others.end());
    auto matches = FindAllMergeItems(items, true, true);
    ASSERT_EQ(matches.size(), 2u);
    std::set<std::string> used;
    for (auto& match : matches)
        for (auto& item : match) EXPECT_TRUE(used.insert(item.nftItem.id).second);
    // The merged item moves up a level in itemType, while nftItem.identifier still shows the level
    // of its ingredients.
    auto merged = GetMergeResultItem(matches[0]);
    EXPECT_EQ(merged.itemType.identifier.level, Level::Three);
    EXPECT_EQ(merged.nftItem.identifier.level, Level::Two);
    EXPECT_EQ(merged.nftItem.quality, 10);
}

}
