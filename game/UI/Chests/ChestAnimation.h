#pragma once

#include "engine/motion/Animator.h"

// What joins the moves of a chest (Animators/Chest) to those who wait for them. States are told apart by their tags.
namespace tindlewick::chests {

ENUM(ClaimableChestAnimation, std::int32_t, None = 0, Fall, Idle, Rattle, Open, Close, Hide)
std::string_view ToTag(ClaimableChestAnimation animation);    ///< None: before the fall

/// Starts the moves of the chest beside it. A promise is kept once its move has been seen, or can't be any more.
class ClaimableChestAnimationController : public Component {
public:
    Promise<> TriggerFall() { return Trigger("Fall", ClaimableChestAnimation::Fall); }
    Promise<> TriggerOpen();    ///< of one that stands and waits; the others follow each other likewise
    Promise<> TriggerClose();
    Promise<> TriggerHide();
    void TriggerCancel();    ///< it is gone, whatever it did

    bool IsActive(ClaimableChestAnimation animation) const;
    void setSpeed(float speed);

    void Resolve(ClaimableChestAnimation animation);
    void ResolveAfter(ClaimableChestAnimation animation, float seconds) { _ending = {animation, seconds}; }
    void StopResolving() { _ending = {}; }

private:
    struct Ending {
        ClaimableChestAnimation animation{};
        float left = 0;
    };
    void Created() override { _animator = find<Animator>(); }
    void Update() override;
    void Destroyed() override;
    Promise<> Trigger(std::string_view parameter, ClaimableChestAnimation animation);
    Ref<Animator> _animator;
    Map<ClaimableChestAnimation, Promise<>> _promises;
    Ending _ending;
};

ENUM(When, std::int32_t, Exit = 0, Done)

/// A state that names one keeps the promise of its move: when it is left, or at a share of its clip.
class ClaimableChestAnimationResolveBehaviour : public StateBehaviour {
public:
    void OnStateEnter(Animator& animator, const StateInfo& state) override;
    void OnStateExit(Animator& animator, const StateInfo& state) override;

private:
    ClaimableChestAnimation _animationToResolve{};
    When _whenToResolve = When::Exit;
    float _resolveAtNormalizedTime = 1;
    FIELDS(_animationToResolve, _whenToResolve, _resolveAtNormalizedTime)
};

/// Hears the moments that stand in the clips.
class ClaimableChestAnimationEvents : public Component {
public:
    enum class Side { Left = 0, Right };
    enum class OpenPhase { Start = 0, Impact, Items };
    Event<> OnImpact, OnClose, OnHide;
    Event<Side> OnRattle;
    Event<OpenPhase> OnOpen;

private:
    void Impact() { OnImpact(); }
    void RattleLeft() { OnRattle(Side::Left); }
    void RattleRight() { OnRattle(Side::Right); }
    void OpenStart() { OnOpen(OpenPhase::Start); }
    void OpenImpact() { OnOpen(OpenPhase::Impact); }
    void OpenItems() { OnOpen(OpenPhase::Items); }
    void Close() { OnClose(); }
    void Hide() { OnHide(); }
    OPERATIONS(Impact, RattleLeft, RattleRight, OpenStart, OpenImpact, OpenItems, Close, Hide)
};

}
