/*
 * Checks the game server client from its message texts up to its encrypted connections. The
 * message tests compare and parse JSON without a connection. The others start a Peer that plays
 * the server in a scripted way, and step an application until a call has its result. In the socket
 * tests the call itself carries the script: its name says how the peer behaves and its payload
 * holds the frames to send back.
 */
#include "engine/base/Log.h"
#include "engine/net/GameServerClient.h"
#include "engine/net/GameServerMessages.h"
#include "engine/net/Network.h"
#include "tests/engine/net/Peer.h"

#include <boost/json.hpp>
#include <sstream>

namespace tindlewick::net {
namespace {

// ---- the envelopes, typed by hand: the game's own server shares their records, and would share a wrong name too
TEST(Messages, TravelAsTheServerWantsThem) {
    // Each text is the inside of an envelope, without the braces and the cid. Note the forms that
    // are easy to get wrong: op_code travels as a string, data as base64, and a payload as JSON
    // inside a string. Of match_id and token, the empty one is left out.
    const std::pair<ClientMessage::Body, const char*> samples[] = {
        {FunctionResult{"Now", R"({"a":1})"}, R"("rpc": {"id": "Now", "payload": "{\"a\":1}"})"},
        {MatchmakerAdd{"*", 2, 2, {{"mode", "ranked"}}, {{"broadening", 0}}},
         R"("matchmaker_add": {"query": "*", "min_count": 2, "max_count": 2, "string_properties": {"mode": "ranked"},
             "numeric_properties": {"broadening": 0}})"},
        {MatchmakerRemove{"t"}, R"("matchmaker_remove": {"ticket": "t"})"},
        {MatchCreate{}, R"("match_create": {})"},
        {MatchJoin{"m", {}, {}}, R"("match_join": {"match_id": "m", "metadata": {}})"},
        {MatchJoin{{}, "t", {}}, R"("match_join": {"token": "t", "metadata": {}})"},
        {MatchLeave{"m"}, R"("match_leave": {"match_id": "m"})"},
        {MatchDataSend{"m", 10, {"{}"}, {}},
         R"("match_data_send": {"match_id": "m", "op_code": "10", "data": "e30=", "presences": []})"},
        {ChannelJoin{"m", ChannelType::Room, false, false},
         R"("channel_join": {"target": "m", "type": 1, "persistence": false, "hidden": false})"},
        {ChannelLeave{"c"}, R"("channel_leave": {"channel_id": "c"})"},
        {ChannelMessageSend{"c", "{}"}, R"("channel_message_send": {"channel_id": "c", "content": "{}"})"},
        {ChannelMessageUpdate{"c", "m", "{}"},
         R"("channel_message_update": {"channel_id": "c", "message_id": "m", "content": "{}"})"},
        {ChannelMessageRemove{"c", "m"}, R"("channel_message_remove": {"channel_id": "c", "message_id": "m"})"},
        {StatusUpdate{}, R"("status_update": {})"},
        {StatusFollow{{"u"}, {}}, R"("status_follow": {"user_ids": ["u"], "usernames": []})"},
        {StatusUnfollow{{"u"}}, R"("status_unfollow": {"user_ids": ["u"]})"},
        {Ping{}, R"("ping": {})"},
    };
    // Both sides are parsed before they are compared, so spaces and the order of keys do not
    // matter.
    for (auto& [body, text] : samples)
        EXPECT_EQ(boost::json::parse(writeMessage(ClientMessage{"7", body})),
                  boost::json::parse(fmt::format(R"({{"cid": "7", {}}})", text)));
}

TEST(Messages, WhatTheServerLeavesOutHoldsItsDefault) {
    ServerMessage message;
    // The unknown field is passed over and the absent op_code reads as 0, so a server that adds
    // fields does not break the client.
    readMessage(R"({"match_data": {"match_id": "m", "data": "e30=", "new": 1}})", message);
    auto& data = std::get<MatchData>(message.body);
    EXPECT_EQ(data.opCode, 0);
    EXPECT_EQ(data.data.data, "{}");
    // The message is emptied before it is read again, so nothing of the first one can pass for a
    // result. The reference taken above must not be used after this.
    readMessage(R"({"match_data": {"op_code": "-13"}})", message = {});
    EXPECT_EQ(std::get<MatchData>(message.body).opCode, -13);
}

TEST(Messages, TheLocalServerIsAsStrictAsTheRealOne) {
    // Messages to the server are read strictly, unlike those from it: an extra field, an unknown
    // kind, data that is not base64, a list in place of an object and a text that breaks off are
    // all refused.
    for (auto* text :
         {R"({"cid": "1", "match_leave": {"match_id": "m", "more": 1}})", R"({"cid": "1", "greet": {}})",
          R"({"cid": "1", "match_data_send": {"match_id": "m", "data": "{}"}})", R"([1])", R"({"cid": )"}) {
        ClientMessage message;
        EXPECT_THROW(readMessage(text, message), FormatError) << text;
    }
}

// ---- a peer that misbehaves --------------------------------------------------------------------------------------
SessionRef sessionUntil(std::int64_t time) {
    // Puts together a token of three parts with dots between them. The middle part carries the
    // claims, and exp is a time in seconds.
    std::string claims;
    Bytes{fmt::format(R"({{"uid":"u","exp":{}}})", time)}.print(claims);
    return Session::Restore("e30." + claims + ".s", "");
}

TEST(GameServer, ASessionExpiresByTheServersTime) {
    Peer peer([](auto& it) { it.answer(R"({"payload":"{}"})", "Thu, 01 Jan 2026 12:00:00 GMT"); });
    Application application;
    Entered here(&application);
    auto client = Create<GameServerClient>(peer.endpoint, "key");
    auto session = sessionUntil(1'767'270'000);    // half past twelve, by a device whose clock is a year ahead
    EXPECT_TRUE(client->HasExpired(*session));
    // The answer is dated noon, before the session's end. From then on the client judges by the
    // server's time, and the same session counts as valid.
    resultOf(application, client->CallFunctionByKey("key", "Now", "{}"));
    EXPECT_FALSE(client->HasExpired(*session));
}

struct SocketTest : testing::Test {
    // Says what each call asks for, a frame a line.
    Peer peer{[](auto& it) {
        if (it.answer("{}"))
            for (;;) {
                ClientMessage asked;
                readMessage(it.hear(), asked);
                // The two fields are used as a script here, not as a real function's name and
                // argument.
                auto& [how, lines] = std::get<FunctionResult>(asked.body);
                std::istringstream text(lines);
                // One call can bring several frames, a single one or none at all. The added byte
                // can't occur in UTF-8, so the frame is no valid text.
                for (std::string line; std::getline(text, line);) it.say(how == "garbled" ? line + "\xFF" : line);
                // Announces a frame of 100 bytes, sends one byte of it and ends the conversation.
                if (how == "cut") return it.write(Peer::Connection::frame(100) + "{");
            }
    }};
    Application application;
    Entered here{&application};
    std::vector<std::string> log;
    Pin<GameServerClient> client = Create<GameServerClient>(peer.endpoint, "key");
    // The small limit lets a test go over it with a short text.
    Pin<GameServerSocket> socket = Create<GameServerSocket>(client, SocketSettings{.maxMessageReadSize = 1000});
    int closed = 0;

    SocketTest() {
        application.log().setSink([this](const LogLine& line) { log.push_back(line.text); });
        socket->OnClosed.add(socket.get(), [this] { ++closed; });
        connect();
    }
    void connect() { resultOf(application, socket->Connect(sessionUntil(1))); }
    // The cid in the lines has to match the number the socket gave the call; the tests count on 1
    // for the first call, 2 for the next and so on.
    auto ask(const std::string& lines, const char* how = "well") {
        return resultOf(application, socket->CallFunction(how, lines)).payload;
    }
};

TEST_F(SocketTest, ABrokenAnswerFailsItsCallAndNoOther) {
    EXPECT_THROW(ask(R"({"cid":"1","rpc":{"payload":5}})"), FormatError);
    // The JSON breaks off, yet the failure still reaches call 2 instead of leaving it to wait.
    // Call 3 then shows that the connection lives on.
    EXPECT_THROW(ask(R"({"cid":"2","rpc":)"), FormatError);
    EXPECT_EQ(ask(R"({"cid":"3","rpc":{"payload":"good"}})"), "good");
    EXPECT_EQ(closed, 0);
}

TEST_F(SocketTest, ABrokenNoticeIsDroppedAndTheNextOneHeard) {
    std::vector<std::string> heard;
    socket->OnNotification.add(socket.get(), [&](auto& it) { heard.push_back(it.id); });
    // Frames are handled in order, so once the answer in the last line is here both notices have
    // been dealt with. The broken one leaves one line in the log.
    ask(R"({"notifications":5}
           {"notifications":{"notifications":[{"id":"n"}]}}
           {"cid":"1","rpc":{}})");
    EXPECT_EQ(heard, std::vector<std::string>{"n"});
    EXPECT_EQ(log.size(), 1u);
}

TEST_F(SocketTest, WhatIsNoMessageEndsTheConnection) {
    // The first is one character over the limit of 1000, the second is good JSON but for the added
    // byte, and the third sends nothing before its broken frame.
    const std::pair<const char*, std::string> samples[] = {
        {"too long", std::string(1001, ' ')}, {"garbled", R"({"cid":"1","rpc":{}})"}, {"cut", ""}};
    for (auto& [how, lines] : samples) {
        EXPECT_THROW(ask(lines, how), ConnectionFailure) << how;
        // The failure closed the connection, so the next round needs a new one.
        connect();
    }
    EXPECT_EQ(closed, 3);
}

TEST_F(SocketTest, ManyCallsAtOnceKeepTheirOrderAndTheirAnswers) {
    std::vector<Task<FunctionResult>> calls;
    // All the calls are made before the first result is awaited. Number and length of the payload
    // differ from call to call, so a mixed-up answer would show.
    for (int i = 1; i <= 300; ++i)
        calls.push_back(socket->CallFunction(
            "well", fmt::format(R"({{"cid":"{0}","rpc":{{"payload":"{0}{1}"}}}})", i, std::string(i, '.'))));
    for (int i = 1; i <= 300; ++i)
        EXPECT_EQ(resultOf(application, calls[std::size_t(i - 1)]).payload,
                  fmt::format("{}{}", i, std::string(i, '.')));
}

TEST_F(SocketTest, ACallEndsThirtySecondsAfterItWasSent) {
    // With no lines to send back, the peer stays silent.
    auto call = socket->CallFunction("well", "");
    application.step(29.9);
    EXPECT_FALSE(call.IsFinished());
    application.step(0.2);
    // 30.1 s have passed; a step without time gives the failure a chance to reach the call.
    application.step(0);
    EXPECT_THROW(resultOf(application, call), ConnectionFailure);
}

// ---- TLS ---------------------------------------------------------------------------------------------------------
TEST(Tls, OnlyAGoodCertificateForThisHostConnects) {
    const Identity authority("DNS:authority", 10, nullptr);
    constexpr auto here = "IP:127.0.0.1";
    // The last field says whether a connection may come about. Each of the bad ones differs from
    // the good one in a single respect: host, validity or issuer.
    const std::tuple<const char*, Identity, bool> samples[] = {
        {"right", {here, 10, &authority}, true},
        {"wrong host", {"DNS:else.where", 10, &authority}, false},
        {"expired", {here, -1, &authority}, false},
        {"self-signed", {here, 10, nullptr}, false}};
    for (auto& [name, identity, isGood] : samples) {
        SCOPED_TRACE(name);
        Peer peer([](auto& it) { it.answer("hail"); }, &identity);
        Application application;
        Entered entered(&application);
        // The test's own authority has to be made known before the first connection, or even the
        // right certificate would be refused.
        application.get<Network>().trust(authority.pem());
        auto client = Create<GameServerClient>(peer.endpoint, "key");
        auto socket = Create<GameServerSocket>(client);
        auto page = getPage(peer.endpoint.url());
        // Page and socket are both under way before either is awaited, so each certificate is
        // tried on both kinds of connection.
        auto connect = socket->Connect(sessionUntil(1));
        if (isGood) {
            EXPECT_EQ(resultOf(application, page).body, "hail");
            EXPECT_NO_THROW(resultOf(application, connect));
        } else {
            EXPECT_THROW(resultOf(application, page), ConnectionFailure);
            EXPECT_THROW(resultOf(application, connect), ConnectionFailure);
        }
    }
}

}
}
