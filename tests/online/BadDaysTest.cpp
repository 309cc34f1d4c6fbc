/*
 * Breaks connections, windows, servers and loaded things while matches run, and checks that the
 * player still reaches the hub with a valid session. BadDays draws its mishaps at random and can
 * close and reopen both the seat and the server. AnHour keeps one seat for a little over an hour
 * of game time and only cuts its line, at moments chosen by each test. The loops step the game,
 * look at the match afresh, perhaps strike, and let the player act once things have been quiet for
 * a few steps.
 */
#include "tests/online/Table.h"

namespace tindlewick::online {
namespace {

/// A match against the computer in which something goes wrong again and again, at any moment from the search to the
/// result. The player tries whatever didn't work once more.
struct BadDays : testing::Test, testing::WithParamInterface<int> {
    // A folder of its own for each test. The server's data lies in it, so a server that is started
    // again finds the world it left.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    server::GameServerSettings settings = Table::settings(std::uint64_t(GetParam()));
    std::optional<server::RunningServer> server;
    // Optional, so that the window can be closed and opened again in the midst of a match.
    std::optional<Seat> ann;
    Random chance{std::uint64_t(GetParam())};
    std::vector<std::string> diary;
    std::string user;

    BadDays() {
        settings.world.dataFile = folder / "world.data";
        settings.controlKey = "the control key of this test";
        server.emplace(settings);
        // The port that the first server got is kept, so that one started later from the same
        // settings can be reached where the game looks for it.
        settings.port = (*server)->port();
    }
    ~BadDays() override {
        ann.reset();
        std::filesystem::remove_all(folder);
    }

    void sit() {
        // The device stays the same, so it is the same user who returns. The growing diary shifts
        // the seed, so a reopened window doesn't repeat the chances of the one before.
        ann.emplace(*server, "device-of-ann", std::uint64_t(GetParam()) + diary.size());
        ann->hands.isPatient = ann->game.isTimePassing = true;
        user = ann->game.single<profile::ProfileSubsystem>().profile().userId;
        Entered here(&ann->game.application);
        auto entering = login::EnterGame();
        // Waits for the entering to finish and not for the hub, since a match that is still
        // running may be where the player returns to.
        ann->game.stepUntil([&] { return entering.IsFinished(); }, 0.02);
    }
    std::string who(double seconds = 0) { return fmt::format(R"({{"user":"{}","seconds":{}}})", user, seconds); }

    /// One thing goes wrong.
    void strike() {
        const struct {
            const char* name;
            std::function<void()> happen;
        } mishaps[] = {{"the connection breaks", [&] { ann->game.control("disconnect", who()); }},
                       {"the connection stays away", [&] { cutOff(chance.range(1.f, 20.f)); }},
                       {"the window is closed", [&] { ann.reset(), sit(); }},
                       {"the server ends",
                        [&] {
                            // The seat stays open and runs on for a second without a server. The
                            // next one starts from the same settings, with the same port and data
                            // file.
                            server.reset();
                            wait(1);
                            server.emplace(settings);
                        }},
                       {"a session isn't renewed at once",
                        [&] {
                            // The fault is set before the line is cut, so that it already waits
                            // when the game wants to renew its session on the way back.
                            ann->game.control("fault",
                                              R"({"function":"/v2/account/session","kind":"drop-before","times":2})");
                            ann->game.control("disconnect", who());
                        }},
                       {"messages come late", [&] { ann->game.control("late", who(chance.range(0.f, 3.f))); }},
                       {"messages come in time", [&] { ann->game.control("late", who()); }},
                       {"an effect is missing", [&] { lose("Effects/"); }},
                       {"a sound is missing", [&] { lose("Sounds/"); }},
                       {"a model is missing", [&] { lose("Models/"); }},
                       // Nobody waits so long: these end the match.
                       {"the connection stays away for long", [&] { cutOff(300); }},
                       {"the window stays closed for long", [&] {
                            ann.reset();
                            // Ann's own connection is gone with her window, so another player has
                            // to move the server's clock.
                            server::Player(*server, "control-device").control("advance", R"({"seconds":300})");
                            sit();
                        }}};
        // Until eight things have gone wrong, the draw leaves out the last two of the twelve,
        // indices 10 and 11. Otherwise a match could be ended before much has been tried in it.
        const int last = diary.size() < 8 ? 2 : 0;
        auto& mishap = mishaps[chance.range(0, int(std::size(mishaps)) - last)];
        // Written before the mishap, which may close the very window whose state is noted here.
        diary.push_back(fmt::format("{} in state {}", mishap.name, int(ann->game.flow->ActiveStateId())));
        if (std::getenv("SEEDS")) fmt::print("{}\n", diary.back());
        mishap.happen();
    }
    /// The game goes on; the server's time stands.
    void wait(double seconds) {
        // Steps the application alone, in twentieths of a second: wait(1) makes about twenty
        // steps.
        for (; seconds > 0; seconds -= 0.05) ann->game.application.step(0.05);
    }
    void cutOff(double seconds) {
        // Reconnecting is blocked before the line is cut, so that the first attempt to return
        // already fails. The block is lifted last, after the server's clock has moved.
        ann->game.control("fault", R"({"function":"/ws","kind":"drop-before","times":-1})");
        ann->game.control("disconnect", who());
        // The game itself waits twenty seconds at most, while the server is advanced by the full
        // time: of 300 seconds the player sees 20 and the server counts 300.
        wait(std::min(seconds, 20.));
        ann->game.control("advance", fmt::format(R"({{"seconds":{}}})", seconds));
        ann->game.control("mend");
    }
    void lose(std::string_view folder) {
        Entered here(&ann->game.application);
        std::vector<std::string> loaded;
        // Picks among the things that are loaded, since forgetting another would change nothing.
        // If none is loaded, the mishap passes without effect.
        for (auto& path : library().paths(std::string(folder)))
            if (library().has(path)) loaded.push_back(path);
        if (!loaded.empty()) library().forget(loaded[std::size_t(chance.range(0, int(loaded.size())))]);
    }
};

// Runs at most 30000 steps of 0.05 seconds, which is 25 minutes of play, and ends early once the
// player is back in the hub after a match.
TEST_P(BadDays, CostNeitherTheMatchNorTheWayBack) {
    sit();
    int untilNext = chance.range(1, 300), turn = 0, compared = 0, quiet = 0;
    auto state = GameplayStateId::None;
    bool hasPlayed = false;
    for (int i = 0; i < 30000; ++i) {
        const bool isTurningPoint = std::exchange(state, ann->game.flow->ActiveStateId()) != state;
        // One change of state in three brings the next mishap within nine steps, because moments
        // of transition would seldom be hit by chance alone.
        if (isTurningPoint && chance.range(0, 3) == 0) untilNext = chance.range(1, 10);
        // Thirty mishaps are enough for the way through the match, but at the result they go on,
        // so that leaving it is tried under them too.
        if (--untilNext <= 0 && (diary.size() < 30 || state == GameplayStateId::End)) {
            strike();
            untilNext = chance.range(1, 300);
        }
        // Taken only after the strike, which may have replaced the seat. A reference from before
        // would point to a game that no longer exists.
        auto& game = ann->game;
        game.step(0.05);
        auto* match = game.matches->match();
        hasPlayed |= match && match->started();
        if (ann->isInHub()) {
            // Being in the hub counts as the way back only after a match has started. Before that,
            // the search is begun again whenever none is running.
            if (hasPlayed) break;
            if (!game.matches->isSearching()) ann->hands.pressIfThere("SearchButton");
        }
        if (!match || !match->started()) continue;
        if (match->ended()) {
            ann->hands.leaveResult();
            continue;
        }
        const bool isNew = std::exchange(turn, match->turns()) != turn;
        quiet = isNew || game.commands->IsExecuting() || match->paused() ? 0 : quiet + 1;
        if (quiet < 3) continue;
        // Compares once in each turn. The turn is marked before the attempt, so one that fails for
        // lack of a connection isn't repeated.
        if (match->isInPlayingPhase() && ann->isOnTurn() && std::exchange(compared, turn) != turn) try {
                ann->compare();
            } catch (const std::runtime_error&) {}    // the connection has just gone: nobody can be asked
        if (HasFailure()) break;
        ann->hands.play();
    }
    EXPECT_TRUE(ann->isInHub()) << fmt::format("{}\nstate {}\n{}\nwaiting:\n{}", fmt::join(diary, "\n"),
                                               int(ann->game.flow->ActiveStateId()), toJson(ann->hands.deeds),
                                               fmt::join(ann->game.application.waitingFlows(), "\n"));
}
INSTANTIATE_TEST_SUITE_P(Play, BadDays, seeds(1, 1));

/// Somebody in the hub, for whom time passes from now on.
struct AnHour : testing::Test {
    explicit AnHour(std::uint64_t seed = 1)
        : server(Table::settings(seed)), ann(server, "device-of-ann", seed), game(ann.game) {
        game.run([] { return login::EnterGame(); });
        game.stepUntil([this] { return ann.isInHub(); }, 0.02);
        _user = game.single<profile::ProfileSubsystem>().profile().userId;
        ann.hands.isPatient = game.isTimePassing = true;
        // What was said while entering doesn't count: the tests judge only complaints from here
        // on.
        game.complaints.clear();
    }
    void loseLine() { game.control("disconnect", fmt::format(R"({{"user":"{}"}})", _user)); }

    // The seat is made with the server and game refers into the seat, so this order must stay. In
    // reverse it also closes the seat before the server.
    server::RunningServer server;
    Seat ann;
    Game& game;

private:
    std::string _user;
};

// Lets 3700 seconds pass, a little more than an hour, with a lost line after every 1 to 199 of
// them.
TEST_F(AnHour, InTheHubWithLostLinesCostsNobodyHisSession) {
    int begun = 0;
    auto listener = Create<Object>();
    // Added after the first connection stands, so begun counts only those that replace a lost one.
    game.communication->nakama().OnConnect.add(listener.get(), [&begun] { ++begun; });
    Random chance(1);
    int lost = 0;
    for (int second = 0, next = 0; second < 3700; ++second) {
        game.step(1);
        if (second < next) continue;
        next = second + chance.range(1, 200);
        ++lost;
        loseLine();
        // Expects one new connection for each lost one before the next loss. The time spent
        // waiting here isn't counted in second.
        game.stepUntil([&] { return begun == lost; }, 0.02);
    }
    game.stepUntil([&] { return ann.isInHub(); }, 0.02);
    EXPECT_TRUE(game.communication->nakama().isSignedIn());
    // Lost lines may be complained about, but nothing else may. No complaint at all passes too.
    EXPECT_THAT(game.complaints, testing::Each(testing::HasSubstr("Connection error")));
}

TEST_F(AnHour, OfMatchesWithLinesLostInEachStateOfTheTokenCostsNeitherMatchNorSession) {
    // After the last connection: new, about to end, just over and long over. Each lasts a minute.
    constexpr double ages[] = {5, 50, 58, 61, 150};
    int lost = 0, quiet = 0, idle = 0, turn = 0;
    std::set<std::string> matches;
    double left = ages[0];
    for (double second = 0, step = 1; second < 3700 && !HasFailure(); second += step) {
        game.step(step);
        auto* match = game.matches->match();
        const bool isPlaying = match && match->started() && !match->ended();
        // The time runs down only while a match is played, so no loss is spent on the hub or a
        // result.
        if (isPlaying && (left -= step) <= 0) {
            // Counts first and then takes the next age: the first loss comes after 5 seconds, the
            // second 50 later, and after the fifth the row begins again with 5.
            left = ages[++lost % std::size(ages)];
            loseLine();
            quiet = 0;
        }
        // A match that was just found is still being entered.
        idle = ann.isInHub() && !match && !game.matches->isSearching() ? idle + 1 : 0;
        if (idle > 5) ann.hands.pressOneOf({"PlayOn", "Take", "Leave", "SearchButton"});
        else if (match && match->ended()) ann.hands.leaveResult();
        match = game.matches->match();    // that may have left it
        const bool isNew = match && std::exchange(turn, match->turns()) != turn;
        quiet = isNew || !isPlaying || game.commands->IsExecuting() || match->paused() ? 0 : quiet + 1;
        if (isPlaying) matches.insert(match->id());
        if (quiet > 2 && ann.hands.play()) quiet = 0;
        // Long steps save time when nothing happens, but they never pass the moment of the next
        // loss: with 2 seconds left the step is 2 and not 3.
        step = !isPlaying ? 1 : quiet > 6 ? std::min(left, 3.) : 0.25;    // nothing may seem late that is not
    }
    // Ten losses mean that each of the five ages has come up twice.
    EXPECT_GE(lost, 2 * int(std::size(ages)));
    EXPECT_GT(matches.size(), 1u) << "one came to its end";
    EXPECT_TRUE(game.communication->nakama().isSignedIn());
    EXPECT_THAT(game.complaints, testing::Each(testing::Not(testing::HasSubstr("token invalid"))));
}

/// The line changes once in every phase of every match, a moment after it began or in its midst. Each match is played
/// to its end, and the way back to the hub is open.
struct AnHourOfMatches : testing::WithParamInterface<int>, AnHour {
    AnHourOfMatches() : AnHour(std::uint64_t(GetParam())) {}
};
TEST_P(AnHourOfMatches, InWhichTheLineChangesInEachPhaseCostsNone) {
    // Gathers the texts on the screen for the failure message. It runs only when that expectation
    // fails.
    auto screen = [&] {
        Entered here(&game.application);
        std::string all;
        for (auto& scene : game.application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                for (auto* text : root->findAllBelow<Text>(false)) all += text->text() + " | ";
        return all;
    };
    enum Phase { None, Searching, Found, Picking, Placing, Battle, Result };
    auto phaseOf = [&](const match::Match* match) {
        if (!match) return game.matches->isSearching() ? Searching : None;
        // The order decides: an ended match is a result whatever else it says, one not yet started
        // is merely found, and what fits no earlier case is battle.
        return match->ended()              ? Result
               : !match->started()         ? Found
               : match->isInPickingPhase() ? Picking
               : match->isInPlacingPhase() ? Placing
                                           : Battle;
    };
    Random chance{std::uint64_t(GetParam())};
    std::map<Phase, int> lost;
    std::set<std::string> ended;
    Phase phase = None;
    // A billion seconds stands for no loss being due. The hour takes so little from it that the
    // check against 1e8 below still tells the two apart.
    double untilLost = 1e9, inHub = 0;
    int quiet = 0, turn = 0;
    for (double second = 0, step = 1; second < 3700 && !HasFailure(); second += step) {
        game.step(step);
        auto* match = game.matches->match();
        // A new phase draws its own moment: half of them within 1.5 seconds of the beginning, the
        // others from 2 seconds on, up to 60 in battle and up to 8 elsewhere. A draw not yet used
        // is replaced.
        if (const auto now = phaseOf(match); std::exchange(phase, now) != now && now != None)
            untilLost = chance.range(0, 2) ? chance.range(0.f, 1.5f) : chance.range(2.f, now == Battle ? 60.f : 8.f);
        if ((untilLost -= step) <= 0) {
            untilLost = 1e9;
            ++lost[phase];
            loseLine();
            quiet = 0;
        }
        inHub = ann.isInHub() && phase == None ? inHub + step : 0;
        // Catches a hub from which no new match begins, such as one blocked by a popup, long
        // before the hour is over.
        EXPECT_LT(inHub, 60) << "no match can be searched for; the screen says: " << screen();
        if (inHub > 2) ann.hands.pressOneOf({"PlayOn", "Take", "Leave", "SearchButton"});
        if (phase == Result) {
            ended.insert(match->id());
            // The result is left only after its own loss has happened, or this phase would often
            // end without one.
            if (untilLost > 1e8) ann.hands.leaveResult();
        }
        match = game.matches->match();    // that may have left it
        const bool isPlaying = match && match->started() && !match->ended();
        const bool isNew = match && std::exchange(turn, match->turns()) != turn;
        quiet = isNew || !isPlaying || game.commands->IsExecuting() || match->paused() ? 0 : quiet + 1;
        if (quiet > 2 && ann.hands.play()) quiet = 0;
        // Whole seconds are taken only while more than three remain, so that the loss falls close
        // to the moment that was drawn.
        step = quiet > 6 && untilLost > 3 ? 1 : 0.25;
    }
    // Proves that the losses really fell into these phases, at least twice in each. Found may pass
    // too quickly to be asked for.
    for (auto each : {Searching, Picking, Placing, Battle, Result}) EXPECT_GT(lost[each], 1) << "phase " << each;
    EXPECT_GT(ended.size(), 2u);
    EXPECT_TRUE(game.communication->nakama().isSignedIn());
}
INSTANTIATE_TEST_SUITE_P(Play, AnHourOfMatches, seeds(1, 1));

}
}
