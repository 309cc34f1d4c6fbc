/*
 * Reads the conditions of transitions from text and prepares the states of a figure for play. On
 * load, names of states and parameters become indices, and a name that leads nowhere throws there
 * instead of during play. A machine with a base takes over the base's parameters, transitions,
 * states and layer, and differs by its clips, which are looked up when asked for.
 */
#include "engine/motion/StateMachine.h"

#include <charconv>

namespace tindlewick {

DATA_ASSET(StateBehaviour, DataAsset)
DATA_ASSET(StateMachine, DataAsset)

static std::string_view trimmed(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

bool StateCondition::parse(std::string_view text, StateCondition& condition) {
    condition = {};
    // "Evade Direction = 1" splits at the sign into the parameter and the value 1. What follows
    // the sign must be a number to its last character, so "= 1x" fails.
    if (auto sign = text.find_first_of("=<>"); sign != text.npos) {
        condition.test = text[sign] == '=' ? Test::Equal : text[sign] == '>' ? Test::Above : Test::Below;
        auto number = trimmed(text.substr(sign + 1));
        auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), condition.value);
        if (error != std::errc() || end != number.data() + number.size()) return false;
        text = text.substr(0, sign);
    } else if (text.starts_with("not ")) {
        condition.test = Test::Unset;
        text.remove_prefix(4);
    }
    condition.parameter = trimmed(text);
    return !condition.parameter.empty();
}

void StateCondition::print(std::string& out) const {
    if (test == Test::Unset) out += "not ";
    out += parameter;
    // The signs stand in the order of Test from Equal on: Above is 3 - 2 = 1, which picks '>'.
    if (test > Test::Unset) out += fmt::format(" {} {}", "=><"[int(test) - int(Test::Equal)], value);
}

void StateMachine::Loaded() {
    if (_base) {
        _parameters = _base->_parameters;
        _fromAnywhere = _base->_fromAnywhere;
        _states = _base->_states;
        _layer = _base->_layer;
    }
    // Must come before connect() and require(), which search this list for the index of a name.
    for (auto& [name, kind] : _parameters) _all.push_back({name, parameterId(name), kind});
    for (auto& transition : _fromAnywhere) connect("fromAnywhere", transition);
    for (auto& [name, state] : _states) {
        state.info = {_layer + "." + name, state.tag};
        for (auto& transition : state.transitions) connect(name, transition);
        if (!state.pace.empty()) state.paceIndex = require(state.pace, name);
        if (!state.offset.empty()) state.offsetIndex = require(state.offset, name);
    }
}

int StateMachine::require(const std::string& parameter, std::string_view from) const {
    int index = this->parameter(parameterId(parameter));
    if (index < 0) throw AuthoringError(fmt::format("{}.yaml: {} asks for a parameter '{}'", path(), from, parameter));
    return index;
}

void StateMachine::connect(std::string_view from, StateTransition& transition) const {
    transition.target = state(transition.to);
    if (transition.target < 0)
        throw AuthoringError(fmt::format("{}.yaml: {} leads to a state '{}'", path(), from, transition.to));
    for (auto& condition : transition.when) condition.index = require(condition.parameter, from);
}

int StateMachine::parameter(int id) const {
    for (std::size_t i = 0; i < _all.size(); ++i)
        if (_all[i].id == id) return int(i);
    return -1;
}

int StateMachine::state(std::string_view path) const {
    // With the layer "Base Layer", both "Base Layer.Idles.Defiance" and "Idles.Defiance" find the
    // same state.
    if (path.starts_with(_layer + ".")) path.remove_prefix(_layer.size() + 1);
    for (int i = 0; i < stateCount(); ++i)
        if (_states.begin()[i].first == path) return i;
    return -1;
}

const std::string& StateMachine::clipOf(const AnimationState& state) const {
    auto* other = _clips.find(state.clip);
    return other ? *other : state.clip;
}

}
