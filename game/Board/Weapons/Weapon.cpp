/*
 * Connects the moments of a figure's clips with what its weapon shows, plays and strikes.
 * Weapon::Created finds or makes the skin and subscribes to the animation events above it; those
 * meant for this tool are passed to the WeaponSkin, which handles sounds and the trail. Reach lets
 * an attack wait for one of these moments, and Impact then plays the result and raises OnImpact.
 * WeaponEquipper listens to the same events on its own, to move the object between its two
 * sockets.
 */
#include "game/Board/Weapons/Weapon.h"

#include "engine/graphics/Trail.h"
#include "game/Board/Entities/Animations/AnimationController.h"
#include "game/Board/Entities/Commander.h"
#include "game/Board/Weapons/HitPoint.h"

namespace tindlewick::tools {

COMPONENT(WeaponSkin, Component)
DATA_ASSET(WeaponSkinDatabase, DataAsset)
COMPONENT(Weapon, Component)
COMPONENT(WeaponEquipper, Component)

// Who carries a sword wears steel, and one of the commanders does.
static bool wearsArmor(const SceneObject& target) {
    // For a commander his type alone decides, whatever weapons he carries.
    if (auto* commander = target.find<entities::Commander>()) return commander->type() == wire::CommanderType::Rorevo;
    return std::ranges::any_of(target.findAllBelow<Weapon>(),
                               [](auto* weapon) { return weapon->type() == ToolType::Sword; });
}

static bool isShielded(const SceneObject& target) {
    auto* controller = target.find<animations::AnimationController>();
    return controller && controller->idle() == animations::Idle::Shielding;
}

// ---- skins ----------------------------------------------------------------------------------------------------------
Task<> WeaponSkin::Start() {
    if (_trail) _trail->setEmitting(false);
    return {};
}

void WeaponSkin::HandleMoment(ToolAnimationEvent moment) {
    if (auto* sound = _sounds.find(moment); sound && *sound) (*sound)->Play(transform().position());
    if (_trail && moment == ToolAnimationEvent::ActionBegin) _trail->setEmitting(true);
    if (_trail && moment == ToolAnimationEvent::ActionEnd) _trail->setEmitting(false);
}

void WeaponSkin::Impact(const Blow& blow, vec3 point, vec3 from) const {
    // The order matters: a miss outranks all else, then a raised shield, then armor. A missing
    // shield or armor sound falls through to the next case, in the end to the plain impact sound.
    auto& sound = blow.misses()                                    ? _missSound
                  : _shieldImpactSound && isShielded(*blow.target) ? _shieldImpactSound
                  : _armorImpactSound && wearsArmor(*blow.target)  ? _armorImpactSound
                                                                   : _impactSound;
    if (sound) sound->Play(point);
    if (blow.misses()) return;
    // Taken as a copy, so placing it below doesn't alter the skin's own definition. A critical hit
    // without an effect of its own gets the ordinary one.
    auto effect = blow.hit.critical && _criticalImpactEffect.HasPrefab() ? _criticalImpactEffect : _impactEffect;
    // Turned from the point of impact back towards where the blow came from.
    effect.SetPosition(point).SetRotation(lookRotation(from - point)).Instantiate();
}

bool WeaponSkinDatabase::IsValid(items::NftType type) const {
    return type != items::NftType::None && items::GetCategory(type) == items::Category::Weapon
           && items::GetPawnType(type) == _pawnType;
}
// An item that isn't valid for this class gets the default as well, so a caller who must tell them
// apart asks IsValid first.
const SceneObject* WeaponSkinDatabase::Get(items::NftType type) const {
    auto* entry = IsValid(type) ? _db.find(type) : nullptr;
    return entry ? entry->get() : _default.get();
}

// ---- weapons --------------------------------------------------------------------------------------------------------
void Weapon::Created() {
    _skin = findBelow<WeaponSkin>();
    // None is never valid, so this asks for the default skin. A skin already below, as in a copy,
    // is kept.
    if (!_skin && _skins) show(_skins->Get(items::NftType::None));
    _moments = findAbove<animations::ToolAnimationEventsHandler>();
    if (!_moments) return;
    auto follow = [this](auto& event, ToolAnimationEvent moment) {
        event.add(this,
                  [this, moment](const Asset<ToolAnimationEventParams>& params) { HandleMoment(moment, *params); });
    };
    follow(_moments->OnToolEquip, ToolAnimationEvent::Equip);
    follow(_moments->OnToolActionBegin, ToolAnimationEvent::ActionBegin);
    follow(_moments->OnToolAction, ToolAnimationEvent::Action);
    follow(_moments->OnToolActionEnd, ToolAnimationEvent::ActionEnd);
    follow(_moments->OnToolUnequip, ToolAnimationEvent::Unequip);
}

void Weapon::HandleMoment(ToolAnimationEvent moment, const ToolAnimationEventParams& params) {
    // One handler serves all tools of the figure, so moments for another tool or another kind of
    // animation are dropped here.
    const bool isDrawn = params.For(type(), AnimationType::Equip) || params.For(type(), AnimationType::Unequip);
    if (_skin && (isDrawn || params.For(type(), AnimationType::Attack))) _skin->HandleMoment(moment);
}

// Without an event handler it returns at once; otherwise _timeout limits the wait, so a clip that
// lacks the moment can't hold up the attack for good.
Task<> Weapon::Reach(ToolAnimationEvent moment) {
    if (_moments)
        co_await _moments->Await(
            moment, [type = type()](auto& params) { return params.For(type, AnimationType::Attack); }, _timeout);
}

void Weapon::Impact(const Blow& blow) {
    // If the target is gone, OnImpact isn't raised either, so nobody should count on one call for
    // each blow.
    if (!blow.target) return;
    auto from = transform().position();
    if (_skin) _skin->Impact(blow, hitPoint(*blow.target, from), from);
    OnImpact(blow);
}

void Weapon::Warn(const std::vector<Blow>& blows) {
    for (auto& blow : blows) {
        auto* controller = blow.target ? blow.target->find<animations::AnimationController>() : nullptr;
        // A figure that is already playing something isn't interrupted.
        if (!controller || controller->IsPlayableConnected()) continue;
        const auto idle = controller->idle();
        // Shielding comes first: whoever holds a shield up defends even against a blow that
        // misses. Stepping aside needs both a miss and the default idle.
        auto* reaction = idle == animations::Idle::Shielding                  ? "Defend"
                         : blow.misses() && idle == animations::Idle::Default ? "Evade.Side"
                                                                              : "";
        if (auto* clip = blow.target->find<Animator>()->skeleton().clip(reaction))
            controller->Play(Pin<const AnimationClip>(clip), 1, 0.08f, 0.2f).forget();
    }
}

bool Weapon::ApplySkin(items::NftType type) {
    if (!_skins || !_skins->IsValid(type)) return false;
    show(_skins->Get(type));
    return true;
}

void Weapon::show(const SceneObject* skin) {
    // Skins are told apart by object name, so showing the same one again neither rebuilds it nor
    // calls HandleSkin.
    if (_skin && skin && _skin->object().name() == skin->name()) return;    // a copy, a ghost say, brings its own
    for (auto& child : object().children()) Destroy(child);
    auto* made = skin ? Instantiate(*skin, &object()) : nullptr;
    if (!made) return;
    // Needed for the check above, which compares this name with that of the next skin.
    made->setName(skin->name());
    SetLayerRecursively(*made, object().layer);
    // Set before HandleSkin, so that overrides already find the new skin.
    _skin = made->find<WeaponSkin>();
    HandleSkin();
}

// ---- in the hand or put away ----------------------------------------------------------------------------------------
void WeaponEquipper::Created() {
    auto* moments = findAbove<animations::ToolAnimationEventsHandler>();
    if (!moments) return;
    // The parameters are ignored: any equip or unequip moment of the figure moves the object,
    // whichever tool it is for.
    moments->OnToolEquip.add(this, [this](auto&) { Equip(); });
    moments->OnToolUnequip.add(this, [this](auto&) { Unequip(); });
}

void WeaponEquipper::hang(SceneObject* socket) const {
    if (!_weapon || !socket) return;
    // The local pose is reset after the change of parent, so the socket alone decides where the
    // weapon sits and how it is turned. Without a socket it stays where it is.
    _weapon->setParent(socket, false);
    _weapon->transform().setLocalPosition(vec3(0));
    _weapon->transform().setLocalRotation(quat(1, 0, 0, 0));
}

}
