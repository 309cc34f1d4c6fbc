#pragma once

#include "game/Board/Entities/Animations/AnimationType.h"

namespace tindlewick::animations {

class ApplyRootMotion;
template <class T> class PlayableController;

/// Moves a pawn's model: a state machine by stance, idle variant and triggers, and one extra clip, or a mixer of them,
/// that is blended over it. Promises of triggers and stances settle when the machine has come back to its idle.
class AnimationController : public Component {
public:
    // ---- stances and moves
    Promise<> SetStance(Stance stance, bool instant = false);
    void SetIdle(Idle idle);
    Promise<> TriggerAttack() { return trigger(AnimationControllerParams::ATTACK_TRIGGER); }
    Promise<> TriggerHeal() { return trigger(AnimationControllerParams::HEAL_TRIGGER); }
    Promise<> TriggerDefend() { return trigger(AnimationControllerParams::DEFEND_TRIGGER); }
    Promise<> TriggerMiss() { return trigger(AnimationControllerParams::MISS_TRIGGER); }
    Promise<> TriggerChangeWeapon() { return trigger(AnimationControllerParams::CHANGE_WEAPON_TRIGGER); }
    Promise<> TriggerChangeArmor() { return trigger(AnimationControllerParams::CHANGE_ARMOR_TRIGGER); }
    Promise<> TriggerEvade(EvadeDirection direction);
    Promise<> TriggerHit();
    void TriggerDeath();
    void Cancel();    ///< back to idle, from death too
    void ForceState(std::string_view path);
    Task<> StandStill(float seconds);    ///< whatever it does; then it hurries until it has made up for that

    // ---- walking
    void SetVelocity(vec3 velocity, std::optional<bool> move = {});
    void SetVelocity(vec2 velocity, std::optional<bool> move = {});
    void setMove(bool move);
    Task<> EnableRotation();
    void DisableRotation();

    // ---- the extra slot
    Task<> Play(Pin<const AnimationClip> clip, float speed = 1, float blendIn = 0.15f, float blendOut = 0.15f);
    PlayableController<ClipPlayable> Connect(const AnimationClip& clip, double speed = 1);
    PlayableController<MixerPlayable> Connect(int inputs);
    PlayableController<MachinePlayable> Connect(Asset<StateMachine> machine);

    // ---- how it stands
    animations::Stance stance() const;
    bool InActionStance() const { return stance() == Stance::Action; }
    bool InIdleStance() const { return stance() == Stance::Idle; }
    animations::Idle idle() const;
    bool IsMoving() const { return get(AnimationControllerParams::MOVE_BOOL) != 0; }
    bool IsStanding() const { return !IsMoving(); }
    float VelocityX() const { return get(AnimationControllerParams::VELOCITY_X_FLOAT); }
    float VelocityY() const { return get(AnimationControllerParams::VELOCITY_Y_FLOAT); }
    bool HasEvadeDirections() const;
    bool IsActive(AnimationType type) const;
    bool IsPlayableConnected() const;

    // ---- told by the state machine
    void OnStateEnter(const StateInfo& state);
    void OnStateExit(const StateInfo& state);

protected:
    void Created() override;
    void Destroyed() override;

private:
    template <class T> friend class PlayableController;
    template <class T> PlayableController<T> connect(T& playable);
    Promise<> trigger(int id);
    void Interrupt();
    Task<> EnableInstantFlag();
    float get(int id) const { return _base ? _base->get(id) : 0; }
    void write(Stance stance);

    Asset<StateMachine> _animatorController;
    float _instantFlagResetDelay = 0.5f, _moveMagnitudeThreshold = 0.5f;
    FIELDS(_animatorController, _instantFlagResetDelay, _moveMagnitudeThreshold)

    Ref<ApplyRootMotion> _rootMotionApplier;
    Ref<Animator> _animator;
    Ref<MixerPlayable> _mixer;
    Ref<MachinePlayable> _base;
    std::shared_ptr<bool> _cts = std::make_shared<bool>(false);
    std::vector<Promise<>> _actionStancePromises, _idleStancePromises;
    std::optional<Promise<>> _hitPromise;
    std::optional<animations::Stance> _stanceAfterWalk;
};

/// What plays in the extra slot. It leaves the slot when it goes, and leaves it alone once somebody else has it.
template <class T> class PlayableController {
public:
    PlayableController(MixerPlayable& mixer, T& playable, CancellationToken token)
        : _mixer(&mixer), _playable(&playable), _token(std::move(token)) {
        mixer.Connect(1, playable);
    }
    PlayableController(PlayableController&& other) noexcept
        : _mixer(std::exchange(other._mixer, nullptr)),
          _playable(std::exchange(other._playable, nullptr)),
          _token(std::move(other._token)) {}
    PlayableController& operator=(PlayableController&& other) noexcept {
        Dispose();
        _mixer = std::exchange(other._mixer, nullptr), _playable = std::exchange(other._playable, nullptr);
        _token = std::move(other._token);
        return *this;
    }
    ~PlayableController() { Dispose(); }

    AnimationGraph& graph() const { return _mixer->graph(); }
    Ref<T> playable() const { return _playable; }
    CancellationToken cancellationToken() const { return _token; }

    Task<> BlendIn(float blend) { return blendIn(_mixer, _playable, blend, _token); }
    Task<> BlendOut(float blend) { return blendOut(_mixer, _playable, blend, _token); }
    void Dispose() {
        auto playable = std::exchange(_playable, nullptr);
        if (!playable || !_mixer) return;
        if (holds(_mixer, playable)) _mixer->Disconnect(1);
        playable->graph().destroy(*playable);
    }

private:
    // They outlive the controller: whoever interrupts may let go of it.
    static bool holds(Ref<MixerPlayable> mixer, Ref<Playable> playable) {
        return mixer && playable && mixer->inputs[1].node == playable;
    }
    static Task<> blendIn(Ref<MixerPlayable> mixer, Ref<Playable> playable, float blend, CancellationToken token) {
        if (!holds(mixer, playable)) co_return;
        for (auto& input : playable->inputs)
            if (input.weight > 0 && input.node) {
                input.node->playing = true;
                break;
            }
        co_await WaitFor::Frames(1);
        if (holds(mixer, playable)) co_await Blend(mixer, 0, 1, blend, token);
    }
    static Task<> blendOut(Ref<MixerPlayable> mixer, Ref<Playable> playable, float blend, CancellationToken token) {
        if (holds(mixer, playable)) co_await Blend(mixer, 1, 0, blend, token);
        if (!playable) co_return;
        for (auto& input : playable->inputs)
            if (input.node) Reset(*input.node);
    }

    Ref<MixerPlayable> _mixer;
    Ref<T> _playable;
    CancellationToken _token;
};

/// Tells the controller beside the animator of a state's begin and end.
class PawnEventDispatcher : public StateBehaviour {
public:
    void OnStateEnter(Animator& animator, const StateInfo& state) override;
    void OnStateExit(Animator& animator, const StateInfo& state) override;

private:
    bool _fireOnEnter = true, _fireOnExit = true;
    FIELDS(_fireOnEnter, _fireOnExit)
};

}
