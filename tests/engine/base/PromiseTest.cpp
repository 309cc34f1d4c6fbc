/*
 * Exercises promises, the tasks that become promises, combined progress, the job queue and the
 * scope timer. Callbacks note what they see in told, while failures that nobody handles arrive in
 * logged through the application's log. Time passes only when a test calls step(), so frame
 * numbers and durations can be compared exactly.
 */
#include "Flows.h"

#include "engine/base/AsyncTaskQueue.h"
#include "engine/base/PerfTimer.h"
#include "engine/base/ProgressPromise.h"
#include "engine/base/Result.h"

namespace tindlewick {

struct PromiseTest : FlowTest {};

TEST_F(PromiseTest, ThenGoesOnAtOnceWhenThereIsAResultAndNeverAfterAFailure) {
    auto doubled = Promise<int>::Resolved(4).Then([](int value) { return value * 2; });
    EXPECT_EQ(doubled.Result(), 8);
    Promise<> later;
    // Both continuations run inside later.Resolve(), without a frame in between; the string result
    // of the first is the argument of the second.
    auto text = later.Then([] { return std::string("done"); }).Then([](const std::string& text) { tell(text); });
    EXPECT_FALSE(text.IsFinished());
    later.Resolve();
    EXPECT_TRUE(text.IsFinished());
    EXPECT_EQ(told, Texts{"done"});

    Promise<> cancelled;
    cancelled.Cancel();
    auto never = Promise<>::Rejected(std::make_exception_ptr(std::runtime_error("bad"))).Then([] { tell("never"); });
    auto neither = cancelled.Then([] { tell("never"); });
    auto throwing = Promise<>::Resolved().Then([] { throw std::runtime_error("from inside"); });
    EXPECT_FALSE(never.IsFinished() || neither.IsFinished() || throwing.IsFinished());
    // "cancelled" comes after "bad" although Cancel() was called first: the line is logged when
    // Then meets the cancelled promise, not by the cancelling.
    EXPECT_EQ(logged, (Texts{"bad", "cancelled", "from inside"}));
}

TEST_F(PromiseTest, AnEventTellsHowItEnded) {
    auto owner = Create<Actor>();
    auto listen = [&](Promise<> promise) {
        promise.OnResolve().add(owner.get(), [] { tell("resolved"); });
        promise.OnReject().add(owner.get(), [](std::exception_ptr error) { tell(describe(error)); });
        promise.OnCancellation().add(owner.get(), [] { tell("cancelled"); });
        return promise;
    };
    auto rejected = listen({}), cancelled = listen({});
    rejected.Reject(std::runtime_error("bad"));
    // The first ending is final, so this Cancel() and the Resolve() below reach no listener.
    rejected.Cancel();
    cancelled.Cancel();
    cancelled.Resolve();
    EXPECT_EQ(told, (Texts{"bad", "cancelled"}));
}

TEST_F(PromiseTest, ATaskBecomesAPromiseWithTheNextFrame) {
    auto task = [](bool fails) -> Task<int> {
        if (fails) throw std::runtime_error("bad");
        co_return 42;
    };
    auto good = ToPromise(task(false)), bad = ToPromise(task(true));
    // The task never suspends, yet its result is only handed over by the next step.
    EXPECT_FALSE(good.IsFinished());
    step();
    EXPECT_EQ(good.Result(), 42);
    EXPECT_TRUE(bad.IsFinished());
    EXPECT_EQ(logged, Texts{});    // whoever has the promise has the failure

    // Without a value it only tells that the task is over.
    auto over = ToPromise([](int) -> Task<> {
        // The co_return below makes this lambda a coroutine, so the exception ends up in the task
        // instead of leaving the call.
        throw std::runtime_error("worse");
        co_return;
    }(0));
    step();
    EXPECT_TRUE(over.IsFinished());
    start([](Promise<> over) -> Task<> { co_await over; }, over);
    // Once in total, counting both the step and the flow that awaits the promise afterwards.
    EXPECT_EQ(logged, Texts{"worse"});
}

TEST_F(PromiseTest, ProgressIsTheAverageOfAllMembers) {
    ProgressPromise<> a;
    ProgressPromise<int> b;
    auto all = ProgressPromise<>::All({a, b});
    auto owner = Create<Actor>();
    // With two members, a at 0.5 gives 0.25, and setting the same value again tells it again.
    // Resolving b counts as 1, so (0.5 + 1) / 2 gives 0.75.
    all.OnProgress().add(owner.get(), [](float value) { tell(fmt::format("{}", value)); });
    a.SetProgress(0.5f);
    a.SetProgress(0.5f);
    b.Resolve(1);
    EXPECT_FALSE(all.IsFinished());
    a.Resolve();
    EXPECT_TRUE(all.IsFinished());
    EXPECT_EQ(told, (Texts{"0.25", "0.25", "0.75", "1"}));

    EXPECT_TRUE(ProgressPromise<>::All({}).IsFinished());
    EXPECT_TRUE(ProgressPromise<>::All({a, b, Promise<>::Resolved()}).IsFinished());
    // The same promise twice is refused, whereas an empty list above is finished at once.
    EXPECT_THROW(ProgressPromise<>::All({a, a}), std::invalid_argument);
}

TEST_F(PromiseTest, QueuedJobsRunOneAfterAnother) {
    struct Jobs : Actor {
        AsyncTaskQueue queue;
        Task<> Run(std::string name, bool fails) {
            tellFrame(name);
            co_await Delay(100);
            if (fails) throw std::runtime_error(name);
        }
        Task<> Enqueue(std::string name, bool fails = false) {
            // The job may start long after Enqueue has returned, so the lambda copies name and
            // fails. Run takes them by value too, because it still needs them after its delay.
            return queue.Enqueue([=, this] { return Run(name, fails); });
        }
    };
    auto jobs = Create<Jobs>();
    auto first = jobs->Enqueue("a", true);
    EXPECT_EQ(told, Texts{"a@0"});
    jobs->Enqueue("b").forget();
    auto last = jobs->Enqueue("c");
    // A job takes seven frames here, so b starts at 7 and c at 14. After 13 steps a has failed
    // without holding up b, and c hasn't begun; 8 more bring frame 21, where c is over and d can
    // start at once.
    step(13);
    EXPECT_EQ(first.outcome()->status, Outcome::Rejected);
    EXPECT_FALSE(last.IsFinished());
    step(8);
    EXPECT_TRUE(last.IsFinished());
    EXPECT_EQ(told, (Texts{"a@0", "b@7", "c@14"}));
    jobs->Enqueue("d").forget();
    EXPECT_EQ(told.back(), "d@21");
}

TEST_F(PromiseTest, ATimerTellsHowLongItsScopeTook) {
    start(
        [](int) -> Task<> {
            auto loading = PerfTimer::WithLog("Loading took");
            auto quiet = PerfTimer::WithLog("Nothing", LogLevel::Assert);
            co_await Delay(100);
        },
        0);
    start(
        [](int) -> Task<> {
            auto abandoned = PerfTimer::WithLog("Never");
            // This promise never ends, so the flow is still waiting when shutDown() comes, and its
            // timer must stay silent.
            co_await Promise<>();
        },
        0);
    // Two frames of 62.5 ms pass the delay of 100 ms at 125 ms. The fraction 0.0625 is exact in
    // binary, which keeps the logged number free of rounding.
    step(2, 0.0625);
    application.shutDown();
    EXPECT_EQ(logged, Texts{"Loading took 125ms"});
    EXPECT_EQ(LogAssistant::Prefix("Shop"), "[Shop]");
    EXPECT_EQ(LogAssistant::Prefix(Actor()), "[Actor]");
}

TEST(Result, IsEitherAnErrorOrAValue) {
    auto error = Result<std::string, int>::Err("bad");
    // Zero on purpose: a value that converts to false must still count as Ok.
    auto value = Result<std::string, int>::Ok(0);
    EXPECT_TRUE(error.IsError() && !error.IsOk() && value.IsOk() && !value.IsError());
    EXPECT_EQ(error.Error(), "bad");
    EXPECT_EQ(value.Value(), 0);
}

}
