/*
 * Moves a graph of clips, mixers and state machines on in time and blends them into one pose.
 * advance passes seconds and weights down from the root, gathers moments and state changes in the
 * AnimationStep and returns the ground covered; sample then reads the pose at the times reached,
 * without moving them. Scratch poses are borrowed from the graph and go back in the opposite
 * order. A clip of weight 0 still moves on but tells no moments.
 */
#include "engine/motion/AnimationGraph.h"

namespace tindlewick {
namespace {

vec3 flat(vec3 v) { return {v.x, 0, v.z}; }

// Moves a clip's time on, collects the moments that lie between, and gives the way made.
vec3 play(const AnimationClip& clip, float from, float to, bool heard, AnimationStep& step) {
    auto* keys = clip.travel();
    vec3 way(0);
    for (;;) {
        // A step may pass the end of a loop several times, and each round is counted by itself:
        // with a length of 1, 0.75 to 2.25 becomes 0.75 to 1, 0 to 1 and 0 to 0.25. A single
        // subtraction over the whole span would lose the ground made before each wrap.
        bool wraps = clip.loop && clip.length > 0 && to >= clip.length;
        float end = wraps ? clip.length : to;
        // The lower bound is open, so steps of 0.2 to 0.5 and 0.5 to 0.8 tell a moment at 0.5
        // once. A start at 0 is let in, or a moment at 0 would never match.
        if (heard)
            for (auto& moment : clip.moments)
                if ((moment.seconds > from || from == 0) && moment.seconds <= end)
                    step.moments.push_back({&clip, &moment});
        if (keys) way += flat(keys->at(end) - keys->at(from));
        if (!wraps) return way;
        to -= clip.length;
        from = 0;
    }
}

void sampleClip(const Skeleton& skeleton, const AnimationClip& clip, float seconds, Pose& pose) {
    pose.sample(skeleton, clip, seconds);
    if (auto* keys = clip.travel()) {    // the object itself makes the way
        // play already returns this way, so joint 0 is held at the first key's x and z; otherwise
        // the figure would cover the ground twice. Its height still follows the clip.
        pose.joints[0].shift.x = keys->values[0].x;
        pose.joints[0].shift.z = keys->values[0].z;
    }
}

}

// The input has to exist already: at() throws for a number outside the list.
void Playable::Connect(int input, Playable& node, float weight) { inputs.at(std::size_t(input)) = {&node, weight}; }
void Playable::Disconnect(int input) { inputs.at(std::size_t(input)).node = nullptr; }

// ---- clips ----------------------------------------------------------------------------------------------------------
ClipPlayable::ClipPlayable(AnimationGraph& graph, const AnimationClip& clip) : Playable(graph), _clip(&clip) {
    duration = clip.length;
}

vec3 ClipPlayable::advance(float seconds, float weight, AnimationStep& step) {
    if (!playing) return vec3(0);
    // time keeps growing over the loops, so the rounds already made are taken off: with a length
    // of 2 and a time of 5, round is 4 and play starts from 1. The end uses the same round and may
    // lie past the length, which is how play sees the wrap.
    double round = _clip->loop && _clip->length > 0 ? std::floor(time / _clip->length) * _clip->length : 0;
    auto from = float(time - round);
    time += double(seconds) * speed;
    return play(*_clip, from, float(time - round), weight > 0, step);
}

bool ClipPlayable::sample(Pose& pose) {
    sampleClip(graph().skeleton(), *_clip, float(time), pose);
    return true;
}

// ---- mixers ---------------------------------------------------------------------------------------------------------
vec3 MixerPlayable::advance(float seconds, float weight, AnimationStep& step) {
    if (!playing) return vec3(0);
    time += double(seconds) * speed;
    vec3 way(0);
    float total = 0;
    // The sum is needed before the first way is added, as each counts by its share: weights 1 and
    // 3 give 0.25 and 0.75.
    for (auto& input : inputs) total += input.node ? input.weight : 0;
    for (auto& input : inputs)
        if (auto* node = input.node.get()) {
            // Inputs of weight 0 are advanced too, so their time does not stand still until they
            // are faded in.
            auto made = node->advance(seconds * float(speed), weight * input.weight, step);
            if (total > 0) way += made * (input.weight / total);
        }
    return way;
}

bool MixerPlayable::sample(Pose& pose) {
    float total = 0;
    for (auto& input : inputs) {
        auto* node = input.node.get();
        if (!node || input.weight <= 0) continue;
        // The first input that shows something is written straight into the pose, and each later
        // one is blended in by its part of the sum so far. Weights 1, 1 and 2 blend by 1/2 and
        // then 2/4, which leaves shares of 1/4, 1/4 and 1/2.
        if (total == 0) {
            if (node->sample(pose)) total = input.weight;
            continue;
        }
        auto& other = graph().takePose();
        if (node->sample(other)) {
            total += input.weight;
            pose.blend(other, input.weight / total);
        }
        // Given back even when the input had nothing to show, or the count of lent poses would
        // drift.
        graph().givePose();
    }
    return total > 0;
}

// ---- state machines -------------------------------------------------------------------------------------------------
MachinePlayable::MachinePlayable(AnimationGraph& graph, Asset<StateMachine> machine)
    : Playable(graph), _machine(machine), _values(machine->parameters().size()) {
    // State 0 is the start. Without states _now.state stays -1 and advance does nothing.
    if (_machine->stateCount()) enter(0, 0);
}

float MachinePlayable::get(int id) const {
    int index = _machine->parameter(id);
    return index < 0 ? 0 : _values[std::size_t(index)];
}
void MachinePlayable::set(int id, float value) {
    if (int index = _machine->parameter(id); index >= 0) _values[std::size_t(index)] = value;
}
void MachinePlayable::resetTriggers() {
    for (std::size_t i = 0; i < _values.size(); ++i)
        if (_machine->parameters()[i].kind == ParameterKind::Trigger) _values[i] = 0;
}

const StateInfo& MachinePlayable::currentState() const {
    static const StateInfo none;
    return _now.state < 0 ? none : _machine->state(_now.state).info;
}

void MachinePlayable::Play(std::string_view path) {
    int state = _machine->state(path);
    if (state < 0) return logError("{} has no state '{}'", _machine->path(), path);
    // Starts the state over even when it is already the current one.
    enter(state, 0);
}

void MachinePlayable::enter(int state, float over) {
    auto& skeleton = graph().skeleton();
    if (over > 0) {
        // Has to come before _now and the blend times change, as blended() and sample still read
        // the old ones. Just two states can run at once, so an interrupted blend is kept as one
        // still pose and the new blend starts from that.
        if (_isFrozen || blended() < 1) {
            Pose now;
            sample(now);
            _frozen = std::move(now);
            _isFrozen = true;
        }
        _before = _now;
    } else _isFrozen = false;
    // Noted here, exit before enter, and passed on by the next advance, since the constructor and
    // Play have no AnimationStep to fill.
    if (_now.state >= 0) _changes.push_back({_now.state, false});
    auto& entered = _machine->state(state);
    auto& clip = _machine->clipOf(entered);
    _now = {state, skeleton.clip(clip), 0};
    if (!_now.clip && !skeleton.clips.empty())
        logError("{}: no clip '{}' for {}", graph().name(), clip, entered.info.path);
    // The parameter is a part of the length, not seconds: 0.25 in a clip of 2 seconds starts at
    // 0.5.
    if (_now.clip && entered.offsetIndex >= 0)
        _now.time = _values[std::size_t(entered.offsetIndex)] * _now.clip->length;
    _blendTime = 0;
    _blendLength = over;
    _changes.push_back({state, true});
}

bool MachinePlayable::holds(const StateTransition& transition, bool always) const {
    // Without conditions, or with atEnd, a transition waits until the rest of the clip fits into
    // its blend: for 2 seconds of clip and 0.25 of blend, from 1.75 on. Without a clip it does not
    // wait.
    if (!always && (transition.when.empty() || transition.atEnd)) {
        float left = _now.clip ? _now.clip->length - _now.time : 0;
        if (left > transition.over) return false;
    }
    for (auto& condition : transition.when) {
        float value = _values[std::size_t(condition.index)];
        using Test = StateCondition::Test;
        bool fits = condition.test == Test::Set     ? value != 0
                    : condition.test == Test::Unset ? value == 0
                    : condition.test == Test::Equal ? value == condition.value
                    : condition.test == Test::Above ? value > condition.value
                                                    : value < condition.value;
        if (!fits) return false;
    }
    return true;
}

void MachinePlayable::consume(const StateTransition& transition) {
    // Bools and numbers keep their values; a trigger is good for one transition.
    for (auto& condition : transition.when)
        if (auto index = std::size_t(condition.index); _machine->parameters()[index].kind == ParameterKind::Trigger)
            _values[index] = 0;
}

vec3 MachinePlayable::advance(float seconds, float weight, AnimationStep& step) {
    if (_now.state < 0) return vec3(0);
    // Transitions from anywhere come before the state's own, the first that holds wins, and a step
    // takes at most one.
    auto next = [&]() -> const StateTransition* {
        for (auto& transition : _machine->fromAnywhere())
            if (holds(transition, true)) {
                // A state that already runs is not started over, but the triggers are spent, or
                // they would still be set when another state runs.
                if (transition.target != _now.state) return &transition;
                consume(transition);
            }
        for (auto& transition : _machine->state(_now.state).transitions)
            if (holds(transition, false)) return &transition;
        return nullptr;
    };
    if (auto* transition = next()) {
        enter(transition->target, transition->over);
        consume(*transition);
    }

    seconds *= float(speed);
    _blendTime += seconds;
    float share = blended();
    vec3 way = advance(_now, seconds, weight * share, step) * share;
    // A frozen pose has no clip running behind it, so it adds nothing to the way.
    if (share < 1 && !_isFrozen) way += advance(_before, seconds, weight * (1 - share), step) * (1 - share);
    if (share == 1) _isFrozen = false;

    for (auto [state, entered] : _changes)
        for (auto& behaviour : _machine->state(state).behaviours)
            step.changes.push_back({behaviour, &_machine->state(state).info, entered});
    _changes.clear();
    return way;
}

vec3 MachinePlayable::advance(Running& running, float seconds, float weight, AnimationStep& step) {
    if (!running.clip) return vec3(0);
    auto& state = _machine->state(running.state);
    auto& clip = *running.clip;
    float rate = state.speed;
    // The parameter is the wanted speed over the ground: a clip of 1 second that covers 2 units
    // plays 3 * 1 / 2 = 1.5 times as fast for a value of 3. A clip without travel ignores it.
    if (state.paceIndex >= 0)
        if (auto* keys = clip.travel())
            rate *= _values[std::size_t(state.paceIndex)] * clip.length
                    / glm::length(flat(keys->values.back() - keys->values.front()));
    float from = running.time, to = from + seconds * rate;
    // The stored time is folded back into the clip or held at its end, while play gets the
    // unfolded one, from which it finds the wraps.
    running.time = clip.loop && clip.length > 0 ? std::fmod(to, clip.length) : std::min(to, clip.length);
    return play(clip, from, to, weight > 0, step);
}

void MachinePlayable::sample(const Running& running, Pose& pose) const {
    if (running.clip) sampleClip(graph().skeleton(), *running.clip, running.time, pose);
    else pose.rest(graph().skeleton());
}

bool MachinePlayable::sample(Pose& pose) {
    float share = blended();
    if (share == 1) return sample(_now, pose), true;
    if (_isFrozen) pose = _frozen;
    else sample(_before, pose);
    auto& other = graph().takePose();
    sample(_now, other);
    // Eases the linear share in and out: 0.25 becomes 0.0625 * 2.5, about 0.16, and 0.5 stays 0.5.
    pose.blend(other, share * share * (3 - 2 * share));
    graph().givePose();
    return true;
}

// ---- the graph ------------------------------------------------------------------------------------------------------
void AnimationGraph::destroy(Playable& node) {
    // Inputs go first, while the node still holds the list of them.
    for (auto& input : node.inputs)
        if (input.node) destroy(*input.node);
    std::erase_if(_nodes, [&](auto& one) { return one.get() == &node; });
}

Pose& AnimationGraph::takePose() {
    // Each pose is allocated by itself, so growing the list does not move those already lent. A
    // reused pose still holds its old content, and the borrower has to overwrite it.
    if (_lent == _poses.size()) _poses.push_back(std::make_unique<Pose>());
    return *_poses[_lent++];
}

}
