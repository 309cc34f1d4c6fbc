#pragma once

#include "game/Core/Match/LocalMatchArmory.h"
#include "game/Core/Match/Match.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "rules/boards/EditorLayout.h"

namespace tindlewick::match {

/// Who somebody is in a match that no account stands behind.
struct CustomProfile {
    std::string userName;
    wire::Rank rank{};
    FIELDS(userName, rank)
};

/// A match on this device, as a designer prepared it: who plays whom, on which board, with which armies.
class LocalMatchSettings : public DataAsset {
public:
    MatchType Type() const { return _type; }
    Player player() const { return _player; }
    /// Where a script knows what each turn of the fight costs.
    const Map<Player, std::vector<std::int32_t>>& StaminaOfTurns() const { return _staminaOfTurns; }
    /// Absent where the player plays as himself.
    std::optional<Profiles> CustomProfiles() const;

private:
    friend MatchContext;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    std::optional<CustomProfile> _customPlayerProfile, _customOpponentProfile;
    MatchType _type = MatchType::Local;
    GameMode _mode{};
    Player _player = Player::A;
    Asset<board::EditorLayout> _layout;
    Map<Player, wire::MatchCommander> _commanders;
    Map<Player, Asset<LocalMatchArmory>> _armories;
    Map<Player, std::int32_t> _strengths;    ///< of the computer, where it plays a side: 0 the weakest to 2
    Map<Player, std::int32_t> _hitpoints;    ///< of commanders who have been burnt before
    Map<Player, std::vector<std::int32_t>> _staminaOfTurns;
    FIELDS(_configSubsystem, _profileSubsystem, _itemSubsystem, _customPlayerProfile, _customOpponentProfile, _type,
           _mode, _player, _layout, _commanders, _armories, _strengths, _hitpoints, _staminaOfTurns)
};

}
