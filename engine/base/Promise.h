#pragma once

#include "engine/base/Event.h"
#include "engine/base/Flow.h"

#include <stdexcept>

namespace tindlewick {

class Scope;

/// The untyped handle on the outcome of a Task or Promise, compared by identity: for All, Race and "who won".
class IPromise {
public:
    IPromise() = default;
    IPromise(Counted<Outcome> outcome) : _outcome(std::move(outcome)) {}
    template <class T> IPromise(const Task<T>& task) : _outcome(task.outcome()), _anyEndCounts(std::is_void_v<T>) {}
    bool IsFinished() const { return _outcome->status != Outcome::Pending; }
    explicit operator bool() const { return bool(_outcome); }
    /// A task without a value is over whatever became of it; from all others a result is wanted.
    bool winsWith(Outcome::Status end) const { return _anyEndCounts || end == Outcome::Resolved; }
    bool operator==(const IPromise& other) const { return _outcome.get() == other._outcome.get(); }

    /// Waits for the end, whatever it is.
    struct End : Wait {
        using Wait::Wait;
        Outcome::Status await_resume() { return outcome->status; }
    };
    struct Settled {
        Counted<Outcome> outcome;
        End awaiter(Flow* flow) const { return {flow, outcome.get()}; }
    };
    Settled settled() const { return {_outcome}; }

private:
    Counted<Outcome> _outcome;
    bool _anyEndCounts = false;
};

template <class T> struct EventFor {
    using type = Event<T>;
};
template <> struct EventFor<void> {
    using type = Event<>;
};

/// In the list of the scope that ends the promise if nobody settles it.
struct PromiseLink : Link {
    virtual Outcome* self() = 0;
};

template <class F, class T> struct ResultOf : std::invoke_result<F&, const T&> {};
template <class F> struct ResultOf<F, void> : std::invoke_result<F&> {};

/// The one-shot result that somebody settles by hand. Shared by copying; later attempts to settle it do nothing.
/// Settling resumes the waiters inside the call, in the order in which they began to wait, then raises the event.
template <class T = void> class Promise {
    struct State : OutcomeOf<T>, PromiseLink {
        Outcome* self() override { return this; }
        typename EventFor<T>::type onResolve;
        Event<std::exception_ptr> onReject;
        Event<> onCancellation;
    };

public:
    using value_type = T;
    Promise() : _state(new State) {}
    explicit Promise(Scope& scope);    ///< ends with the scope: whoever still waits then gets Ended
    template <class... U> static Promise Resolved(U&&... value) {
        Promise promise;
        promise.Resolve(std::forward<U>(value)...);
        return promise;
    }
    static Promise Rejected(std::exception_ptr error) {
        Promise promise;
        promise.Reject(error);
        return promise;
    }

    bool IsFinished() const { return _state->status != Outcome::Pending; }
    /// The value, once resolved.
    const auto& Result() const { return *_state->value; }

    template <class... U> void Resolve(U&&... value) const {
        if (IsFinished() || Flow::closing) return;
        Counted<State> state = _state;
        if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<U>(value)...);
        state->settle(Outcome::Resolved);
        if constexpr (std::is_void_v<T>) state->onResolve();
        else state->onResolve(*state->value);
    }
    void Reject(std::exception_ptr error) const {
        if (!error) throw std::invalid_argument("no error given");
        if (IsFinished() || Flow::closing) return;
        Counted<State> state = _state;
        state->error = error;
        state->settle(Outcome::Rejected);
        state->onReject(error);
    }
    template <class E>
        requires std::derived_from<E, std::exception>
    void Reject(E error) const {
        Reject(std::make_exception_ptr(std::move(error)));
    }
    void Cancel() const {
        if (IsFinished() || Flow::closing) return;
        Counted<State> state = _state;
        state->settle(Outcome::IsCancelled);
        state->onCancellation();
    }

    /// Runs with the value, or at once when there is one, and resolves the promise that is returned with its result.
    /// After a failure that promise stays pending, and the failure is logged.
    template <class F> auto Then(F next) const {
        using Result = typename ResultOf<F, T>::type;
        Promise<Result> derived;
        continueWith(*this, std::move(next), derived).forget();
        return derived;
    }

    auto& OnResolve() const { return _state->onResolve; }
    auto& OnReject() const { return _state->onReject; }
    auto& OnCancellation() const { return _state->onCancellation; }
    Awaiter<T> awaiter(Flow* flow) const noexcept { return {flow, _state.get()}; }
    operator IPromise() const { return IPromise(Counted<Outcome>(_state)); }
    bool operator==(const Promise& other) const { return _state.get() == other._state.get(); }
    int holders() const { return _state->count; }

private:
    template <class F, class R> static Task<> continueWith(Promise source, F next, Promise<R> derived) {
        auto call = [&](auto&... value) {
            if constexpr (std::is_void_v<R>) next(value...), derived.Resolve();
            else derived.Resolve(next(value...));
        };
        if constexpr (std::is_void_v<T>) {
            co_await source;
            call();
        } else {
            const T value = co_await source;
            call(value);
        }
    }

    Counted<State> _state;
};

}

#include "engine/base/Scope.h"
