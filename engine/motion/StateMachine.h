#pragma once

#include "engine/motion/Skeleton.h"

namespace tindlewick {

class Animator;
class StateMachine;

ENUM(ParameterKind, std::int32_t, Bool = 0, Int, Float, Trigger)

/// Names of parameters as numbers, so that nobody compares texts in a frame.
constexpr int parameterId(std::string_view name) {
    std::uint32_t hash = 2166136261u;
    for (char c : name) hash = (hash ^ std::uint8_t(c)) * 16777619u;
    return int(hash);
}

/// "Attack", "not Move", "Evade Direction = 1", "VelocityY > 0.5".
struct StateCondition {
    enum class Test : std::uint8_t { Set, Unset, Equal, Above, Below };
    std::string parameter;
    Test test = Test::Set;
    float value = 0;
    int index = -1;
    static bool parse(std::string_view text, StateCondition& condition);
    void print(std::string& out) const;
};

/// Taken when all its conditions hold. Without any it waits until the clip ends, and blends during its last moments.
struct StateTransition {
    std::string to;
    std::vector<StateCondition> when;
    float over = 0.15f;    ///< seconds of the blend
    bool atEnd = false;    ///< waits for the end although it has conditions
    FIELDS(to, when, over, atEnd)
    int target = -1;
};

struct StateInfo {
    std::string path;    ///< "Base Layer.Idles.Defiance"
    std::string tag;
};

/// Hears of states that are entered and left; a state lists its own.
class StateBehaviour : public DataAsset {
public:
    virtual void OnStateEnter(Animator&, const StateInfo&) {}
    virtual void OnStateExit(Animator&, const StateInfo&) {}
};

struct AnimationState {
    std::string clip;    ///< of the model that plays
    std::string tag;
    float speed = 1;
    std::string pace;      ///< a parameter: how fast the figure walks; the clip keeps step with it
    std::string offset;    ///< a parameter: the share of the clip at which it begins
    std::vector<StateTransition> transitions;
    std::vector<Asset<StateBehaviour>> behaviours;
    FIELDS(clip, tag, speed, pace, offset, transitions, behaviours)
    StateInfo info;
    int paceIndex = -1, offsetIndex = -1;
};

/// The moves of a figure as data: states with a clip each, and what leads from one to the next. The first is where it
/// begins. One for several figures names its base and the clips that differ.
class StateMachine : public DataAsset {
public:
    struct Parameter {
        std::string name;
        int id;
        ParameterKind kind;
    };
    const std::vector<Parameter>& parameters() const { return _all; }
    int parameter(int id) const;    ///< its index, or -1
    int state(std::string_view path) const;
    const AnimationState& state(int index) const { return _states.begin()[index].second; }
    const std::string& clipOf(const AnimationState& state) const;
    const std::vector<StateTransition>& fromAnywhere() const { return _fromAnywhere; }
    int stateCount() const { return int(_states.size()); }

protected:
    void Loaded() override;

private:
    void connect(std::string_view from, StateTransition& transition) const;
    int require(const std::string& parameter, std::string_view from) const;

    Asset<StateMachine> _base;
    Map<std::string, std::string> _clips;    // of the base's clips, those that differ here
    std::string _layer = "Base Layer";
    Map<std::string, ParameterKind> _parameters;
    std::vector<StateTransition> _fromAnywhere;
    Map<std::string, AnimationState> _states;
    FIELDS(_base, _clips, _layer, _parameters, _fromAnywhere, _states)

    std::vector<Parameter> _all;
};

}
