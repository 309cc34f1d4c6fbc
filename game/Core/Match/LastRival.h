#pragma once

#include "game/Core/Match/Match.h"

namespace tindlewick::match {

/// What a side has left at the end: its heroes, and the life of its commander.
struct Remains {
    int heroes = 0, hitpoints = 0, maxHitpoints = 0;

    static Remains Of(Match& match, wire::Player player);
    bool areFew(wire::MatchResultReason reason) const;    ///< who won with so little nearly lost
};

/// Asked for at the result of a match: the hub begins the search.
struct SoughtRevenge {
    bool isSought = false;
};

/// Whom a player met in his last ranked match. Both remember how it ended.
struct LastRival {
    std::string name;
    bool hasWon = false, wasClose = false;    ///< the rival
    int power = 0;                            ///< of the player's army
    FIELDS(name, hasWon, wasClose, power)

    static std::optional<LastRival> Of(const std::string& userId);
    /// Once a match is over; one without a winner, or not for a rank, leaves no memory.
    static void Remember(Match& match, const wire::MatchResultResponse& result);
};

}
