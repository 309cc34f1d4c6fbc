/*
 * Plays a pawn's animations through a graph of its own: a mixer whose first input is the state
 * machine and whose second is an extra slot for a single clip, mixer or machine. Requests set
 * parameters of the state machine and hand out promises, which are resolved when the machine
 * reports through PawnEventDispatcher that a state was entered or left. Most requests call
 * Interrupt first, which empties the extra slot and cancels whoever was playing in it. Created has
 * to run before any of this has an effect.
 */
#include "game/Board/Entities/Animations/AnimationController.h"

#include "engine/base/Enums.h"
#include "game/Board/Entities/Animations/ApplyRootMotion.h"

namespace tindlewick::animations {

COMPONENT(AnimationController, Component)
DATA_ASSET(PawnEventDispatcher, StateBehaviour)

using Params = AnimationControllerParams;

std::string_view ToTag(AnimationType type) { return nameOf(type); }

std::optional<int> AnimationControllerParams::GetIdleParam(Idle idle) {
    switch (idle) {
    case Idle::Stunned: return STUNNED_BOOL;
    case Idle::Sleeping: return SLEEPING_BOOL;
    case Idle::Shielding: return SHIELDING_BOOL;
    default: return {};
    }
}

void AnimationController::Created() {
    _animator = find<Animator>();
    _rootMotionApplier = find<ApplyRootMotion>();
    _animator->dropStateMachine();
    auto& graph = _animator->createGraph(object().name() + " Animation Graph");
    _mixer = &graph.create<MixerPlayable>(2);
    _animator->setSource(*_mixer);
    // Without a controller asset the mixer still serves the extra slot, but _base stays empty;
    // hence the many checks for it.
    if (!_animatorController) return;
    _base = &graph.create<MachinePlayable>(_animatorController);
    _mixer->Connect(0, *_base, 1);
    // A random offset keeps pawns with the same idle cycle from moving in step.
    _base->set(Params::CYCLE_OFFSET_FLOAT, Application::current().random().value());
}

// Raises the current token, so that a Play still waiting on it comes to its end.
void AnimationController::Destroyed() { *_cts = true; }

Task<> AnimationController::StandStill(float seconds) {
    co_await scope.join();
    // Any speed but 1 means that a standstill is already running; a second one would disturb its
    // timing.
    if (!_mixer || _mixer->speed != 1) co_return;
    // Still, then twice as fast, then normal: the second step makes up for the first. With 0.06 s
    // each, 0.12 s pass and 0.06 * 2 = 0.12 s of animation have been played.
    for (double speed : {0., 2., 1.}) {
        _mixer->speed = speed;
        if (speed != 1) co_await WaitFor::Seconds(seconds);
    }
}

// ---- stances --------------------------------------------------------------------------------------------------------
Stance AnimationController::stance() const { return get(Params::ACTION_STANCE_BOOL) ? Stance::Action : Stance::Idle; }

void AnimationController::write(Stance stance) {
    // Walking leads back to the stance it began in; whoever waits for the new one gets it when the pawn stands.
    _stanceAfterWalk.reset();
    if (IsMoving()) _stanceAfterWalk = stance;
    else if (_base) _base->set(Params::ACTION_STANCE_BOOL, stance == Stance::Action);
}

Promise<> AnimationController::SetStance(Stance stance, bool instant) {
    // A stance put off until the end of a walk counts as the present one. Asking for it again
    // returns a resolved promise at once, though the pawn is still walking; asking for the other
    // one replaces it.
    if (stance == _stanceAfterWalk.value_or(this->stance())) return Promise<>::Resolved();
    Interrupt();
    // The flag goes up before the stance changes, so that it already holds when the machine looks
    // for its transition.
    if (instant) EnableInstantFlag().forget();
    write(stance);
    Promise<> promise(scope);    // who falls never gets there
    (stance == Stance::Action ? _actionStancePromises : _idleStancePromises).push_back(promise);
    return promise;
}

Task<> AnimationController::EnableInstantFlag() {
    if (!_base || !CheckAndSet(*_base, Params::INSTANT_BOOl, true)) co_return;
    co_await Delay(int(_instantFlagResetDelay * 1000));
    // The state machine may have gone during the delay, so it is checked once more.
    if (_base) Set(*_base, Params::INSTANT_BOOl, false);
}

Idle AnimationController::idle() const {
    // The order is a ranking: if several flags are set, stunned comes before sleeping and sleeping
    // before shielding.
    for (auto idle : {Idle::Stunned, Idle::Sleeping, Idle::Shielding})
        if (get(*Params::GetIdleParam(idle))) return idle;
    return Idle::Default;
}
void AnimationController::SetIdle(Idle idle) {
    if (!_base) return;
    // Exactly the wanted flag is set and the others cleared; Default therefore clears all three.
    for (auto one : {Idle::Stunned, Idle::Sleeping, Idle::Shielding})
        _base->set(*Params::GetIdleParam(one), one == idle);
}

// ---- moves ----------------------------------------------------------------------------------------------------------
Promise<> AnimationController::trigger(int id) {
    // Outside the action stance nothing is played and the promise is resolved at once, so callers
    // need not tell the cases apart.
    if (!InActionStance()) return Promise<>::Resolved();
    Interrupt();
    if (!CheckAndTrigger(*_base, id)) return Promise<>::Resolved();
    // The move counts as over when the machine next enters ActionIdle, so its promise waits in the
    // same list as those for the action stance.
    return _actionStancePromises.emplace_back(scope);
}

bool AnimationController::HasEvadeDirections() const {
    return _base && HasParameter(*_base, Params::EVADE_DIRECTION_INT);
}
Promise<> AnimationController::TriggerEvade(EvadeDirection direction) {
    // The direction must be in place before the trigger fires, as the machine may choose its
    // transition by it.
    if (InActionStance()) _base->set(Params::EVADE_DIRECTION_INT, float(direction));
    return trigger(Params::EVADE_TRIGGER);
}

Promise<> AnimationController::TriggerHit() {
    Interrupt();
    if (!_base || !CheckAndSet(*_base, Params::HIT_BOOL, true)) return Promise<>::Resolved();
    // The new promise is stored before the old one is resolved, because whoever wakes up may call
    // TriggerHit again. For the same reason the one to return is copied beforehand.
    auto earlier = std::exchange(_hitPromise, Promise<>());    // whoever waits for it would wait for ever
    auto promise = *_hitPromise;
    if (earlier) earlier->Resolve();
    return promise;
}

void AnimationController::TriggerDeath() {
    Interrupt();
    // The flag stays set until Cancel clears it.
    if (_base) CheckAndSet(*_base, Params::DEAD_BOOL, true);
}

void AnimationController::Cancel() {
    if (!_base) return;
    Interrupt();
    // Pending triggers are cleared before the cancel trigger is set; the other way round it would
    // be wiped out with them.
    _base->resetTriggers();
    CheckAndTrigger(*_base, Params::CANCEL_TRIGGER);
    _base->set(Params::DEAD_BOOL, 0);
    _base->set(Params::HIT_BOOL, 0);
}

void AnimationController::ForceState(std::string_view path) {
    if (_base) _base->Play(path);
}

bool AnimationController::IsActive(AnimationType type) const {
    auto tag = ToTag(type);
    // An empty tag is ruled out, or it would match every state that has none.
    return _base && !tag.empty() && _base->currentState().tag == tag;
}

// ---- walking --------------------------------------------------------------------------------------------------------
void AnimationController::setMove(bool move) {
    if (!_base) return;
    // The move flag has to fall first: write puts a stance off for as long as the pawn is moving,
    // and would only store this one again.
    _base->set(Params::MOVE_BOOL, move);
    if (!move && _stanceAfterWalk) write(*_stanceAfterWalk);
}

void AnimationController::SetVelocity(vec2 velocity, std::optional<bool> move) {
    // A caller's own word on moving goes before the threshold.
    bool moves = move.value_or(glm::length(velocity) >= _moveMagnitudeThreshold);
    if (moves != IsMoving()) setMove(moves);
    if (!_base) return;
    _base->set(Params::VELOCITY_X_FLOAT, velocity.x);
    _base->set(Params::VELOCITY_Y_FLOAT, velocity.y);
}
void AnimationController::SetVelocity(vec3 velocity, std::optional<bool> move) {
    // The threshold is measured on the whole vector, height included, while only x and z reach the
    // machine. A velocity straight up can thus count as moving with both parameters at 0.
    SetVelocity(vec2(velocity.x, velocity.z), move.value_or(glm::length(velocity) >= _moveMagnitudeThreshold));
}

Task<> AnimationController::EnableRotation() {
    if (_rootMotionApplier) _rootMotionApplier->UpdateRotation = true;
    co_await WaitFor::Frames(1);
}
void AnimationController::DisableRotation() {
    if (_rootMotionApplier) _rootMotionApplier->UpdateRotation = false;
}

// ---- the extra slot -------------------------------------------------------------------------------------------------
void AnimationController::Interrupt() {
    *std::exchange(_cts, std::make_shared<bool>(false)) = true;
    if (!_mixer) return;
    // The state machine gets its full weight back at once, without a blend, whatever the extra
    // slot had taken from it.
    _mixer->inputs[0].weight = 1;
    // The slot is emptied before its node is destroyed, so the mixer never holds a node that is
    // gone.
    auto node = std::exchange(_mixer->inputs[1], {}).node;
    if (node) node->graph().destroy(*node);
}

template <class T> PlayableController<T> AnimationController::connect(T& playable) {
    // Interrupt comes first because it also makes a new token. Taken before it, the token would be
    // the one just raised, and the new playable would count as cancelled from the start.
    Interrupt();
    return {*_mixer, playable, _cts};
}
PlayableController<ClipPlayable> AnimationController::Connect(const AnimationClip& clip, double speed) {
    return connect(AsPlayable(clip, _mixer->graph(), speed));
}
PlayableController<MixerPlayable> AnimationController::Connect(int inputs) {
    return connect(_mixer->graph().create<MixerPlayable>(inputs));
}
PlayableController<MachinePlayable> AnimationController::Connect(Asset<StateMachine> machine) {
    return connect(_mixer->graph().create<MachinePlayable>(machine));
}

bool AnimationController::IsPlayableConnected() const { return _mixer && _mixer->inputs[1].node; }

Task<> AnimationController::Play(Pin<const AnimationClip> clip, float speed, float blendIn, float blendOut) {
    // Each blend gets at most half the clip, so that the two cannot overlap: with a clip of 1 s, a
    // blend of 0.8 s is cut to 0.5 s.
    float most = clip->length / 2;
    blendIn = std::clamp(blendIn, 0.f, most), blendOut = std::clamp(blendOut, 0.f, most);

    auto controller = Connect(*clip, speed);
    auto token = controller.cancellationToken();
    auto playable = controller.playable();
    co_await controller.BlendIn(blendIn);
    // A clip of 2 s with a blend of 0.25 s begins to fade at 1.75 s. An interrupted one never gets
    // that far, so the token and the missing playable end the wait too.
    co_await Until([&] { return *token || !playable || playable->time >= double(clip->length - blendOut); });
    co_await controller.BlendOut(blendOut);
}

// ---- told by the state machine --------------------------------------------------------------------------------------
static AnimationType typeOf(const StateInfo& state) {
    auto* found = enumeratorsOf<AnimationType>().find(state.tag);
    // A tag that names no AnimationType counts as Idle, so entering such a state also resolves
    // those who wait for the idle stance.
    return found ? AnimationType(found->value) : AnimationType::Idle;
}

void AnimationController::OnStateEnter(const StateInfo& state) {
    // Whoever goes on may ask for the next one: only those who wait now are told.
    auto resolve = [](std::vector<Promise<>>& waiting) {
        for (auto& promise : std::exchange(waiting, {})) promise.Resolve();
    };
    switch (typeOf(state)) {
    case AnimationType::Idle: return resolve(_idleStancePromises);
    case AnimationType::ActionIdle: return resolve(_actionStancePromises);
    case AnimationType::Hit:
        // The machine is passed as a parameter, not captured: the lambda is gone after this
        // statement, while parameters live on in the coroutine. Clearing the flag a frame after
        // entry keeps the same hit from being played again.
        return [](Ref<MachinePlayable> base) -> Task<> {
            co_await WaitFor::Frames(1);
            if (base) Set(*base, Params::HIT_BOOL, false);
        }(_base)
                                                    .forget();
    default: return;
    }
}

void AnimationController::OnStateExit(const StateInfo& state) {
    if (typeOf(state) == AnimationType::Hit && _hitPromise) _hitPromise->Resolve();
}

void PawnEventDispatcher::OnStateEnter(Animator& animator, const StateInfo& state) {
    // Each state says for itself whether it reports its entry and its exit. A state that does not
    // leaves those who wait for it without an answer.
    if (auto* controller = animator.find<AnimationController>(); controller && _fireOnEnter)
        controller->OnStateEnter(state);
}
void PawnEventDispatcher::OnStateExit(Animator& animator, const StateInfo& state) {
    if (auto* controller = animator.find<AnimationController>(); controller && _fireOnExit)
        controller->OnStateExit(state);
}

}
