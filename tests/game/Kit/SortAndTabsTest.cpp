/*
 * Tests two kinds of choice buttons: tabs with a handle that moves to the chosen one, and sort
 * buttons that keep a key and a direction. In both, the events are written to told as numbers, so
 * a missing or doubled one shows up.
 */
#include "game/Kit/SortButtons.h"
#include "game/Kit/TabController.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::kit {

ENUM(Page, std::int32_t, Gear = 0, Pets, Gems)
class PageTabs : public TabController<Page> {
public:
    // Moves the handle first and then tells the listeners.
    void ChangeTo(Page page) override { MoveToKeyTransform(page), FireChangeKey(page); }
};
COMPONENT(TabController<Page>, Component)
COMPONENT(PageTabs, TabController<Page>)

struct SharedTest : WidgetTest {
    std::string told;
};

TEST_F(SharedTest, AFlameWalksToTheChosenTab) {
    show(R"(
Tabs: !Kit/Tabs+PageTabs
  size: 900 96
  TabElements:
    Gear: !Kit/Tab {Text: {text: Gear}}
    Pets: !Kit/Tab {isOn: true, Text: {text: Pets}}
    Gems: !Kit/Tab {Text: {text: Gems}}
)");
    auto& tabs = find<PageTabs>("Tabs");
    auto place = [&](const char* path) { return find<Rect>(path).onScreen().middle().x; };
    EXPECT_EQ(tabs.GetCurrentKey(), Page::Pets);
    EXPECT_NEAR(place("Tabs/TabHandle"), place("Tabs/TabElements/Pets"), 1) << "it begins where the choice is";
    // Added after the tabs have taken Pets from the file, so told holds later changes alone.
    tabs.onKeyChanged.add(root, [&](Page page) { told += std::to_string(int(page)) + " "; });
    click("Tabs/TabElements/Gems");
    click("Tabs/TabElements/Gems");
    run(0.4f);
    EXPECT_NEAR(place("Tabs/TabHandle"), place("Tabs/TabElements/Gems"), 1);
    // A change made in code also has to switch the toggles, not just move the handle.
    tabs.ChangeTo(Page::Gear);
    EXPECT_EQ(told, "2 0 ") << "once for each change";
    EXPECT_TRUE(find<Toggle>("Tabs/TabElements/Gear").isOn());
    EXPECT_FALSE(find<Toggle>("Tabs/TabElements/Gems").isOn());
}

TEST_F(SharedTest, ASortKeyPressedAgainTurnsTheOrder) {
    std::string buttons = "Sort: !Row+SortButtonGroup\n  SortButtons: !Row\n";
    for (auto* key : {"Level", "AP"})
        buttons += fmt::format(R"(    {0}: !Button+SortButton
      size: 100
      sortKey: {0}
      sortDisplays: {{}}
      toggle: On
      Button.onClick: SortButton.Click
      On: !Toggle {{}}
      DirectionIndicatorAsc: !Node {{}}
      DirectionIndicatorDesc: !Node {{}}
)",
                               key);
    show(buttons);
    auto& group = find<SortButtonGroup>("Sort");
    group.onSort.add(
        root, [&](SortKey key, SortDirection direction) { told += fmt::format("{}{} ", int(key), int(direction)); });
    group.Init(SortKey::Level, SortDirection::Ascending);
    for (auto* key : {"Level", "Level", "AP", "Level"}) click(std::string("Sort/SortButtons/") + key);
    // Each pair is key and direction, with 1 for descending. Init set Level ascending, so the
    // first click turns it to 11 and the second back to 10. A newly chosen key begins descending:
    // 21 for AP, then 11 for Level again.
    EXPECT_EQ(told, "11 10 21 11 ");
    EXPECT_FALSE(at("Sort/SortButtons/AP/DirectionIndicatorAsc").isActive());
    EXPECT_TRUE(at("Sort/SortButtons/Level/DirectionIndicatorDesc").isActive());
    // Without a key the direction falls back to descending.
    group.Clear();
    EXPECT_EQ(group.sortKey(), SortKey::None);
    EXPECT_EQ(group.sortDirection(), SortDirection::Descending);
}

}
