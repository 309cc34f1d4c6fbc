#pragma once

#include "game/Board/Effects/VisualEffect.h"
#include "game/Board/Entities/Animations/AnimationType.h"
#include "game/Board/Entities/Conditions.h"
#include "game/Board/Entities/Locations.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::entities {

/// How one sees that a pawn is stunned, frozen or burning.
struct StatusVisual {
    Asset<SceneObject> effect;
    Location location;
    animations::Idle idle{};
    Asset<audio::SoundEffect> sound;        ///< when it begins
    effects::VisualEffectDefinition end;    ///< when it lets go
    Asset<audio::SoundEffect> endSound;
    effects::VisualEffectDefinition hit;    ///< when it hurts or heals
    Asset<audio::SoundEffect> hitSound;
    Asset<SceneObject> passOn;    ///< flies from the fallen to who struck him down
    FIELDS(effect, location, idle, sound, end, endSound, hit, hitSound, passOn)
};

class StatusEffectDatabase : public SingleAsset {
public:
    const StatusVisual* Get(wire::StatusEffectType type) const { return _statusEffects.find(type); }

private:
    Map<wire::StatusEffectType, StatusVisual> _statusEffects;
    FIELDS(_statusEffects)
};

/// Shows what holds the pawn beside it, as long as it does.
class StatusVisuals : public Component {
public:
    void Flare(wire::StatusEffectType type);    ///< it hurts, or heals
    void Defend(Component& attacker, const wire::Hit& hit);

private:
    Task<> Start() override;
    void Refresh();
    Task<> PassOn(Asset<SceneObject> missile, Ref<SceneObject> to);

    Asset<StatusEffectDatabase> _database;
    FIELDS(_database)

    Map<wire::StatusEffectType, Ref<SceneObject>> _shown;
};

}
