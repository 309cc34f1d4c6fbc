#pragma once

#include "engine/scene/Catalog.h"
#include "engine/widgets/Widget.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Kit/Popups/Popup.h"

// What a popup has given flies as sparks to where it can be found from now on.
namespace tindlewick::ui {

/// Marks that place. The newest one counts.
class ImplodeParticleTarget : public Component {
    void Created() override;
    void Destroyed() override;
};

/// One of the sparks.
class SparkleController : public Component {
public:
    void PlayTargetSound();

private:
    Maybe<audio::AudioPlayer> _audioPlayer;
    FIELDS(_audioPlayer)
};

/// Lets sparks appear in the middle of the screen and fly to a widget, one after another.
class PopupImplodeController : public Component {
public:
    Task<> SpawnParticles(Ref<Rect> particleTarget);    ///< until the last one has arrived
    Event<> OnSequenceFinished;

private:
    Task<> Fly(Ref<Rect> particleTarget, vec2 place);

    Asset<SceneObject> _sparklePrefab;
    int _spawnRadius = 75, _particleAmount = 10;
    float _spawnDuration = 0.5f;
    Ease _spawnEase = Ease::OutBack;
    int _spawnDelay = 200;    // milliseconds
    float _moveDuration = 0.5f;
    Ease _moveEase = Ease::Linear;
    int _moveAnimationDelay = 500;
    Maybe<audio::AudioPlayer> _audioPlayer;
    FIELDS(OnSequenceFinished, _sparklePrefab, _spawnRadius, _particleAmount, _spawnDuration, _spawnEase, _spawnDelay,
           _moveDuration, _moveEase, _moveAnimationDelay, _audioPlayer)
};

/// Beside a Popup: its Yes lets the sparks fly.
class ImplodePopup : public Component {
public:
    void SetTargetTransform(Ref<Rect> target) { _targetTransform = target; }

private:
    Task<> Start() override;
    Task<> HandleYes();
    Asset<SceneObject> _implodePrefab;
    FIELDS(_implodePrefab)
    Ref<Rect> _targetTransform;    // none: the newest place
};

}
