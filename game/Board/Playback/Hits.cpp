/*
 * Carries the effects of a hit over to the pawns and obstacles on the board. ApplyHitEffects finds
 * each effect's target by id, changes its hit points, shows the feedback and leaves it to react
 * whether the target flinches, dies or breaks; the attacks that were set off then go the same way.
 * React is meant to be called before it, as it plays what comes ahead of the change. The
 * coroutines hold weak references and check them again after a wait, since a pawn or the board may
 * be gone by then.
 */
#include "game/Board/Playback/Hits.h"

#include "engine/motion/Sway.h"
#include "game/Board/Entities/Animations/AnimationController.h"
#include "game/Board/Entities/Animations/AnimationEvents.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Entities/StatusVisuals.h"

namespace tindlewick::abilities {

using animations::AnimationController;
using animations::AnimationType;

// In seconds. A death waits no longer than longestSwing for the pawn's own clip to end;
// longestDeath goes with the wait for the end of the death itself.
constexpr float longestDeath = 2.5f, longestSwing = 3;

// ---- targets --------------------------------------------------------------------------------------------------------
static Target only(Pawn* pawn, Obstacle* obstacle) { return pawn && obstacle ? Target{} : Target{pawn, obstacle}; }

// Both views are asked, because the id alone doesn't tell which kind it is. An id found in neither
// gives an empty target, so callers check IsValid before they use object().
Target Target::From(const Guid& id, const board::Board& board) {
    auto views = board.views();
    return only(views.Pawns.Get(id), views.Obstacles.Get(id));
}
Target Target::From(SceneObject* object) {
    return object ? only(object->find<Pawn>(), object->find<Obstacle>()) : Target{};
}
SceneObject* Target::object() const { return pawn ? &pawn->object() : obstacle ? &obstacle->object() : nullptr; }

// ---- reactions ------------------------------------------------------------------------------------------------------
static bool isBusy(AnimationController& controller) {
    // Any connected clip counts, not just an attack. TriggerHit gives up on a busy pawn, while
    // TriggerDeath waits for it.
    return controller.IsActive(AnimationType::Attack) || controller.IsPlayableConnected();
}

/// Hangs in the air for a moment, so that it is seen.
static Task<> throwBack(Ref<AnimationController> controller, Pin<const AnimationClip> clip) {
    // In seconds. A clip of 1 s stands still at 0.2, goes on after another 0.22 and begins to
    // blend out at 0.8 of its own time, which is about 1.02 s after the start.
    constexpr float farthest = 0.2f, hang = 0.22f, blend = 0.2f;
    auto playing = controller->Connect(*clip, 1);
    auto token = playing.cancellationToken();
    auto playable = playing.playable();
    // Also true once the clip was cancelled or is gone, so that neither wait below can hang on a
    // time that won't come.
    auto reached = [&](float seconds) { return *token || !playable || playable->time >= double(seconds); };
    playing.BlendIn(0.05f).forget();
    co_await Until([&] { return reached(farthest); });
    if (playable) playable->playing = false;
    co_await Delay(int(hang * 1000));
    if (playable) playable->playing = true;
    co_await Until([&] { return reached(clip->length - blend); });
    co_await playing.BlendOut(blend);
}

// A flinch that comes at a busy moment is dropped, not put off. A heavy one falls back to the
// ordinary flinch where the skeleton has no such clip.
void TriggerHit(Pawn& pawn, bool isHeavy) {
    auto* controller = pawn.find<AnimationController>();
    if (!controller || isBusy(*controller)) return;
    auto* thrownBack = isHeavy ? pawn.find<Animator>()->skeleton().clip("Hit.Heavy") : nullptr;
    if (thrownBack) throwBack(controller, Pin<const AnimationClip>(thrownBack)).forget();
    else controller->TriggerHit();
}

Task<> TriggerDeath(Ref<Pawn> pawn) {
    pawn->SetNavigation(false);
    Ref<AnimationController> controller = pawn->find<AnimationController>();
    if (controller) {
        const double latest = Application::current().time() + double(longestSwing);
        // The controller is tested each time, since the pawn may vanish while this waits. After
        // the deadline the death starts even over a clip that still runs.
        co_await While([&] { return controller && isBusy(*controller) && Application::current().time() < latest; });
        if (controller) controller->TriggerDeath();
    }
    if (auto* moments = pawn ? pawn->find<animations::PawnAnimationEventsHandler>() : nullptr)
        co_await moments->Await(
            animations::PawnAnimationEvent::ActionEnd, [](auto& params) { return params.For(AnimationType::Death); },
            longestDeath);
    // Comes last, so that the body stays until its death was seen. It is reached without a
    // controller or an event handler too.
    if (pawn) pawn->killable().Kill();
}

static Task<> react(Target target, bool isKill, bool isDamage, bool isHeavy) {
    if (auto* pawn = target.pawn.get()) {
        if (isKill && pawn->attributes().killed()) TriggerDeath(pawn).forget();
        else if (isDamage) TriggerHit(*pawn, isHeavy);
    }
    // Breaking is waited for, while a pawn's death above is let go, so the next effect of the hit
    // doesn't wait for a dying pawn.
    auto* destructible = target.obstacle ? target.obstacle->destructible() : nullptr;
    if (!destructible) co_return;
    if (isKill && destructible->destroyed()) co_await destructible->Destroy();
    else if (isDamage) destructible->Hit().forget();
}

// What somebody does by hand shows at once where it strikes. The rest is told by who acted.
static bool isDealt(const wire::Hit::Effect& effect) {
    // Splits the effects in two: these show on the target in ApplyHitEffects, and the others are
    // left to ShowCombinedHitEffects.
    return effect.sourceType == wire::HitEffectSourceType::Pawn
           || effect.sourceType == wire::HitEffectSourceType::Obstacle;
}

static void show(const wire::Hit& hit, SceneObject& on) {
    if (auto* feedback = on.find<entities::ActionFeedback>()) feedback->Show(hit);
}

static void show(const wire::Hit& hit, const wire::Hit::Effect& effect, const Target& target,
                 const board::Board& board) {
    auto* attacker = board.views().Pawns.Get(effect.source);
    auto* pawn = target.pawn.get();
    // Looks at all effects on this target, not just the one at hand: feedback comes once for each
    // target, and the killing effect may be a later one.
    const bool isLost = pawn && pawn->isPlayerOwned() && pawn->feedback()
                        && std::ranges::any_of(hit.EffectsForTarget(effect.target), &wire::Hit::Effect::IsKill);
    if (isLost && attacker && attacker->isOpponentOwned())
        pawn->feedback()->ShowDefeat(attacker->type(), pawn->tile() ? &pawn->tile()->object() : nullptr);
    else show(hit, *target.object());
}

// ---- hits -----------------------------------------------------------------------------------------------------------
Task<> ApplyHitEffects(wire::Hit hit, Ref<board::Board> board, bool isHeavy) {
    // Attacks that were set off are kept until each effect of this hit has been applied.
    std::vector<wire::Attack> setOff;
    std::vector<Guid> shown;
    // A hit without effects still has to show something, so it is told on the one it was meant
    // for.
    if (auto missed = hit.effects.empty() && board ? Target::From(hit.target, *board) : Target{}; missed.IsValid())
        show(hit, *missed.object());
    for (auto& effect : hit.effects) {
        auto target = board ? Target::From(effect.target, *board) : Target{};
        if (!target.IsValid()) continue;
        auto& object = *target.object();
        bool isDamage = effect.type == wire::HitEffectType::Damage;
        if (auto* damageable = isDamage ? object.find<entities::Damageable>() : nullptr)
            damageable->Damage(effect.value, effect.hitpoints);
        // Whatever isn't damage is taken as healing. Both get the change and the hit points that
        // the match counts afterwards.
        if (auto* healable = isDamage ? nullptr : object.find<entities::Healable>())
            healable->Heal(effect.value, effect.hitpoints);
        // The feedback gets the whole hit, so once is enough: of two blows on one target both
        // change its hit points, but the second shows nothing more.
        if (isDealt(effect) && std::ranges::find(shown, effect.target) == shown.end()) {
            shown.push_back(effect.target);
            show(hit, effect, target, *board);
        }
        co_await react(target, effect.IsKill(), isDamage, isHeavy || hit.critical);
        if (effect.attack) setOff.push_back(*effect.attack);
    }
    // One after the other, each with its own chain. Heaviness isn't handed on: a hit that was set
    // off throws back only if it is critical itself.
    for (auto& attack : setOff)
        for (auto& next : attack.hits) co_await ApplyHitEffects(next, board);
}

void ShowCombinedHitEffects(Pawn& pawn, const std::vector<wire::Hit>& hits) {
    if (pawn.feedback()) pawn.feedback()->Show(hits, [](auto& effect) { return !isDealt(effect); });
}

/// Once the moment has stood still, and the farther the more it takes.
static void giveWay(Pawn& struck, const Pawn& attacker, const wire::Hit& hit) {
    int lost = 0;
    for (auto& effect : hit.EffectsForTarget(struck.id()))
        if (effect.type == wire::HitEffectType::Damage) lost += effect.value;
    if (!lost || &struck == &attacker) return;
    // Reaches its full 1 when a third of the maximum is lost. With 10 of 60 lost it is 0.5, which
    // gives a way of 0.15, a lean of 10 and a hold of 0.15. The inner max keeps a maximum of 0
    // from dividing by zero.
    const float weight = std::min(1.f, 3 * float(lost) / float(std::max(1, struck.attributes().maxHitpoints())));
    const bool isCommander = struck.type() == wire::PawnType::Commander;
    Sway::Give(struck.object(), struck.transform().position() - attacker.transform().position(),
               {.way = isCommander ? 0.1f : 0.1f + 0.1f * weight,
                .lean = isCommander ? 6 : 6 + 8 * weight,
                .wait = 0.06f,
                .hold = 0.1f + 0.1f * weight});
}

// Does nothing for an obstacle or without an attacker, as both the push and the defence need a
// direction between two pawns.
void React(Pawn* attacker, const wire::Hit& hit, const board::Board& board) {
    auto* struck = board.views().Pawns.Get(hit.target);
    if (struck && attacker) giveWay(*struck, *attacker, hit);
    if (auto* visuals = struck && attacker ? struck->find<entities::StatusVisuals>() : nullptr)
        visuals->Defend(*attacker, hit);
}

void ApplyStatusEffects(const wire::StatusEffects& effects, const board::Board& board) {
    for (auto& [id, list] : effects)
        if (auto* pawn = board.views().Pawns.Get(id); pawn && pawn->server()) pawn->statusEffects().Set(list);
}

}
