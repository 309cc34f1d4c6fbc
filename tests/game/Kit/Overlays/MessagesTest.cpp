#include "game/Kit/Overlays/UIInstancer.h"

#include "game/Core/Items/NotificationRewards.h"
#include "game/Kit/Items/AddItemsController.h"
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::ui {

struct MessagesTest : WidgetTest {
    MessagesTest() {
        show("Top: !Kit/TopLevel");
        library().single<UIInstancer>().Setup();
    }
    std::vector<items::AddItemsController*> shown() { return root->findAllBelow<items::AddItemsController>(); }
};

TEST_F(MessagesTest, WhatWasReceivedIsShownOneAfterTheOther) {
    using rewards::NotificationRewards;
    auto& messages = player::playerMessages();
    EXPECT_TRUE(messages.ShowRewards({}).IsFinished());
    run(0.1f);
    EXPECT_TRUE(shown().empty()) << "nothing is no reward";

    auto first = messages.ShowRewards(NotificationRewards{.dusts = {{items::Rarity::Rare, 4}}});
    auto second = messages.ShowRewards(NotificationRewards{.miscRewards = {{wire::RewardType::Runestones, {}, {}, 3}}});
    run(0.5f);
    ASSERT_EQ(shown().size(), 1u);
    EXPECT_FALSE(first.IsFinished());
    shown()[0]->Close();
    run(0.5f);
    EXPECT_TRUE(first.IsFinished());
    ASSERT_EQ(shown().size(), 1u) << "now comes the next";
    Destroy(&shown()[0]->object());    // as a change of the scene does
    run(0.1f);
    EXPECT_TRUE(second.IsFinished());
}

}
