#pragma once

#include "protocol/MatchRecords.h"

// How strong the computer is in a player's ranked matches: as strong as he is doing. He always plays to win; the first
// rivals lead a weaker army. The more clearly he was beaten, the stronger his next army is and the more turns he thinks
// out, at last with more power than the player. He falls back with each defeat: most matches are close, and the player
// wins more than half of them.
namespace tindlewick::server {

struct Challenge {
    int level = 0;

    float share() const;                                              ///< of the player's own power
    float strength() const;                                           ///< of how he plays, see ai::parametersOf
    bool rivalBegins() const { return level < 3; }                    ///< and leaves his flames to be won back
    Challenge after(wire::MatchResultType result, int lost) const;    ///< with so many of the player's heroes
};

/// How much ancient power a player and a rival led when they last met.
struct Meeting {
    std::int32_t own = 0, rival = 0;
    FIELDS(own, rival)

    /// Of what the player leads by now: a rival grows too, but only half as much as he has, whatever the challenge asks
    /// for. Who has beaten him is no stronger than then, and a little weaker where that was too much for him.
    float share(float wanted, std::int32_t now, bool isVictor) const;
};

std::int32_t powerOfCore(const std::vector<wire::GameplayPawn>& army);    ///< of those who march

/// Dresses a computer's army for a match with the player's: with that share of its power, as far as its own things
/// allow. The power that everybody sees tells of it, and keeps to the limit of the player's rank.
void matchTo(std::vector<wire::GameplayPawn>& army, const std::vector<wire::GameplayPawn>& players, float share,
             std::int32_t mostPower = INT32_MAX);

}
