/*
 * Lets callers wait for the moves of an animated chest. Triggering a move sets a parameter of the
 * state machine and stores a promise under that move. The state behaviour resolves it when the
 * state is left, or starts a countdown on entering that Update runs down. Destroyed resolves what
 * is left, so nobody waits for a chest that is gone.
 */
#include "game/UI/Chests/ChestAnimation.h"

#include "engine/base/Enums.h"

namespace tindlewick::chests {

COMPONENT(ClaimableChestAnimationController, Component)
COMPONENT(ClaimableChestAnimationEvents, Component)
DATA_ASSET(ClaimableChestAnimationResolveBehaviour, StateBehaviour)

std::string_view ToTag(ClaimableChestAnimation animation) {
    // Apart from None, a tag is the enumerator's own name, so renaming one here means renaming the
    // tag in the animator too, or IsActive fails.
    return animation == ClaimableChestAnimation::None ? "BeforeFall" : nameOf(animation);
}

Promise<> ClaimableChestAnimationController::TriggerOpen() {
    // Out of turn nothing is triggered, and the caller gets a promise already kept and goes
    // straight on.
    return IsActive(ClaimableChestAnimation::Idle) ? Trigger("Open", ClaimableChestAnimation::Open)
                                                   : Promise<>::Resolved();
}
Promise<> ClaimableChestAnimationController::TriggerClose() {
    return IsActive(ClaimableChestAnimation::Open) ? Trigger("Close", ClaimableChestAnimation::Close)
                                                   : Promise<>::Resolved();
}
Promise<> ClaimableChestAnimationController::TriggerHide() {
    return IsActive(ClaimableChestAnimation::Close) ? Trigger("Hide", ClaimableChestAnimation::Hide)
                                                    : Promise<>::Resolved();
}
void ClaimableChestAnimationController::TriggerCancel() {
    if (auto* machine = _animator->machine()) machine->set(parameterId("Cancel"), 1);
}

Promise<> ClaimableChestAnimationController::Trigger(std::string_view parameter, ClaimableChestAnimation animation) {
    Resolve(animation);    // whoever waits for an earlier one has nothing more to see
    auto* machine = _animator->machine();
    const int id = parameterId(parameter);
    // Checked before a promise is stored, as no state would come to resolve it.
    if (!machine || !machine->HasParameter(id)) return Promise<>::Resolved();
    machine->set(id, 1);
    Promise<> promise;
    _promises.set(animation, promise);
    return promise;
}

bool ClaimableChestAnimationController::IsActive(ClaimableChestAnimation animation) const {
    // Before Created has run there is no animator, and the answer is no.
    auto* machine = _animator ? _animator->machine() : nullptr;
    return machine && machine->currentState().tag == ToTag(animation);
}
void ClaimableChestAnimationController::setSpeed(float speed) {
    if (auto* machine = _animator->machine()) machine->speed = speed;
}

void ClaimableChestAnimationController::Update() {
    if (_ending.left <= 0) return;
    // Counts at the machine's speed: at speed 2, one second of clip is over in half a second, and
    // a change of speed midway is followed.
    _ending.left -= Application::current().deltaTime() * float(_animator->machine()->speed);
    if (_ending.left <= 0) Resolve(_ending.animation);
}

void ClaimableChestAnimationController::Resolve(ClaimableChestAnimation animation) {
    auto* found = _promises.find(animation);
    if (!found) return;
    // Copied and taken out of the map first, because whoever waits may trigger the same move again
    // at once and store a new promise there.
    const auto promise = *found;
    _promises.erase(animation);
    promise.Resolve();
}

void ClaimableChestAnimationController::Destroyed() {
    for (auto& [_, promise] : std::exchange(_promises, {})) promise.Resolve();
}

// ---- states -------------------------------------------------------------------------------------------------------
void ClaimableChestAnimationResolveBehaviour::OnStateEnter(Animator& animator, const StateInfo& state) {
    auto* controller = animator.find<ClaimableChestAnimationController>();
    if (!controller || _whenToResolve != When::Done) return;
    auto& machine = animator.machine()->machine();
    auto* clip = animator.skeleton().clip(machine.clipOf(machine.state(machine.state(state.path))));
    // A looping clip has no end to count towards. The floor of 0.001 matters because Update takes
    // 0 for no countdown and would never resolve. A clip of 2 seconds at 0.5 resolves after 1.
    if (clip && !clip->loop)
        controller->ResolveAfter(_animationToResolve, std::max(clip->length * _resolveAtNormalizedTime, 0.001f));
}
void ClaimableChestAnimationResolveBehaviour::OnStateExit(Animator& animator, const StateInfo&) {
    auto* controller = animator.find<ClaimableChestAnimationController>();
    if (!controller) return;
    controller->StopResolving();
    if (_whenToResolve == When::Exit) controller->Resolve(_animationToResolve);
}

}
