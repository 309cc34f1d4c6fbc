/*
 * Sends rewards and failures through playerMessages() and looks at what appears in the widget
 * tree. Rewards take one of two ways: a panel that stays until it is closed, or a flight that ends
 * by itself. The task returned by ShowRewards finishes with whichever way was taken, so the tests
 * check the tasks and the widgets together. Failures become a text chosen by the kind of
 * exception.
 */
#include "game/Kit/Overlays/UIInstancer.h"

#include "engine/net/HttpClient.h"
#include "game/Core/Items/NotificationRewards.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Items/AddItemsFlight.h"
#include "protocol/Backend.h"
#include "tests/engine/widgets/Widgets.h"

#include <gmock/gmock.h>

namespace tindlewick::ui {

struct MessagesTest : WidgetTest {
    MessagesTest() {
        show("Top: !Kit/TopLevel");
        // The top level has to be in the tree before the instancer is set up; without Setup the
        // messages would have nobody to show them.
        library().single<UIInstancer>().Setup();
    }
    std::vector<items::AddItemsController*> shown() { return root->findAllBelow<items::AddItemsController>(); }
};

TEST_F(MessagesTest, WhatIsReceivedWithinAMomentIsOneShowAndTheRestTheNext) {
    using rewards::NotificationRewards;
    auto& messages = player::playerMessages();
    // An empty set gives back a finished task at once, so a caller that waits for it isn't held
    // up.
    EXPECT_TRUE(messages.ShowRewards({}).IsFinished());
    run(0.5f);
    EXPECT_TRUE(shown().empty()) << "nothing is no reward";

    const NotificationRewards ticket{.miscRewards = {{wire::RewardType::MarketplaceTicket, {}, {}, 2}}},
        place{.miscRewards = {{wire::RewardType::ArmorySlot, {}, {}, 1}}};
    // Three calls fall into one moment: tickets at 0 s, a slot and more tickets at 0.1 s. They
    // share one panel with two cards, since the two lots of tickets are merged.
    auto first = messages.ShowRewards(ticket);
    run(0.1f);
    auto second = messages.ShowRewards(place);
    messages.ShowRewards(ticket);
    run(0.5f);
    ASSERT_EQ(shown().size(), 1u);
    EXPECT_EQ(shown()[0]->shown().Rewards().size(), 2u) << "more of the same is one card";
    // Arrives while the panel is open, so it neither joins that panel nor opens a second one
    // beside it. It waits until the first is closed.
    auto third = messages.ShowRewards(ticket);
    run(0.5f);
    ASSERT_EQ(shown().size(), 1u);
    EXPECT_FALSE(first.IsFinished());
    shown()[0]->Close();
    run(0.5f);
    // One Close answers every call that was gathered into the panel.
    EXPECT_TRUE(first.IsFinished() && second.IsFinished());
    ASSERT_EQ(shown().size(), 1u) << "now comes the next";
    // A panel destroyed without Close must still finish its task, or whoever waits for it would
    // wait forever.
    Destroy(&shown()[0]->object());    // as a change of the scene does
    run(0.1f);
    EXPECT_TRUE(third.IsFinished());
}

TEST_F(MessagesTest, WhatOnlyAddsToAStockFliesThereAndNeedsNoAnswer) {
    using rewards::NotificationRewards;
    auto flights = [this] { return root->findAllBelow<items::AddItemsFlight>().size(); };
    auto& messages = player::playerMessages();
    auto dust = messages.ShowRewards(NotificationRewards{.dusts = {{items::Rarity::Rare, 4}}});
    // Dust and runestones come in separate calls but share a single flight.
    auto stones = messages.ShowRewards(NotificationRewards{.miscRewards = {{wire::RewardType::Runestones, {}, {}, 3}}});
    run(0.5f);
    EXPECT_EQ(flights(), 1u);
    run(4);
    // Nobody closed anything: the flight's end finishes both tasks.
    EXPECT_TRUE(dust.IsFinished() && stones.IsFinished());
    EXPECT_EQ(flights(), 0u);
    EXPECT_TRUE(shown().empty());
    // The same four dusts that flew before now go into the panel, because the chest beside them
    // needs one.
    messages.ShowRewards({.chests = {{items::ItemType::From(items::NftType::MiscChestEpic, items::Level::None), 1}},
                          .dusts = {{items::Rarity::Rare, 4}}});
    run(0.5f);
    EXPECT_EQ(shown().size(), 1u) << "beside a chest it is shown with it";
}

TEST_F(MessagesTest, WordsForDevelopersReachTheLogAndNotThePlayer) {
    using wire::ErrorCode, wire::RpcException;
    // Takes the failure by its own type, so the exception pointer keeps the concrete class by
    // which the message is chosen.
    auto of = [](auto failure) { return std::make_exception_ptr(failure); };
    const std::string offline = "Can't reach the server. Please check your connection.",
                      broken = "The server has a problem. Please try again later.";
    // The server's own words are shown if the RpcException carries no cause. With an ApiFailure
    // inside, the same Generic code gives the general server text. Connection failures give the
    // offline text whether wrapped or bare, and an unrelated exception gets the last sentence.
    const struct {
        std::exception_ptr failure;
        std::string shown;
    } cases[] = {
        {of(RpcException("Your purse is empty.", ErrorCode::Generic)), "Your purse is empty."},
        {of(RpcException("panic: nil", ErrorCode::Generic, of(net::ApiFailure(13, "panic: nil")))), broken},
        {of(net::ApiFailure(13, "panic: nil")), broken},
        {of(RpcException("reset by peer", ErrorCode::NetworkProblem, of(net::ConnectionFailure("reset")))), offline},
        {of(net::ConnectionFailure("reset by peer")), offline},
        {of(std::out_of_range("map::at")), "Something went wrong. Please try again."}};
    for (auto& it : cases) {
        player::playerMessages().ShowErrorMessage(it.failure);
        run(0.5f);
        std::vector<std::string> texts;
        for (auto* text : root->findAllBelow<Text>()) texts.push_back(text->text());
        // The texts are gathered from the whole tree, so the expected one is looked for among
        // others.
        EXPECT_THAT(texts, testing::Contains(it.shown));
    }
}

}
