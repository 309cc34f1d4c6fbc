/*
 * Looks up what a class of pawn begins with and hands out a clone, so that a caller's changes
 * don't reach the config.
 */
#include "game/Core/Config/GameConfig.h"

namespace tindlewick::config {

DATA_ASSET(GameConfig, SingleAsset)

std::optional<items::PawnAttributes> GameConfig::GetPawnAttributes(items::PawnType type) const {
    auto* found = _pawnAttributes.find(type);
    return found ? std::optional(found->Clone()) : std::nullopt;
}

}
