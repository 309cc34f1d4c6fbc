#pragma once

#include "engine/base/Promise.h"

namespace tindlewick {

/// What ends together: flows that joined, promises made for it, subscriptions made through it, scopes inside it.
/// Every component has one; a state, a match or a pooled card keeps one of its own inside it.
///
///     Scope _inState{scope};  _inState.on(match.OnTurnChanged, this, &State::HandleTurn);  _inState.end();
class Scope : Link {
public:
    Scope() = default;
    explicit Scope(Scope& parent) { parent._inner.append(*this); }    ///< ends with it too
    ~Scope() { close(); }

    template <class... A, class T, class M> void on(Event<A...>& event, T* object, M method) {
        _undo.push_back(event.add(object, method));
    }
    /// Runs when the scope ends, for what no list of the engine knows.
    void atEnd(std::function<void()> undo) { _undo.push_back(std::move(undo)); }

    /// Ends all that is in it now; it can be used again.
    void end();
    /// Ends it for good: what joins later ends at once.
    void close();

    struct Joining {
        Scope& scope;
        Flow* flow;
        bool await_ready() const;
        void await_suspend(std::coroutine_handle<>) const;
        void await_resume() const {}
    };
    struct Join {
        Scope& scope;
        Joining awaiter(Flow* flow) const { return {scope, flow}; }
    };
    /// co_await scope.join(): from here on this flow ends with the scope. Stands in a flow's first lines.
    Join join() { return {*this}; }

private:
    template <class> friend class Promise;
    Link _flows, _inner, _promises;
    std::vector<std::function<void()>> _undo;
    bool _closed = false;
};

template <class T> Promise<T>::Promise(Scope& scope) : _state(new State) {
    if (scope._closed) _state->status = Outcome::IsEnded;
    else scope._promises.append(*_state.get());
}

/// One operation of which only the newest call goes on: co_await _show.newest();
class Latest {
public:
    void end();
    struct Turn {
        Latest& latest;
        Flow* flow;
        bool await_ready() const;
        void await_suspend(std::coroutine_handle<>) const;
        void await_resume() const {}
    };
    struct Newest {
        Latest& latest;
        Turn awaiter(Flow* flow) const { return {latest, flow}; }
    };
    Newest newest() { return {*this}; }

private:
    Counted<Outcome> _running;
};

/// The first call wins: auto mine = _sending.take(); if (!mine) co_return;
/// Free again on every way out, and safe to hold when its component's memory is gone.
class Busy {
public:
    std::shared_ptr<void> take() const { return *this ? nullptr : _token; }
    explicit operator bool() const { return _token.use_count() > 1; }

private:
    std::shared_ptr<void> _token = std::make_shared<char>();
};

}
