#pragma once

#include "engine/base/Counted.h"
#include "engine/base/Current.h"
#include "engine/base/Object.h"

#include <algorithm>
#include <coroutine>
#include <exception>
#include <new>
#include <optional>
#include <ranges>
#include <source_location>
#include <string>

// Flows: coroutines that start at the call, run to their first real wait, and belong to nobody while they wait.
//
//     Task<int> Shop::Load() { auto page = co_await _rpc->ReadPage(); co_return page.size(); }
//
//     int size = co_await Load();      // or Load().forget(): it goes on by itself, and a failure is logged
namespace tindlewick {

/// A node that takes itself out of whatever list it is in when it dies.
struct Link {
    Link *prev = this, *next = this;
    Link() = default;
    Link(const Link&) = delete;
    ~Link() { unlink(); }
    bool linked() const { return next != this; }
    void unlink() { prev->next = next, next->prev = prev, prev = next = this; }
    // Of a list's head:
    void append(Link& node) { node.unlink(), node.prev = prev, node.next = this, prev->next = &node, prev = &node; }
    void takeAll(Link& other);
};

struct Cancelled : std::exception {
    const char* what() const noexcept override { return "cancelled"; }
};
/// The scope, component or newer call that ended a flow; never logged.
struct Ended : Cancelled {
    const char* what() const noexcept override { return "ended"; }
};

/// Frames and outcomes come and go by the thousand: their memory is kept in lists by size, a set for each thread.
/// In line, where the compiler knows the size: that is a third of what a flow costs.
class FramePool {
public:
    static void* take(std::size_t size) {
        auto& first = _kept[listOf(size)];
        return first ? std::exchange(first, first->next) : makeRoom(size);
    }
    static void give(void* memory, std::size_t size) {
        if (listOf(size) == lists || blindsSanitizers) return ::operator delete(memory);
        auto& first = _kept[listOf(size)];
        first = new (memory) Node{first};
    }

private:
    struct Node {
        Node* next;
    };
    static constexpr std::size_t step = 64, lists = 16;
    static constexpr bool blindsSanitizers = __has_feature(address_sanitizer) || __has_feature(thread_sanitizer);
    static constexpr std::size_t listOf(std::size_t size) { return std::min((size - 1) / step, lists); }
    static void* makeRoom(std::size_t size) { return ::operator new((size + step - 1) / step * step); }
    static inline thread_local constinit Node* _kept[lists + 1] = {};    // what is larger finds the last one empty
};

struct Flow;
struct Waiter : Link {
    Flow* flow = nullptr;
    std::int64_t due = 0;    // frame waits only
};

/// One outcome, shared by who settles it and who waits for it.
struct Outcome {
    enum Status : std::uint8_t { Pending, Resolved, Rejected, IsCancelled, IsEnded };
    int count = 0;
    Status status = Pending;
    bool taken = false;       // somebody received the failure
    bool reported = false;    // failures of flows are logged, rejections by hand are not
    Link waiters;
    Flow* flow = nullptr;
    std::exception_ptr error;
    std::source_location at;    // where the flow stood last
    Counted<Outcome> cause;     // the flow that the failure came from
    int depth = 0;

    static void* operator new(std::size_t size) { return FramePool::take(size); }
    static void operator delete(void* memory, std::size_t size) { FramePool::give(memory, size); }
    virtual ~Outcome();
    void settle(Status status);
    std::coroutine_handle<> settleLast(Status status);
    [[noreturn]] void raise();
    std::string trace() const;    ///< the flows that a failure came through, innermost first
};
template <class T> struct OutcomeOf : Outcome {
    std::optional<T> value;
};
template <> struct OutcomeOf<void> : Outcome {};

/// What a running coroutine is to everybody else.
struct Flow : Link {
    std::coroutine_handle<> frame;
    Counted<Outcome> outcome;
    Pin<const Object> self;
    std::source_location at;
    Counted<Outcome> cause;
    Application* application = currentApplication;
    bool waiting = false, ended = false, refused = false;
    Outcome::Status result = Outcome::Resolved;

    /// A frame is being thrown away: guards tell "abandoned" from "finished" by it. Not set in flows that this resumes.
    static inline thread_local constinit bool dropping = false;
    /// Shutdown: settling resumes nobody.
    static inline thread_local constinit bool closing = false;

    static void* operator new(std::size_t size) { return FramePool::take(size); }
    static void operator delete(void* memory, std::size_t size) { FramePool::give(memory, size); }
    Flow(const Object* home, Outcome* outcome) noexcept;
    ~Flow();

    void resume();
    void wait();
    void fail() noexcept;                           // in a catch
    static Counted<Outcome> destroy(Flow* flow);    // throws the frame away; the caller settles the outcome
    static void end(Flow* flow);

private:
    void reject() noexcept;
};

/// Stands in the frame of a flow while it waits. All that is not a test is out of line: waits are written by the
/// thousand.
struct Wait : Waiter {
    Outcome* outcome;    // counted
    Wait(Flow* waiting, Outcome* awaited) noexcept : outcome(awaited) { flow = waiting, ++outcome->count; }
    ~Wait() { leave(); }
    bool await_ready() const noexcept { return outcome->status != Outcome::Pending && !flow->ended; }
    void await_suspend(std::coroutine_handle<>) noexcept { suspend(); }
    void suspend() noexcept;
    void leave() noexcept;
    [[noreturn]] void fail();
};
template <class T> struct Awaiter : Wait {
    bool last = false;    // the awaited task was a temporary: its value may be moved out
    Awaiter(Flow* waiting, Outcome* awaited, bool last = false) noexcept : Wait(waiting, awaited), last(last) {}
    T await_resume() {
        if (outcome->status != Outcome::Resolved) fail();
        if constexpr (!std::is_void_v<T>) {
            auto& value = static_cast<OutcomeOf<T>*>(outcome)->value;
            if constexpr (std::is_copy_constructible_v<T>)
                if (!last || outcome->count > 2) return *value;
            return std::move(*value);
        }
    }
};

/// Stands for the outcome of a task that never was one: `return {};` in a function without work of its own. It is over
/// at once; whoever wants a value of it gets a failure.
Outcome* outcomeOfNothing(bool isValueWanted);

/// What a flow hands to its caller. Any number may wait for it.
template <class T = void> class [[nodiscard("co_await it, or say forget()")]] Task {
public:
    using value_type = T;
    Task() = default;
    explicit Task(Counted<OutcomeOf<T>> outcome) : _outcome(std::move(outcome)) {}
    bool IsFinished() const { return !_outcome || _outcome->status != Outcome::Pending; }
    void forget() const {}    ///< it goes on by itself; a failure is logged
    Awaiter<T> awaiter(Flow* flow) const& noexcept { return {flow, awaited()}; }
    Awaiter<T> awaiter(Flow* flow) && noexcept { return {flow, awaited(), true}; }
    const Counted<OutcomeOf<T>>& outcome() const { return _outcome; }
    explicit operator bool() const { return bool(_outcome); }

private:
    Outcome* awaited() const { return _outcome ? _outcome.get() : outcomeOfNothing(!std::is_void_v<T>); }
    Counted<OutcomeOf<T>> _outcome;
};

// ---- how the compiler makes a flow of a function that returns a Task
struct Initial {
    bool refused;
    bool await_ready() noexcept { return true; }
    void await_suspend(std::coroutine_handle<>) noexcept {}
    void await_resume() {
        if (refused) refuse();
    }
    [[noreturn]] static void refuse();
};
struct Final {
    Flow* flow;
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<> frame) noexcept;
    void await_resume() noexcept {}
};

inline const Object* homeOf() { return nullptr; }
template <class A, class... R> const Object* homeOf(const A& first, const R&...) {
    if constexpr (std::derived_from<A, Object>) return &first;
    else return nullptr;
}

template <class T> struct FlowBase : Flow {
    explicit FlowBase(const Object* home) noexcept : Flow(home, new OutcomeOf<T>) {}
    OutcomeOf<T>* mine() noexcept { return static_cast<OutcomeOf<T>*>(outcome.get()); }
    Task<T> get_return_object() noexcept { return Task<T>(Counted<OutcomeOf<T>>(mine())); }
    Initial initial_suspend() noexcept { return {refused}; }
    Final final_suspend() noexcept { return {this}; }
    void unhandled_exception() noexcept { fail(); }
    template <class A>
    auto await_transform(A&& awaited, std::source_location where = std::source_location::current()) noexcept {
        at = where;
        return std::forward<A>(awaited).awaiter(this);
    }
};
template <class T> struct FlowOf : FlowBase<T> {
    using FlowBase<T>::FlowBase;
    template <class U = T> void return_value(U&& value) { this->mine()->value.emplace(std::forward<U>(value)); }
};
template <> struct FlowOf<void> : FlowBase<void> {
    using FlowBase<void>::FlowBase;
    void return_void() noexcept {}
};

// What a flow may take: everything that it uses after a wait must live in its own frame.
template <class P> constexpr bool dangles =
    std::is_reference_v<P> || std::ranges::enable_borrowed_range<P>
    || (std::is_pointer_v<P> && std::derived_from<std::remove_cv_t<std::remove_pointer_t<P>>, Object>);
template <class P> constexpr bool isHome =
    std::is_reference_v<P>
    && (std::derived_from<std::remove_cvref_t<P>, Object> || std::is_empty_v<std::remove_cvref_t<P>>);
template <class... P> struct FlowParameters {};
template <class F, class... P> struct FlowParameters<F, P...> {
    static_assert(!dangles<F> || isHome<F>, "a flow's first parameter must be a value or a counted object: capturing "
                                            "lambdas and members of plain classes cannot be flows");
    static_assert((!dangles<P> && ...), "a flow takes its parameters by value: objects as Ref, text as std::string");
};

template <class T, class... P> struct FlowWith : FlowOf<T> {
    // Checked in the body, which is compiled when a lambda's own type is complete.
    // (clang names a lambda's own object in P but does not pass it here.)
    template <class... A> explicit FlowWith(const A&... a) noexcept : FlowOf<T>(homeOf(a...)) {
        (void)sizeof(FlowParameters<P...>);
        this->frame = std::coroutine_handle<FlowWith>::from_promise(*this);
    }
};

}

template <class T, class... P> struct std::coroutine_traits<tindlewick::Task<T>, P...> {
    using promise_type = tindlewick::FlowWith<T, P...>;
};
