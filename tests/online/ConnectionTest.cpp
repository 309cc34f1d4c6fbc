/*
 * Checks how a client signs in, keeps its session, gets over lost connections and gives way to
 * another device, with one or two clients against a running server. The test steps the clients
 * itself, so a client that isn't stepped stands still, and several tests build their order of
 * events on that. Through `controls` they cut lines, spoil calls, move the server's clock and read
 * which calls came in. Listeners count or note what a client is told, and the tests step until
 * those notes have the expected form.
 */
#include "game/Core/Communication/DeviceIdUtil.h"
#include "tests/online/Clients.h"

#include <gmock/gmock.h>

namespace tindlewick::online {
namespace {

TEST(Connection, APlayerSignsInAndIsKnown) {
    server::RunningServer server;
    Client ann(server);
    auto session = ann.signIn();
    EXPECT_TRUE(session->created);

    Entered here(&ann.application);
    int refreshed = 0;
    auto listener = Create<Object>();
    // Added before the login event, so the count takes in whatever the event and the refresh below
    // set off. Together they must announce the profile exactly once.
    ann.single<events::EventHub>().OnProfileRefreshed.add(listener.get(), [&] { ++refreshed; });
    ann.single<events::EventHub>().FireUserLoggedIn();
    ann.run([&] { return ann.profile().RefreshProfile(); });
    EXPECT_EQ(ann.profile().profile().userId, session->userId);
    EXPECT_EQ(refreshed, 1);
    // A mismatch is let pass while the accepted version is 0.
    EXPECT_FALSE(ann.profile().hasPolicyVersionMismatch() && ann.profile().profile().acceptedPolicyVersion != 0);

    ann.run([&] { return ann.profile().prefs().SetBool("TUTORIAL_OPENED", true); });
    ann.run([&] { return ann.profile().RefreshProfileFast(); });
    EXPECT_TRUE(ann.profile().prefs().GetBool("TUTORIAL_OPENED")) << "the server kept it";
}

TEST(Connection, ASessionOutlivesTheGame) {
    // The random name gives this run a folder of its own, so no session from an earlier run can be
    // found in it.
    auto folder = std::filesystem::temp_directory_path() / fmt::format("session-{}", Guid::random().text());
    server::RunningServer server;
    std::string id;
    {
        // This game is gone at the end of the block, before the second one opens the same folder.
        // Just the id is carried over.
        Client first(server, "test-device-0001", folder);
        id = first.signIn()->userId;
    }
    Client again(server, "test-device-0001", folder);
    EXPECT_TRUE(again.run([&] { return again.nakama().account().RestoreSession(); }));
    again.run([&] { return again.profile().RefreshProfile(); });
    EXPECT_EQ(again.profile().profile().userId, id);

    {
        // `run` enters the application by itself, but `Logout` is called directly and needs it
        // entered here.
        Entered here(&again.application);
        again.profile().Logout();
    }
    EXPECT_FALSE(again.run([&] { return again.nakama().account().RestoreSession(); }));
    std::filesystem::remove_all(folder);
}

TEST(Connection, IsRepairedWhenTheServerDropsIt) {
    server::RunningServer server;
    Client ann(server);
    auto session = ann.signIn();
    std::vector<std::string> told;
    Entered here(&ann.application);
    auto listener = Create<Object>();
    ann.nakama().OnDisconnect.add(listener.get(), [&](bool manual) { told.push_back(manual ? "left" : "lost"); });
    ann.nakama().OnReconnect.add(listener.get(), [&] { told.push_back("back"); });
    ann.nakama().OnConnect.add(listener.get(), [&] { told.push_back("begun"); });

    ann.controls.control("disconnect", fmt::format(R"({{"user":"{}"}})", session->userId));
    ann.stepUntil([&] { return told.size() == 3; });
    // `lost` has to come first. The other two may come in either order, so they are sorted, which
    // puts `back` before `begun`.
    std::sort(told.begin() + 1, told.end());
    EXPECT_EQ(told, (std::vector<std::string>{"lost", "back", "begun"}));
    EXPECT_TRUE(ann.nakama().HadReconnectSinceLessThan(std::chrono::seconds(10)));
    EXPECT_NO_THROW(ann.run([&] { return ann.profile().RefreshProfileFast(); }));
}

/// A device that knows when it was told for good that the player goes on elsewhere.
struct Device : Client {
    explicit Device(server::RunningServer& server) : Client(server) {
        Entered here(&application);
        listener = Create<Object>();
        nakama().OnFailedReconnect.add(listener.get(), [this](int, bool goesOn) { failures += !goesOn; });
    }
    ~Device() {
        // The listener is let go while this client's application is entered. Left to the
        // destruction of the members, that would happen after `here` is gone.
        Entered here(&application);
        listener = nullptr;
    }
    // A device may be told by a failed reconnect or by the disconnect message; the tests accept
    // either.
    int timesOut() const { return failures + messages->disconnects; }

    Pin<Object> listener;
    int failures = 0;
};

TEST(Connection, TwoDevicesTakeTurnsAndTheOlderOneStaysOut) {
    server::RunningServer server;
    // Both use the default device id and so sign in to the same account.
    Device phone(server), desktop(server);
    phone.signIn();
    // The phone is signed in first, so in each turn the desktop puts the phone out and then the
    // phone puts the desktop out.
    for (int turn = 1; turn < 3; ++turn)
        for (auto [newer, older] : {std::pair(&desktop, &phone), {&phone, &desktop}}) {
            newer->signIn();
            older->stepUntil([&, older = older] { return older->timesOut() == turn; });
            for (auto* client : {newer, older})    // what was asked before doesn't count
                client->stepUntil([=] { return !client->application.get<net::Network>().isWaiting(); });
            // This reading is thrown away, so that the next one holds just what came in between:
            // 100 steps of 0.1, ten seconds of play in which the older device must ask for
            // nothing.
            older->controls.control("calls");
            for (int i = 0; i < 100; ++i) older->application.step(0.1);
            EXPECT_EQ(older->controls.control("calls"), "[]");
            EXPECT_NO_THROW(newer->run([&, newer = newer] { return newer->nakama().rpc().GetDust(); }));
            // The phone is put out in the first half of a turn and the desktop in the second. In
            // turn 2 the desktop therefore comes in with 1 behind it and the phone with 2.
            EXPECT_EQ(newer->timesOut(), newer == &phone ? turn : turn - 1);
        }
}

TEST(Connection, AnOlderGameWhoseLineComesBackFindsTheNewerSignInBeforeItsProfileIsRead) {
    server::RunningServer server;
    Device phone(server), desktop(server);
    const auto user = fmt::format(R"({{"user":"{}"}})", phone.signIn()->userId);
    phone.controls.control("disconnect", user);    // it hears of that as it steps again
    // Signing in steps the desktop alone, so the phone hasn't yet noticed its lost line when the
    // newer session begins.
    desktop.signIn();
    phone.stepUntil([&] { return phone.timesOut() == 1; });
    EXPECT_NO_THROW(desktop.run([&] { return desktop.nakama().rpc().GetDust(); }));
    EXPECT_EQ(desktop.timesOut(), 0);
}

TEST(Connection, ANewerGameComesBackWhenAnOlderOneTookItsPlaceInTheSameMoment) {
    server::RunningServer server;
    Device phone(server), desktop(server);
    const auto user = fmt::format(R"({{"user":"{}"}})", phone.signIn()->userId);
    phone.controls.control("calls");
    // Holding back the answer to `GetProfile` catches the phone between asking and hearing. The
    // desktop signs in during that gap, and `advance` then lets the second pass.
    phone.controls.control("fault", R"({"function":"GetProfile","kind":"delay","seconds":1})");
    phone.controls.control("disconnect", user);
    phone.stepUntil([&] { return phone.controls.control("calls").find("GetProfile") != std::string::npos; });
    desktop.signIn();    // and the phone will hear that nobody else is there
    phone.controls.control("advance", R"({"seconds":1})");
    phone.stepUntil([&] {
        // `stepUntil` steps the phone alone, so the condition moves the desktop along with it.
        desktop.application.step(0.0002);
        return phone.timesOut() > 0;
    });
    EXPECT_NO_THROW(desktop.run([&] { return desktop.nakama().rpc().GetDust(); }));
    EXPECT_EQ(desktop.timesOut(), 0);
}

TEST(Connection, OutlivesHoursWithTheLineLostInEachStateOfTheSession) {
    server::RunningServer server;
    Client ann(server);
    auto user = fmt::format(R"({{"user":"{}"}})", ann.signIn()->userId);
    Entered here(&ann.application);
    auto listener = Create<Object>();
    int begun = 0, lost = 0;
    ann.nakama().OnConnect.add(listener.get(), [&] { ++begun; });
    // Unlike `Device`, this counts a failed reconnect whatever its flag says, because none may
    // come here.
    ann.nakama().OnFailedReconnect.add(listener.get(), [&](int, bool) { ++lost; });
    for (int age : {0, 30, 54, 58, 60, 61, 120, 1700, 1900, 3500}) {    // seconds since it was good
        SCOPED_TRACE(age);
        // Server and game grow older by equal strides of 2 seconds. An age is rounded up to whole
        // strides: 61 takes 31 of them, which is 62 seconds. The ten rounds add up to 7484
        // seconds, a little over two hours.
        for (int passed = 0; passed < age; passed += 2) {
            ann.controls.control("advance", R"({"seconds":2})");
            ann.application.step(2);
        }
        // Drops what was recorded while time passed, so that the next reading begins with the
        // calls of the reconnect.
        ann.controls.control("calls");
        ann.controls.control("disconnect", user);
        // Reading sets the count back to 0 for the next round. The connect of `signIn` came before
        // the listener and isn't in it.
        ann.stepUntil([&] { return std::exchange(begun, 0) == 1; });
        EXPECT_THAT(ann.controls.control("calls"), testing::StartsWith(R"(["GetProfile","InitSession")"))
            << "whether the player is elsewhere, and then the first call of each connection";
        EXPECT_NO_THROW(ann.run([&] { return ann.nakama().social().GetLeaderboard(wire::Leaderboard::Ranking); }));
        EXPECT_NO_THROW(ann.run([&] { return ann.nakama().rpc().GetDust(); }));
    }
    EXPECT_EQ(lost, 0);
}

TEST(Connection, TwoClientsMeetInAMatch) {
    server::RunningServer server;
    Client ann(server, "device-of-ann"), ben(server, "device-of-ben");
    struct Heard {
        std::string match;
        wire::MatchStartResponse start;
        wire::TurnChangedResponse turn;
    } heard[2];
    Client* clients[] = {&ann, &ben};
    // Keeps the listeners beyond the pass that makes them, since match, start and turn are heard
    // later.
    std::vector<Pin<Object>> listeners;
    for (int i = 0; i < 2; ++i) {
        auto& client = *clients[i];
        client.signIn();
        Entered here(&client.application);
        auto* listener = listeners.emplace_back(Create<Object>()).get();
        auto& it = heard[i];
        client.nakama().OnMatchMakerMatched.add(listener, [&](const auto& matched) { it.match = matched.matchId; });
        client.nakama().gameplay().OnMatchStart.add(listener, [&](const auto& start) { it.start = start; });
        client.nakama().gameplay().OnTurnChanged.add(listener, [&](const auto& turn) { it.turn = turn; });
        EXPECT_FALSE(client.run([&] { return client.nakama().match().Search(0); }).empty());
    }
    ann.controls.control("advance", R"({"seconds":1})");
    // The first client is taken through match, join and start before the second one joins, so its
    // start must not depend on the other having joined.
    for (int i = 0; i < 2; ++i) {
        clients[i]->stepUntil([&] { return !heard[i].match.empty(); });
        clients[i]->run([&] { return clients[i]->nakama().match().Join(heard[i].match); });
        clients[i]->stepUntil([&] { return heard[i].start.player != wire::Player::None; });
        EXPECT_GE(heard[i].start.armoryA.size(), 8u);
        clients[i]->run([&] { return clients[i]->nakama().gameplay().SignalReady(heard[i].match); });
    }
    EXPECT_EQ(heard[0].match, heard[1].match);
    EXPECT_NE(heard[0].start.player, heard[1].start.player);
    // The turn is awaited in a loop of its own, once both have signalled. In the loop above, the
    // first client would wait for it before the second was ready.
    for (int i = 0; i < 2; ++i) clients[i]->stepUntil([&] { return heard[i].turn.player != wire::Player::None; });
    EXPECT_EQ(heard[0].turn.phase, wire::MatchPhase::Picking);
}

TEST(Connection, AFailedCallTellsWhy) {
    server::RunningServer server;
    Client ann(server);
    ann.signIn();
    // Completes the fragment to one object, such as {"function":"GetDust","kind":"drop-after"},
    // makes the call and returns the code of its error. `None` means that nothing was thrown.
    auto codeOf = [&](const char* fault) {
        ann.controls.control("fault", fmt::format(R"({{"function":"GetDust",{}}})", fault));
        try {
            ann.run([&] { return ann.nakama().rpc().GetDust(); });
        } catch (const wire::RpcException& error) { return error.code; }
        return wire::ErrorCode::None;
    };
    EXPECT_EQ(codeOf(R"("kind":"fail","code":13)"), wire::ErrorCode::Generic);
    EXPECT_EQ(codeOf(R"("kind":"drop-after")"), wire::ErrorCode::NetworkProblem);
    EXPECT_NO_THROW(ann.run([&] { return ann.nakama().rpc().GetSeasonPass(); })) << "it waits for the reconnect";
}

}
}
