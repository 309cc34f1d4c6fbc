/*
 * Plays matches between two clients over a running server and checks that what each client mirrors
 * from the messages stays equal to the other's, and in places to the server's own account. Side is
 * a client whose match services are stepped without a scene; MatchTest lets two of them find each
 * other and brings them to the start of play. From there playOn() has the side on turn send a
 * legal action and waits until both have heard of it, after which difference() compares their
 * states. The tests also cut lines, delay calls, resume, leave, surrender and send what gets
 * refused.
 */
#include "game/Core/Match/MatchSubsystem.h"
#include "tests/online/Clients.h"
#include "tools/simulation/Asking.h"

namespace tindlewick::online {
namespace {

using rules::MatchState;
using wire::MatchPhase, wire::RequestCode;

/// All that both sides and the server must agree on, a line each.
std::vector<std::string> facts(const MatchState& state) {
    std::vector<std::string> lines{fmt::format("{} {} {} {}", int(state.phase), int(state.currentPlayer),
                                               state.staminaPoints,
                                               toJson(state.player(wire::Player::A).pickingSlots))};
    for (auto* pawns : {&state.pawns, &state.ghosts})
        for (auto& pawn : *pawns)
            lines.push_back(fmt::format("{} {} {} {} {} {}", pawn->id.text(), pawn->coordinates.ToString(),
                                        pawn->hitpoints, pawn->range, pawn->inactive(), toJson(pawn->statusEffects)));
    for (auto& obstacle : state.obstacles)
        lines.push_back(fmt::format("{} {}", obstacle.id.text(), toJson(obstacle.behaviours)));
    for (auto& point : state.capturePoints) lines.push_back(toJson(point));
    // The order in which a side keeps its pawns must not count, and the comparison in difference()
    // needs sorted ranges.
    std::ranges::sort(lines);
    return lines;
}
std::string difference(const MatchState& a, const MatchState& b) {
    std::vector<std::string> different;
    // Keeps the lines that one side has and the other lacks. A pawn with 10 hitpoints here and 8
    // there gives two lines, and equal states give an empty text.
    std::ranges::set_symmetric_difference(facts(a), facts(b), std::back_inserter(different));
    return fmt::format("{}", fmt::join(different, "\n"));
}

/// A client without a scene: what it knows of its match is the mirror alone.
struct Side : Client {
    Side(server::RunningServer& server, const char* device) : Client(server, device) {
        Entered here(&application);
        single<commands::CommandsSubsystem>().Setup();
        _matches = &single<match::MatchSubsystem>();
        _matches->Setup();
        // Subsystems have to be advanced by passes of the application, so stepping a Side also
        // steps its match.
        application.addPass(Moment::Subsystems, [this] { matches().Update(); });
        application.addPass(Moment::LateUpdate, [this] { matches().LateUpdate(); });
        nakama().gameplay().OnMatchResume.add(_matches, [this](auto&) { ++resumes; });
        userId = signIn()->userId;
        run([&] { return profile().RefreshProfile(); });
    }
    std::string userId;
    // Counts the resume messages heard. Tests keep the number from before a cut and wait for a
    // higher one, so an earlier resume isn't mistaken for the new one.
    int resumes = 0;
    match::MatchSubsystem& matches() { return *_matches; }
    // Needs a running match, as it dereferences; where there may be none, ask matches().match()
    // instead.
    match::Match& match() { return *matches().match(); }
    MatchState known() {
        Entered here(&application);
        return match::ruledStateOf(match());
    }
    /// Until all that the server had to say before this has been heard.
    void hearAll() {
        Entered here(&application);
        // The request serves as a marker: once its answer is here, what the server sent earlier
        // has arrived too. The end of the match also ends the wait, and the few steps after it let
        // the messages take effect.
        auto answer = match().GetMatchInfo();
        stepUntil([&] { return answer.IsFinished() || match().ended(); });
        for (int i = 0; i < 5; ++i) application.step(0.01);
    }
    wire::MatchResumeResponse ask() {
        Entered here(&application);
        std::optional<wire::MatchResumeResponse> answer;
        auto listener = Create<Object>();
        nakama().gameplay().OnMatchResume.add(listener.get(), [&](const auto& all) { answer = all; });
        run([&] { return nakama().gameplay().Resume(match().id()); });
        // The state comes as a message of its own and not as the result of Resume(), so it is
        // awaited separately. The constructor's listener hears it too, so asking raises `resumes`
        // as well.
        stepUntil([&] { return answer.has_value(); });
        return *answer;
    }
    void act(const rules::LegalAction& action) {
        run([&] { return simulation::ask(match(), action); });
    }

private:
    match::MatchSubsystem* _matches = nullptr;
};

/// Two sides that have found each other, and are ready.
struct MatchTest : testing::Test {
    server::RunningServer server;
    Side ann{server, "device-of-ann"}, ben{server, "device-of-ben"};
    // One fixed seed for the choice of actions, the rules and the cutting of lines: a further draw
    // anywhere shifts all that follow.
    Random chance{3};

    void SetUp() override {
        for (auto* side : {&ann, &ben}) side->run([&] { return side->matches().StartSearch(); });
        // Both searches are under way before the server's clock moves on; waiting for the match
        // comes after that.
        ann.controls.control("advance", R"({"seconds":1})");
        for (auto* side : {&ann, &ben}) {
            side->stepUntil([&] { return side->matches().isPlaying(); });
            side->run([&] { return side->match().SignalReady(); });
        }
        // A loop of its own, so that both have signalled before either is waited for.
        for (auto* side : {&ann, &ben}) {
            side->stepUntil([&] { return !side->match().isInPreparationPhase(); });
            Entered here(&side->application);
            side->match().Start();
        }
    }
    // Judged by ann's mirror, so it is right once she has heard of the last action.
    Side& active() { return ann.match().isPlayerTurn() ? ann : ben; }
    /// One action, until both have heard of it.
    void playOn() {
        auto& side = active();
        side.act(choose(side.known()));
        side.hearAll();    // first, or the other one asks before the server knows of it
        (&side == &ann ? ben : ann).hearAll();
    }
    rules::LegalAction choose(const MatchState& state) {
        auto gameplay = active().config().gameplay();
        rules::Rules rules{gameplay, chance};
        auto actions = legalActions(rules, state);
        // The first attack or skill goes before anything else. Without one the action is drawn at
        // random, which needs at least one legal action.
        auto fights = std::ranges::find_if(actions, [](auto& action) {
            return action.code == RequestCode::AttackPawn || action.code == RequestCode::ExecSkill;
        });
        if (fights != actions.end()) return *fights;
        return actions[std::size_t(chance.range(0, int(actions.size())))];
    }
};

TEST_F(MatchTest, BothSidesAndTheServerAgreeToTheEnd) {
    int turns = 0;
    for (int i = 0; i < 3000 && !ann.match().ended(); ++i) {
        playOn();
        if (ann.match().ended()) break;
        ASSERT_EQ(difference(ann.known(), ben.known()), "") << i;
        // Goes on to ask the server when the turn number has changed: from 4 to 4 it continues,
        // from 4 to 5 it compares the mirror with the server's pawns.
        if (std::exchange(turns, ann.match().turns()) == turns) continue;
        auto all = ann.ask();
        // Compared as well because the loop below walks the server's pawns and wouldn't notice one
        // that the mirror has in excess.
        EXPECT_EQ(all.pawns.size(), ann.match().state().Pawns().size());
        for (auto& pawn : all.pawns) {
            auto mirrored = ann.match().state().GetPawn(pawn.id);
            ASSERT_TRUE(mirrored);
            EXPECT_EQ(mirrored->coordinates, pawn.coordinates);
            EXPECT_EQ(mirrored->attributes.hitpoints(), pawn.hitpoints);
            EXPECT_EQ(mirrored->attributes.range(), pawn.range);
            EXPECT_EQ(toJson(mirrored->statusEffects), toJson(pawn.statusEffects));
        }
    }
    for (auto* side : {&ann, &ben}) {
        side->stepUntil([&] { return side->match().ended(); });
        EXPECT_TRUE(side->match().result());
    }
    // Makes sure that the match was long enough for the comparisons to mean something.
    EXPECT_GT(turns, 10);
}

TEST_F(MatchTest, WhoeverComesBackGoesOnWhereTheServerIs) {
    while (!ann.match().isInPlayingPhase() || ann.match().turns() < 14) playOn();
    auto id = ann.match().id();

    // A connection that breaks …
    ann.controls.control("disconnect", fmt::format(R"({{"user":"{}"}})", ann.userId));
    // If it is ben's turn, he acts while ann's line is cut, so she has something to catch up on.
    if (ben.match().isPlayerTurn()) ben.act(choose(ben.known()));
    ben.hearAll();
    ann.stepUntil([&] { return ann.match().resumed(); });
    EXPECT_EQ(difference(ann.known(), ben.known()), "");
    EXPECT_EQ(ann.match().id(), id);
    // Agreeing once isn't enough; the resumed side must also be able to play on.
    for (int i = 0; i < 5; ++i) playOn();
    EXPECT_EQ(difference(ann.known(), ben.known()), "");

    // … and a game that is started again. The match goes on while it asks who the opponent is.
    while (!ben.match().isPlayerTurn()) playOn();
    // Signs in with ann's device and so as the same user, which is why the running match it finds
    // is hers.
    Side again(server, "device-of-ann");
    EXPECT_EQ(again.run([&] { return again.matches().GetRunningMatch(); }), id);
    // Holds the resuming open halfway. The test waits until the server has been asked for the
    // profile, lets ben act in that gap, and then moves the clock on by the delay's one second.
    // His action must be in the resumed mirror all the same.
    again.controls.control("fault", R"({"function":"GetProfile","kind":"delay","seconds":1})");
    again.controls.control("calls");
    Entered here(&again.application);
    auto resuming = again.matches().ResumeOnlineMatch(id, false);
    again.stepUntil([&] { return again.controls.control("calls").find("GetProfile") != std::string::npos; });
    ben.act(choose(ben.known()));
    ben.hearAll();
    again.controls.control("advance", R"({"seconds":1})");
    again.stepUntil([&] { return resuming.IsFinished(); });
    EXPECT_EQ(difference(again.known(), ben.known()), "");
    EXPECT_EQ(again.match().profiles().opponent.userId, ben.userId);
}

// The server notices late that a line was cut, and tells so to who has come back on another one.
TEST_F(MatchTest, LateNewsOfALostLineEndNothingInAnyPhase) {
    Entered here(&ann.application);
    std::vector<net::MatchPresenceEvent> heard;
    ann.nakama().OnMatchPresence.add(&ann.matches(), [&](auto& event) { heard.push_back(event); });
    auto hasLeft = [&] { return std::ranges::any_of(heard, [](auto& event) { return !event.leaves.empty(); }); };
    const auto id = ann.match().id();
    // In the order in which a match goes through them, as playing on can't lead back to an earlier
    // phase.
    for (auto phase : {MatchPhase::Picking, MatchPhase::Placing, MatchPhase::Playing}) {
        SCOPED_TRACE(int(phase));
        while (ann.match().phase() != phase) playOn();
        // Otherwise the leave heard in the phase before would satisfy hasLeft() at once.
        heard.clear();
        const int before = ann.resumes;
        ann.controls.control("disconnect", fmt::format(R"({{"user":"{}"}})", ann.userId));
        ann.stepUntil([&] { return ann.resumes > before && !ann.match().paused(); });
        // Moves the server's clock on after ann is back, so that the news of her old line arrives
        // while the new one is in use.
        ann.controls.control("advance", R"({"seconds":21})");
        ann.stepUntil(hasLeft);
        for (int i = 0; i < 5; ++i) ann.application.step(0.01);
        ASSERT_TRUE(ann.matches().match());
        EXPECT_EQ(ann.match().id(), id);
        playOn();
        EXPECT_EQ(difference(ann.known(), ben.known()), "");
    }

    // Who is led out of it himself has no match any more.
    ann.run([&] { return ann.nakama().match().Leave(id); });
    ann.stepUntil([&] { return !ann.matches().match(); });
}

TEST_F(MatchTest, OneThatDoesntSayWhoseSideThisIsIsLeft) {
    Entered here(&ann.application);
    const auto id = ann.match().id();
    auto& channel = ann.nakama().gameplay();
    auto resuming = ann.matches().ResumeOnlineMatch(id, true);
    ann.stepUntil([&] {
        // Raised again at every check, so the empty answer is there whenever the resuming begins
        // to listen for it.
        channel.OnMatchResume(wire::MatchResumeResponse{});
        return resuming.IsFinished();
    });
    EXPECT_THROW(server::resultOf(resuming), std::runtime_error);
    EXPECT_TRUE(ann.run([&] { return ann.matches().IsLost(id); }));

    // A start that names no side must not make a match either.
    channel.OnMatchStart(wire::MatchStartResponse{});
    EXPECT_FALSE(ann.matches().match());
}

TEST_F(MatchTest, AnOpponentWhoDeletedHisAccountKeepsNobodyWaiting) {
    // No client here signs in under this id, yet the call has to come back with a profile that
    // carries it instead of failing.
    EXPECT_EQ(ann.run([&] { return ann.matches().GetProfile("gone"); }).userId, "gone");
}

// Whoever isn't on turn hears of it when it is over, and lines break between a request and its answer.
TEST_F(MatchTest, LateMessagesAndCutLinesLeadToTheSameEnd) {
    auto cut = [&](Side& side) {
        // Taken before the cut, since the wait is for one more resume than that. A match that has
        // ended meanwhile needs none.
        int before = side.resumes;
        ann.controls.control("disconnect", fmt::format(R"({{"user":"{}"}})", side.userId));
        side.stepUntil([&] { return side.resumes > before || side.match().ended(); });
    };
    auto isOver = [&] { return ann.match().ended() || ben.match().ended(); };
    for (int i = 0; i < 4000 && !isOver(); ++i) {
        auto &side = active(), &other = &side == &ann ? ben : ann;
        side.act(choose(side.known()));
        // Strikes between the request and its answer: 0 cuts the other side's line, 1 the acting
        // side's, and anything higher cuts nothing.
        if (int luck = chance.range(0, 50); luck < 2) cut(luck ? side : other);
        side.hearAll();
        // While the same side stays on turn the other isn't brought up to date, so the two are
        // compared after the turn has passed.
        if (isOver() || side.match().isPlayerTurn()) continue;
        other.hearAll();
        if (!isOver()) ASSERT_EQ(difference(ann.known(), ben.known()), "") << i;
    }
    // Proves that lines were really cut on the way, as the draws might have spared them.
    EXPECT_GT(ann.resumes + ben.resumes, 3);

    auto id = ann.match().id();
    // The server's verdict, fetched apart from the match messages, is the measure for both sides'
    // results.
    auto judged = ann.run([&] { return ann.nakama().rpc().GetMatchResult(id); });
    ASSERT_TRUE(judged);
    for (auto* side : {&ann, &ben}) {
        side->stepUntil([&] { return side->match().ended(); });
        EXPECT_EQ(side->match().result()->winningPlayer, judged->winningPlayer);
        EXPECT_EQ(side->match().result()->reason, judged->reason);
    }
}

TEST_F(MatchTest, WhatIsRefusedIsFetchedAnewAndWhatMakesNoSenseIsNotSent) {
    auto& other = ann.match().isPlayerTurn() ? ben : ann;
    // Picking when it isn't one's turn is held back by the client, so nothing is refused and no
    // resume follows.
    other.run([&] { return other.match().Pick({other.known().player(other.match().player()).armory->front().id}); });
    other.hearAll();
    EXPECT_FALSE(other.match().resumed());

    // Ending a turn that isn't one's own does reach the server. The refusal makes the client fetch
    // the state anew, which shows as resumed().
    other.run([&] { return other.match().EndTurn(); });
    other.stepUntil([&] { return other.match().resumed(); });
    EXPECT_EQ(difference(ann.known(), ben.known()), "");
}

TEST_F(MatchTest, ASurrenderEndsItForBoth) {
    ann.run([&] { return ann.match().Surrender(); });
    for (auto* side : {&ann, &ben}) {
        side->stepUntil([&] { return side->match().ended(); });
        // Ann gave up, so both mirrors must name ben's side as the winner.
        EXPECT_EQ(side->match().result()->winningPlayer, ben.match().player());
    }
}

}
}
