/*
 * Uses the showcase page as a player would, by clicks on its paths, and checks sorting, narrowing
 * and choosing on one item list.
 */
#include "game/Kit/Showcase/Showcase.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::kit {

using namespace items;

// The list from which others are copied.
TEST_F(WidgetTest, AListIsSortedAndNarrowedAndShowsWhatIsChosen) {
    show("Page: !Canvas {Lists: !Kit/Showcase/Lists {size: 2256 900}}");
    run(0.4f);
    auto& list = find<ItemGridController>("Page/Lists/List/Choice/Items");
    auto first = [&] { return list.entries().front()->item.itemType; };
    const int all = list.Count();
    // The first click puts the highest level in front, the second turns the order.
    click("Page/Lists/List/Head/Sort/Level");
    EXPECT_EQ(first().identifier.level, Level::Five);
    click("Page/Lists/List/Head/Sort/Level");
    EXPECT_EQ(first().identifier.level, Level::One);

    click("Page/Lists/List/Head/Narrow");
    run(0.6f);
    click("Page/ItemFilter(Clone)/Panel/Content/Scroll/Groups/Classes/Toggles/Mage");
    // Count follows the filter rather than the whole stock.
    EXPECT_LT(list.Count(), all);
    EXPECT_EQ(first().pawnType, PawnType::Mage);
    click("Page/ItemFilter(Clone)/Panel/Content/Header/Close");
    run(0.6f);

    // The names count from 0, so Item1 is entries()[1].
    click("Page/Lists/List/Choice/Items/List/Content/Item1");
    EXPECT_TRUE(list.entries()[1]->selected);
    EXPECT_NE(find<Text>("Page/Lists/List/Choice/Details/Attributes/Power/ValueText").text(), "");
}

}
