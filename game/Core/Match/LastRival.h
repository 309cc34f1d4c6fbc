#pragma once

#include "game/Core/Match/Match.h"

namespace tindlewick::match {

/// Whom a player met in his last ranked match. Both remember how it ended.
struct LastRival {
    std::string name;
    bool hasWon = false;    ///< the rival
    FIELDS(name, hasWon)

    static std::optional<LastRival> Of(const std::string& userId);
    /// Once a match is over; one without a winner, or not for a rank, leaves no memory.
    static void Remember(Match& match, wire::Player winner);
};

}
