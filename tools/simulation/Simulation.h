#pragma once

#include "rules/RulesMatch.h"
#include "tools/simulation/Follies.h"
#include "tools/simulation/Follower.h"
#include "tools/simulation/Ground.h"
#include "tools/simulation/Habits.h"
#include "tools/simulation/Players.h"

// Whole matches without a player: for finding broken rules, and for judging the balance. A match begins on a Ground,
// two of the Players play it, a Follower sees it as a client does, Faults are what must never happen, and Habits tell
// how well each side played.
namespace tindlewick::simulation {

struct Request {
    wire::RequestCode code{};
    std::string payload;
    FIELDS(code, payload)
};
/// Enough to play a match again, step by step.
struct Recording {
    std::uint64_t seed = 0;
    Leaning leaning;
    std::vector<Request> requests;
    FIELDS(seed, leaning, requests)
};

struct Outcome {
    Recording recording;
    std::string board;
    rules::MatchEnd end;
    Player begins{};    ///< to play, once all stand on the board
    int turns = 0, actions = 0;
    int firstBlow = 0;                ///< the turn of play in which a pawn was first attacked
    int picked[2][4] = {};            ///< by side and class
    int lost[2] = {};                 ///< heroes
    Map<SkillType, int> skills[2];    ///< how often each side used them
    Endings endings[2];
    Follies follies[2];
    std::string fault;           ///< the first broken rule; the match stopped there
    std::string booked;          ///< the end as the game's server books it
    bool isBurned[2] = {};       ///< his commander, once or more
    int winnersLoss = 0;         ///< what his commander lost
    int swings = 0;              ///< how often the other commander became the worse off
    double thought[2] = {};      ///< milliseconds of a processor
    std::vector<int> leads{};    ///< of A's commander over B's, after each turn of play
    int middleLead() const { return leads.empty() ? 0 : leads[leads.size() / 2]; }

    /// As people play, with what they watch.
    float minutes() const { return (float(turns) * 6 + float(actions) * 4.5f) / 60; }
};

struct Simulation {
    const Ground& ground;
    Choose a = chooseByChance, b = chooseByChance;
    std::function<void(const rules::Match&, const Request&)> watch{};    ///< after every request
    Follower* client = nullptr;                                          ///< must have the match as it is, all the time
    Leaning leaning{};

    /// The same seed gives the same match, to the last byte.
    Outcome play(std::uint64_t seed) const;
    Outcome replay(const Recording& recording) const;

private:
    template <class Next> Outcome run(std::uint64_t seed, Leaning leaning, Next next) const;
};

}
