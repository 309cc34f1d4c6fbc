/*
 * Runs one active state at a time from a stack: the machine forwards its three update calls to the
 * state on top, and Set, Push and Pop change which one that is. A change is announced by
 * OnStateChanged first, then the old state is left and the new one entered, in that order. Start
 * builds the table of states and enters the default one; Clear leaves all that are on the stack
 * and blocks the machine until Reset. A nested machine is driven by a state of the outer one,
 * which hands on its own updates.
 */
#pragma once

#include "engine/scene/Subsystem.h"

// Stacks of states, ticked like any subsystem. The enumeration of a machine has None = 0.
namespace tindlewick::fsm {

template <class TId> class StateMachine;

/// One state of a machine, an asset that exists once. Its Enter may lead on at once, so what follows the base call may
/// run in a state that was left already: test Active after every wait.
template <class TId> class State : public SingleAsset {
public:
    virtual TId GetId() const = 0;
    virtual void Enter(State* /*prev*/) {
        log("Entered");
        Active = true;
        inState.end();
    }
    virtual void Leave(State* /*next*/) {
        // Active goes first, so that whatever reacts to the end of the scope finds the state left
        // already.
        Active = false;
        inState.end();
        log("Left");
    }
    virtual void Update() {}
    virtual void FixedUpdate() {}
    virtual void LateUpdate() {}

    bool Active = false;
    StateMachine<TId>* Machine = nullptr;

protected:
    /// Ends with the state: its subscriptions, and the flows that joined it.
    Scope inState;

private:
    void log(const char* what) const {
        if (_debugLog)
            logInformation("FSM: {} state {} on state machine {}", what,
                           enumeratorsOf<TId>().name(std::int64_t(GetId())), Machine->info().name);
    }
    bool _debugLog = false;
    FIELDS(_debugLog)
};

template <class TId> class StateMachine : public ScriptableObjectSubsystem {
public:
    using State = fsm::State<TId>;

    void Start() override { initialize(); }
    void Update() override {
        if (auto* state = ActiveState()) state->Update();
    }
    void FixedUpdate() override {
        if (auto* state = ActiveState()) state->FixedUpdate();
    }
    void LateUpdate() override {
        if (auto* state = ActiveState()) state->LateUpdate();
    }
    void Dispose() override;

    void Set(TId id);     ///< in place of the active state; the same id enters it again
    void Push(TId id);    ///< on top of it
    void Pop();
    void Clear();    ///< leaves all; nothing goes on until a reset
    void Reset();    ///< of a cleared machine: begins at the default state
    // A machine that is not cleared ignores the Reset and merely sets id; a cleared one enters its
    // default state on the way to it.
    void ResetTo(TId id) { Reset(), Set(id); }
    void ClearAndReset() { Clear(), Reset(); }
    void ClearAndResetTo(TId id) { Clear(), Reset(), Set(id); }

    State* ActiveState() const { return _stack.empty() ? nullptr : _stack.back(); }
    TId ActiveStateId() const { return _stack.empty() ? TId{} : _stack.back()->GetId(); }
    State* GetState(TId id) const;
    template <class T> T* GetState(TId id) const { return dynamic_cast<T*>(GetState(id)); }
    bool IsInitialized() const { return _isInitialized; }
    bool IsCleared() const;

    Event<TId, TId> OnStateChanged;    ///< before the old state is left

protected:
    virtual TId GetDefaultState() const = 0;
    // Asked again at each initialize, so after a Clear and Reset too; the machine keeps plain
    // pointers and does not own the states.
    virtual std::vector<State*> GetStates() = 0;

private:
    void initialize();
    void log(std::string text) const { logError("[{}]: {}", info().name, text); }
    static std::string nameOf(TId id) { return std::string(enumeratorsOf<TId>().name(std::int64_t(id))); }

    std::vector<State*> _states, _stack;
    bool _isInitialized = false, _isCleared = false;
};

/// A state that runs a machine of its own while it is active, from that one's default state on.
template <class TId, class TNestedId> class NestedStateMachineState : public State<TId> {
public:
    void Enter(State<TId>* prev) override {
        State<TId>::Enter(prev);
        auto& nested = GetNestedStateMachine();
        // Start serves the first time and after a Dispose; later entries clear and reset, since
        // Reset alone does nothing on a machine that is not cleared.
        nested.IsInitialized() ? nested.ClearAndReset() : nested.Start();
        // The nested default state may have moved the outer machine on already; then this state
        // was left, and must not count as active.
        _isActive = this->Active;
    }
    void Leave(State<TId>* next) override {
        State<TId>::Leave(next);
        _isActive = false;
        GetNestedStateMachine().Clear();
    }
    void Update() override {
        if (_isActive) GetNestedStateMachine().Update();
    }
    void FixedUpdate() override {
        if (_isActive) GetNestedStateMachine().FixedUpdate();
    }
    void LateUpdate() override {
        if (_isActive) GetNestedStateMachine().LateUpdate();
    }

    virtual StateMachine<TNestedId>& GetNestedStateMachine() const = 0;

private:
    bool _isActive = false;
};

// ---------------------------------------------------------------------------------------------------------------------
template <class TId> void StateMachine<TId>::initialize() {
    // Lowered before the first Enter, which may already call Set.
    _isCleared = false;
    _states = GetStates();
    for (auto* state : _states) state->Machine = this;
    auto* first = GetState(GetDefaultState());
    _stack.clear();
    if (!first) return;
    // It is on the stack before it is entered, so a Set from within its Enter finds an active
    // state to replace.
    _stack.push_back(first);
    first->Enter(nullptr);
    _isInitialized = true;
}

template <class TId> fsm::State<TId>* StateMachine<TId>::GetState(TId id) const {
    for (auto* state : _states)
        if (state->GetId() == id) return state;
    log(fmt::format("The state {} could not be found in the {} state machines context", nameOf(id), info().name));
    return nullptr;
}

template <class TId> bool StateMachine<TId>::IsCleared() const {
    if (_isCleared)
        log(fmt::format("State machine {} has been cleared, please call reset to use it again.", info().name));
    return _isCleared;
}

template <class TId> void StateMachine<TId>::Set(TId id) {
    if (_stack.empty() && !_isCleared) return log("not started yet: no state can be set");
    if (IsCleared()) return;
    auto* prev = ActiveState();
    // Leaves and enters the same state, which gets itself as both prev and next; the stack stays
    // as it is.
    if (prev->GetId() == id) {
        OnStateChanged(id, id);
        prev->Leave(prev);
        prev->Enter(prev);
        return;
    }
    auto* next = GetState(id);
    if (!next) return;
    // Only the top is exchanged: [A, B] with Set(C) becomes [A, C]. While the event and Leave run,
    // the old top is already gone.
    _stack.pop_back();
    OnStateChanged(prev->GetId(), id);
    prev->Leave(next);
    _stack.push_back(next);
    next->Enter(prev);
}

template <class TId> void StateMachine<TId>::Push(TId id) {
    // The old state stays beneath: [A] becomes [A, B]. A push of the active id is ignored without
    // a message.
    if (IsCleared() || _stack.empty() || ActiveStateId() == id) return;
    auto* next = GetState(id);
    if (!next) return;
    auto* prev = ActiveState();
    OnStateChanged(prev->GetId(), id);
    prev->Leave(next);
    _stack.push_back(next);
    next->Enter(prev);
}

template <class TId> void StateMachine<TId>::Pop() {
    if (IsCleared()) return;
    if (_stack.size() < 2)
        return log(fmt::format("Unable to pop last state in the {} state machines stack, as the state machine would be "
                               "stateless",
                               info().name));
    auto* leaving = _stack.back();
    _stack.pop_back();
    auto* back = _stack.back();
    OnStateChanged(leaving->GetId(), back->GetId());
    leaving->Leave(back);
    // The uncovered state is entered anew, as Push had left it: [A, B] becomes [A], and A gets B
    // as its prev.
    back->Enter(leaving);
}

template <class TId> void StateMachine<TId>::Clear() {
    // Raised before the states are left, so that a Set or Push out of a Leave is refused.
    _isCleared = true;
    while (!_stack.empty()) {
        auto* top = _stack.back();
        _stack.pop_back();
        top->Leave(nullptr);
    }
}

template <class TId> void StateMachine<TId>::Reset() {
    if (_isCleared) initialize();
}

template <class TId> void StateMachine<TId>::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _isInitialized = false;
    while (!_stack.empty()) {
        auto* top = _stack.back();
        _stack.pop_back();
        top->Leave(nullptr);
    }
    _states.clear();
}

}
