#pragma once

#include "engine/motion/StateMachine.h"

namespace tindlewick {

class AnimationGraph;

/// What one step of a graph brought about; told to others once the step is over.
struct AnimationStep {
    struct Moment {
        const AnimationClip* clip;
        const AnimationClip::Moment* moment;
    };
    struct Change {
        Asset<StateBehaviour> behaviour;
        const StateInfo* state;
        bool entered;
    };
    std::vector<Moment> moments;
    std::vector<Change> changes;
};

/// A node of an animation graph: a clip, a mixer or a state machine. Handles on it read as none once it is destroyed.
class Playable : public Object {
public:
    struct Input {
        Ref<Playable> node;
        float weight = 0;
    };
    explicit Playable(AnimationGraph& graph) : _graph(graph) {}

    std::vector<Input> inputs;
    double time = 0, duration = INFINITY, speed = 1;
    bool done = false, playing = true;
    AnimationGraph& graph() const { return _graph; }

    void Connect(int input, Playable& node, float weight = 0);
    void Disconnect(int input);

    /// Moves on by some seconds and gives the way that the figure made meanwhile. Weight: how much of it is seen.
    virtual vec3 advance(float seconds, float weight, AnimationStep& step) = 0;
    /// How the figure stands; false when there is nothing to show.
    virtual bool sample(Pose& pose) = 0;

private:
    AnimationGraph& _graph;
};

class ClipPlayable : public Playable {
public:
    ClipPlayable(AnimationGraph& graph, const AnimationClip& clip);
    const AnimationClip& clip() const { return *_clip; }
    vec3 advance(float seconds, float weight, AnimationStep& step) override;
    bool sample(Pose& pose) override;

private:
    Pin<const AnimationClip> _clip;
};

/// Blends its inputs by their weights. While it stands still, so do they.
class MixerPlayable : public Playable {
public:
    MixerPlayable(AnimationGraph& graph, int inputCount) : Playable(graph) { inputs.resize(std::size_t(inputCount)); }
    vec3 advance(float seconds, float weight, AnimationStep& step) override;
    bool sample(Pose& pose) override;
};

/// Runs a state machine, whatever is shown over it. Parameters that it lacks read as 0 and are never written.
class MachinePlayable : public Playable {
public:
    MachinePlayable(AnimationGraph& graph, Asset<StateMachine> machine);
    const StateMachine& machine() const { return *_machine; }

    bool HasParameter(int id) const { return _machine->parameter(id) >= 0; }
    float get(int id) const;
    void set(int id, float value);    ///< bools and triggers: 0 or 1
    void resetTriggers();

    const StateInfo& currentState() const;
    void Play(std::string_view path);    ///< at once, without a blend

    vec3 advance(float seconds, float weight, AnimationStep& step) override;
    bool sample(Pose& pose) override;

private:
    struct Running {
        int state = -1;
        const AnimationClip* clip = nullptr;
        float time = 0;
    };
    void enter(int state, float over);
    bool holds(const StateTransition& transition, bool always) const;
    void consume(const StateTransition& transition);    // its triggers
    vec3 advance(Running& running, float seconds, float weight, AnimationStep& step);
    void sample(const Running& running, Pose& pose) const;
    float blended() const { return _blendLength > 0 ? std::min(_blendTime / _blendLength, 1.f) : 1; }

    Asset<StateMachine> _machine;
    std::vector<float> _values;
    Running _now, _before;
    Pose _frozen;    // where a blend began that interrupted another
    bool _isFrozen = false;
    float _blendTime = 0, _blendLength = 0;
    struct Change {
        int state;
        bool entered;
    };
    std::vector<Change> _changes;
};

/// Owns the nodes that move one figure.
class AnimationGraph : public Object {
public:
    AnimationGraph(std::string name, const Skeleton& skeleton) : _name(std::move(name)), _skeleton(&skeleton) {}
    const std::string& name() const { return _name; }
    const Skeleton& skeleton() const { return *_skeleton; }

    template <class T, class... A> T& create(A&&... arguments) {
        auto node = Create<T>(*this, std::forward<A>(arguments)...);
        _nodes.push_back(node);
        return *node;
    }
    void destroy(Playable& node);    ///< with what is connected to it

    // Poses that nodes need for a moment while they blend; given back in the opposite order.
    Pose& takePose();
    void givePose() { --_lent; }

private:
    std::string _name;
    Pin<const Skeleton> _skeleton;
    std::vector<Pin<Playable>> _nodes;
    std::vector<std::unique_ptr<Pose>> _poses;
    std::size_t _lent = 0;
};

}
