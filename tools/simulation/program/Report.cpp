/*
 * Adds up the outcomes of many matches and prints them as tables: habits and follies, how close
 * the matches were, what won, and the boards. The function report drops the faulty ones and pairs
 * the rest with who played which side; the printing functions work on that list, which points into
 * the caller's outcomes. Some tables go by player, who changes sides, and others by side A or B.
 * Shares of wins leave out matches without a winner.
 */
#include "tools/simulation/program/Report.h"

#include "engine/base/Enums.h"

#include <fmt/printf.h>

namespace tindlewick::simulation {

// 3 of 8 gives 37.5 %; with nothing counted it is a dash, not a division by zero.
std::string Share::text() const {
    return of ? fmt::format("{:5.1f} % of {}", 100.f * float(won) / float(of), of) : "-";
}

namespace {

/// Both players change sides with every match.
struct Played {
    const Outcome* outcome;
    std::size_t sides[2];    ///< of the first player and of the second

    bool hasWinner() const { return outcome->end.winner != Player::None; }
    // Ask hasWinner first, as no winner would pass for side B. In an odd match the sides are {1,
    // 0}: if A, side 0, wins, that isn't the first player's side and the answer is 1, the second.
    std::size_t winner() const { return (outcome->end.winner == Player::A ? 0 : 1) == sides[0] ? 0 : 1; }
};
using Matches = std::vector<Played>;

template <class Is> Share shareOf(const Matches& matches, Is is) {
    Share share;
    for (auto& match : matches)
        if (match.hasWinner()) share.add(is(*match.outcome));
    return share;
}

// ---- how well they play
/// What a side does again and again: so many of its turns, or of its chances.
struct Habit {
    const char* name;
    // Gives how often it was done and how often it could have been; told makes such a function
    // from a member of Endings.
    Endings::Taken (*of)(const Endings& side);
    bool isSeenByOthers = false;    ///< counted by the side that gains by it
};
// For a plain count, measured against all turns of the side; the overload below is for members
// that count their own chances. The member's type picks between them.
template <int Endings::* turns> Endings::Taken told(const Endings& side) { return {side.turns, side.*turns}; }
template <Endings::Taken Endings::* chances> Endings::Taken told(const Endings& side) { return side.*chances; }

constexpr Habit endings[] = {
    {"  with a blow still possible", told<&Endings::spared>},
    {"  too tired for a blow", told<&Endings::tired>},
    {"  behind, and not as near as possible", told<&Endings::stoodBack>},
    {"  with somebody still to be felled", told<&Endings::mercies>},
    {"  with somebody idle for three", told<&Endings::idle>},
    {"  with somebody far from his friends", told<&Endings::strayed>},
    {"  with two in line for a mage", told<&Endings::lines>},
    {"walks of the last two for nothing", told<&Endings::lastWalks>},
    {"pawns felled far from their friends", told<&Endings::felled>, true},
    {"pawns at rest, away from flames", told<&Endings::rests>},
    {"pawns who left a flame for nothing", told<&Endings::posts>},
    {"pawns felled as soon as on a flame", told<&Endings::arrivals>},
    {"blows at whom was hurt less", told<&Endings::blows>},
};
constexpr Habit chances[] = {
    {"  to fell somebody", told<&Endings::kills>},
    {"  to heal who has lost half", told<&Endings::heals>},
    {"  to hold one more flame", told<&Endings::flames>},
    {"    with one or two pawns left", told<&Endings::lastFlames>},
    {"  to hurt somebody on a flame", told<&Endings::sieges>},
    {"  to hurt a mage or cleric", told<&Endings::casters>},
};

void printOfBoth(std::string_view name, const auto& first, const auto& second) {
    fmt::print("{:40}{:<16} {}\n", name, first, second);
}

void printHabits(const char* title, const Matches& matches, std::span<const Habit> habits) {
    fmt::print("\n");
    printOfBoth(title, "first player", "second player");
    for (auto& habit : habits) {
        Share shares[2];
        for (auto& match : matches)
            for (std::size_t player : {0, 1}) {
                // With isSeenByOthers the index flips, so the first player's column reads what the
                // second player's side counted.
                const auto taken = habit.of(match.outcome->endings[match.sides[player ^ int(habit.isSeenByOthers)]]);
                // Summed over the matches before dividing, so a long match weighs more than a
                // short one.
                shares[player].won += taken.taken, shares[player].of += taken.had;
            }
        printOfBoth(habit.name, shares[0].text(), shares[1].text());
    }
}

void printFollies(const Matches& matches) {
    fmt::print("\n");
    printOfBoth("follies in a match", "first player", "second player");
    auto print = [&](const char* name, auto count) {
        double sums[2] = {};
        for (auto& match : matches)
            for (std::size_t player : {0, 1}) sums[player] += count(*match.outcome, match.sides[player]);
        // Over all matches without a fault, won or not; with none it divides by 1 and shows 0.00.
        auto each = [&](double sum) {
            return fmt::format("{:.2f}", sum / double(std::max<std::size_t>(matches.size(), 1)));
        };
        printOfBoth(fmt::format("  {}", name), each(sums[0]), each(sums[1]));
    };
    // The names and what all() returns must keep the same order, as one index goes through both.
    for (std::size_t folly = 0; folly < std::size(Follies::names); ++folly)
        print(Follies::names[folly],
              [&](auto& outcome, std::size_t side) { return outcome.follies[side].all()[folly]; });
    // A side that ended no turn divides by 1. What is printed is the mean of the matches' own
    // means.
    print("milliseconds of thought in a turn", [](auto& outcome, std::size_t side) {
        return outcome.thought[side] / std::max(outcome.endings[side].turns, 1);
    });
    print("never burned the other's commander",
          [](auto& outcome, std::size_t side) { return int(!outcome.isBurned[1 - side]); });
}

// ---- how close it is
void printCourse(const Matches& matches) {
    std::vector<int> losses[2];
    for (auto& match : matches)
        if (match.hasWinner()) losses[match.winner()].push_back(match.outcome->winnersLoss);
    // Sorted, then the upper of the two in the middle: 10, 20, 30, 40 gives 30.
    auto middle = [](std::vector<int>& values) {
        std::ranges::sort(values);
        return values.empty() ? 0 : values[values.size() / 2];
    };
    printOfBoth("lost by the winner's commander", middle(losses[0]), middle(losses[1]));
    fmt::print("the lead changed in {}, the winner's commander was never hurt in {}\n",
               shareOf(matches, [](auto& outcome) { return outcome.swings > 0; }).text(),
               shareOf(matches, [](auto& outcome) { return outcome.winnersLoss == 0; }).text());
    fmt::print("in the middle they were within 100 points in {}, and who was behind won {}\n",
               shareOf(matches, [](auto& outcome) { return std::abs(outcome.middleLead()) <= 100; }).text(),
               shareOf(matches, [](auto& outcome) {
                   // The lead is A's over B's, so it is turned round if B won: 80 for A and B
                   // winning gives -80, a win from behind. With a lead of 0 nobody was behind.
                   return outcome.middleLead() * (outcome.end.winner == Player::A ? 1 : -1) < 0;
               }).text());
}

// ---- what wins
void printReasons(const Matches& matches) {
    fmt::print("\nended by\n");
    for (auto& reason : enumeratorsOf<wire::MatchResultReason>().declared) {
        Share share;
        // Every match adds to the total, so these percentages are of all matches, also those
        // nobody won.
        for (auto& match : matches) share.add(int(match.outcome->end.reason) == reason.value);
        if (share.won) fmt::print("  {:20} {}\n", reason.name, share.text());
    }
}

/// For each of them, how often the side won that had more.
template <class E> void printMore(const char* title, const Matches& matches, auto amountOf) {
    fmt::print("\nwon by the side {}\n", title);
    for (auto& one : enumeratorsOf<E>().declared) {
        Share share;
        for (auto& match : matches) {
            // Matches with equal amounts say nothing and are left out. If A took 3 knights, B took
            // 1, and A won, that is one win for knights.
            const int a = amountOf(*match.outcome, 0, E(one.value)), b = amountOf(*match.outcome, 1, E(one.value));
            if (a != b && match.hasWinner()) share.add((a > b ? Player::A : Player::B) == match.outcome->end.winner);
        }
        if (share.of) fmt::print("  {:20} {}\n", one.name, share.text());
    }
}

// ---- the boards
void printBoard(std::string_view name, const Matches& matches) {
    // Needs at least one match, or the index points past the end; printBoards sees to that.
    auto median = [&](auto value) {
        std::vector<float> values;
        for (auto& match : matches) values.push_back(float(value(*match.outcome)));
        std::ranges::nth_element(values, values.begin() + std::ssize(values) / 2);
        return values[values.size() / 2];
    };
    const auto slain = std::ranges::count(matches, wire::MatchResultReason::KingSlayed,
                                          [](auto& match) { return match.outcome->end.reason; });
    // Of decided matches, while the column of fallen commanders divides by all.
    const auto beginner = shareOf(matches, [](auto& outcome) { return outcome.end.winner == outcome.begins; });
    fmt::print("  {:20} {:7} {:6} {:8.1f} {:11} {:13.1f} %  {:>17}\n", name, matches.size(),
               median([](auto& outcome) { return outcome.turns; }),
               median([](auto& outcome) { return outcome.minutes(); }),
               median([](auto& outcome) { return outcome.firstBlow; }), 100. * double(slain) / double(matches.size()),
               beginner.text());
}

void printBoards(const Matches& matches) {
    fmt::print("\nboard                  matches  turns  minutes  first blow  commander fell  won by who begins\n");
    Map<std::string, Matches> boards;
    for (auto& match : matches) boards.slot(match.outcome->board).push_back(match);
    for (auto& [name, ofBoard] : boards) printBoard(name, ofBoard);
    if (!matches.empty()) printBoard("all", matches);
}

}

void report(const std::vector<Outcome>& outcomes) {
    Matches matches;
    // Odd matches are played with the players swapped, so the index must be the one playAll gave
    // the match, even where faulty ones are skipped.
    for (std::size_t i = 0; i < outcomes.size(); ++i)
        if (outcomes[i].fault.empty()) matches.push_back({&outcomes[i], {i % 2, 1 - i % 2}});

    Share first;
    for (auto& match : matches)
        if (match.hasWinner()) first.add(match.winner() == 0);
    fmt::print("won by the first player {}\n", first.text());
    fmt::print("won by side A          {}\n",
               shareOf(matches, [](auto& outcome) { return outcome.end.winner == Player::A; }).text());
    printHabits("turns ended", matches, endings);
    printFollies(matches);
    printCourse(matches);
    printHabits("chances taken", matches, chances);
    printReasons(matches);
    printMore<PawnType>("with more of a class", matches, [](auto& outcome, int side, PawnType type) {
        // The array of picks has four places; other types get 0 for both sides, and printMore
        // skips them as equal.
        return type < PawnType::Knight || type > PawnType::Cleric ? 0 : outcome.picked[side][int(type)];
    });
    printMore<SkillType>("that used a skill more often", matches, [](auto& outcome, int side, SkillType skill) {
        auto* used = outcome.skills[side].find(skill);
        return used ? *used : 0;
    });
    printBoards(matches);
}

}
