/*
 * Hands one player to the portrait, the rows and the emote of a panel; for Player::None it returns
 * at once and they keep what they showed.
 */
#include "game/UI/HUD/Players/PlayerDisplay.h"

#include "game/Core/Match/Match.h"

namespace tindlewick::hud {

COMPONENT(PlayerDisplay, Panel)

vec2 PlayerDisplay::away() const { return {_location == Location::Left ? -rect().width() : rect().width(), 0}; }

void PlayerDisplay::Init(wire::Player player) {
    if (player == wire::Player::None) return;
    if (auto* info = match().GetPlayerInfo(player)) _name->setText(info->profile.userName);
    _portrait->Init(player);
    _unitCounter->Init(player);
    _healthbar->Init(player);
    _ancientPowerBar->Init(player);
    _emote->Init(player);
}

}
