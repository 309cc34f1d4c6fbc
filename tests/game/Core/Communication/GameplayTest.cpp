/*
 * Drives Gameplay against a backend that records what it is asked to send, and checks the match
 * traffic in both directions. Outgoing calls such as Pick end up in the recorded list as a request
 * code with its JSON text. Incoming messages are made by firing OnMatchStateResponse on that same
 * backend, and handlers added to Gameplay's events show what came of them. The application's log
 * goes into a vector, so that dropped messages can be counted.
 */
#include "game/Core/Communication/Gameplay.h"
#include "engine/base/Application.h"

#include <gtest/gtest.h>

using namespace tindlewick;
using namespace tindlewick::communication;
using namespace tindlewick::wire;

namespace {

struct RecordingBackend : IBackend {
    // The test compares this list as a whole, so the order of the requests and their exact text
    // both count.
    std::vector<std::pair<RequestCode, std::string>> sent;
    Task<> SendMatchState(std::string, RequestCode code, MatchRequest state) override {
        sent.push_back({code, toText(state)});
        co_return;
    }
    Task<RpcResponse> SendRequest(RpcCode, std::string) override { co_return RpcResponse{}; }
};

struct GameplayTest : testing::Test {
    Application application;
    // Members are built in the order written and torn down in reverse, so the application is
    // entered before the backend and Gameplay exist and left after they are gone.
    Entered entered{&application};
    std::vector<LogLine> log;
    Pin<RecordingBackend> backend = Create<RecordingBackend>();
    Pin<Gameplay> gameplay = Create<Gameplay>(backend);

    GameplayTest() {
        application.log().setSink([this](const LogLine& line) { log.push_back(line); });
    }
};

TEST_F(GameplayTest, OneIsSentApartFromSeveral) {
    Guid a = Guid::random(), b = Guid::random();
    // An empty list sends nothing at all, not even a request with an empty list inside.
    gameplay->Pick("m", {}).forget();
    gameplay->PlaceGhosts("m", {}).forget();
    EXPECT_TRUE(backend->sent.empty());

    gameplay->Pick("m", {a}).forget();
    gameplay->Pick("m", {a, b}).forget();
    gameplay->PlaceGhosts("m", {{a, {2, 3}}}).forget();
    gameplay->PlaceGhosts("m", {{b, {2, 3}}, {a, {2, 4}}}).forget();
    gameplay->SignalReady("m").forget();
    // The number of entries picks the request: {a} goes out as Pick with "id", {a, b} as MultiPick
    // with "ids", and the ghosts follow the same rule. The ghosts keep the order given, b before
    // a.
    std::vector<std::pair<RequestCode, std::string>> expected{
        {RequestCode::Pick, R"({"id":")" + a.text() + R"("})"},
        {RequestCode::MultiPick, R"({"ids":[")" + a.text() + R"(",")" + b.text() + R"("]})"},
        {RequestCode::PlaceGhost, R"({"pawn":")" + a.text() + R"(","coordinates":{"row":2,"column":3}})"},
        {RequestCode::MultiPlaceGhost, R"({"summonings":[{"pawn":")" + b.text()
                                           + R"(","coordinates":{"row":2,"column":3}},{"pawn":")" + a.text()
                                           + R"(","coordinates":{"row":2,"column":4}}]})"},
        {RequestCode::SignalReady, "{}"}};
    EXPECT_EQ(backend->sent, expected);
}

TEST_F(GameplayTest, RefusalsAreToldByTheirCode) {
    std::vector<std::string> told;
    auto owner = Create<Object>();
    gameplay->OnAlreadyMovedError.add(owner.get(), [&](std::string message) { told.push_back("moved: " + message); });
    gameplay->OnUnknownError.add(owner.get(), [&](ErrorCode code, std::string message) {
        told.push_back(std::to_string(int(code)) + ": " + message);
    });
    backend->OnMatchStateResponse({.data = "by the server", .statusCode = ErrorCode::AlreadyMoved});
    // Without data the status text becomes the message.
    backend->OnMatchStateResponse({.statusCode = ErrorCode::AlreadyMoved, .statusText = "by the rules"});
    backend->OnMatchStateResponse({.data = "who?", .statusCode = ErrorCode::NoUser});
    // Codes without an event of their own reach OnUnknownError together with their number.
    backend->OnMatchStateResponse({.data = "new", .statusCode = ErrorCode(-99)});
    EXPECT_EQ(told, (std::vector<std::string>{"moved: by the server", "moved: by the rules", "-5: who?", "-99: new"}));
}

TEST_F(GameplayTest, ABrokenMessageIsDroppedAndTheNextOneArrives) {
    int turns = 0;
    auto owner = Create<Object>();
    gameplay->OnTurnChanged.add(owner.get(), [&](const TurnChangedResponse&) { ++turns; });
    auto send = [&](std::string data) {
        backend->OnMatchStateResponse({.data = data, .dataType = ResponseCode::TurnChanged});
    };
    send("{");
    // The outer JSON is well formed here; what cannot be read is the payload, a JSON text inside a
    // string.
    send(R"({"actions": [{"type": 0, "payload": "{\"healings\": 3}"}]})");
    EXPECT_EQ(turns, 0);
    EXPECT_EQ(log.size(), 2);
    // A null list is accepted, so this message counts as the first turn.
    send(R"({"actions": null})");
    EXPECT_EQ(turns, 1);

    backend->OnMatchStateResponse({.dataType = ResponseCode::KingAppears});
    EXPECT_EQ(log.back().text, "Gameplay: Unknown event, unable to dispatch 'KingAppears'");
    gameplay->Dispose();
    send("{}");
    EXPECT_EQ(turns, 1);
}

}
