#pragma once

#include "game/Core/Match/Match.h"

namespace tindlewick::hud {

/// In the order that the player chose on the army screens; none without such a choice.
bool SortLikeArmory(std::vector<wire::GameplayPawn>& pawns, match::Match& match);

}
