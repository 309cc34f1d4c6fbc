/*
 * Reads the command line and runs one of several modes. A month, a contest of strengths, a row of
 * first matches and a replay each end the program; otherwise playAll plays N matches on several
 * threads, report prints what they tell and reportFaults saves broken ones for a replay. Threads
 * take the next number from a shared counter, and a match's seed follows from its number, so how
 * many threads there are doesn't change which matches are played. The exit code is 1 for a broken
 * rule or values that aren't better, 2 for a wrong command line.
 */
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "server/Rivals.h"
#include "tools/simulation/Contest.h"
#include "tools/simulation/Month.h"
#include "tools/simulation/Telling.h"
#include "tools/simulation/program/Report.h"

#include <atomic>
#include <fmt/printf.h>
#include <numeric>
#include <thread>

namespace tindlewick::simulation {
namespace {

struct Options {
    int matches = 0;
    std::uint64_t seed = 1;
    std::string replay;
    bool show = false, bare = false, month = false, beginnings = false;
    std::string_view players[2] = {"chance", "chance"};
    std::optional<PawnType> leaning;
    Ranks ranks{};
    bool isEqual = false;
    int rounds = 0;
    std::size_t strength = 2;
    unsigned threads = std::max(1u, std::thread::hardware_concurrency());
};

int explain() {
    fmt::print(
        stderr,
        "tools/simulate N [--seed S] [--players P Q] [--show]\n"
        "  plays N matches and says who won and why\n"
        "  --players: 'chance', 'newcomer', the computer's strength from 0 to 2, or FILE:N for one of\n"
        "             another file than assets/Match/Strengths.json; they change sides every match\n"
        "  --equal: the same pawns on both sides\n"
        "  --threads N: at a time\n"
        "  --lean CLASS: the first has four of it and a mixed rest, the other two of each\n"
        "  --ranks Low, Middle or High: only armies of that third of the ranks; First: a new player's first match\n"
        "tools/simulate N --beginnings [--players P -]\n"
        "  N new players play their first ten matches: how many of them win which\n"
        "tools/simulate --compete ROUNDS [--strength N] [--seed S]\n"
        "  the values of a strength, 2 unless told, compete with changed ones in 96 matches a round;\n"
        "  better ones go into assets/Match/Strengths.json\n"
        "tools/simulate --month [--seed S]\n"
        "  three players live a month: what they earn, spend and improve\n"
        "tools/simulate --replay FILE [--show]\n"
        "  plays one again in which a rule was broken\n"
        "  --show tells what everybody does, and draws the board after every turn\n"
        "  --bare leaves out the client that must see the same match: for many of them\n");
    return 2;
}

// Nothing if the command line makes no sense. An option whose value is missing falls through to
// the last test, where its name reads as the number 0 and is refused. A bare positive number is
// the count of matches.
std::optional<Options> read(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        std::string_view argument = arguments[i];
        bool more = i + 1 < count;
        if (argument == "--show") options.show = true;
        else if (argument == "--bare") options.bare = true;
        else if (argument == "--month") options.month = true;
        else if (argument == "--beginnings") options.beginnings = true;
        else if (argument == "--compete" && more) options.rounds = std::atoi(arguments[++i]);
        else if (argument == "--strength" && more)
            options.strength = std::size_t(std::clamp(std::atoi(arguments[++i]), 0, 2));
        else if (argument == "--equal") options.isEqual = true;
        else if (argument == "--threads" && more)
            options.threads = unsigned(std::clamp(std::atoi(arguments[++i]), 1, 64));
        else if (argument == "--seed" && more) options.seed = std::strtoull(arguments[++i], nullptr, 10);
        else if (argument == "--replay" && more) options.replay = arguments[++i];
        else if (argument == "--lean" && more) {
            auto* type = enumeratorsOf<PawnType>().find(arguments[++i]);
            if (!type || type->value > int(PawnType::Cleric)) return {};
            options.leaning = PawnType(type->value);
        } else if (argument == "--ranks" && more) {
            auto* ranks = enumeratorsOf<Ranks>().find(arguments[++i]);
            if (!ranks) return {};
            options.ranks = Ranks(ranks->value);
        } else if (argument == "--players" && i + 2 < count)
            options.players[0] = arguments[++i], options.players[1] = arguments[++i];
        else if (int matches = std::atoi(arguments[i]); matches > 0) options.matches = matches;
        else return {};
    }
    // Some mode must be chosen; --beginnings alone isn't enough, as it needs the number of
    // players.
    return options.matches || options.rounds || options.month || !options.replay.empty() ? std::optional(options)
                                                                                         : std::nullopt;
}

// The strengths live in the returned function, so the caller's may go. The parameters are worked
// out anew at each call, as they depend on how many turns the current player has had.
Choose playerOf(std::vector<gameplay::ai::Parameters> strengths, float strength) {
    return [strengths = std::move(strengths), strength](auto& rules, auto& state, Random& random) {
        auto values = parametersOf(strengths, strength, state.player(state.currentPlayer).turns);
        return chooseNext(rules, state, values, random);
    };
}
Choose playerOf(const Ground& ground, std::string_view name) {
    if (name == "chance") return chooseByChance;
    if (name == "newcomer") return chooseAsNewcomer;
    // The last colon parts file and number, so a path may hold colons. Without one, npos + 1 wraps
    // to 0 and the whole name is read as the number: "1.5" is 1.5. A zero byte must follow the
    // view for strtof, as it does with whole arguments and literals.
    auto colon = name.rfind(':');
    auto strengths = colon == name.npos ? ground.strengths
                                        : readRecord<std::vector<gameplay::ai::Parameters>>(name.substr(0, colon));
    return playerOf(std::move(strengths), std::strtof(name.data() + colon + 1, nullptr));
}

std::vector<Outcome> playAll(const Simulation& simulation, const Options& options) {
    std::vector<Outcome> outcomes(std::size_t(options.matches));
    // Handed out one by one; each match writes its own place in outcomes, so no lock is needed and
    // the order is that of the numbers.
    std::atomic<int> next = 0;
    auto work = [&] {
        // One for each thread, used for its matches one after another; run begins it anew for
        // each.
        std::optional<Follower> client;
        auto own = simulation;
        if (!options.bare) own.client = &client.emplace();
        auto swapped = own;
        std::swap(swapped.a, swapped.b);
        own.leaning = swapped.leaning = {.ranks = options.ranks, .isEqual = options.isEqual};
        // The leaning follows the first player: side A in even matches, B in odd ones.
        if (options.ranks == Ranks::First) own.leaning.side = Player::A, swapped.leaning.side = Player::B;
        if (options.leaning) {
            own.leaning = {Player::A, *options.leaning, options.ranks};
            swapped.leaning = {Player::B, *options.leaning, options.ranks};
        }
        for (int i; (i = next++) < options.matches;)
            outcomes[std::size_t(i)] = (i % 2 ? swapped : own).play(options.seed + std::uint64_t(i));
    };
    std::vector<std::jthread> threads;
    // With --show there is one thread: the lines of several would mix, and the watching function
    // keeps one earlier state for all copies.
    for (unsigned i = options.show ? 1 : options.threads; i > 0; --i) threads.emplace_back(work);
    // A jthread joins when destroyed, so after this all outcomes are written.
    threads.clear();
    return outcomes;
}

void reportMonth(const Ground& ground, std::uint64_t seed) {
    auto matches = drawMatches(ground, 200);
    // Brings ZELT down by 1e18 to the scale of the table; other currencies stay as they are.
    auto amount = [](server::Currency currency, const BigInteger& value) {
        return value.approximate() / (currency == server::Currency::ZELT ? 1e18 : 1);
    };
    for (Plan plan : {Plan{"Claimer"}, Plan{.name = "Player", .claims = false},
                      Plan{.name = "Payer", .bought = "premium_medium"}}) {
        fmt::print("\n{}, {} matches a day\n", plan.name, plan.matches);
        constexpr int month = 30;
        std::vector<int> days(month);
        std::iota(days.begin(), days.end(), 1);
        std::string growth;
        Standing before;
        for (auto& standing : live(plan, matches, days, seed)) {
            const int levels = standing.levelsGained - before.levelsGained,
                      power = standing.wornPower - before.wornPower;
            // Lost power shows as 0, and the mark appears if neither levels, power nor rank rose:
            // day 12 with 2 levels and 5 less power is 12:2+0, without a mark.
            growth += fmt::format(" {}:{}+{}{}", standing.day, levels, std::max(power, 0),
                                  levels || power > 0 || standing.rank > before.rank ? "" : "!");
            // Before the days that aren't printed are skipped, or the next day would be compared
            // with an older one.
            before = standing;
            if (standing.day != 1 && standing.day != 7 && standing.day != month) continue;
            std::ranges::sort(standing.heroLevels, std::greater());
            std::string byLevel;
            for (auto& [level, count] : standing.items) byLevel += fmt::format(" {}: {}", level, count);
            fmt::print("  day {:2}  {}, season {}, VIP {}, heroes {}\n          {} chests opened, {} levels gained, {} "
                       "merged, {} gems set, "
                       "items by level {}\n",
                       standing.day, enumeratorsOf<wire::Rank>().name(int(standing.rank)), standing.seasonXp,
                       standing.vipXp, fmt::join(standing.heroLevels, " "), standing.chestsOpened,
                       standing.levelsGained, standing.merged, standing.gemsSet, byLevel);
            // Currencies of which nothing came in are left out, which also keeps the percentage
            // from dividing by zero.
            for (auto& [currency, turnover] : standing.turnover)
                if (auto received = amount(currency, turnover.received); received > 0)
                    fmt::print("          {:16} received {:8.0f}  spent {:8.0f}  {:3.0f} %\n",
                               enumeratorsOf<server::Currency>().name(int(currency)), received,
                               amount(currency, turnover.spent), 100 * amount(currency, turnover.spent) / received);
        }
        fmt::print("  levels and worn power that each day brought; ! for none:\n   {}\n", growth);
    }
}

// Each plays his first ten matches, against rivals as strong as those before made them.
void reportBeginnings(const Ground& ground, const Options& options) {
    constexpr std::size_t matches = 10;
    constexpr int heroes = 8, few = 3;
    struct Match {
        std::atomic<int> won = 0, challenge = 0, left = 0, close = 0;
    };
    std::array<Match, matches> all;
    std::atomic<int> next = 0;
    const auto player = playerOf(ground, options.players[0]);
    auto work = [&] {
        for (int i; (i = next++) < options.matches;) {
            server::Challenge challenge;
            std::optional<server::Meeting> victor;    // who has won comes again
            constexpr int power = 1000;
            for (std::size_t match = 0; match < matches; ++match) {
                // The new player is always side A; the rival's strength comes from the challenge,
                // which is worked out again after each result.
                Simulation simulation{ground, player, playerOf(ground.strengths, challenge.strength())};
                const float share = victor ? victor->share(challenge.share(), power, true) : challenge.share();
                simulation.leaning = {
                    .side = Player::A, .ranks = Ranks::First, .challenge = challenge.level, .share = share};
                // Each new player has 11 numbers for 10 matches, so none is used twice: 0 to 9
                // after the seed for the first, 11 to 20 for the next.
                auto outcome = simulation.play(options.seed + std::uint64_t(i) * (matches + 1) + match);
                auto winner = outcome.end.winner;
                // If nobody wins, this counts side A's heroes. With B the winner and 6 of his
                // lost, 2 are left, which is close.
                const int left = heroes - outcome.lost[winner == Player::B];
                all[match].left += left;
                all[match].close += left <= few;
                all[match].won += winner == Player::A;
                all[match].challenge += challenge.level;
                // A win sends the victor away, a defeat puts a new one in his place, with a share
                // of 0.9 kept as 900 of 1000, and a draw changes nothing.
                if (winner == Player::A) victor.reset();
                if (winner == Player::B) victor = {power, int(share * power)};
                challenge = challenge.after(winner == Player::A   ? wire::MatchResultType::Win
                                            : winner == Player::B ? wire::MatchResultType::Lose
                                                                  : wire::MatchResultType::Draw,
                                            outcome.lost[0]);
            }
        }
    };
    std::vector<std::jthread> threads;
    for (unsigned i = options.threads; i > 0; --i) threads.emplace_back(work);
    threads.clear();
    fmt::print("match  won    challenge  winner's heroes left  {} or fewer\n", few);
    const auto players = double(options.matches);
    for (std::size_t i = 0; i < matches; ++i)
        fmt::print("{:5} {:3.0f} % {:9.1f} {:21.1f} {:10.0f} %\n", i + 1, 100 * all[i].won / players,
                   all[i].challenge / players, all[i].left / players, 100 * all[i].close / players);
}

int compete(const Ground& ground, const Options& options) {
    auto strengths = ground.strengths;
    // A reference into the list and, despite the auto they share, a copy of the old values:
    // improving the one leaves the other to play against.
    auto &values = strengths.at(options.strength), before = values;
    values = Contest{ground, options.seed, options.rounds, options.threads}.improve(values);
    Simulation match{ground, playerOf({values}, 0), playerOf({before}, 0)};
    auto trial = options;
    // Starts from another seed than the contest did, so that the new values are tried in matches
    // other than those they were picked by.
    trial.matches = 2000, trial.seed = ~options.seed, trial.isEqual = trial.bare = true;
    Share won;
    auto outcomes = playAll(match, trial);
    // The new values are the first player, side A in even matches and B in odd ones; undecided
    // matches don't count.
    for (std::size_t i = 0; i < outcomes.size(); ++i)
        if (auto winner = outcomes[i].end.winner; winner != Player::None)
            won.add(winner == (i % 2 ? Player::B : Player::A));
    fmt::print("the new values win {}\n", won.text());
    // More than half is needed: 500 of 1000, or no decided match at all, writes nothing and ends
    // with 1.
    if (won.won * 2 <= won.of) return 1;
    writeFile("assets/Match/Strengths.json", toText(strengths));
    return 0;
}

int reportFaults(const std::vector<Outcome>& outcomes) {
    int faults = 0;
    for (auto& outcome : outcomes) {
        if (outcome.fault.empty()) continue;
        auto file = fmt::format("match-{}.json", outcome.recording.seed);
        // Every fault counts, but only the first 20 are told and saved.
        if (++faults <= 20) {
            writeFile(file, toJson(outcome.recording));
            fmt::print("BROKEN {}: {} (tools/simulate --replay {})\n", outcome.board, outcome.fault, file);
        }
    }
    if (faults) fmt::print("{} matches broke a rule\n", faults);
    return faults ? 1 : 0;
}

}
}

int main(int count, char** arguments) {
    using namespace tindlewick;
    using namespace tindlewick::simulation;
    auto options = read(count, arguments);
    if (!options) return explain();
    auto ground = Ground::load();
    if (options->month) return reportMonth(ground, options->seed), 0;
    if (options->rounds) return compete(ground, *options);
    if (options->beginnings) return reportBeginnings(ground, *options), 0;
    Simulation simulation{ground, playerOf(ground, options->players[0]), playerOf(ground, options->players[1])};
    // The earlier state lies behind a shared pointer, as playAll copies the simulation: all copies
    // must go on from the same one.
    if (options->show)
        simulation.watch = [before = std::make_shared<rules::MatchState>()](const rules::Match& match,
                                                                            const Request& request) {
            auto& state = match.state();
            // A request is told if the state before it was in play; those of preparing just bring
            // that state up to date.
            if (before->phase == wire::MatchPhase::Playing) fmt::print("{}", tell(*before, state, request));
            if (request.code == wire::RequestCode::EndTurn)
                fmt::print("turn {}, {} plays\n{}\n", state.turns,
                           enumeratorsOf<Player>().name(int(state.currentPlayer)), draw(state));
            *before = state;
        };
    if (!options->replay.empty()) {
        Follower client;
        // A replay is followed by a client even with --bare, so a fault that only the client
        // notices can show again.
        simulation.client = &client;
        auto outcome = simulation.replay(readRecord<Recording>(options->replay));
        fmt::print("{} requests on {}: {}\n", outcome.recording.requests.size(), outcome.board,
                   outcome.fault.empty() ? "no rule broken" : outcome.fault);
        return !outcome.fault.empty();
    }
    auto outcomes = playAll(simulation, *options);
    report(outcomes);
    return reportFaults(outcomes);
}
