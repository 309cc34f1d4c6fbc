/*
 * Plays out an attack whose blows are already decided. A sword deals them at the Action moment of
 * its animation; a ranged weapon sends off a missile and deals each blow when the flight has come
 * as far as its target. Between attacks the missile waits in _held, where Load puts it and from
 * where Use takes it. The animation's moments drive the rest: they refill the hand, draw and
 * release the bow string, and let the staff's charge grow and shrink.
 */
#include "game/Board/Weapons/Weapons.h"

#include "engine/graphics/Renderer.h"
#include "engine/motion/TransformTweens.h"
#include "game/Board/Weapons/HitPoint.h"

namespace tindlewick::tools {

COMPONENT(Sword, Weapon)
COMPONENT(Shield, Weapon)
COMPONENT(RangedWeapon, Weapon)
COMPONENT(Bow, RangedWeapon)
COMPONENT(Staff, RangedWeapon)
COMPONENT(Book, RangedWeapon)
COMPONENT(BowString, Component)

Task<> Sword::Use(std::vector<Blow> blows, std::optional<float> /*heightModifier*/) {
    Warn(blows);
    co_await Reach(ToolAnimationEvent::Action);
    for (auto& blow : blows) Impact(blow);
}

// ---- from afar ------------------------------------------------------------------------------------------------------
void RangedWeapon::Created() {
    Weapon::Created();
    // Must come before Load, which leaves a filled _held alone: a copied hand would otherwise get
    // a second missile.
    if (_hand) _held = _hand->findBelow<Projectile>();    // of one whom this is a copy of
    Load();
}

void RangedWeapon::Load() {
    if (_held || !_hand || !_missile) return;
    _held = Instantiate(*_missile, _hand.get())->find<Projectile>();
    SetLayerRecursively(_held->object(), object().layer);
    HandleSkin();
}

void RangedWeapon::HandleSkin() {
    // The plain model is read from the asset, not from the held missile, so that changing to a
    // skin without a missile of its own brings it back.
    auto* plain = _held ? _missile->findBelow<MeshRenderer>() : nullptr;
    auto* own = skin() ? skin()->thrown() : nullptr;
    if (plain) _held->findBelow<MeshRenderer>()->setModel(own ? own : plain->model());
}

void RangedWeapon::HandleMoment(ToolAnimationEvent moment, const ToolAnimationEventParams& params) {
    Weapon::HandleMoment(moment, params);
    // At these two moments Use may just have emptied the hand, and a refill would show the next
    // missile too early.
    if (moment != ToolAnimationEvent::Action && moment != ToolAnimationEvent::ActionEnd) Load();
}

Task<> RangedWeapon::Use(std::vector<Blow> blows, std::optional<float> heightModifier) {
    co_await Reach(ToolAnimationEvent::Action);
    auto* tip = skin() ? skin()->point() : nullptr;
    if (!_hand && _missile && tip) _held = Instantiate(*_missile, tip)->find<Projectile>();
    auto missile = std::exchange(_held, nullptr);
    std::erase_if(blows, [](auto& blow) { return !blow.target; });
    if (!missile || blows.empty()) co_return;

    const auto from = missile->transform().position();
    Warn(blows);
    const bool misses = blows.back().misses();
    auto aim = hitPoint(*blows.back().target, from);
    if (misses) {    // past him, and into the ground
        const auto way = aim - from;
        // Lengthens the way by 1.3 along the ground: a target 4 away gives 1.3 / 4 = 0.325, so the
        // aim lies 5.3 away. The floor of 0.1 avoids a division by zero for a target straight
        // above or below.
        aim += way * (1.3f / std::max(0.1f, glm::length(vec2(way.x, way.z))));
        aim.y = blows.back().target->transform().position().y;
    }
    auto flight = missile->Launch(aim, heightModifier);
    for (auto& blow : blows) {
        const auto place = blow.target ? hitPoint(*blow.target, from) : from;
        // The part of the flight after which this blow lands: a target 3 away, with the aim at 6,
        // is hit at 0.5. One that vanished during the wait counts as 0 and holds nothing up.
        const float share = std::min(1.f, glm::distance(from, place) / std::max(0.01f, glm::distance(from, aim)));
        co_await Until([&] { return flight.IsFinished() || missile->progress() >= share; }, 0);
        Impact(blow);
    }
    co_await IPromise(flight).settled();
    if (missile) missile->Land(misses ? nullptr : blows.back().target);
}

// ---- each in its own way --------------------------------------------------------------------------------------------
void Bow::HandleMoment(ToolAnimationEvent moment, const ToolAnimationEventParams& params) {
    RangedWeapon::HandleMoment(moment, params);
    auto* string = findBelow<BowString>();
    if (!string || !params.For(ToolType::Bow, AnimationType::Attack)) return;
    if (moment == ToolAnimationEvent::ActionBegin) string->Draw(hand());
    if (moment == ToolAnimationEvent::Action) string->Release();
}

void BowString::LateUpdate() {
    if (!_hand) return;
    auto& middle = find<Line>()->points[1];
    // Noted once, before the first pull moves the point; later draws would take a pulled place for
    // the resting one.
    if (!_resting) _resting = middle;
    middle = transform().toLocal(_hand->transform().toWorld(_nock));
}

void BowString::Release() {
    // Emptying _hand stops LateUpdate from writing the point that the tween is about to move.
    if (!std::exchange(_hand, nullptr) || !_resting) return;
    auto* line = find<Line>();
    tweenTo([line] { return line->points[1]; }, [line](vec3 place) { line->points[1] = place; }, *_resting,
            _releaseDuration)
        .ease(_releaseEasing)
        .target(this);
}

void Staff::HandleMoment(ToolAnimationEvent moment, const ToolAnimationEventParams& params) {
    RangedWeapon::HandleMoment(moment, params);
    if (!params.For(ToolType::Staff, AnimationType::Attack) || !skin() || !skin()->point()) return;
    if (moment == ToolAnimationEvent::ActionBegin) {
        auto effect = _chargeEffect;
        _charge = effect.SetParent(skin()->point()).SetScale(vec3(0)).Instantiate();
        if (_charge) tweenLocalScale(_charge->transform(), vec3(1), _chargeInDuration);
    }
    if (moment == ToolAnimationEvent::Action && _charge) {
        // The growing must end first, or two tweens would set the same scale. The effect is then
        // destroyed just when it has shrunk away.
        killTweens(_charge.get());
        tweenLocalScale(_charge->transform(), vec3(0), _chargeOutDuration);
        Destroy(std::exchange(_charge, nullptr), _chargeOutDuration);
    }
}

}
