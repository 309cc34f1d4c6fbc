#pragma once

#include "game/Core/Audio/SoundEffect.h"
#include "game/UI/Loading/Loadable.h"
#include "game/UI/MainMenu/MainMenuController.h"

namespace tindlewick::mainmenu {

/// Shows the commanders one at a time, until the player has chosen.
class NewGameController : public Component {
public:
    void Next() { ShowCommander(standing::CommanderBeside(_currentCommander, 1), true); }
    void Previous() { ShowCommander(standing::CommanderBeside(_currentCommander, -1), true); }
    void ShowCommander(wire::CommanderType commander, bool playSfx);
    Task<> SaveCommander();

private:
    Task<> Start() override;

    Asset<standing::CommanderConfig> _commanderConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Maybe<loading::Loadable> _saveLoadable;
    Ref<Text> _commanderName, _commanderDescription;
    Map<wire::CommanderType, Asset<audio::SoundEffect>> _selectionSoundEffects;
    FIELDS(_commanderConfig, _profileSubsystem, _saveLoadable, _commanderName, _commanderDescription,
           _selectionSoundEffects)
    OPERATIONS(Next, Previous, SaveCommander)
    wire::CommanderType _currentCommander{};
};

}
