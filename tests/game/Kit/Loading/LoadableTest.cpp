/*
 * Checks a button that is blocked while it waits and becomes free again by itself after about ten
 * seconds.
 */
#include "game/Kit/Loading/Loadable.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::loading {

struct LoadableTest : WidgetTest {
    void SetUp() override {
        show("Send: !Kit/BusyButton+Loadable {overrideComponent: Content, Label: {text: Send it}}");
    }
};

TEST_F(LoadableTest, AButtonThatWaitsCanNotBePressedAgain) {
    auto& send = find<Loadable>("Send");
    int clicks = 0;
    // The press itself starts the wait, so the second click meets a button that is already
    // blocked.
    find<Button>("Send").onClick.add(root, [&] { ++clicks, send.StartLoad(true); });
    auto size = find<Rect>("Send").size();
    click("Send");
    click("Send");
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(find<Rect>("Send").size(), size) << "it keeps its place while the dots run";
    run(9);
    EXPECT_TRUE(send.isLoading());
    run(1.1f);
    EXPECT_FALSE(send.isLoading());
    click("Send");
    EXPECT_EQ(clicks, 2);
}

TEST_F(LoadableTest, TheEndOfAnOldWaitLeavesTheNextAlone) {
    auto& send = find<Loadable>("Send");
    send.StartLoad(true);
    run(6);
    // The first wait ends early, at 6 s. Had its timer kept running, it would go off about 4 s
    // into the second wait, before the check at 6 s. The second one still ends on its own time.
    send.EndLoad(false, true);
    send.StartLoad(true);
    run(6);
    EXPECT_TRUE(send.isLoading());
    run(5);
    EXPECT_FALSE(send.isLoading());
}

}
