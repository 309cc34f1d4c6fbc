/*
 * Lets players meet on a running server through real connections: they search, are matched, join,
 * chat, give up and come back. Each player hears of events only while it runs or steps, so the
 * tests add a listener first, then cause the event, and then step until it has arrived. The
 * server's time is moved by control commands, so waits of seconds or minutes take none. The last
 * test starts a second server on the file of the first.
 */
#include "tests/server/Players.h"

namespace tindlewick::server {
namespace {

TEST(Meeting, TwoPlayersFindEachOtherPlayAndChat) {
    RunningServer server;
    Player ann(server, "device-of-ann"), ben(server, "device-of-ben");
    Player* players[] = {&ann, &ben};
    net::MatchmakerMatched matched[2];
    for (int i = 0; i < 2; ++i) {
        auto& player = *players[i];
        player.connect();
        // Added before the search starts, so that the match can't be missed. The index is captured
        // by value because the loop changes it.
        player.socket->OnMatchmakerMatched.add(player.socket.get(), [&, i](auto& it) { matched[i] = it; });
        player.run([&] { return player.socket->AddMatchmaker("*", 2, 2, {{"mode", "ranked"}}, {{"broadening", 0}}); });
    }
    ann.control("advance", R"({"seconds":1})");
    // Each player steps for itself, so both have to wait for their own message.
    for (int i = 0; i < 2; ++i) players[i]->stepUntil([&] { return !matched[i].matchId.empty(); });
    auto match = matched[0].matchId;
    EXPECT_EQ(matched[1].matchId, match);
    EXPECT_EQ(matched[0].self.presence.userId, ann.id());
    EXPECT_EQ(matched[0].users.size(), 2u);
    EXPECT_EQ(ann.call("GetRunningMatch").data, match);

    std::vector<std::string> heard;
    // Sender and content in one text, so that one comparison checks both.
    ben.socket->OnChannelMessage.add(ben.socket.get(), [&](auto& it) { heard.push_back(it.senderId + it.content); });
    net::Channel channel;
    for (auto* player : players) {
        EXPECT_TRUE(player->run([&] { return player->socket->JoinMatch(match); }).authoritative);
        // Ben joins last, so what remains here is the channel as he sees it. Its id serves for Ann
        // as well.
        channel = player->run([&] { return player->socket->JoinChat(match, net::ChannelType::Room, false, false); });
    }
    EXPECT_EQ(channel.presences.size(), 1u);
    // A letter outside ASCII, to see that it comes through unchanged.
    auto ack = ann.run([&] { return ann.socket->WriteChatMessage(channel.id, R"({"Emote":"ö"})"); });
    ben.stepUntil([&] { return heard.size() == 1; });
    EXPECT_EQ(heard[0], ann.id() + R"({"Emote":"ö"})");
    EXPECT_THROW(ben.run([&] { return ben.socket->RemoveChatMessage(channel.id, ack.messageId); }), net::ApiFailure)
        << "only its author may";
    EXPECT_NO_THROW(ann.run([&] { return ann.socket->RemoveChatMessage(channel.id, ack.messageId); }));

    // Ben gives up: both are told the same end, and it is booked.
    std::vector<std::string> results;
    ann.socket->OnMatchState.add(ann.socket.get(), [&](auto& it) { results.push_back(it.data.data); });
    ben.run([&] { return ben.socket->SendMatchState(match, 5, "{}"); });
    ann.stepUntil([&] { return results.size() == 1; });
    EXPECT_EQ(fromJson<wire::MatchResultResponse>(results[0]).winningPlayer, wire::Player::A);
    // The result asked for later is the very text that was sent at the end of the match.
    EXPECT_EQ(ben.call("GetMatchResult", fmt::format(R"({{"matchId":"{}"}})", match)).data, results[0]);
    EXPECT_EQ(ben.call("GetRunningMatch").data, "");
    EXPECT_EQ(ann.get<wire::GetProfileResponse>("GetProfile").rankingStars, 1);

    // He waits a while for his next one; she doesn't.
    auto search = [](Player& player) {
        return player.run([&] { return player.socket->AddMatchmaker("*", 2, 2, {{"mode", "ranked"}}, {}); });
    };
    EXPECT_EQ(ben.get<wire::GetProfileResponse>("GetProfile").surrenderCooldownType,
              wire::SurrenderCooldownType::Surrender);
    // Giving up has cost Ben his next search for now, while Ann's goes through at once.
    EXPECT_THROW(search(ben), net::ApiFailure);
    search(ann);
    // After 180 seconds his wait is over, and the same search is accepted.
    ann.control("advance", R"({"seconds":180})");
    EXPECT_EQ(ben.get<wire::GetProfileResponse>("GetProfile").surrenderCooldown, 0);
    search(ben);
}

TEST(Meeting, WhoFindsNobodyGetsARivalAfterTenSeconds) {
    RunningServer server;
    Player ann(server);
    ann.connect();
    net::MatchmakerMatched matched;
    ann.socket->OnMatchmakerMatched.add(ann.socket.get(), [&](auto& it) { matched = it; });
    auto search = [&](const char* mode) {
        return ann.run([&] { return ann.socket->AddMatchmaker("*", 2, 2, {{"mode", mode}}, {}); }).ticket;
    };
    auto first = search("ranked");
    ann.control("advance", R"({"seconds":8})");
    // Eight seconds are not enough, so nobody is found yet.
    EXPECT_EQ(ann.call("GetRunningMatch").data, "");
    ann.run([&] { return ann.socket->RemoveMatchmaker(first); });    // the search is widened, and goes on
    search("ranked");
    // 8 + 3 = 11 seconds in all, but only 3 since the second search. The rival comes only if the
    // wait is counted on from the first.
    ann.control("advance", R"({"seconds":3})");
    ann.stepUntil([&] { return !matched.matchId.empty(); });
    // The rival is listed like any other player.
    EXPECT_EQ(matched.users.size(), 2u);
}

TEST(Meeting, ARevengeComesAtOnceAndCostsNothingTheFirstTime) {
    RunningServer server;
    Player ann(server);
    ann.connect();
    net::MatchmakerMatched matched;
    ann.socket->OnMatchmakerMatched.add(ann.socket.get(), [&](auto& it) { matched = it; });
    auto search = [&] { ann.run([&] { return ann.socket->AddMatchmaker("*", 2, 2, {{"mode", "ranked"}}, {}); }); };
    // Without its braces, so that it can be put into longer requests. In the formats below, {{ and
    // }} stand for single braces.
    const auto user = fmt::format(R"("user":"{}")", ann.id());
    // With no stamina left an ordinary search is refused, so one that is accepted later must have
    // been free.
    ann.control("energy", fmt::format(R"({{{},"kind":"Stamina","amount":0}})", user));
    EXPECT_THROW(search(), net::ApiFailure) << "too tired";
    EXPECT_FALSE(ann.get<wire::GetProfileResponse>("GetProfile").revenge);
    ann.control("beaten", fmt::format("{{{}}}", user));
    const auto revenge = ann.get<wire::GetProfileResponse>("GetProfile").revenge;
    ASSERT_TRUE(revenge && revenge->isFree);
    search();
    // One second is enough, where a search without a revenge would wait ten for a rival.
    ann.control("advance", R"({"seconds":1})");
    ann.stepUntil([&] { return !matched.matchId.empty(); });
    EXPECT_TRUE(std::ranges::any_of(matched.users, [&](auto& one) { return one.presence.username == revenge->rival; }));
    // Once the free revenge is lost there is still one to be had, but it costs stamina, and she
    // has none.
    ann.control("lose", fmt::format("{{{}}}", user));
    EXPECT_FALSE(ann.get<wire::GetProfileResponse>("GetProfile").revenge->isFree);
    EXPECT_THROW(search(), net::ApiFailure);
}

// The game's own buttons ask for all of this; others needn't.
TEST(Meeting, WhoCantPlayFindsNoMatchAndNobodyFindsTwo) {
    RunningServer server;
    Player ann(server);
    ann.connect();
    int matches = 0, refused = 0;
    ann.socket->OnMatchmakerMatched.add(ann.socket.get(), [&](auto&) { ++matches; });
    auto search = [&](const char* mode) {
        try {
            ann.run([&] { return ann.socket->AddMatchmaker("*", 2, 2, {{"mode", mode}}, {}); });
            return true;
        } catch (const net::ApiFailure&) { return false; }
    };
    // Read before it is taken away, so that it can be put back afterwards.
    auto army = ann.get<wire::ReadAllPawnsResponse>("ReadAllPawns", R"({"armoryType":"Ranked"})").pawns;
    auto save = [&](std::vector<wire::ArmoryPawn> pawns) {
        ann.call("SavePawns", toJson(wire::SaveArmoryPawnsRequest{std::move(pawns)}));
    };
    save({});
    // If the first search is refused the second is tried too, so both modes must refuse an empty
    // army.
    EXPECT_FALSE(search("ranked") || search("training"));
    save(army);
    for (int i = 0; i < 12; ++i) refused += !search("training");
    // More than half of the twelve must be refused, since she is already searching.
    EXPECT_GT(refused, 6);
    ann.control("advance", R"({"seconds":30})");
    ann.stepUntil([&] { return matches > 0; });
    // One more question and answer, so that news of a second match would have time to arrive
    // before they are counted.
    ann.call("Now");
    EXPECT_EQ(matches, 1);
}

// The game must not take the news for the connection that it has now.
TEST(Meeting, WhoIsBackHearsLateThatHisOldConnectionHasLeft) {
    RunningServer server;
    // The second player never connects a socket; it only gives the server its commands.
    Player ann(server), controls(server);
    // Connects anew and goes back into the running match. The session id it returns tells one
    // connection from the next.
    auto join = [&] {
        ann.connect();
        return ann.run([&] { return ann.socket->JoinMatch(ann.call("GetRunningMatch").data); }).self.sessionId;
    };
    ann.connect();
    ann.run([&] { return ann.socket->AddMatchmaker("*", 2, 2, {{"mode", "training"}}, {}); });
    controls.control("advance", R"({"seconds":1})");
    const auto lost = join();
    bool isClosed = false;
    ann.socket->OnClosed.add(ann.socket.get(), [&] { isClosed = true; });
    controls.control("disconnect", fmt::format(R"({{"user":"{}"}})", ann.id()));
    ann.stepUntil([&] { return isClosed; });
    // A new connection has a new session, or the news of the old one couldn't be told apart from
    // it.
    EXPECT_NE(join(), lost);
    std::vector<std::string> left;
    ann.socket->OnMatchPresence.add(ann.socket.get(), [&](auto& event) {
        for (auto& one : event.leaves) left.push_back(one.sessionId);
    });
    // After 15 seconds nothing may have been said yet, and after 15 + 10 = 25 it must have been.
    controls.control("advance", R"({"seconds":15})");
    ann.call("Now");
    EXPECT_TRUE(left.empty());
    controls.control("advance", R"({"seconds":10})");
    ann.stepUntil([&] { return !left.empty(); });
    // Only the lost session is reported, and only once.
    EXPECT_EQ(left, std::vector{lost});
}

TEST(Meeting, AMatchGoesOnWhenTheServerWasStartedAgain) {
    auto file = std::filesystem::temp_directory_path() / fmt::format("world-{}.data", Guid::random().text());
    // Joins the match, sends one request and waits for the answer with the given code; other
    // messages are passed over. It listens before it joins, so the answer can't come too early.
    auto join = [](Player& ann, const std::string& match, wire::RequestCode code, wire::ResponseCode answer) {
        std::string payload;
        ann.socket->OnMatchState.add(ann.socket.get(), [&, answer](auto& it) {
            if (it.opCode == int(answer)) payload = it.data.data;
        });
        ann.run([&] { return ann.socket->JoinMatch(match); });
        ann.run([&] { return ann.socket->SendMatchState(match, int(code), "{}"); });
        ann.stepUntil([&] { return !payload.empty(); });
        return payload;
    };
    std::string match;
    std::optional<wire::TurnChangedResponse> turn;
    {
        RunningServer server(file);
        Player ann(server);
        ann.connect();
        ann.run([&] { return ann.socket->AddMatchmaker("*", 2, 2, {{"mode", "training"}}, {}); });
        ann.control("advance", R"({"seconds":1})");
        match = ann.call("GetRunningMatch").data;
        turn = fromJson<wire::TurnChangedResponse>(
            join(ann, match, wire::RequestCode::SignalReady, wire::ResponseCode::TurnChanged));
    }
    {
        RunningServer server(file);
        Player ann(server);
        ann.connect();
        EXPECT_EQ(ann.call("GetRunningMatch").data, match);
        // Asks for the whole state this time, and compares it with the turn that was told before
        // the stop.
        auto all = fromJson<wire::MatchResumeResponse>(
            join(ann, match, wire::RequestCode::Resume, wire::ResponseCode::MatchResume));
        EXPECT_EQ(all.phase, turn->phase);
        EXPECT_EQ(all.activePlayer, turn->player);
        EXPECT_EQ(std::ranges::count(all.armoryA, true, &wire::GameplayPawn::isCore), 8);
    }
    std::filesystem::remove(file);
}

}
}
