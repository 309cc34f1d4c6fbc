/*
 * Plays seeded matches and simulated lives and checks what comes out of them. Each test gets a
 * fresh ground and a simulation on it, puts its own choosers in place of sides a and b where it
 * needs them, and reads the outcome that play returns for a seed. The first test and the one about
 * a month spread their work over four threads, which have joined before the results are read or
 * dropped. The last test plays nothing and looks only at the ground's boards.
 */
#include "tools/simulation/Month.h"

#include "engine/base/Json.h"
#include "rules/Paths.h"

#include <gtest/gtest.h>
#include <thread>

namespace tindlewick::simulation {

struct SimulationTest : testing::Test {
    Ground ground = Ground::load();
    Simulation simulation{ground};
};

TEST_F(SimulationTest, ThreeHundredMatchesEndByARuleAndLookTheSameToAClient) {
    // All threads draw from this counter, so each seed from 0 to 299 is played once; a thread
    // stops at the first number past that.
    std::atomic<std::uint64_t> next = 0;
    auto mixed = simulation;    // chance tries what no one would, the computer gets to the end of things
    mixed.b = [&](auto& rules, auto& state, Random& random) {
        return gameplay::ai::chooseNext(rules, state, ground.strengths.back(), random);
    };
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < 4; ++i)
            threads.emplace_back([&] {
                Follower client;
                for (std::uint64_t seed; (seed = next++) < 300;) {
                    // Even seeds play the plain simulation, odd ones the mixed, 150 each. It is a
                    // copy, because client is set on it and differs by thread.
                    auto match = seed % 2 ? mixed : simulation;
                    match.client = &client;
                    auto outcome = match.play(seed);
                    EXPECT_EQ(outcome.fault, "") << "seed " << seed;
                }
            });
    }
}

TEST_F(SimulationTest, NoComputerLeavesAFlameThatItCouldHave) {
    constexpr int matches = 16;
    for (auto& strength : ground.strengths) {
        simulation.a = simulation.b = [&](auto& rules, auto& state, Random& random) {
            return gameplay::ai::chooseNext(rules, state, strength, random);
        };
        int spurned = 0, neglected = 0;
        for (std::uint64_t seed = 0; seed < matches; ++seed)
            for (auto& follies : simulation.play(seed).follies)
                spurned += follies.spurned + follies.resigned, neglected += follies.neglected;
        // The index of the strength, got from its address, so the loop must take it by reference.
        const auto which = &strength - ground.strengths.data();
        EXPECT_LT(spurned, matches) << which;    // of some 10 turns in each match, on both sides
        // 16 * 3 / 2 is 24, so up to 23 pass for all 16 matches together.
        EXPECT_LT(neglected, matches * 3 / 2) << which;
    }
}

TEST_F(SimulationTest, ASeedGivesTheSameMatchAndSoDoesItsRecording) {
    auto first = simulation.play(5), again = simulation.play(5), replayed = simulation.replay(first.recording);
    EXPECT_EQ(toJson(first.recording), toJson(again.recording));
    EXPECT_EQ(first.end, replayed.end);
    EXPECT_EQ(first.turns, replayed.turns);
}

// Each day has something to improve, and nothing only piles up. Luck differs, so that several live by each plan.
TEST_F(SimulationTest, AMonthOfPlayingNeverStandsStill) {
    constexpr int lives = 4;
    auto matches = drawMatches(ground, 60);
    for (Plan plan : {Plan{"Claimer"}, Plan{.name = "Player", .claims = false},
                      Plan{.name = "Payer", .bought = "premium_medium"}}) {
        SCOPED_TRACE(plan.name);
        int merged = 0, gemsSet = 0;
        Map<server::Currency, server::Turnover> turnover;
        std::vector<Standing> all[lives];
        {
            std::vector<std::jthread> threads;
            // The loop changes i while the threads run, hence the copy; each thread writes only
            // its own all[i], so no lock is needed.
            for (int i = 0; i < lives; ++i)
                threads.emplace_back(
                    [&, i] { all[i] = live(plan, matches, {1, 7, plan.claims ? 30 : 8}, std::uint64_t(i)); });
        }
        for (auto& standings : all) {
            EXPECT_GT(standings[0].chestsOpened, 0);
            EXPECT_GT(standings[0].levelsGained, 0);
            // Counts the lives that merged at all, not the merges: three of the four have to.
            merged += standings[1].merged > 0;
            gemsSet += standings[1].gemsSet > 0;
            for (auto& [currency, own] : standings[2].turnover) {
                turnover.slot(currency).received += own.received;
                turnover.slot(currency).spent += own.spent;
            }
        }
        EXPECT_GE(merged, lives - 1) << "after a week";
        EXPECT_GE(gemsSet, lives - 1);
        if (!plan.claims) continue;
        for (auto& [currency, total] : turnover) {
            constexpr int aGem = 100;    // in a new socket; less buys nothing
            // The totals are of all four lives, so a currency is judged from 400 received on; of
            // 1,000 more than 600 must be spent.
            if (total.received >= BigInteger(aGem * lives))
                EXPECT_GT(total.spent.approximate() / total.received.approximate(), 0.6)
                    << enumeratorsOf<server::Currency>().name(int(currency));
        }
    }
}

TEST_F(SimulationTest, EveryBoardIsFairAndItsPointsCanBeReached) {
    EXPECT_EQ(ground.boards.size(), 5u);
    for (auto& [name, layout] : ground.boards) {
        // Half a turn about the middle: {0, 0} becomes {14, 12}, and {7, 6} stays, so an obstacle
        // there is its own twin.
        auto opposite = [](board::BoardCoordinates c) { return board::BoardCoordinates{14 - c.row, 12 - c.column}; };
        for (auto& obstacle : layout.obstacles) {
            auto twin =
                std::ranges::find(layout.obstacles, opposite(obstacle.coordinates), &board::Obstacle::coordinates);
            // Has to end the test here, since twin is dereferenced next.
            ASSERT_NE(twin, layout.obstacles.end()) << name << obstacle.coordinates.ToString();
            EXPECT_EQ(toJson(twin->behaviours), toJson(obstacle.behaviours)) << name;
        }
        EXPECT_EQ(layout.GetZone(Player::A).size(), layout.GetZone(Player::B).size()) << name;
        EXPECT_GE(layout.GetZone(Player::A).size(), 16u) << name;

        std::vector<board::BoardCoordinates> walls;
        for (auto& obstacle : layout.obstacles)
            if (!obstacle.behaviours.destructible) walls.push_back(obstacle.coordinates);
        board::DistanceField field({15, 13}, walls, layout.GetZone(Player::A)[0]);
        ASSERT_EQ(layout.capturePoints.size(), 3u) << name;
        for (auto& point : layout.capturePoints) {
            ASSERT_TRUE(point.coordinates()) << name;
            EXPECT_GT(field.steps(*point.coordinates()), 0) << name << point.coordinates()->ToString();
        }
    }
}

}
