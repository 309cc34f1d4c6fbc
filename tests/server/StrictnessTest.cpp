/*
 * Lets game clients talk to a running server over HTTP and sockets and pins down what it refuses:
 * sessions that are too old, tokens asked for twice, messages too long or too many, a second
 * socket, bad names. One player makes the calls under test, while another moves the server's
 * clock, so an hour passes without waiting. A refusal is compared by its status code, and 0 means
 * the call went through.
 */
#include "tests/server/Players.h"

// Where the online service closes a connection or refuses, so does this server: the game must not get used to less.
namespace tindlewick::server {
namespace {

struct Strictness : testing::Test {
    RunningServer server;
    Player ann{server}, controls{server};

    // Only an ApiFailure becomes a number; anything else that is thrown leaves here and fails the
    // test.
    template <class F> int refusal(F&& call) {
        try {
            ann.run(call);
        } catch (const net::ApiFailure& failure) { return failure.statusCode; }
        return 0;
    }
    std::string advance(int seconds) {
        return controls.control("advance", fmt::format(R"({{"seconds":{}}})", seconds));
    }
};

TEST_F(Strictness, ASessionLastsAMinuteAndCanBeRenewedForAnHour) {
    ann.signIn();
    auto ask = [&] { return ann.client->CallFunction(ann.session, "GetDust", "{}"); };
    auto connect = [&] { return ann.socket->Connect(ann.session); };
    auto renew = [&]() { return ann.client->RefreshSession(ann.session); };
    // The steps add up: 59 seconds are still good, 61 are not. At 3561 seconds the session can be
    // renewed though it no longer serves for calls, and 3601 seconds after the renewal that is
    // refused too.
    advance(59);
    EXPECT_EQ(refusal(ask), 0);
    advance(2);
    EXPECT_EQ(refusal(ask), 16);
    EXPECT_EQ(refusal(connect), 16);
    advance(3500);
    ann.session = ann.run(renew);
    EXPECT_EQ(refusal(ask), 0);
    advance(3601);
    EXPECT_EQ(refusal(renew), 16);
}

TEST_F(Strictness, AProvidersTokenIsToldOnceAndToWhoAskedForIt) {
    auto visit = [&](const char* method, std::string query, std::string body) {
        auto url = fmt::format("http://127.0.0.1:{}/sign-in{}", server->port(), query);
        return ann.run([&] { return net::sendHttp({.method = method, .url = url, .body = body}); }).status;
    };
    auto token = [&](const char* state) {
        auto payload = toJson(wire::GetAuthTokenRequest{state});
        auto answer =
            ann.run([&] { return ann.client->CallFunctionByKey(localHttpKey, "GetAuthToken", payload); }).payload;
        auto response = fromJson<wire::RpcResponse>(answer);
        return response.isError() ? "" : fromJson<wire::GetAuthTokenResponse>(response.data).token;
    };
    // What follows the colon is not part of the name under which the token is kept: it is asked
    // for as "one" below.
    EXPECT_EQ(visit("POST", "", "state=one:$local&id_token=first"), 200);
    EXPECT_EQ(visit("GET", "?state=two&id_token=second", ""), 200);
    EXPECT_EQ(visit("GET", "?state=three", ""), 400);
    EXPECT_EQ(visit("GET", "?id_token=fourth", ""), 400);
    const std::pair<const char*, const char*> asked[] = {{"other", ""}, {"two", "second"}, {"one", "first"},
                                                         {"one", ""},   {"three", ""},     {"", ""}};
    for (auto& [state, expected] : asked) EXPECT_EQ(token(state), expected) << state;
}

TEST_F(Strictness, WhatIsTooLongOrTooMuchCostsTheConnection) {
    ann.signIn();
    Entered here(&ann.application);
    // The client's own limits are set far above the samples, so that it is the server that closes
    // the connection.
    auto socket = Create<net::GameServerSocket>(
        ann.client, net::SocketSettings{.maxMessageSendSize = 1'000'000, .maxCallsAtOnce = 1000});
    const struct {
        int calls;
        std::size_t size;
        bool isGood;
    } samples[] = {{1, 3900, true}, {1, 4100, false}, {60, 2, true}, {200, 2, false}};
    for (auto& [count, size, isGood] : samples) {
        ann.run([&] { return socket->Connect(ann.session); });
        std::vector<Task<net::FunctionResult>> calls;
        for (int i = 0; i < count; ++i)
            calls.push_back(socket->CallFunction("Now", "{" + std::string(size - 2, ' ') + "}"));
        ann.stepUntil([&] { return std::ranges::all_of(calls, [](auto& call) { return call.IsFinished(); }); });
        EXPECT_EQ(socket->IsConnected(), isGood) << count << " calls of " << size;
    }
}

TEST_F(Strictness, ThereIsOneSocketAPlayer) {
    // Made without a device name, like ann, so both are the same player.
    Player desktop(server);
    ann.connect();
    int code = 0, closed = 0;
    ann.socket->OnNotification.add(ann.socket.get(), [&](auto& it) { code = it.code; });
    ann.socket->OnClosed.add(ann.socket.get(), [&] { ++closed; });
    desktop.connect();
    ann.stepUntil([&] { return closed == 1; });
    EXPECT_EQ(code, -7);
    EXPECT_FALSE(desktop.call("GetDust").isError());
}

TEST_F(Strictness, ANameThatIsTakenOrSpoilsOthersListsIsABadArgument) {
    Player ben(server, "device-of-ben");
    ann.signIn();
    ben.signIn();
    const std::pair<std::string, int> names[] = {
        {ben.session->username, 3}, {"two\nlines", 3}, {std::string(3000, 'x'), 3}, {"", 3}, {"Annabel", 0}};
    for (auto& [name, code] : names)
        EXPECT_EQ(refusal([&] { return ann.client->UpdateAccount(ann.session, {.username = name}); }), code) << name;
    // The refused names left no trace; the last one was taken.
    EXPECT_EQ(ann.get<wire::GetProfileResponse>("GetProfile").username, "Annabel");
}

}
}
