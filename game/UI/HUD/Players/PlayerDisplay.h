#pragma once

#include "engine/widgets/Text.h"
#include "game/Kit/Sides/PlayerPortrait.h"
#include "game/UI/HUD/Emotes/EmoteDisplay.h"
#include "game/UI/HUD/Players/PlayerBars.h"

namespace tindlewick::hud {

ENUM(Location, std::int32_t, Left = 0, Right)

/// One of the two players: the commander with its hit points, and what stands on the board for that side.
class PlayerDisplay : public Panel {
public:
    void Init(wire::Player player);    ///< again at every turn change
    EmoteDisplay& emote() const { return *_emote; }

private:
    vec2 away() const override;
    Ref<PlayerPortrait> _portrait;
    Ref<PlayerUnitCounter> _unitCounter;
    Ref<PlayerHealthbar> _healthbar;
    Ref<PlayerAncientPowerBar> _ancientPowerBar;
    Ref<Text> _name;
    Ref<EmoteDisplay> _emote;
    Location _location = Location::Left;
    FIELDS(_portrait, _unitCounter, _healthbar, _ancientPowerBar, _name, _emote, _location)
};

}
