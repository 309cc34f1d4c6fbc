#pragma once

#include "game/Core/Audio/SoundEffect.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/UI/MainMenu/Hub.h"

namespace tindlewick::mainmenu {

/// Where a new player begins: he sees the world, is asked for his name, once, and then chooses one of the commanders.
class NewGameController : public Component {
public:
    void Next() { ShowCommander(standing::CommanderBeside(_currentCommander, 1), true); }
    void Previous() { ShowCommander(standing::CommanderBeside(_currentCommander, -1), true); }
    void ShowCommander(wire::CommanderType commander, bool playSfx);
    Task<> SaveCommander();

private:
    void Created() override;
    Task<> Start() override;
    Task<> AskForName();

    Asset<standing::CommanderConfig> _commanderConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Maybe<loading::Loadable> _saveLoadable;
    Ref<OpacityGroup> _cover, _choice;    // the first dims the scene until the second can be made
    int _firstLook = 900;                 // milliseconds, before the player is asked for anything
    kit::AnimationSettingsFloat _awakeAnimation;
    Ref<Text> _commanderName, _commanderDescription;
    Map<wire::CommanderType, Asset<audio::SoundEffect>> _selectionSoundEffects;
    FIELDS(_commanderConfig, _profileSubsystem, _saveLoadable, _cover, _choice, _firstLook, _awakeAnimation,
           _commanderName, _commanderDescription, _selectionSoundEffects)
    OPERATIONS(Next, Previous, SaveCommander)
    wire::CommanderType _currentCommander{};
};

}
