/*
 * Checks how a filter narrows items by rarity, category, type and level, and when it tells of
 * changes. The Update methods change the filter itself and return it, so calls can be chained and
 * each expectation builds on the ones before.
 */
#include "game/Core/Items/Filter.h"

#include "engine/base/Application.h"

#include <gmock/gmock.h>

namespace tindlewick::items {

using testing::ElementsAre, testing::SizeIs, testing::UnorderedElementsAre;
using enum Rarity;

struct FilterTest : testing::Test {
    Application application;
    Entered here{&application};
};

TEST_F(FilterTest, AGroupWithoutAChoiceNarrowsNothing) {
    Filter filter(false);
    EXPECT_THAT(filter.Rarities(), ElementsAre(Uncommon, Rare, Epic, Legendary));
    EXPECT_THAT(Filter(true).Rarities(), SizeIs(5));

    // One choice replaces the whole default list; when it is taken back the group is without a
    // choice again and lists everything.
    EXPECT_THAT(filter.UpdateRarities(Common, true).Rarities(), ElementsAre(Common));
    EXPECT_THAT(filter.UpdateRarities(Common, false).Rarities(), SizeIs(5)) << "Common is a choice now";
    using enum Category;
    // Miscellaneous brings Chests and Pets along, and the next line takes them away with it.
    EXPECT_THAT(filter.UpdateCategories(Miscellaneous, true).Categories(), ElementsAre(Miscellaneous, Chests, Pets));
    filter.UpdateCategories(Miscellaneous, false).UpdateCategories(Chests, true);
    EXPECT_THAT(filter.Categories(), ElementsAre(Chests));
    EXPECT_TRUE(filter.GetValue(Chests));
    EXPECT_FALSE(filter.GetValue(Level::One));

    const ItemType chest{{NftType::MiscChestRare}, Rare, Chests, PawnType::None};
    EXPECT_TRUE(filter.matches(chest));
    // Groups must all agree: the category still fits, but the chosen type does not.
    EXPECT_FALSE(filter.UpdateNftType(NftType::PetDoz, true).matches(chest));
    EXPECT_TRUE(filter.UpdateNftType(NftType::PetDoz, false).matches(chest));
    EXPECT_FALSE(filter.UpdateLevels(Level::Two, true).matches(chest));
}

TEST_F(FilterTest, TellsOfChangesButNotOfTheSameQualityTwice) {
    Filter filter(false);
    auto listener = Create<Object>();
    int changes = 0;
    filter.OnUpdate.add(listener.get(), [&] { ++changes; });
    // Brought into 1 to 100, this is the same range as in the second call, so the two tell of one
    // change.
    filter.UpdateQuality(0, 150);
    EXPECT_EQ(filter.Quality(), MinMax(1, 100));
    filter.UpdateQuality(1, 100);
    EXPECT_EQ(changes, 1);

    filter.UpdateQuality(20, 60).UpdateTypes(PawnType::Mage, true).setIsOwned(true);
    changes = 0;
    // Types and ownership go into the copy; the quality of 20 to 60 and the listeners do not.
    auto copy = filter.Copy();
    EXPECT_EQ(copy.Quality(), MinMax(1, 100));
    EXPECT_THAT(copy.PawnTypes(), ElementsAre(PawnType::Mage));
    EXPECT_TRUE(copy.IsOwned());
    copy.UpdateTypes(PawnType::Mage, false);
    EXPECT_EQ(changes, 0) << "who listens to the one doesn't hear the other";
    EXPECT_THAT(filter.PawnTypes(), ElementsAre(PawnType::Mage));
}

}
