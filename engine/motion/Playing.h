#pragma once

#include "engine/motion/Animator.h"

// Waiting for animations, and writing only parameters that are there.
namespace tindlewick {

/// True once somebody interrupts what was started with it; none: nobody can.
using CancellationToken = std::shared_ptr<const bool>;

/// A node that stands at the clip's start until somebody plays it.
ClipPlayable& AsPlayable(const AnimationClip& clip, AnimationGraph& graph, double speed = 1);
void Reset(Playable& playable);
/// When it has played all but the last seconds; it stands still from then on.
Task<> Done(Ref<Playable> playable, float blendOut = 0);
bool IsPlaying(const Playable& mixer, int index, float weightThreshold = 0);
/// Fades a mixer from one input to another, which starts anew.
Task<> Blend(Ref<Playable> mixer, int fromIdx, int toIdx, float duration, CancellationToken token = nullptr);

// The same for an animator with a state machine of its own and for one in a graph.
template <class T>
concept HasParameters = std::same_as<T, Animator> || std::same_as<T, MachinePlayable>;
inline MachinePlayable* machineOf(Animator& animator) { return animator.machine(); }
inline MachinePlayable* machineOf(MachinePlayable& playable) { return &playable; }

template <HasParameters T> bool HasParameter(T& on, int id) {
    auto* machine = machineOf(on);
    return machine && machine->HasParameter(id);
}
template <HasParameters T> bool HasParameter(T& on, std::string_view name) {
    auto* machine = machineOf(on);
    return machine && std::ranges::any_of(machine->machine().parameters(), [&](auto& one) { return one.name == name; });
}
/// One still pending from before gives way to this one.
template <HasParameters T> void Trigger(T& on, int id) {
    if (auto* machine = machineOf(on)) machine->set(id, 1);
}
template <HasParameters T> bool CheckAndTrigger(T& on, int id) {
    bool there = HasParameter(on, id);
    if (there) Trigger(on, id);
    return there;
}
/// Values of other types than bool, int and float change nothing.
template <class V> void Set(MachinePlayable& playable, int id, const V& value) {
    if constexpr (std::same_as<V, bool> || std::same_as<V, int> || std::same_as<V, float>)
        playable.set(id, float(value));
}
template <class V> bool CheckAndSet(MachinePlayable& playable, int id, const V& value) {
    bool there = playable.HasParameter(id);
    if (there) Set(playable, id, value);
    return there;
}

}
