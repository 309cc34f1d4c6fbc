#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Renderer.h"
#include "engine/motion/Tween.h"
#include "game/Board/Effects/VisualEffect.h"
#include "game/Board/Entities/Locations.h"
#include "game/Core/Audio/SoundEffect.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::entities {

class Pawn;

/// A square that a side holds once one of its pawns ended a turn there. At every turn's start the points strike the
/// commander of the side that holds fewer.
class CapturePoint : public Component {
public:
    void Setup(board::BoardCoordinates coordinates, wire::Player player);
    board::BoardCoordinates coordinates() const { return _coordinates; }
    wire::Player capturedBy() const { return _capturedBy; }
    void Capture(wire::Player player);
    Task<> LaunchMissileAt(Ref<Pawn> pawn);    ///< ends when it has struck

private:
    struct SideLook {
        Color color;
        effects::VisualEffectDefinition nova, buff;
        FIELDS(color, nova, buff)
    };

    Task<> Start() override;
    const SideLook& lookOf(wire::Player player) const;
    void Colorize(wire::Player player);
    void tint(Color color) const;
    void raise(bool isFree) const;
    Task<> AwaitArrival(Ref<Pawn> pawn);
    void StartPreview(wire::Player player);    ///< a pawn stands there that may take it
    void StopPreview();
    void Flare(const effects::VisualEffectDefinition& effect);

    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<MeshRenderer> _model;
    Maybe<ParticleSystem> _flame;    // over the stone, in the colour of whoever holds it
    Maybe<SceneObject> _claim;       // around whoever is about to take it, in his
    SideLook _neutral, _player, _opponent;
    float _previewFadeDuration = 0.25f, _height = 0;    ///< of its stone, on which the marks of its square lie
    Asset<SceneObject> _missile;
    Location _missileTarget;
    float _missileTimeToImpact = 2;
    Asset<audio::SoundEffect> _captureSoundEffect, _missileSoundEffect;
    FIELDS(_matchSubsystem, _model, _flame, _claim, _neutral, _player, _opponent, _previewFadeDuration, _height,
           _missile, _missileTarget, _missileTimeToImpact, _captureSoundEffect, _missileSoundEffect)

    board::BoardCoordinates _coordinates;
    wire::Player _capturedBy{};
    Tween _coloring;
    bool _isPreviewing = false;
};

/// What a point throws at a commander. It rises first, bends towards its target, and is there on time, wherever that is
/// by then.
class CapturePointMissile : public Component {
public:
    Task<> Launch(bool isOwn, Ref<SceneObject> target, float timeToImpact);

private:
    void FixedUpdate() override;

    float _startingSteepness = 0.85f, _flatteningRate = 0.5f;
    Ref<SceneObject> _playerVisualEffect, _opponentVisualEffect;
    effects::VisualEffectDefinition _playerImpactEffect, _opponentImpactEffect;
    Asset<audio::SoundEffect> _impactSoundEffect;
    FIELDS(_startingSteepness, _flatteningRate, _playerVisualEffect, _opponentVisualEffect, _playerImpactEffect,
           _opponentImpactEffect, _impactSoundEffect)

    Ref<SceneObject> _target;
    vec3 _aim{0};    // where the target was last
    float _timeToImpact = 0, _elapsedTime = 0;
    std::optional<Promise<>> _impact;
};

}
