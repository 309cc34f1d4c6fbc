#pragma once

#include "protocol/MatchResponses.h"
#include "server/World.h"

namespace tindlewick::server {

/// Books a finished match, once for ever: result, rank, tokens, loot, experience, quests and tower of both sides in one
/// change. Asked again, it only tells the result of the first time.
wire::MatchResultResponse bookMatch(World& world, const std::string& matchId, const std::string& result);

/// What a ranked victory brings now.
BigInteger zeltOfVictory(const World& world, const Account& account, float multiplier = 1);
/// Draws what a match leaves behind, and gives it.
wire::ReceivedReward giveLoot(World& world, const std::string& userId, wire::RewardSourceType source,
                              const std::string& matchId);
/// The army that fights in such matches; those who attack the tower also defend it.
wire::ArmoryType armyFor(std::string_view mode);

/// From 1; who has more stars stands higher.
int rankingPosition(const World& world, const std::string& userId);

}
