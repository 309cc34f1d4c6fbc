/*
 * Plays an attack or a healing from the match's answer, step by step: turn to the target, start
 * the clip, apply the hits at the right moment, turn back. The figures may disappear during any
 * wait, so they are held by Ref and asked for again afterwards. In an attack the weapon's impacts
 * decide when a hit is applied, and what is left over is applied at the end. A healing has no
 * weapon and follows the clip's own event.
 */
#include "game/Board/Playback/AttackAbility.h"

#include "game/Board/Effects/Feedbacks.h"
#include "game/Board/Entities/Animations/AnimationEvents.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Weapons/Weapon.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::abilities {

using animations::AnimationController;
using animations::AnimationType;
using animations::PawnAnimationEvent;
using animations::PawnAnimationEventsHandler;
using tools::Blow;

DATA_ASSET(Ability<wire::AttackResponse>, SingleAsset)
DATA_ASSET(AttackAbility, Ability<wire::AttackResponse>)
DATA_ASSET(KnightAttackAbility, AttackAbility)
DATA_ASSET(ArcherAttackAbility, AttackAbility)
DATA_ASSET(MageAttackAbility, AttackAbility)
DATA_ASSET(ClericAttackAbility, AttackAbility)
DATA_ASSET(ClericHealAbility, Ability<wire::AttackResponse>)

namespace {

entities::Targets objectsOf(const std::vector<Blow>& blows) {
    entities::Targets objects;
    for (auto& blow : blows) objects.push_back(blow.target);
    return objects;
}

/// At the clip's beginning the pawn cries out, and whoever else listens to it hears whom it means.
template <class Caller, class Call>
Task<> announce(Ref<Pawn> pawn, AnimationType animation, entities::Targets targets, Call call, float timeout) {
    if (auto* moments = pawn->find<PawnAnimationEventsHandler>())
        co_await moments->Await(
            PawnAnimationEvent::ActionBegin, [animation](auto& params) { return params.For(animation); }, timeout);
    // The pawn is tested again because it may have gone during the wait.
    if (auto* caller = pawn ? pawn->template find<Caller>() : nullptr) (caller->*call)(targets);
}

}

Task<> AttackAbility::Exec(wire::AttackResponse answer, Ref<board::Board> board) {
    Ref<Pawn> attacker = board->views().Pawns.Get(answer.attack.attacker);
    std::vector<Blow> blows;
    // A hit whose target isn't on the board gets no blow, but it still counts in the combined
    // effects at the end.
    for (auto& hit : answer.attack.hits)
        if (auto target = Target::From(hit.target, *board); target.IsValid()) blows.push_back({target.object(), hit});
    if (!attacker || blows.empty()) co_return;

    // With several targets the attacker faces the last one.
    co_await TurnTo(attacker, blows.back().target->transform().position(), _preRotation);
    if (!attacker) co_return;    // the board is another one
    co_await Attack(attacker, std::move(blows), answer.statusEffects, board);
    if (!attacker) co_return;
    ShowCombinedHitEffects(*attacker, answer.attack.hits);
    // The run ends without waiting for the turn, and somebody killed stays as he lies.
    if (!attacker->attributes().killed()) TurnBack(attacker, _postRotation).forget();
}

Task<> AttackAbility::Attack(Ref<Pawn> attacker, std::vector<Blow> blows, wire::StatusEffects effects,
                             Ref<board::Board> board) {
    auto* controller = attacker->find<AnimationController>();
    // The clip starts before the weapon is used; its promise is kept and awaited only at the very
    // end.
    auto swing = controller ? controller->TriggerAttack() : Promise<>::Resolved();
    announce<entities::Attacker>(attacker, AnimationType::Attack, objectsOf(blows), &entities::Attacker::Attack,
                                 _animationTimeout)
        .forget();

    if (auto* weapon = attacker->object().findBelow<tools::Weapon>()) {
        Scope using_;
        // The listener refers to locals of this run, so the scope must take it off before they go.
        using_.atEnd(weapon->OnImpact.add(this, [&](const Blow& blow) {
            // A blow is found by its target and taken from the list before it lands. Two blows on
            // one target therefore need two impacts, and a further impact finds nothing and is
            // passed over.
            auto waiting = std::ranges::find(blows, blow.hit.target, [](auto& blow) { return blow.hit.target; });
            if (waiting == blows.end()) return;
            auto landed = *waiting;
            blows.erase(waiting);
            Land(attacker, landed, effects, board);
        }));
        // With the default of 2.5 the weapon has 5 seconds. Blows still in the list then land
        // below, each once, since those that landed have left it.
        co_await AtMost(2 * _animationTimeout, weapon->Use(blows));
    }
    // What no weapon brought there counts all the same.
    for (auto& blow : std::exchange(blows, {})) Land(attacker, blow, effects, board);
    co_await AtMost(_animationTimeout, swing);
}

void AttackAbility::Land(Ref<Pawn> attacker, const Blow& blow, const wire::StatusEffects& effects,
                         Ref<board::Board> board) {
    if (!blow.target) return;    // on a board that was made anew everybody has what the blow left him
    if (Ref<scenes::Feedbacks> feedbacks = _matchSubsystem->gameplay().Feedbacks) feedbacks->Hit(blow.hit);
    if (board) React(attacker.get(), blow.hit, *board);
    // Only the changes of these two are shown with the blow. AttackCommand applies the whole set
    // once the ability has ended, which also reaches pawns that no blow met.
    for (auto& id : {attacker ? attacker->id() : Guid(), blow.hit.target})
        if (auto* changed = effects.find(id); changed && board) ApplyStatusEffects({{id, *changed}}, *board);
    ApplyHitEffects(blow.hit, board).forget();
}

Task<> ClericHealAbility::Exec(wire::AttackResponse answer, Ref<board::Board> board) {
    auto& hits = answer.attack.hits;
    Ref<Pawn> healer = board->views().Pawns.Get(answer.attack.attacker);
    // The first hit names the one who is faced and carries the effect, though all hits are applied
    // below.
    Ref<SceneObject> target = hits.empty() ? nullptr : Target::From(hits[0].target, *board).object();
    if (!healer || !target) co_return;

    // Who heals himself has no direction to turn to.
    if (target != &healer->object()) co_await TurnTo(healer, target->transform().position(), _preRotation);
    if (!healer) co_return;
    auto* controller = healer->find<AnimationController>();
    auto blessing = controller ? controller->TriggerHeal() : Promise<>::Resolved();
    announce<entities::Healer>(healer, AnimationType::Heal, {target}, &entities::Healer::Heal, _animationTimeout)
        .forget();
    // The healing shows at the clip's Action moment, or at once if the healer has no handler for
    // such events.
    if (auto* moments = healer->find<PawnAnimationEventsHandler>())
        co_await moments->Await(
            PawnAnimationEvent::Action, [](auto& params) { return params.For(AnimationType::Heal); },
            _animationTimeout);

    if (!target) co_return;
    // A copy, because the definition belongs to the asset, which several runs may share.
    auto effect = _healEffect;
    effect.SetParent(target).SetRotation(lookRotation(vec3(0, 1, 0))).Instantiate();
    if (_healSound) _healSound->Play(*target);
    if (board) ApplyStatusEffects(answer.statusEffects, *board);
    for (auto& hit : hits) ApplyHitEffects(hit, board).forget();
    if (healer) ShowCombinedHitEffects(*healer, hits);
    co_await AtMost(_animationTimeout, blessing);
    if (healer) TurnBack(healer, _postRotation).forget();
}

}
