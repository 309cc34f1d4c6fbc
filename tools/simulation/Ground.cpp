/*
 * Prepares what simulated matches are played with, and begins one from a seed. load builds several
 * worlds on fixed days and collects their armies, while begin picks a board, the first player and
 * two armies as the leaning asks. The board comes from the seed and the armies from the dice, so
 * both must be the same for a match to come out the same. Thirds and neighbours in rank rely on
 * the sorting at the end of load.
 */
#include "tools/simulation/Ground.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "server/Armies.h"
#include "server/Catalogue.h"
#include "server/NewPlayers.h"
#include "server/Rivals.h"

namespace tindlewick::simulation {

Ground Ground::load() {
    Ground ground;
    // Chance equips a world's players. Several worlds make up for it, and the same ones each time: a seed is one match.
    for (int day = 0; day < worlds; ++day) {
        // 86'400'000 milliseconds are a day, so the eight worlds stand on days 20'000 to 20'007.
        server::World world({.clock = std::make_shared<SteppedClock>(
                                 UtcTime{std::chrono::milliseconds{86'400'000LL * (20'000 + day)}})});
        auto& assets = world.settings().assets;
        auto commander = readRecord<wire::GameplayPawn>(assets / "Match/Commander.json");
        world.accounts.each([&](auto& id, auto& account) {
            auto army = armyOf(world, id, wire::ArmoryType::Ranked);
            for (auto& pawn : army) {    // a match gives them ids of its own, and never looks at what they wear
                pawn.id = {};
                pawn.items.clear();
            }
            // Copied, not moved, because an army of the lowest rank goes into firstRivals as well,
            // and only that last use may move it.
            ground.armies.push_back({account.profile.currentRank, army, commander});
            if (account.profile.currentRank != wire::Rank::PeasantI) return;
            ground.firstRivals.push_back({account.profile.currentRank, std::move(army), commander});
        });
        // Four from each of eight worlds make 32 newcomers. Their rank keeps its default.
        for (int i = 0; i < 4; ++i) {
            auto id = createAccount(world, fmt::format("newcomer{}", i), world.catalogue().players.fresh);
            ground.newcomers.push_back({{}, armyOf(world, id, wire::ArmoryType::Ranked), commander});
        }
        // The settings, boards and strengths come from the first world alone; later days add only
        // armies.
        if (day) continue;
        ground.gameplay = world.catalogue().gameplay;
        ground.boards = board::loadBoards(assets);
        ground.strengths = readRecord<std::vector<gameplay::ai::Parameters>>(assets / "Match/Strengths.json");
    }
    // Stable, so equal ranks keep the order in which they were loaded, and a draw by index finds
    // the same army in each run.
    std::ranges::stable_sort(ground.armies, {}, &rules::Army::rank);
    return ground;
}

namespace {
/// One pawn of each class, out of any army, for both sides of a match: nobody's are better.
using Cast = std::array<const wire::GameplayPawn*, 4>;
// The result points into the armies it was given, so they must outlive it. Each class has to occur
// among them at least once, or there is nothing to draw from.
Cast cast(std::span<const rules::Army> armies, Random& dice) {
    Cast all{};
    for (int type = 0; type < 4; ++type) {
        std::vector<const wire::GameplayPawn*> some;
        for (auto& army : armies)
            for (auto& pawn : army.armory)
                if (int(pawn.type) == type) some.push_back(&pawn);
        all[std::size_t(type)] = some.at(std::size_t(dice.range(0, int(some.size()))));
    }
    return all;
}

// Takes only the rank and the commander of the army it starts from. Counts of {1, 4, 2, 1} repeat
// the one pawn of each class that often.
rules::Army arranged(const rules::Army& from, const Cast& cast, const std::array<int, 4>& counts) {
    rules::Army army{from.rank, {}, from.commander};
    for (std::size_t type = 0; type < 4; ++type)
        army.armory.insert(army.armory.end(), std::size_t(counts[type]), *cast[type]);
    return army;
}
}

// Seeds 0 and 1 let B begin, 2 and 3 let A, and so on by fours. The order of the draws matters
// too: one more before these would give the same seed other armies.
const board::DrawnBoard& begin(const Ground& ground, std::uint64_t seed, Random& dice, rules::Match& match,
                               Leaning leaning) {
    auto& board = ground.boards[seed % ground.boards.size()];
    auto first = seed / 2 % 2 ? Player::A : Player::B;
    std::span armies = ground.armies;
    if (leaning.ranks == Ranks::First) {
        // Returns copies, so what matchTo does to the rival never reaches the shared ground.
        auto any = [&](auto& some) { return some[std::size_t(dice.range(0, int(some.size())))]; };
        auto newcomer = any(ground.newcomers), rival = any(ground.firstRivals);
        bool isA = leaning.side == Player::A;
        const server::Challenge challenge{leaning.challenge};
        server::matchTo(rival.armory, newcomer.armory, leaning.share > 0 ? leaning.share : challenge.share());
        match.Init(beginMatch(match.rules(), board.layout, isA ? newcomer : rival, isA ? rival : newcomer,
                              challenge.rivalBegins() ? wire::Opponent(leaning.side) : first));
        return board;
    }
    // Of 90 armies Low gets 0 to 29, Middle 30 to 59 and High 60 to 89. First has returned above,
    // so it can't arrive here.
    if (leaning.ranks != Ranks::All)
        armies = armies.subspan(armies.size() * std::size_t(int(leaning.ranks) - 1) / 3, armies.size() / 3);
    if (leaning.isEqual) {
        auto army = arranged(armies.front(), cast(armies, dice), {2, 2, 2, 2});
        match.Init(beginMatch(match.rules(), board.layout, army, army, first));
        return board;
    }
    if (leaning.side != Player::None) {
        auto type = std::size_t(leaning.type);
        std::array counts{1, 1, 1, 1};
        counts[type] = 4;
        // With type 1 a draw of 0, 1 or 2 lands on class 2, 3 or 0 and never on 1 itself, so the
        // sum stays 4 + 2 + 1 + 1.
        counts[(type + 1 + std::size_t(dice.range(0, 3))) % 4] = 2;    // eight in all
        // One cast serves both sides: they differ in how many of each class they have, not in the
        // pawns themselves.
        auto all = cast(armies, dice);
        auto side = [&](Player side) {
            return arranged(armies.front(), all, leaning.side == side ? counts : std::array{2, 2, 2, 2});
        };
        match.Init(beginMatch(match.rules(), board.layout, side(Player::A), side(Player::B), first));
        return board;
    }
    // Two of about the same rank.
    constexpr int apart = 6 * Ground::worlds;
    // apart is 48. With 400 armies, one = 100 gives near = 148 and an opponent from 52 to 147. At
    // the top, one = 390 is cut to near = 400 and the window slides down to 304 to 399; at the
    // bottom it shrinks, and one = 10 leaves 0 to 57.
    int one = dice.range(0, int(armies.size())), near = std::min(one + apart, int(armies.size()));
    int other = dice.range(std::max(0, near - 2 * apart), near);
    match.Init(beginMatch(match.rules(), board.layout, armies[std::size_t(one)], armies[std::size_t(other)], first));
    return board;
}

}
