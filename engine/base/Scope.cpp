#include "engine/base/Scope.h"

namespace tindlewick {

// Everything is taken out first: what is thrown away below may free this scope.
void Scope::end() {
    auto undo = std::exchange(_undo, {});
    Link flows, promises;
    flows.takeAll(_flows);
    promises.takeAll(_promises);
    for (auto& one : undo) one();

    std::vector<Counted<Outcome>> ended;
    while (flows.linked()) {
        auto* flow = static_cast<Flow*>(flows.next);
        if (flow->waiting) ended.push_back(Flow::destroy(flow));
        else flow->ended = true, flow->unlink();
    }
    while (promises.linked()) {
        auto* promise = static_cast<PromiseLink*>(promises.next);
        promise->unlink();
        if (promise->self()->status == Outcome::Pending) promise->self()->settle(Outcome::IsEnded);
    }
    for (auto& outcome : ended) outcome->settle(Outcome::IsEnded);    // only now outsiders that waited for them go on
}

void Scope::close() {
    _closed = true;
    while (_inner.linked()) {
        auto* inner = static_cast<Scope*>(_inner.next);
        inner->unlink();
        inner->close();
    }
    end();
}

bool Scope::Joining::await_ready() const {
    if (scope._closed || flow->ended) return false;
    scope._flows.append(*flow);
    return true;
}
void Scope::Joining::await_suspend(std::coroutine_handle<>) const {
    flow->waiting = true;
    Flow::end(flow);
}

void Latest::end() {
    if (auto running = std::move(_running); running && running->flow) Flow::end(running->flow);
}
bool Latest::Turn::await_ready() const {
    if (flow->ended) return false;
    latest.end();
    latest._running = flow->outcome;
    return true;
}
void Latest::Turn::await_suspend(std::coroutine_handle<>) const {
    flow->waiting = true;
    Flow::end(flow);
}

}
