#pragma once

#include "game/Board/Effects/VisualEffect.h"
#include "game/Board/Entities/Animations/AnimationEvents.h"
#include "game/Core/Audio/SoundEffect.h"
#include "protocol/Attack.h"
#include "protocol/NftType.h"

namespace tindlewick {
class Model;
class Trail;
}

// What pawns fight with. A weapon hangs in a hand of its figure and follows the moments of its clips. When a blow lands
// is told by them and by the way that a missile flies, so it lands at the same moment on every machine.
namespace tindlewick::tools {

using animations::AnimationType;
using animations::ToolAnimationEvent;
using animations::ToolAnimationEventParams;
using animations::ToolType;

/// Somebody whom a weapon is to strike, and what the match says comes of it.
struct Blow {
    Ref<SceneObject> target;
    wire::Hit hit;
    bool misses() const { return hit.type == wire::HitType::Miss || hit.type == wire::HitType::Evasion; }
};

/// What one sees and hears of a weapon: its model, its trail, and what its blows leave behind.
class WeaponSkin : public Component {
public:
    void HandleMoment(ToolAnimationEvent moment);
    void Impact(const Blow& blow, vec3 point, vec3 from) const;
    SceneObject* point() const { return _point.get(); }      ///< its tip
    const Model* thrown() const { return _thrown.get(); }    ///< how its missile looks; none: as always

private:
    Task<> Start() override;

    Maybe<SceneObject> _point;
    Maybe<Trail> _trail;    // shines during the swing
    Asset<Model> _thrown;
    Map<ToolAnimationEvent, Asset<audio::SoundEffect>> _sounds;
    effects::VisualEffectDefinition _impactEffect, _criticalImpactEffect;
    Asset<audio::SoundEffect> _impactSound, _armorImpactSound, _shieldImpactSound, _missSound;
    FIELDS(_point, _trail, _thrown, _sounds, _impactEffect, _criticalImpactEffect, _impactSound, _armorImpactSound,
           _shieldImpactSound, _missSound)
};

/// Which skin an item gives to the weapons of one class.
class WeaponSkinDatabase : public DataAsset {
public:
    bool IsValid(items::NftType type) const;
    const SceneObject* Get(items::NftType type) const;    ///< the default for a type without an entry

private:
    wire::PawnType _pawnType = wire::PawnType::None;
    Asset<SceneObject> _default;
    Map<items::NftType, Asset<SceneObject>> _db;
    FIELDS(_pawnType, _default, _db)
};

class Weapon : public Component {
public:
    virtual ToolType type() const = 0;
    /// Strikes, and tells as each blow lands. It ends with the last one, or after its time limit. What flies rises by
    /// that share of its way, or as much as it needs.
    virtual Task<> Use(std::vector<Blow> blows, std::optional<float> heightModifier = {}) = 0;
    Event<Blow> OnImpact;

    bool ApplySkin(items::NftType type);    ///< false for an item of another class
    WeaponSkin* skin() const { return _skin.get(); }
    virtual SceneObject* missile() const { return nullptr; }    ///< that waits to be used

protected:
    void Created() override;
    virtual void HandleMoment(ToolAnimationEvent moment, const ToolAnimationEventParams& params);
    virtual void HandleSkin() {}                ///< it looks different now
    Task<> Reach(ToolAnimationEvent moment);    ///< of the attack
    void Impact(const Blow& blow);
    static void Warn(const std::vector<Blow>& blows);    ///< whom one misses steps aside, and shields are raised

private:
    void show(const SceneObject* skin);

    Asset<WeaponSkinDatabase> _skins;
    float _timeout = 2;
    FIELDS(_skins, _timeout)

    Ref<animations::ToolAnimationEventsHandler> _moments;
    Ref<WeaponSkin> _skin;
};

/// Puts something into the hand, and back to where it rests, at the moments at which the clips of its figure do so.
class WeaponEquipper : public Component {
public:
    void Equip() { hang(_equipSocket.get()); }
    void Unequip() { hang(_unequipSocket.get()); }

private:
    void Created() override;
    void hang(SceneObject* socket) const;

    Maybe<SceneObject> _weapon;
    Ref<SceneObject> _unequipSocket, _equipSocket;
    FIELDS(_weapon, _unequipSocket, _equipSocket)
};

}
