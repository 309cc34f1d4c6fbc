#pragma once

#include "engine/graphics/Meshes.h"
#include "game/Board/Effects/VisualEffect.h"
#include "game/Core/Audio/SoundEffect.h"
#include "protocol/BoardRecords.h"

namespace tindlewick::entities {

/// What breaks with a blast. Whom that reaches is the match's business; the picture on the ground shows its shape.
class Explosive : public Component {
public:
    void Setup(const board::ExplosiveObstacleBehaviour& parameters);
    board::ObstacleExplosiveType type() const { return _type; }
    Task<> Explode();    ///< ends when nothing is left to see

private:
    Ref<MeshRenderer> _model;
    Maybe<Decal> _decal;
    Map<board::ObstacleExplosiveType, Asset<Texture>> _decalTextures;
    float _flashDuration = 0.5f;
    int _flashCount = 3;
    Color _flashColor{1, 0, 0, 1};
    float _pulseSizeFactor = 1.2f, _scaleDownDuration = 0.2f;
    effects::VisualEffectDefinition _explosionEffect, _novaEffect, _groundCrackEffect;
    Asset<audio::SoundEffect> _fuseSoundEffect, _explosionSoundEffect;
    FIELDS(_model, _decal, _decalTextures, _explosionEffect, _novaEffect, _groundCrackEffect, _fuseSoundEffect,
           _explosionSoundEffect, _flashDuration, _flashCount, _flashColor, _pulseSizeFactor, _scaleDownDuration)

    board::ObstacleExplosiveType _type{};
};

}
