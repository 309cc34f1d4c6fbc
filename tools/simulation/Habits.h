#pragma once

#include "protocol/MatchRequests.h"
#include "rules/MatchState.h"
#include "rules/Rules.h"

#include <map>

// How well a side plays: what it could have done in its turns, and did or didn't.
namespace tindlewick::simulation {

/// What anybody sees who looks at the board: whether somebody can be felled, healed who has lost half of his points, or
/// put on a flame that isn't held, or whether an opponent on a flame can be hurt, or one who casts or heals.
struct Chances {
    bool kill = false, heal = false, flame = false, siege = false, caster = false;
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
    } kills, heals, flames, sieges, casters;    ///< turns with such a chance
    Taken lines;                                ///< turns against a mage; those after which one blow of his reaches two
    Taken lastWalks;     ///< of the last one or two pawns; those that led to no flame, nor to a blow
    Taken lastFlames;    ///< those of a side with no more than two pawns
    Taken posts;         ///< pawns on a flame; those who left it to opponents, and neither won another nor felled
    Taken blows;         ///< with somebody to choose; those at whom was hurt less than another
    int strayed = 0;     ///< somebody was far from his friends and near two opponents
    Taken felled;        ///< of the others; those who were as far from their friends
    Taken arrivals;      ///< pawns who took a flame; those who were felled at once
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

}
