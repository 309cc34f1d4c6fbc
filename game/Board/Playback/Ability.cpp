/*
 * Turns pawns on their spot while they take a stance, and puts a limit on waits. TurnTo and
 * TurnBack only choose stance and rotation; Turn does the work.
 */
#include "game/Board/Playback/Ability.h"

#include "engine/motion/TransformTweens.h"
#include "game/Board/Entities/Animations/Movable.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::abilities {

constexpr float longestStance = 2.5f;

// Whichever ends first ends the wait; 2.5 seconds become 2500 milliseconds.
Task<> AtMost(float seconds, IPromise awaited) { co_await Race({awaited, Delay(int(seconds * 1000))}); }

Task<> Turn(Ref<Pawn> pawn, animations::Stance stance, quat rotation, Turning turning) {
    killTweens(pawn.get());    // who turns back may have something new to do
    auto turned = tweenRotation(pawn->transform(), rotation, turning.duration)
                      .ease(turning.easing)
                      .target(pawn.get())
                      .ToPromise();
    auto* controller = pawn->find<animations::AnimationController>();
    // Turn and stance share one limit of 2.5 seconds.
    co_await AtMost(longestStance, All({turned, controller ? IPromise(controller->SetStance(stance)) : IPromise()}));
}
Task<> TurnTo(Ref<Pawn> pawn, vec3 place, Turning turning) {
    co_await Turn(pawn, animations::Stance::Action, lookRotation(place - pawn->transform().position()), turning);
}
Task<> TurnBack(Ref<Pawn> pawn, Turning turning) {
    // Without a Movable there is no rotation to go back to, and nothing happens.
    auto* movable = pawn ? pawn->find<animations::Movable>() : nullptr;
    if (movable) co_await Turn(pawn, animations::Stance::Idle, movable->InitialRotation, turning);
}

}
