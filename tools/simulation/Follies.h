#pragma once

#include "rules/MatchState.h"
#include "rules/Rules.h"

#include <map>
#include <set>

// What makes anybody who watches call a player stupid, in numbers of one match.
namespace tindlewick::simulation {

struct Follies {
    int spared = 0;       ///< turns in which he felled nobody and left alone whom one blow would have felled
    int scattered = 0;    ///< the same for those whom several blows together would have felled
    int wasted = 0;       ///< heroes who fell as soon as on a flame, and neither felled nor burned anybody
    int deserted = 0;     ///< flames left to opponents for nothing
    int idle = 0;         ///< heroes away from the flames who did nothing for three turns
    int exposed = 0;      ///< clerics who walked in front of everybody, near to an opponent
    int halted = 0;       ///< turns ended with stamina left for the last step to a free flame
    int resigned = 0;     ///< turns begun behind, with a free flame in reach that he left empty
    int distant = 0;      ///< the same with none in reach, if nobody came nearer to one
    int frozen = 0;       ///< turns in which his last hero did nothing, though he could have struck somebody

    static constexpr const char* names[] = {"left alone whom a blow would fell", "left alone whom several would fell",
                                            "fell on a flame for nothing",       "left a flame for nothing",
                                            "did nothing for three turns",       "clerics walked before the others",
                                            "stopped a step before a flame",     "behind, left a free flame in reach",
                                            "behind, nearer to no free flame",   "the last one stood still in reach"};
    std::array<int, 10> all() const {
        return {spared, scattered, wasted, deserted, idle, exposed, halted, resigned, distant, frozen};
    }

    void strikes(const Guid& target) { _struck.insert(target); }
    /// At the end of his turn, with the state in which it began.
    void count(const rules::Rules& rules, const rules::MatchState& before, const rules::MatchState& after);
    /// At the end of his opponent's.
    void countLosses(const rules::MatchState& after);

private:
    std::set<Guid> _struck;          ///< this turn
    std::vector<Guid> _arrived;      ///< on flames, in the last turn
    std::map<Guid, int> _restful;    ///< for how many turns each has done nothing
};

}
