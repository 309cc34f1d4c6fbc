#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "server/Rivals.h"
#include "tools/simulation/Contest.h"
#include "tools/simulation/Month.h"

#include <atomic>
#include <fmt/printf.h>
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
        "  --players: 'chance', 'newcomer', the computer's strength from -1 to 2, or FILE:N for one of\n"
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
    return options.matches || options.rounds || options.month || !options.replay.empty() ? std::optional(options)
                                                                                         : std::nullopt;
}

Choose playerOf(std::vector<gameplay::ai::Parameters> strengths, float strength) {
    return [strengths = std::move(strengths), strength](auto& rules, auto& state, Random& random) {
        auto values = parametersOf(strengths, strength, state.player(state.currentPlayer).turns);
        return chooseNext(rules, state, values, random);
    };
}
Choose playerOf(const Ground& ground, std::string_view name) {
    if (name == "chance") return chooseByChance;
    if (name == "newcomer") return chooseAsNewcomer;
    auto colon = name.rfind(':');
    auto strengths = colon == name.npos ? ground.strengths
                                        : readRecord<std::vector<gameplay::ai::Parameters>>(name.substr(0, colon));
    return playerOf(std::move(strengths), std::strtof(name.data() + colon + 1, nullptr));
}

std::vector<Outcome> playAll(const Simulation& simulation, const Options& options) {
    std::vector<Outcome> outcomes(std::size_t(options.matches));
    std::atomic<int> next = 0;
    auto work = [&] {
        std::optional<Follower> client;
        auto own = simulation;
        if (!options.bare) own.client = &client.emplace();
        auto swapped = own;
        std::swap(swapped.a, swapped.b);
        own.leaning = swapped.leaning = {.ranks = options.ranks, .isEqual = options.isEqual};
        if (options.ranks == Ranks::First) own.leaning.side = Player::A, swapped.leaning.side = Player::B;
        if (options.leaning) {
            own.leaning = {Player::A, *options.leaning, options.ranks};
            swapped.leaning = {Player::B, *options.leaning, options.ranks};
        }
        for (int i; (i = next++) < options.matches;)
            outcomes[std::size_t(i)] = (i % 2 ? swapped : own).play(options.seed + std::uint64_t(i));
    };
    std::vector<std::jthread> threads;
    for (unsigned i = options.show ? 1 : options.threads; i > 0; --i) threads.emplace_back(work);
    threads.clear();
    return outcomes;
}

struct Share {
    int won = 0, of = 0;
    void add(bool win) { won += win, ++of; }
    std::string text() const { return of ? fmt::format("{:5.1f} % of {}", 100.f * float(won) / float(of), of) : "-"; }
};

/// The side that did more of something: how often it won.
void countMore(Share& share, const Outcome& outcome, int a, int b) {
    if (a == b || outcome.end.winner == Player::None) return;
    share.add((a > b ? Player::A : Player::B) == outcome.end.winner);
}

void report(const std::vector<Outcome>& outcomes) {
    Share sideA, firstPlayer, spared[2], tired[2], stoodBack[2], mercies[2], idle[2], strayed[2], felled[2], rests[2],
        kills[2], heals[2], flames[2], lastFlames[2], sieges[2], posts[2], arrivals[2], blows[2], swung, unhurt;
    std::vector<int> losses[2];
    Map<std::string, Share> reasons;
    Map<PawnType, Share> classes;
    Map<SkillType, Share> skills;
    Map<std::string, std::vector<const Outcome*>> boards;
    for (std::size_t i = 0; i < outcomes.size(); ++i) {
        auto& outcome = outcomes[i];
        if (!outcome.fault.empty()) continue;
        if (outcome.end.winner != Player::None) {
            sideA.add(outcome.end.winner == Player::A);
            firstPlayer.add(outcome.end.winner == (i % 2 ? Player::B : Player::A));
            losses[outcome.end.winner != (i % 2 ? Player::B : Player::A)].push_back(outcome.winnersLoss);
            swung.add(outcome.swings > 0);
            unhurt.add(outcome.winnersLoss == 0);
        }
        for (std::size_t side = 0; side < 2; ++side) {
            auto& endings = outcome.endings[side];
            auto player = (i + side) % 2;
            tired[player].won += endings.tired, tired[player].of += endings.turns;
            spared[player].won += endings.spared, spared[player].of += endings.turns;
            stoodBack[player].won += endings.stoodBack, stoodBack[player].of += endings.turns;
            mercies[player].won += endings.mercies, mercies[player].of += endings.turns;
            idle[player].won += endings.idle, idle[player].of += endings.turns;
            strayed[player].won += endings.strayed, strayed[player].of += endings.turns;
            felled[1 - player].won += endings.felled.taken, felled[1 - player].of += endings.felled.had;
            rests[player].won += endings.rests.taken, rests[player].of += endings.rests.had;
            sieges[player].won += endings.sieges.taken, sieges[player].of += endings.sieges.had;
            kills[player].won += endings.kills.taken, kills[player].of += endings.kills.had;
            heals[player].won += endings.heals.taken, heals[player].of += endings.heals.had;
            flames[player].won += endings.flames.taken, flames[player].of += endings.flames.had;
            lastFlames[player].won += endings.lastFlames.taken, lastFlames[player].of += endings.lastFlames.had;
            posts[player].won += endings.posts.taken, posts[player].of += endings.posts.had;
            arrivals[player].won += endings.arrivals.taken, arrivals[player].of += endings.arrivals.had;
            blows[player].won += endings.blows.taken, blows[player].of += endings.blows.had;
        }
        for (auto& reason : enumeratorsOf<wire::MatchResultReason>().declared)
            reasons.slot(std::string(reason.name)).add(int(outcome.end.reason) == reason.value);
        for (auto type : {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric})
            countMore(classes.slot(type), outcome, outcome.picked[0][int(type)], outcome.picked[1][int(type)]);
        for (auto& skill : enumeratorsOf<SkillType>().declared)
            if (auto type = SkillType(skill.value); type != SkillType::None) {
                auto used = [&](int side) {
                    return outcome.skills[side].contains(type) ? *outcome.skills[side].find(type) : 0;
                };
                countMore(skills.slot(type), outcome, used(0), used(1));
            }
        boards.slot(outcome.board).push_back(&outcome);
    }

    fmt::print("won by the first player {}\n", firstPlayer.text());
    fmt::print("won by side A          {}\n", sideA.text());
    fmt::print("\nturns ended                              first player     second player\n"
               "  with a blow still possible            {:16} {}\n  too tired for a blow                  {:16} {}\n"
               "  behind, and not as near as possible   {:16} {}\n  with somebody still to be felled      {:16} {}\n"
               "  with somebody idle for three          {:16} {}\n  with somebody far from his friends    {:16} {}\n"
               "pawns felled far from their friends     {:16} {}\n"
               "pawns at rest, away from flames         {:16} {}\n"
               "pawns who left a flame for nothing      {:16} {}\n"
               "pawns felled as soon as on a flame      {:16} {}\n"
               "blows at whom was hurt less             {:16} {}\n",
               spared[0].text(), spared[1].text(), tired[0].text(), tired[1].text(), stoodBack[0].text(),
               stoodBack[1].text(), mercies[0].text(), mercies[1].text(), idle[0].text(), idle[1].text(),
               strayed[0].text(), strayed[1].text(), felled[0].text(), felled[1].text(), rests[0].text(),
               rests[1].text(), posts[0].text(), posts[1].text(), arrivals[0].text(), arrivals[1].text(),
               blows[0].text(), blows[1].text());
    auto middle = [](std::vector<int>& values) {
        std::ranges::sort(values);
        return values.empty() ? 0 : values[values.size() / 2];
    };
    fmt::print("lost by the winner's commander          {:<16} {}\n", middle(losses[0]), middle(losses[1]));
    fmt::print("the lead changed in {}, the winner's commander was never hurt in {}\n", swung.text(), unhurt.text());
    fmt::print("\nchances taken                          first player     second player\n"
               "  to fell somebody                      {:16} {}\n  to heal who has lost half              {:16} {}\n"
               "  to hold one more flame                {:16} {}\n"
               "    with one or two pawns left          {:16} {}\n  to hurt somebody on a flame           {:16} {}\n",
               kills[0].text(), kills[1].text(), heals[0].text(), heals[1].text(), flames[0].text(), flames[1].text(),
               lastFlames[0].text(), lastFlames[1].text(), sieges[0].text(), sieges[1].text());
    fmt::print("\nended by\n");
    for (auto& [name, share] : reasons)
        if (share.won) fmt::print("  {:20} {}\n", name, share.text());
    fmt::print("\nwon by the side with more of a class\n");
    for (auto& [type, share] : classes)
        fmt::print("  {:20} {}\n", enumeratorsOf<PawnType>().name(int(type)), share.text());
    fmt::print("\nwon by the side that used a skill more often\n");
    for (auto& [type, share] : skills)
        fmt::print("  {:20} {}\n", enumeratorsOf<SkillType>().name(int(type)), share.text());
    fmt::print("\nboard                  matches  turns  minutes  first blow  commander fell\n");
    auto show = [](std::string_view name, const std::vector<const Outcome*>& matches) {
        auto median = [&](auto value) {
            std::vector<float> values;
            for (auto* match : matches) values.push_back(value(*match));
            std::ranges::nth_element(values, values.begin() + std::ssize(values) / 2);
            return values[values.size() / 2];
        };
        auto slain = std::ranges::count_if(
            matches, [](auto* match) { return match->end.reason == wire::MatchResultReason::KingSlayed; });
        fmt::print(
            "  {:20} {:7} {:6} {:8.1f} {:11} {:13.1f} %\n", name, matches.size(),
            median([](auto& match) { return float(match.turns); }), median([](auto& match) { return match.minutes(); }),
            median([](auto& match) { return float(match.firstBlow); }), 100. * double(slain) / double(matches.size()));
    };
    std::vector<const Outcome*> all;
    for (auto& [name, matches] : boards) {
        show(name, matches);
        all.insert(all.end(), matches.begin(), matches.end());
    }
    if (!all.empty()) show("all", all);
}

void reportMonth(const Ground& ground, std::uint64_t seed) {
    auto matches = drawMatches(ground, 200);
    auto amount = [](server::Currency currency, const BigInteger& value) {
        return value.approximate() / (currency == server::Currency::ZELT ? 1e18 : 1);
    };
    for (Plan plan : {Plan{"Claimer"}, Plan{.name = "Player", .claims = false},
                      Plan{.name = "Payer", .bought = "premium_medium"}}) {
        fmt::print("\n{}, {} matches a day\n", plan.name, plan.matches);
        for (auto& standing : live(plan, matches, {1, 7, 30}, seed)) {
            std::ranges::sort(standing.heroLevels, std::greater());
            std::string byLevel;
            for (auto& [level, count] : standing.items) byLevel += fmt::format(" {}: {}", level, count);
            fmt::print("  day {:2}  {}, season {}, VIP {}, heroes {}\n          {} chests opened, {} levels gained, {} "
                       "merged, {} gems set, "
                       "items by level {}\n",
                       standing.day, enumeratorsOf<wire::Rank>().name(int(standing.rank)), standing.seasonXp,
                       standing.vipXp, fmt::join(standing.heroLevels, " "), standing.chestsOpened,
                       standing.levelsGained, standing.merged, standing.gemsSet, byLevel);
            for (auto& [currency, turnover] : standing.turnover)
                if (auto received = amount(currency, turnover.received); received > 0)
                    fmt::print("          {:16} received {:8.0f}  spent {:8.0f}  {:3.0f} %\n",
                               enumeratorsOf<server::Currency>().name(int(currency)), received,
                               amount(currency, turnover.spent), 100 * amount(currency, turnover.spent) / received);
        }
    }
}

// Each plays his first ten matches, against rivals as strong as those before made them.
void reportBeginnings(const Ground& ground, const Options& options) {
    constexpr std::size_t matches = 10;
    struct Match {
        std::atomic<int> won = 0, challenge = 0;
    };
    std::array<Match, matches> all;
    std::atomic<int> next = 0;
    const auto player = playerOf(ground, options.players[0]);
    auto work = [&] {
        for (int i; (i = next++) < options.matches;) {
            server::Challenge challenge;
            for (std::size_t match = 0; match < matches; ++match) {
                Simulation simulation{ground, player, playerOf(ground.strengths, challenge.strength())};
                simulation.leaning = {.side = Player::A, .ranks = Ranks::First, .challenge = challenge.level};
                auto winner = simulation.play(options.seed + std::uint64_t(i) * (matches + 1) + match).end.winner;
                all[match].won += winner == Player::A;
                all[match].challenge += challenge.level;
                challenge = challenge.after(winner == Player::A   ? wire::MatchResultType::Win
                                            : winner == Player::B ? wire::MatchResultType::Lose
                                                                  : wire::MatchResultType::Draw);
            }
        }
    };
    std::vector<std::jthread> threads;
    for (unsigned i = options.threads; i > 0; --i) threads.emplace_back(work);
    threads.clear();
    fmt::print("match  won    challenge\n");
    const auto players = double(options.matches);
    for (std::size_t i = 0; i < matches; ++i)
        fmt::print("{:5} {:3.0f} % {:9.1f}\n", i + 1, 100 * all[i].won / players, all[i].challenge / players);
}

int compete(const Ground& ground, const Options& options) {
    auto strengths = ground.strengths;
    auto &values = strengths.at(options.strength), before = values;
    values = Contest{ground, options.seed, options.rounds, options.threads}.improve(values);
    Simulation match{ground, playerOf({values}, 0), playerOf({before}, 0)};
    auto trial = options;
    trial.matches = 2000, trial.seed = ~options.seed, trial.isEqual = trial.bare = true;
    Share won;
    auto outcomes = playAll(match, trial);
    for (std::size_t i = 0; i < outcomes.size(); ++i)
        if (auto winner = outcomes[i].end.winner; winner != Player::None)
            won.add(winner == (i % 2 ? Player::B : Player::A));
    fmt::print("the new values win {}\n", won.text());
    if (won.won * 2 <= won.of) return 1;
    writeFile("assets/Match/Strengths.json", toText(strengths));
    return 0;
}

int reportFaults(const std::vector<Outcome>& outcomes) {
    int faults = 0;
    for (auto& outcome : outcomes) {
        if (outcome.fault.empty()) continue;
        auto file = fmt::format("match-{}.json", outcome.recording.seed);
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
    if (options->show)
        simulation.watch = [before = std::make_shared<rules::MatchState>()](const rules::Match& match,
                                                                            const Request& request) {
            auto& state = match.state();
            if (before->phase == wire::MatchPhase::Playing) fmt::print("{}", tell(*before, state, request));
            if (request.code == wire::RequestCode::EndTurn)
                fmt::print("turn {}, {} plays\n{}\n", state.turns,
                           enumeratorsOf<Player>().name(int(state.currentPlayer)), draw(state));
            *before = state;
        };
    if (!options->replay.empty()) {
        Follower client;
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
