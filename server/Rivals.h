#pragma once

#include "protocol/MatchRecords.h"

// How strong the computer is in a player's ranked matches: as strong as he is doing. A weak one has weaker heroes, but
// plays with sense: nobody enjoys beating a fool. It comes closer with each victory and falls back twice as far with
// each defeat, so that whoever wins two of three has found his match.
namespace tindlewick::server {

struct Challenge {
    static constexpr int equal = 3;    ///< from here on he plays as well as he can, and then has more power, too

    int level = 0;

    float share() const;                               ///< of the player's own power
    float strength() const;                            ///< of how he plays, see ai::parametersOf
    bool rivalBegins() const { return level == 0; }    ///< and leaves his flames to be won back
    Challenge after(wire::MatchResultType result) const;
};

/// Dresses a computer's army for a match with the player's: with that share of its power, as far as its own things
/// allow. The power that everybody sees tells of it, and keeps to the limit of the player's rank.
void matchTo(std::vector<wire::GameplayPawn>& army, const std::vector<wire::GameplayPawn>& players, float share,
             std::int32_t mostPower = INT32_MAX);

}
