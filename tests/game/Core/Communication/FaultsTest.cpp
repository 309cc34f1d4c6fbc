/*
 * Breaks the connection between a real client backend and a running server in chosen ways, and
 * checks that calls take effect once or not at all and that the client finds its way back. The
 * fixture runs the server on a local port, signs a player in and keeps a second client whose
 * control calls set faults, move the server's time and list the calls it has received. Beside it
 * stands a world without a network, given the same calls whenever one should have come through;
 * reading both worlds afterwards shows whether they still agree. Tests that lose the connection
 * must step the application until the backend is back.
 */
#include "game/Core/Communication/Remote/NakamaBackend.h"
#include "server/NewPlayers.h"
#include "server/SignIn.h"
#include "tests/server/Players.h"
#include "tests/server/Requests.h"

namespace tindlewick::communication {
namespace {

using server::Reads;

/// The same world without a network: it shows what a call does that comes through.
struct Twin {
    // Declared before the world, which is built with it. Time here moves only through advance.
    std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
    server::World world{{.clock = clock, .newcomersAreTaught = true}};
    server::Functions functions;
    std::string user;

    // Signs in the same device as the fixture's player and equips it as richly, so both worlds
    // start out alike.
    explicit Twin(const std::string& device)
        : user(server::signIn(world, "device", {{"id", device}}, true, "").userId) {
        world.change([&] { server::equip(world, user, world.catalogue().players.rich); });
    }
    wire::RpcResponse call(const std::string& name, const std::string& payload) {
        return fromJson<wire::RpcResponse>(functions.call(world, name, user, payload));
    }
    void advance(int seconds) {
        // Goes second by second, so that passTime runs at each of them and not just once after a
        // long jump.
        for (int i = 0; i < seconds; ++i) {
            world.moveClock(1);
            world.passTime();
        }
    }
};

// Ids are random in each world.
std::string withoutIds(std::string text) {
    // Looks after each quote for a run of hex digits and dashes. A run of 8 or 36 characters is
    // replaced, so "0a1b2c3d" becomes "id", while "name" stays. Other strings of that shape are
    // masked too, so a difference in them goes unseen.
    for (std::size_t start = 0; (start = text.find('"', start)) != text.npos;) {
        auto end = std::min(text.find_first_not_of("0123456789abcdef-", start + 1), text.size());
        auto length = end - start - 1;
        if (length == 8 || length == 36) text.replace(start + 1, length, "id"), end = start + 3;
        start = end + (end < text.size() && text[end] == '"');
    }
    return text;
}

/// A player who is signed in, over real sockets.
struct Faults : testing::Test {
    // Optional, so that a test can take the server away. Members are destroyed in reverse order,
    // so the backend and the clients go before the server they talk to.
    std::optional<server::RunningServer> server{std::in_place};
    server::Player ann{*server, "device-of-ann"}, controls{*server};
    Entered here{&ann.application};
    Pin<NakamaBackend> backend;

    Faults() {
        ann.application.log().setSink([](const LogLine&) {});
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        auto& config = library().single<config::ProjectConfig>();
        config.UseServer(fmt::format("http://127.0.0.1:{}", (*server)->port()));
        backend = Create<NakamaBackend>(Ref<config::ProjectConfig>(&config));
        ann.run([&] { return backend->Initialize(); });
        ann.signIn();
        // A sign-in that could leave no name asks for none ahead of each connection.
        controls.control("fault", R"({"function":"SetUserValues","kind":"fail"})");
        auto session = ann.session;
        ann.run([&] { return backend->Connect(session); });
    }
    // An open socket alone is not enough, as the reconnecting may still be under way.
    bool isBack() const { return backend->socket().IsConnected() && !backend->isReconnecting(); }
};

// Another seed: --gtest_filter=Faults.* --gtest_shuffle --gtest_random_seed=N; --gtest_repeat goes on from there.
TEST_F(Faults, EveryFunctionHasItsEffectOnceOrNotAtAll) {
    auto user = toJson(ann.id());
    controls.control("outfit", fmt::format(R"({{"user":{},"kind":"rich"}})", user));
    Twin twin("device-of-ann");

    auto readAll = [&](auto&& call) {
        Reads reads;
        for (auto* name : server::everyRead) reads.set(name, call(name).data);
        return reads;
    };
    // Goes through the controlling client and not through the backend under test, so the state can
    // be read whatever has happened to that connection.
    auto ask = [&](const std::string& name) {
        return fromJson<wire::RpcResponse>(
            controls.control("call", fmt::format(R"({{"user":{},"name":"{}","payload":{}}})", user, name,
                                                 toJson(std::string(server::whole)))));
    };
    auto askTwin = [&](const std::string& name) { return twin.call(name, server::whole); };

    // GoogleTest's seed is 0 unless tests are shuffled, so a plain run draws the same faults each
    // time.
    Random random(std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1);
    auto mine = readAll(ask), twins = readAll(askTwin);
    int effects = 0;
    for (auto& name : twin.functions.names()) {
        if (name == "DeleteAccount") continue;    // nothing could be asked afterwards
        // The order matters below: the first kind is an answer with an error, the others lose the
        // connection, and from the third on the server still carries the call out.
        static constexpr const char* kinds[] = {"fail", "drop-before", "delay", "drop-after", "cut"};
        auto kind = random.range(0, 5);
        SCOPED_TRACE(fmt::format("{}, {}", name, kinds[kind]));
        Random same(random.next());
        // Each world gets a request made from its own reads, because the ids in one don't exist in
        // the other.
        auto request = server::Requests(mine).make(name, same), twinsRequest = server::Requests(twins).make(name, same);

        // Asking for the calls also empties the list, so what is read later holds only what came
        // after this.
        controls.control("calls");
        controls.control("fault", fmt::format(R"({{"function":"{}","kind":"{}","seconds":40}})", name, kinds[kind]));
        auto code = wire::RpcCode(enumeratorsOf<wire::RpcCode>().find(name)->value);
        auto call = backend->SendRequest(code, request);
        std::vector<std::string> heard;
        // Waits until the server has received the call. A step of 0 keeps the connection going
        // without using up the time a call may take.
        while (heard.empty()) {
            ann.application.step(0);    // a long one may need a new session first
            heard = fromJson<std::vector<std::string>>(controls.control("calls"));
        }
        if (kinds[kind] == std::string("delay")) ann.application.step(31);    // longer than a call may take
        ann.stepUntil([&] { return call.IsFinished(); });
        // A refusal is the server's own answer and so an ApiFailure; in the other cases no answer
        // arrives.
        if (kind == 0) EXPECT_THROW(server::resultOf(call), net::ApiFailure);
        else EXPECT_THROW(server::resultOf(call), net::ConnectionFailure);
        ann.stepUntil([&] { return isBack(); });

        bool comesThrough = kind >= 2;
        if (comesThrough) twin.call(name, twinsRequest);
        if (kinds[kind] == std::string("delay")) {
            // The server holds the call for 40 s, so 41 s carry it past that point. The twin must
            // age as much, or values that grow with time would differ.
            controls.control("advance", R"({"seconds":41})");
            twin.advance(41);
        }
        // Adds what came in after the first look, so a call sent again after reconnecting would
        // show up as a second entry.
        auto again = fromJson<std::vector<std::string>>(controls.control("calls"));
        heard.insert(heard.end(), again.begin(), again.end());
        EXPECT_EQ(heard, std::vector{name}) << "nobody repeats it";
        auto before = std::move(mine);
        mine = readAll(ask), twins = readAll(askTwin);
        // Stops at the first difference, since later functions would start from two worlds that no
        // longer match.
        for (auto& [read, text] : mine) ASSERT_EQ(withoutIds(text), withoutIds(*twins.find(read)));
        effects += !(before == mine);
    }
    EXPECT_GT(effects, 5) << "most changes must show, or they prove nothing";
}

TEST_F(Faults, TheGameTriesAgainEveryHalfSecondUntilItIsStopped) {
    std::vector<std::pair<int, bool>> told;
    backend->OnFailedReconnect.add(backend.get(),
                                   [&](int attempts, bool goesOn) { told.push_back({attempts, goesOn}); });
    server.reset();
    ann.stepUntil([&] { return told.size() == 1; });
    // Just short of the half second between attempts, so no second failure may be reported yet.
    ann.application.step(0.49);
    EXPECT_EQ(told.size(), 1u);
    for (std::size_t attempt = 2; attempt < 4; ++attempt) {
        ann.application.step(0.5);
        ann.stepUntil([&] { return told.size() == attempt; });
    }
    EXPECT_EQ(told, (std::vector<std::pair<int, bool>>{{1, true}, {2, true}, {3, true}}));
    // Only asks for an end: the flag stays up until the next attempt falls due, and that one
    // reports nothing more.
    backend->StopReconnect();
    EXPECT_TRUE(backend->isReconnecting()) << "until it looks again";
    ann.application.step(0.6);
    EXPECT_FALSE(backend->isReconnecting());
    EXPECT_EQ(told.size(), 3u);
}

TEST_F(Faults, OnlyARefusedRenewalSignsThePlayerOut) {
    std::vector<std::pair<int, bool>> told;
    backend->OnFailedReconnect.add(backend.get(),
                                   [&](int attempts, bool goesOn) { told.push_back({attempts, goesOn}); });
    auto user = fmt::format(R"({{"user":"{}"}})", ann.id());
    // The kind is put into the JSON as it stands, quotes included, so that it can bring a further
    // field such as a code.
    auto refuse = [&](const char* kind) {
        controls.control("fault", fmt::format(R"({{"function":"/v2/account/session/refresh","kind":{}}})", kind));
    };
    // After 61 s the session has run out, so reconnecting needs a renewal first.
    controls.control("advance", R"({"seconds":61})");
    // Each fault spoils one renewal: three failed attempts are reported, each with more to come,
    // and the fourth gets through.
    for (auto* kind : {R"("fail","code":14)", R"("nonsense")", R"("cut")"}) refuse(kind);
    controls.control("disconnect", user);
    ann.stepUntil([&] {
        // Time must not run away from a server on a busy machine, or calls end before it could answer.
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        if (!ann.application.get<net::Network>().isWaiting()) ann.application.step(0.1);
        return told.size() >= 3 && isBack();
    });
    EXPECT_EQ(told, (std::vector<std::pair<int, bool>>{{1, true}, {2, true}, {3, true}}));

    told.clear();
    // Now the renewal itself is refused. The backend reports once that it won't go on, with 1000
    // in place of a running count.
    controls.control("expire", user);
    ann.stepUntil([&] { return !told.empty() && !backend->isReconnecting(); });
    EXPECT_EQ(told, (std::vector<std::pair<int, bool>>{{1000, false}}));

    // Empties the list, so that the check at the end sees only what is sent after the sign-out.
    // The request is answered with NoUser on the client's side.
    controls.control("calls");
    ann.application.step(10);
    EXPECT_EQ(ann.run([&] { return backend->SendRequest(wire::RpcCode::GetProfile, "{}"); }).errorCode,
              wire::ErrorCode::NoUser);
    EXPECT_EQ(controls.control("calls"), "[]") << "after that nobody calls the server";
}

TEST_F(Faults, WhatIsTooLongOrTooMuchForTheSocketComesThroughOnce) {
    int closed = 0;
    backend->OnDisconnect.add(backend.get(), [&](bool) { ++closed; });
    controls.control("calls");
    std::vector<Task<wire::RpcResponse>> calls;
    // All 200 are sent before the application takes a step, so they are under way together.
    for (int i = 0; i < 200; ++i) calls.push_back(backend->SendRequest(wire::RpcCode::GetDust, "{}"));
    controls.control("advance", R"({"seconds":61})");    // the long ones find that their session has ended
    for (std::size_t size : {3900, 4100, 100'000})
        calls.push_back(backend->SendRequest(wire::RpcCode::DustItems,
                                             fmt::format(R"({{"nfts":["{}"]}})", std::string(size, 'x'))));
    ann.stepUntil([&] { return std::ranges::all_of(calls, [](auto& call) { return call.IsFinished(); }); });
    // The made-up item may well be refused; what must not come back is the answer of a player who
    // is signed out.
    for (auto& call : calls) EXPECT_NE(server::resultOf(call).errorCode, wire::ErrorCode::NoUser);
    // 203 calls were made and as many must have arrived, so none was lost or sent twice.
    EXPECT_EQ(fromJson<std::vector<std::string>>(controls.control("calls")).size(), calls.size());
    EXPECT_EQ(closed, 0);
}

}
}
