#include "engine/base/Flow.h"

#include "engine/base/Application.h"

#include <fmt/format.h>

namespace tindlewick {

void Link::takeAll(Link& other) {
    if (!other.linked()) return;
    Link *first = other.next, *last = other.prev;
    other.prev = other.next = &other;
    first->prev = prev, prev->next = first, last->next = this, prev = last;
}

// ---- outcomes ------------------------------------------------------------------------------------------------------
Outcome::~Outcome() {
    if (status == Rejected && reported && !taken) logFailure(error, trace());
}

void Outcome::settle(Status settled) {
    status = settled;
    if (Flow::closing) return;
    Counted<Outcome> keep(this);
    while (waiters.linked()) {
        auto* waiter = static_cast<Waiter*>(waiters.next);
        waiter->unlink();
        waiter->flow->resume();
    }
}

// The last waiter is handed back, for the finishing flow to jump to: chains of flows need no stack.
std::coroutine_handle<> Outcome::settleLast(Status settled) {
    status = settled;
    if (Flow::closing) return std::noop_coroutine();
    while (waiters.linked()) {
        auto* waiter = static_cast<Waiter*>(waiters.next);
        waiter->unlink();
        if (!waiters.linked() && waiter->flow->application == currentApplication) {
            waiter->flow->waiting = false;
            return waiter->flow->frame;
        }
        waiter->flow->resume();
    }
    return std::noop_coroutine();
}

void Outcome::raise() {
    taken = true;
    if (status == Rejected) std::rethrow_exception(error);
    if (status == IsEnded) throw Ended();
    throw Cancelled();
}

std::string Outcome::trace() const {
    std::string text;
    for (auto* outcome = this; outcome; outcome = outcome->cause.get())
        text += fmt::format("\n  in {}:{}", outcome->at.function_name(), outcome->at.line());
    return text;
}

// ---- flows ---------------------------------------------------------------------------------------------------------
Flow::Flow(const Object* home, Outcome* made) noexcept : outcome(made) {
    made->flow = this;
    made->reported = true;
    if (!home) return;
    if (home->pins()) self = Pin<const Object>(home);
    else refused = true;
}
Flow::~Flow() = default;

void Initial::refuse() {
    throw std::logic_error("flow of an object that is still being constructed or was not made by Create");
}

void Flow::resume() {
    waiting = false;
    bool outer = std::exchange(dropping, false);
    if (application == currentApplication) frame.resume();
    else {
        Entered home(application);
        frame.resume();
    }
    dropping = outer;
}

void Flow::wait() {
    waiting = true;
    if (linked()) return;
    if (!application) {
        fmt::print(stderr, "a flow may only wait inside an application ({}:{})\n", at.file_name(), at.line());
        std::abort();
    }
    application->_waitingFlows.append(*this);
}

Counted<Outcome> Flow::destroy(Flow* flow) {
    auto outcome = std::move(flow->outcome);
    outcome->flow = nullptr;
    flow->unlink();
    flow->waiting = false;
    bool outer = std::exchange(dropping, true);
    auto self = std::move(flow->self);    // outlives the parameters, which die after the promise
    flow->frame.destroy();
    dropping = outer;
    return outcome;
}

void Flow::end(Flow* flow) {
    if (flow->waiting) destroy(flow)->settle(Outcome::IsEnded);
    else flow->ended = true;    // it is below us on the stack: it ends at its next wait
}

void Flow::fail() noexcept {
    try {
        throw;
    } catch (const Ended&) { result = Outcome::IsEnded; } catch (const MissingReference&) {
        if (self && !self->alive()) result = Outcome::IsEnded;    // its world is gone with it
        else reject();
    } catch (...) { reject(); }
}

void Flow::reject() noexcept {
    result = Outcome::Rejected;
    outcome->error = std::current_exception();
    if (cause && cause->error == outcome->error && cause->depth < 32) {
        outcome->depth = cause->depth + 1;
        outcome->cause = std::move(cause);
    }
}

std::coroutine_handle<> Final::await_suspend(std::coroutine_handle<> frame) noexcept {
    auto outcome = std::move(flow->outcome);
    auto result = flow->result;
    outcome->flow = nullptr;
    outcome->at = flow->at;
    auto self = std::move(flow->self);    // outlives the parameters, which die after the promise
    frame.destroy();                      // locals, parameters and the pin are gone before anybody goes on
    return outcome->settleLast(result);
}

// ---- waits ---------------------------------------------------------------------------------------------------------
void Wait::suspend() noexcept {
    if (flow->ended) {
        flow->waiting = true;
        return Flow::end(flow);
    }
    flow->wait();
    outcome->waiters.append(*this);
}
Outcome* outcomeOfNothing(bool isValueWanted) {
    auto* outcome = new Outcome;
    outcome->status = isValueWanted ? Outcome::Rejected : Outcome::Resolved;
    if (isValueWanted) outcome->error = std::make_exception_ptr(std::logic_error("a task without a flow has no value"));
    return outcome;
}

void Wait::leave() noexcept {
    unlink();
    if (--outcome->count == 0) delete outcome;
}
void Wait::fail() {
    flow->cause = Counted<Outcome>(outcome);
    outcome->raise();
}

}
