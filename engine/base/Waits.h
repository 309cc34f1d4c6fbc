#pragma once

#include "engine/base/Promise.h"

#include <chrono>

namespace tindlewick {

/// co_await WaitFor::Frames(2);
struct WaitFor {
    enum class Update { UpdateOrLateUpdate = 0, FixedUpdate = 1 };
    struct Wait : Waiter {
        Update update;
        Wait(Flow* waiting, int amount, Update update);
        bool await_ready() const;
        void await_suspend(std::coroutine_handle<>);
        void await_resume() {}
    };
    struct FrameWait {
        int amount;
        Update update;
        Wait awaiter(Flow* flow) const { return {flow, amount, update}; }
    };
    static FrameWait Frames(int amount, Update update = Update::UpdateOrLateUpdate) { return {amount, update}; }
    static Promise<> Seconds(float amount);
};

/// Runs the action in the first delay pass at or after that many milliseconds of the game's clock, never inside the
/// call. Skipped when its owner is gone by then.
void PlanAction(Object* owner, std::function<void()> action, int milliseconds);
void PlanAction(std::function<void()> action, int milliseconds);
Promise<> Delay(int milliseconds);
Promise<> Delay(std::chrono::duration<double, std::milli> span);    ///< whole milliseconds of it

/// Resolves at the start of the next frame, before anything else of it runs.
Promise<> NextFrame();

/// A flow that ends with the variable (or the waiting expression) that holds it, so its predicate may capture by
/// reference.
class Held {
public:
    explicit Held(Task<> task) : _task(std::move(task)) {}
    Held(Held&&) = default;
    ~Held() {
        if (auto& outcome = _task.outcome(); outcome && outcome->flow) Flow::end(outcome->flow);
    }
    bool IsFinished() const { return _task.IsFinished(); }
    Awaiter<void> awaiter(Flow* flow) const { return _task.awaiter(flow); }
    operator IPromise() const& { return IPromise(_task.outcome()); }
    operator IPromise() && = delete;    // give it a name: it would end with the expression

private:
    Task<> _task;
};

/// Tests at once, then every so many milliseconds; 0 means every frame. There is no time limit.
template <class F> [[nodiscard]] Held While(F predicate, int milliseconds = 100) {
    return Held([](F predicate, int milliseconds) -> Task<> {
        while (predicate()) co_await Delay(milliseconds);
    }(std::move(predicate), milliseconds));
}
template <class F> [[nodiscard]] Held Until(F predicate, int milliseconds = 100) {
    return While([predicate = std::move(predicate)]() mutable { return !predicate(); }, milliseconds);
}

/// Finishes at the start of the frame after every member has ended, in whatever way. Missing members are skipped.
Promise<> All(std::vector<IPromise> members);
/// The first member that resolves, one frame later. Others are not cancelled; without a winner it never settles.
Promise<IPromise> Race(std::vector<IPromise> members);

/// The end of a task, whatever became of it, from the start of the next frame on.
inline Promise<> ToPromise(Task<> task) { return All({task}); }
/// The same for what a task gives, or how it failed.
template <class T> Promise<T> ToPromise(Task<T> task) {
    Promise<T> promise;
    [](Task<T> task, Promise<T> promise) -> Task<> {
        co_await IPromise(task).settled();
        co_await NextFrame();
        try {
            promise.Resolve(co_await task);
        } catch (...) { promise.Reject(std::current_exception()); }
    }(std::move(task), promise)
                                                .forget();
    return promise;
}

/// From any thread: runs at the start of that application's next frame.
void post(Application& application, std::function<void()> work);

/// Runs a plain function on a worker thread. It takes and returns plain copies: no handles, no promises.
void runInBackground(std::function<void()> work);
template <class F, class R = std::invoke_result_t<F&>> Promise<R> background(F work) {
    // Job, data and promise are lent to the worker as one raw pointer and freed on the main thread.
    struct Job {
        F work;
        Promise<R> promise;
        std::conditional_t<std::is_void_v<R>, std::optional<int>, std::optional<R>> value;
        std::exception_ptr error;
        Application* application;
    };
    auto* job = new Job{std::move(work), {}, {}, {}, currentApplication};
    Promise<R> promise = job->promise;
    runInBackground([job] {
        try {
            if constexpr (std::is_void_v<R>) job->work();
            else job->value.emplace(job->work());
        } catch (...) { job->error = std::current_exception(); }
        post(*job->application, [job] {
            std::unique_ptr<Job> done(job);
            if (done->error) done->promise.Reject(done->error);
            else if constexpr (std::is_void_v<R>) done->promise.Resolve();
            else done->promise.Resolve(std::move(*done->value));
        });
    });
    return promise;
}
}
