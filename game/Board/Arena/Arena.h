#pragma once

#include "engine/graphics/Mood.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::scenes {

/// The surroundings in which a board stands, and their music.
class Arena : public Component {
protected:
    void Created() override;
    void Update() override;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<match::GameplayFlow> _gameplayStateMachine;
    Maybe<SceneObject> _island;    // its front lies before whoever looks at the board, and his tent beside his army
    vec3 _middle{6, 0, 7};
    FIELDS(_matchSubsystem, _gameplayStateMachine, _island, _middle)

private:
    wire::Player _facing = wire::Player::A;
};

class TrainingGroundsArena : public Arena {
private:
    Task<> Start() override;
    Asset<AudioClip> _themeClip;
    Asset<AudioMixerGroup> _themeMixerGroup;
    float _themeVolume = 0.75f;
    FIELDS(_themeClip, _themeMixerGroup, _themeVolume)
};

/// Two themes run side by side from the start of the match, so that the change of a phase only fades between them.
class VedurevArena : public Arena {
private:
    Task<> Start() override;
    void Destroyed() override;
    void HandleGameplayStateChanged(match::GameplayStateId previous, match::GameplayStateId current);
    void HandlePhaseChanged(wire::MatchPhase phase);
    void findWeather();
    void FadeTo(float summoning, float playing, float seconds);

    Asset<AudioClip> _summoningPhaseThemeClip, _playingPhaseThemeClip;
    Asset<AudioMixerGroup> _mixerGroup;
    Map<std::string, Asset<Weather>> _weathers;    // of the fields in assets/Layouts
    float _targetVolume = 0.75f, _phaseChangeFadeDuration = 0.25f, _matchEndFadeDuration = 1;
    FIELDS(_summoningPhaseThemeClip, _playingPhaseThemeClip, _mixerGroup, _weathers, _targetVolume,
           _phaseChangeFadeDuration, _matchEndFadeDuration)

    Ref<AudioSource> _pickingOrPlacingPhasePlayer, _playingPhasePlayer;
};

}
