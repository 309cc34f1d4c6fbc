#pragma once

#include "game/Board/Weapons/Projectile.h"
#include "game/Board/Weapons/Weapon.h"

namespace tindlewick::tools {

class Sword : public Weapon {
public:
    ToolType type() const override { return ToolType::Sword; }
    Task<> Use(std::vector<Blow> blows, std::optional<float> heightModifier) override;
};

/// Only seen: it follows the item of its knight as the sword does.
class Shield : public Weapon {
public:
    ToolType type() const override { return ToolType::Shield; }
    Task<> Use(std::vector<Blow> /*blows*/, std::optional<float> /*heightModifier*/) override { co_return; }
};

/// Strikes from afar: its missile meets every target on the way to the last one.
class RangedWeapon : public Weapon {
public:
    Task<> Use(std::vector<Blow> blows, std::optional<float> heightModifier) override;
    SceneObject* missile() const override { return _held ? &_held->object() : nullptr; }

protected:
    void Created() override;
    void HandleMoment(ToolAnimationEvent moment, const ToolAnimationEventParams& params) override;
    void HandleSkin() override;
    SceneObject* hand() const { return _hand.get(); }

private:
    void Load();

    Asset<SceneObject> _missile;
    Maybe<SceneObject> _hand;    // holds the next missile; none: one appears at the weapon's tip
    FIELDS(_missile, _hand)
    Ref<Projectile> _held;
};

/// The string of a bow: between draw and release its middle lies in the archer's hand.
class BowString : public Component {
public:
    void Draw(SceneObject* hand) { _hand = hand; }
    void Release();

private:
    void LateUpdate() override;
    float _releaseDuration = 0.3f;
    Ease _releaseEasing = Ease::OutElastic;
    vec3 _nock{0, -0.1f, 0};    // in the hand
    FIELDS(_releaseDuration, _releaseEasing, _nock)
    Ref<SceneObject> _hand;
    std::optional<vec3> _resting;
};

class Bow : public RangedWeapon {
public:
    ToolType type() const override { return ToolType::Bow; }

private:
    void HandleMoment(ToolAnimationEvent moment, const ToolAnimationEventParams& params) override;
};

/// Gathers light at its tip before it throws it.
class Staff : public RangedWeapon {
public:
    ToolType type() const override { return ToolType::Staff; }

private:
    void HandleMoment(ToolAnimationEvent moment, const ToolAnimationEventParams& params) override;
    effects::VisualEffectDefinition _chargeEffect;
    float _chargeInDuration = 0.45f, _chargeOutDuration = 0.12f;
    FIELDS(_chargeEffect, _chargeInDuration, _chargeOutDuration)
    Ref<SceneObject> _charge;
};

/// Lies in the left hand and lends its light to the mace in the right one.
class Book : public RangedWeapon {
public:
    ToolType type() const override { return ToolType::Book; }
};

}
