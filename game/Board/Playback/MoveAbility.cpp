/*
 * Plays what a pawn does without striking: walking its steps, and recovering hit points by itself.
 * Both abilities look the pawn up by id and end quietly if it isn't there. The outcome is set on
 * the pawn first, its new tile or its hit points, and what is seen follows.
 */
#include "game/Board/Playback/MoveAbility.h"

#include "game/Board/Entities/Animations/Movable.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Entities/Pawn.h"
#include "rules/HitBuilder.h"

namespace tindlewick::abilities {

DATA_ASSET(Ability<wire::MovePawnResponse>, SingleAsset)
DATA_ASSET(Ability<wire::Healing>, SingleAsset)
DATA_ASSET(MoveAbility, Ability<wire::MovePawnResponse>)
DATA_ASSET(SelfHealAbility, Ability<wire::Healing>)

Task<> MoveAbility::Exec(wire::MovePawnResponse answer, Ref<board::Board> board) {
    Ref<Pawn> mover = board->views().Pawns.Get(answer.mover);
    auto* tile = answer.steps.empty() ? nullptr : board->GetTile(answer.steps.back());
    if (!mover || !tile) co_return;
    killTweens(mover.get());    // he may still turn back from his last deed
    // Must come before the walk: whoever asks the board meanwhile finds him at the last step,
    // though his body is still on the way.
    mover->navigator().Place(tile);
    std::vector<vec3> path;
    for (auto* step : board->views().Tiles.At(answer.steps)) path.push_back(step->transform().position());
    if (auto* movable = mover->find<animations::Movable>()) co_await movable->Move(std::move(path));
    if (mover && !mover->isExecutingAction()) TurnBack(mover, _rotation).forget();    // he may strike already
}

Task<> SelfHealAbility::Exec(wire::Healing healing, Ref<board::Board> board) {
    Ref<Pawn> pawn = board->views().Pawns.Get(healing.target);
    if (!pawn) co_return;
    if (healing.heal > 0) {
        // The feedback takes hits, so the healing is dressed up as one, with the pawn as both
        // source and target. The hit points are changed separately below.
        auto hit = gameplay::HitBuilder::Target(healing.target, wire::TargetType::Pawn)
                       .Type(wire::HitType::Heal)
                       .WithEffect(wire::HitEffectType::Heal)
                       .Source(healing.target, wire::HitEffectSourceType::Pawn)
                       .Target(healing.target, wire::TargetType::Pawn)
                       .Value(healing.heal)
                       .Hitpoints(healing.hitpoints)
                       .Attribute(items::Attribute::Selfheal)
                       .Return()
                       .Build();
        pawn->healable().Heal(healing.heal, healing.hitpoints);
        if (pawn->feedback()) pawn->feedback()->Show(hit);
    }
    // A copy, because the parent, rotation and scale are set for this one pawn and the asset is
    // shared. The effect plays even if nothing was healed.
    auto effect = _visualEffect;
    effect.SetParent(&pawn->object()).SetRotation(lookRotation(vec3(0, 1, 0))).SetScale(_visualEffectScale);
    effect.Instantiate();
}

}
