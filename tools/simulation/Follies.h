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
    int exposed = 0;      ///< clerics and idle mages who walked in front of everybody, near to an opponent
    int halted = 0;       ///< turns ended with stamina left for the last step to a free flame
    int resigned = 0;     ///< turns begun behind, with a free flame in reach that he left empty
    int distant = 0;      ///< the same with none in reach, if nobody came nearer to one
    int frozen = 0;       ///< turns in which his last hero did nothing, though he could have struck somebody
    int spurned = 0;      ///< turns that won no flame, though somebody as safe there as elsewhere reached a free one
    int handed = 0;       ///< flames that somebody left and an opponent took in the next turn
    int asleep = 0;       ///< turns in which nobody did anything, though not all held flames
    int neglected = 0;    ///< the wounded whom a cleric beside them could have saved from the next blow
    int stray = 0;        ///< heroes who walked into the reach of three, far from their friends, for no flame or blow
    int rash = 0;         ///< the same for a blow, in a turn that felled nobody
    int hacked = 0;       ///< blows at what only stands around
    int lured = 0;        ///< heroes who left a flame for such a blow
    int cornered = 0;     ///< who walked beside an opponent whom they can't strike from there, for no flame
    int shuffled = 0;     ///< who only walked, for no flame, though they could have struck somebody at one
    int dawdled = 0;      ///< heroes who did nothing, with stamina left to come nearer to an opponent or a flame
    int returned = 0;     ///< who walked back to where they had come from in the turn before, for nothing
    int early = 0;        ///< heroes he lost in his first three turns, but for as many of the others'
    int abandoned = 0;    ///< who fell as soon as they stood alone in reach of two or more, and nobody else did
    int lingered = 0;     ///< the wounded who fell where they had stayed or gone, though they could have left all reach

    static constexpr const char* names[] = {"left alone whom a blow would fell",
                                            "left alone whom several would fell",
                                            "fell on a flame for nothing",
                                            "left a flame for nothing",
                                            "did nothing for three turns",
                                            "mages or clerics before the others",
                                            "stopped a step before a flame",
                                            "behind, left a free flame in reach",
                                            "behind, nearer to no free flame",
                                            "the last one stood still in reach",
                                            "took no free flame in reach",
                                            "left a flame to who took it next",
                                            "nobody did anything",
                                            "let a friend in need go unhealed",
                                            "walked alone before three",
                                            "struck alone before three",
                                            "struck a fence or crate",
                                            "left a flame for a fence or crate",
                                            "walked beside whom he can't strike",
                                            "walked, and could strike at a flame",
                                            "stood, and could come nearer",
                                            "walked to and fro",
                                            "lost early without return",
                                            "fell alone before two or more",
                                            "hurt, fell and could have left"};
    std::array<int, 25> all() const {
        return {spared,   scattered, wasted,  deserted, idle,      exposed,   halted,  resigned, distant,
                frozen,   spurned,   handed,  asleep,   neglected, stray,     rash,    hacked,   lured,
                cornered, shuffled,  dawdled, returned, early,     abandoned, lingered};
    }

    void strikes(const Guid& target) { _struck.insert(target); }
    void strikesThing(const Guid& striker) { ++hacked, _hackers.insert(striker); }
    /// At the end of his turn, with the state in which it began.
    void count(const rules::Rules& rules, const rules::MatchState& before, const rules::MatchState& after);
    /// At the end of his opponent's.
    void countLosses(const rules::MatchState& after);

private:
    struct Turn;    ///< as it began and ended
    void countMercies(const Turn& turn);
    void countFlamesSpurned(const Turn& turn);
    void countFlamesLeft(const Turn& turn);
    void countRest(const Turn& turn);
    void countWalk(const Turn& turn, const rules::PawnState& pawn);
    void countRisks(const Turn& turn);

    std::set<Guid> _struck, _hackers;      ///< this turn
    std::vector<Guid> _arrived;            ///< on flames, in the last turn
    std::vector<Guid> _alone, _wounded;    ///< in reach since the last turn
    int _turns = 0;
    std::vector<board::BoardCoordinates> _left;          ///< flames that were his, in the last turn
    std::map<Guid, int> _restful;                        ///< for how many turns each has done nothing
    std::map<Guid, board::BoardCoordinates> _origins;    ///< of those who only walked in the last turn
};

}
