#pragma once

#include "game/Core/Communication/Types/MatchResponses.h"
#include "server/World.h"

namespace tindlewick::server {

/// Books a finished match, once for ever: result, rank, tokens, loot, experience, quests and tower of both sides in one
/// change. Asked again, it only tells the result of the first time.
wire::MatchResultResponse bookMatch(World& world, const std::string& matchId, const std::string& result);

/// From 1; who has more stars stands higher.
int rankingPosition(const World& world, const std::string& userId);

}
