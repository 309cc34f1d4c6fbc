#pragma once

#include "game/Board/Entities/Ground.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::entities {

class Locations;

/// The voice of a pawn: what it says when it is chosen, sets out, strikes, suffers and falls.
class Callouts : public Component {
public:
    void Refuse() const { Say(_refused); }    ///< an order that can't be carried out

private:
    Task<> Start() override;
    void Say(const Asset<audio::SoundEffect>& effect) const;
    Task<> HandleHeal(int amount, int hitpoints);

    Asset<audio::SoundEffect> _selection, _moving, _attack, _hit, _death, _heal, _refused;
    Asset<audio::SoundEffect> _flameOut;    // when it lies there
    float _healDelay = 0.2f;
    FIELDS(_selection, _moving, _attack, _hit, _death, _heal, _refused, _flameOut, _healDelay)

    Ref<Locations> _locations;
    Pin<audio::SoundEffectController> _greeting;    // of the latest selection
};

/// Its steps sound as the ground does on which it walks.
class Footsteps : public Component {
private:
    Task<> Start() override;
    void PlayFootstep() const;
    GroundType GetGround(vec3 location) const;

    int _groundLayer = 1 << Ground::layer;
    Map<GroundType, Asset<audio::SoundEffect>> _footstepEffects;
    FIELDS(_groundLayer, _footstepEffects)
};

}
