#pragma once

#include "game/Core/Audio/SoundEffect.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/UI/MainMenu/Hub.h"

namespace tindlewick::mainmenu {

/// Where a new player begins: he is asked for his name, once, and then chooses one of the commanders.
class NewGameController : public Component {
public:
    void Next() { ShowCommander(standing::CommanderBeside(_currentCommander, 1), true); }
    void Previous() { ShowCommander(standing::CommanderBeside(_currentCommander, -1), true); }
    void ShowCommander(wire::CommanderType commander, bool playSfx);
    Task<> SaveCommander();

private:
    void Created() override { _cover->setAlpha(1); }
    Task<> Start() override;
    Task<> AskForName();

    Asset<standing::CommanderConfig> _commanderConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Maybe<loading::Loadable> _saveLoadable;
    Ref<OpacityGroup> _cover;    // over the whole screen, until there is somebody to see
    kit::AnimationSettingsFloat _awakeAnimation;
    Ref<Text> _commanderName, _commanderDescription;
    Map<wire::CommanderType, Asset<audio::SoundEffect>> _selectionSoundEffects;
    FIELDS(_commanderConfig, _profileSubsystem, _saveLoadable, _cover, _awakeAnimation, _commanderName,
           _commanderDescription, _selectionSoundEffects)
    OPERATIONS(Next, Previous, SaveCommander)
    wire::CommanderType _currentCommander{};
};

}
