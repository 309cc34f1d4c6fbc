#pragma once

#include "rules/Beginning.h"
#include "rules/RulesMatch.h"
#include "rules/boards/Boards.h"
#include "rules/computer/AI.h"
#include "tools/simulation/Follower.h"

#include <map>

// Whole matches without a player: for finding broken rules, and for judging the balance.

namespace tindlewick::simulation {

using wire::PawnType, wire::Player, wire::SkillType;

/// What all matches share, read once from assets/. Nobody changes it, so any thread may play with it.
struct Ground {
    wire::GetGameplayConfigurationResponse gameplay;
    std::vector<rules::Army> armies;    ///< of the world's own players, the weakest first
    std::vector<rules::Army> newcomers, firstRivals;
    std::vector<board::DrawnBoard> boards;
    std::vector<gameplay::ai::Parameters> strengths;    ///< of the computer, the weakest first

    static constexpr int worlds = 8;    ///< that the armies come from
    static Ground load();
};

/// Plays a side: what it does next, one thing or several in a row.
using Choose = std::function<std::vector<gameplay::ai::Choice>(const rules::Rules&, const rules::MatchState&, Random&)>;
/// Any legal action, but first what kind of thing to do: otherwise it would hardly do anything but walk.
std::vector<gameplay::ai::Choice> chooseByChance(const rules::Rules&, const rules::MatchState&, Random& random);
/// As somebody who has just learnt how: strikes whom it can, walks up to the nearest or to the next flame, and never
/// looks back.
std::vector<gameplay::ai::Choice> chooseAsNewcomer(const rules::Rules&, const rules::MatchState&, Random& random);

/// Whose armies play: everybody's, or those of the lowest, the middle or the highest third of the ranks.
/// First is one of a new player's first matches: he is the side that leans.
ENUM(Ranks, std::int32_t, All, Low, Middle, High, First)

/// A side whose army has four of one class and a mixed rest, against two of each. Without a side the armies are those
/// of two players of about the same rank, or two of each on both sides, to the last point the same.
struct Leaning {
    Player side{};
    PawnType type{};
    Ranks ranks{};
    bool isEqual = false;
    int challenge = 0;    ///< of a new player's rival
    FIELDS(side, type, ranks, isEqual, challenge)
};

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

/// What anybody sees who looks at the board: whether somebody can be felled, healed who has lost half of his points, or
/// put on a flame that isn't held, or whether an opponent on a flame can be hurt.
struct Chances {
    bool kill = false, heal = false, flame = false, siege = false;
    static Chances of(const rules::Rules& rules, const rules::MatchState& state);
};

/// How a side ended its turns of play.
struct Endings {
    int turns = 0;
    int spared = 0;       ///< somebody could still have struck
    int stoodBack = 0;    ///< flames burn its commander, and somebody could have come nearer to one
    int tired = 0;        ///< somebody faced an opponent and did nothing, for lack of stamina
    struct Taken {
        int had = 0, taken = 0;
        void add(bool isThere, bool isTaken) { had += isThere, taken += isThere && isTaken; }
    } kills, heals, flames, sieges;    ///< turns with such a chance
    Taken lastFlames;                  ///< those of a side with no more than two pawns
    Taken posts;        ///< pawns on a flame; those who left it to opponents, and neither won another nor felled
    Taken blows;        ///< with somebody to choose; those at whom was hurt less than another
    int strayed = 0;    ///< somebody was far from his friends and near two opponents
    Taken felled;       ///< of the others; those who were as far from their friends
    Taken arrivals;     ///< pawns who took a flame; those who were felled at once
    std::vector<Guid> arrived;      ///< in the last turn
    Taken rests;                    ///< of all who weren't on a flame, each turn: those who did nothing
    int mercies = 0;                ///< somebody could still have been felled
    int idle = 0;                   ///< somebody away from the flames did nothing for the third turn or more
    std::map<Guid, int> restful;    ///< for how many turns each has done nothing
    void countArrivals(const rules::MatchState& after);    ///< the opponents' turn
    void countBlow(const rules::MatchState& state, const wire::AttackRequest& blow);
    void count(const rules::Rules& rules, const rules::MatchState& state);
    void count(const rules::Rules& rules, const rules::MatchState& before, const Chances& chances,
               const rules::MatchState& after);
};

struct Outcome {
    Recording recording;
    std::string board;
    rules::MatchEnd end;
    int turns = 0, actions = 0;
    int firstBlow = 0;                ///< the turn of play in which a pawn was first attacked
    int picked[2][4] = {};            ///< by side and class
    Map<SkillType, int> skills[2];    ///< how often each side used them
    Endings endings[2];
    std::string fault;      ///< the first broken rule; the match stopped there
    std::string booked;     ///< the end as the game's server books it
    int winnersLoss = 0;    ///< what his commander lost
    int swings = 0;         ///< how often the other commander became the worse off

    /// As people play, with what they watch.
    float minutes() const { return (float(turns) * 6 + float(actions) * 4.5f) / 60; }
};

/// The match that a seed begins, with dice that began with it too; its board.
const board::DrawnBoard& begin(const Ground& ground, std::uint64_t seed, Random& dice, rules::Match& match,
                               Leaning leaning = {});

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

/// A state that no match can come to, in words; empty when all is well.
std::string faultOf(const rules::MatchState& state);
/// The board as text: knights, archers, mages and clerics by their letter, side B's in capitals.
std::string draw(const rules::MatchState& state);
/// A request in words, by whom it moved or hurt.
std::string tell(const rules::MatchState& before, const rules::MatchState& after, const Request& request);

}
