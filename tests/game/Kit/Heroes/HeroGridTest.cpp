/*
 * Checks that a scrolling grid of heroes keeps its choice by hero and not by card. Only heroes in
 * sight have a display, so the test selects one out of sight, scrolls to it, renews its data and
 * finally builds the list again.
 */
#include "game/Kit/Heroes/HeroGrid.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::cards {

TEST_F(WidgetTest, AListOfHeroesKnowsWhoIsChosenInAndOutOfSight) {
    show("List: !Heroes/HeroGrid {size: 1000 700}");
    auto& list = find<HeroDisplayGridController>("List");
    std::vector<HeroDisplay> heroes;
    for (int i = 0; i < 60; ++i)
        heroes.push_back({.hero = heroes::Hero{.id = std::to_string(i), .level = 1},
                          .settings = HeroDisplaySettings{.readOnly = false}});
    auto hero = [&](int i) { return *heroes[std::size_t(i)].hero; };
    std::vector<std::string> told;
    list.OnSelected.add(root, [&](auto& display) { told.push_back(display.hero->id); });
    list.Initialize(heroes);
    run(0.05f);
    const int columns = list.Columns();
    // Positions count from 1, column first: the hero at index columns opens the second row.
    EXPECT_EQ(list.GetGridPosition(hero(columns)), glm::ivec2(1, 2));
    EXPECT_FALSE(list.GetGridPosition(heroes::Hero{.id = "nobody"}));

    list.Select(hero(1));
    ASSERT_FALSE(list.GetDisplay(hero(50)));
    list.Select(hero(50));
    EXPECT_EQ(told, (std::vector<std::string>{"1", "50"}));
    // The choice has been told, but GetSelected returns a display and hero 50 has none until it is
    // scrolled into view.
    EXPECT_FALSE(list.GetSelected());
    auto scrolling = list.ScrollTo(hero(50), 0.1f, Ease::Linear);
    run(0.3f);
    EXPECT_TRUE(scrolling.IsFinished());
    ASSERT_TRUE(list.GetSelected());
    EXPECT_EQ(list.GetSelected(), list.GetDisplay(hero(50)));

    auto grown = hero(50);
    grown.level = 7;
    // The copy keeps its id, so the chosen display takes over level 7 and no selection is told.
    list.Renew(grown);
    EXPECT_EQ(list.GetSelected()->heroDisplay().hero->level, 7);
    EXPECT_EQ(told.size(), 2u) << "nobody chose anything since";
    list.Deselect();
    list.Initialize(heroes);
    run(0.05f);
    EXPECT_FALSE(list.GetSelected());
}

}
