#pragma once

#include "server/World.h"
#include "tools/simulation/Simulation.h"

#include <map>

// What becomes of players who play every day: whether there is always something to improve, and nothing only piles up.
namespace tindlewick::simulation {

struct Plan {
    std::string name;
    int matches = 6;            ///< a day
    bool claims = true;         ///< whatever waits for a claim, each day
    std::string bought = {};    ///< once, for money: the shop's variant
};

/// A player's state after so many days.
struct Standing {
    int day = 0;
    wire::Rank rank{};
    int chestsOpened = 0, levelsGained = 0, merged = 0, gemsSet = 0;
    int wornPower = 0;    ///< of all that his army wears
    int seasonXp = 0, vipXp = 0;
    std::vector<int> heroLevels;
    std::map<int, int> items;    ///< by level
    Map<server::Currency, server::Turnover> turnover;
};

/// Plays through the functions that the game asks, in a world of its own. Matches end as drawn from these.
std::vector<Standing> live(const Plan& plan, const std::vector<Outcome>& matches, const std::vector<int>& days,
                           std::uint64_t seed);
std::vector<Outcome> drawMatches(const Ground& ground, int count);

}
