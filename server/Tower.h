#pragma once

#include "server/World.h"

// The battle tower: a ladder of places. Who wins an attack takes the defender's place; a place earns crystals.
namespace tindlewick::server {

/// All who are registered, from the first place on.
std::vector<std::string> towerOrder(const World& world);
wire::BattleTowerLeaderboardEntry towerEntry(const World& world, const std::string& userId);
/// The rank and its step that belong to a place; the first places are steps of their own.
std::pair<wire::BattleTowerRank, std::int32_t> towerRank(const World& world, int position);
wire::BattleTowerBracket towerBracket(const World& world, int position);

/// Whom a player can attack now. The list stays until it is drawn again or one of them is out of reach.
const std::vector<std::string>& challengers(World& world, const std::string& userId);
std::vector<std::string> drawChallengers(World& world, const std::string& userId,
                                         const std::vector<std::string>& butNot = {});

float towerEarnings(const World& world, const Account& account);    ///< unclaimed until now
void settleEarnings(World& world, const std::string& userId);       ///< before the place, and with it the rate, changes

struct TowerFight {
    std::string matchId, attacker, defender;
    bool isWon = false;    ///< by the attacker
    std::string zelt = "0";
};
void bookTowerFight(World& world, const TowerFight& fight);
/// The world's own players attack too, now and then.
void attackPlayers(World& world);
/// Below the first who is stronger, so that there is something to climb for.
void enterTower(World& world, const std::string& userId);
void leaveTower(World& world, const std::string& userId);

}
