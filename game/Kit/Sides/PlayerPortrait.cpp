/*
 * Gives a portrait the picture and, where it has one, the light of a player's commander.
 */
#include "game/Kit/Sides/PlayerPortrait.h"

#include "game/Core/Match/Match.h"
#include "game/Kit/Standing/RanksConfig.h"

namespace tindlewick::hud {

COMPONENT(PlayerPortrait, MatchWidget)

void PlayerPortrait::Init(wire::Player player) {
    // A player the match has no info on leaves the portrait as it is.
    auto* info = match().GetPlayerInfo(player);
    if (!info) return;
    if (auto look = _commanderConfig->GetAppearance(info->commander.type))
        _picture->setSprite(look->GetRandomBattlePreviewImage(player == match().player() ? standing::Location::Top
                                                                                         : standing::Location::Bottom));
    if (_light) _light->Init(info->commander.type);
}

}
