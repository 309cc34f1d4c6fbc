/*
 * Checks the coroutines of the engine: how promises and tasks settle, in which frame and order
 * waits end, and what becomes of a flow when its object, its scope or the application goes. The
 * tests start flows, move the application on with step, and compare what was told, often with the
 * frame it happened in. A flow that joined a scope ends with it, and one that did not runs on and
 * keeps its object's memory until it is through. Errors travel to whoever awaits the task and are
 * logged if nobody takes them.
 */
#include "Flows.h"

#include <thread>

namespace tindlewick {

TEST_F(FlowTest, SettlingResumesInTheOrderOfWaitingAndThenRaises) {
    Promise<int> promise;
    auto owner = Create<Actor>();
    promise.OnResolve().add(owner.get(), [](int value) { tell(fmt::format("event {}", value)); });
    // The flows get what they need as parameters, which are copied into the coroutine's frame.
    // Captures would stay in the lambda object, which may be gone when the flow goes on.
    auto wait = [](Promise<int> promise, std::string name) -> Task<> {
        auto value = co_await promise;
        tell(fmt::format("{} {}", name, value));
    };
    wait(promise, "a").forget();
    wait(promise, "b").forget();
    // The first settling counts: the waiting flows go on in their order, then the event is raised,
    // though its handler was added before them. The later Resolve and Cancel change nothing.
    promise.Resolve(7);
    promise.Resolve(8);
    promise.Cancel();
    EXPECT_EQ(told, (Texts{"a 7", "b 7", "event 7"}));
    EXPECT_EQ(promise.Result(), 7);
}

TEST_F(FlowTest, AFailureReachesEveryoneWhoWaitsAndIsLoggedOnceWhenNobodyTakesIt) {
    // Holds the failing flows back until everyone who is to wait for them does so.
    Promise<> go;
    auto bad = [](Promise<> go, std::string what) -> Task<int> {
        co_await go;
        throw std::runtime_error(what);
    };
    auto catching = [](Task<int> task) -> Task<> {
        try {
            co_await task;
        } catch (const std::exception& error) { tell(error.what()); }
    };
    bad(go, "alone").forget();
    auto kept = bad(go, "kept");
    catching(kept).forget();
    catching(kept).forget();
    // Does not catch, so the error passes through this flow, and it is here that it gets logged.
    start([](Task<int> task) -> Task<> { co_await task; }, kept);
    go.Resolve();
    EXPECT_EQ(told, (Texts{"kept", "kept"}));
    EXPECT_EQ(logged, (Texts{"alone", "kept"}));    // the last one by the flow that let it through
}

TEST_F(FlowTest, ATaskThatNeverBeganIsOver) {
    start([]() -> Task<> {
        // An empty task counts as finished, but one that should give a value has none to give and
        // throws.
        co_await Task<>();
        tell("on");
        try {
            co_await Task<int>();
        } catch (const std::logic_error&) { tell("no value"); }
    });
    EXPECT_EQ(told, (Texts{"on", "no value"}));
}

TEST_F(FlowTest, ARejectionRaisesTheVerySameException) {
    struct Own : std::runtime_error {
        using runtime_error::runtime_error;
        int code = 5;
    };
    Promise<> promise;
    auto error = std::make_exception_ptr(Own("x"));
    const Own* thrown = nullptr;
    try {
        // Notes the address of the stored exception. The flow must later catch the object at this
        // very address, so neither its type nor its members can get lost on the way.
        std::rethrow_exception(error);
    } catch (const Own& own) { thrown = &own; }
    // Static, so that the lambda can reach it without a capture.
    static const Own* caught;
    start(
        [](Promise<> promise) -> Task<> {
            try {
                co_await promise;
            } catch (const Own& own) { caught = &own; }
        },
        promise);
    // A null exception is refused and leaves the promise open, so the real rejection below still
    // works.
    EXPECT_THROW(promise.Reject(std::exception_ptr()), std::invalid_argument);
    EXPECT_FALSE(promise.IsFinished());
    promise.Reject(error);
    EXPECT_EQ(caught, thrown);
}

TEST_F(FlowTest, ItsGuardsAreGoneBeforeAnybodyGoesOn) {
    static Busy held;
    Promise<> go;
    auto inner = [](Promise<> go) -> Task<int> {
        // Must be given back when the inner flow ends and before the outer one goes on, or whoever
        // awaits a task would find its lock still taken.
        auto mine = held.take();
        co_await go;
        co_return 1;
    };
    start(
        [](Task<int> task) -> Task<> {
            co_await task;
            tell(held ? "held" : "free");
        },
        inner(go));
    go.Resolve();
    EXPECT_EQ(told, Texts{"free"});
}

TEST_F(FlowTest, AllAndRaceAreLateByDesign) {
    Promise<> a, b;
    Promise<int> c;
    auto all = [](Promise<> all, std::string name) -> Task<> {
        co_await all;
        tellFrame(name);
    };
    // An empty promise counts as finished, and so do the rejected a and the cancelled c. All waits
    // for the end of each, not for its success.
    all(All({a, b, c, IPromise()}), "all").forget();
    // Even with nothing to wait for, the result comes with the next frame and not at once.
    all(All({}), "none").forget();
    start(
        [](Promise<IPromise> race, IPromise b) -> Task<> {
            // co_await binds tighter than the comparison, so it is the winner that is compared
            // with b.
            bool won = co_await race == b;
            tellFrame(won ? "b won" : "another won");
        },
        Race({a, b, c}), b);
    // Told nothing yet: a rejected promise is passed over by Race, which goes on waiting for b.
    a.Reject(std::runtime_error("a rejected one never wins"));
    EXPECT_EQ(told, Texts{});
    step(10);
    b.Resolve();
    c.Cancel();
    step(2);
    EXPECT_EQ(told, (Texts{"none@1", "all@11", "b won@11"}));

    // A task without a value is over whatever became of it.
    auto failing = [](int) -> Task<> {
        throw std::runtime_error("x");
        co_return;
    }(0);
    auto race = Race({failing, Delay(1000)});
    step();
    EXPECT_EQ(race.Result(), failing);
}

// One pass a frame, in the order of planning, whatever is due first.
TEST_F(FlowTest, DelaysEndInTheFirstPassThatIsNotTooEarly) {
    auto delay = [](int milliseconds) -> Task<> {
        co_await Delay(milliseconds);
        tellFrame(std::to_string(milliseconds));
    };
    step(1, 0.0167);
    // Planned in frame 1. Frame 2 comes 16.7 ms later, enough for 16, 0 and -5, while 17 has to
    // wait for frame 3. Within a frame they end in the order of this list.
    for (int milliseconds : {17, 16, 0, -5, 1000}) delay(milliseconds).forget();
    // An action that throws is logged and does not keep the others from their turn.
    PlanAction([] { throw std::runtime_error("x"); }, 0);
    // What is planned during a pass waits for the next one, so the inner action runs in frame 3.
    // Otherwise an action that plans itself again would never let the pass end.
    PlanAction([] { PlanAction([] { tellFrame("nested"); }, 0); }, 0);
    auto gone = Create<Actor>();
    PlanAction(gone.get(), [] { tell("never"); }, 0);
    gone->destroy();
    EXPECT_EQ(told, Texts{});
    step(4, 0.0167);
    EXPECT_EQ(told, (Texts{"16@2", "0@2", "-5@2", "17@3", "nested@3"}));
    EXPECT_EQ(logged, Texts{"x"});
    // 1000 / 16.7 is 59.9, so the delay takes 60 frames from frame 1 on.
    step(56, 0.0167);
    EXPECT_EQ(told.back(), "1000@61");
}

TEST_F(FlowTest, FrameWaitsEndFirstInFirstOut) {
    auto wait = [](int frames, std::string name) -> Task<> {
        co_await WaitFor::Frames(frames);
        tellFrame(name);
        co_await WaitFor::Frames(1);
        tellFrame(name);
    };
    wait(1, "a").forget();
    wait(2, "b").forget();
    wait(1, "c").forget();
    // Zero frames do not wait at all, so d tells at once and its second wait joins the queue
    // behind a and c.
    wait(0, "d").forget();
    step(3);
    EXPECT_EQ(told, (Texts{"d@0", "a@1", "c@1", "d@1", "b@2", "a@2", "c@2", "b@3"}));

    told.clear();
    start(
        [](int) -> Task<> {
            co_await WaitFor::Frames(2, WaitFor::Update::FixedUpdate);
            tell(fmt::format("fixed {}", Application::current().fixedFrame()));
            // An unknown kind of update is logged and the flow goes on without waiting.
            co_await WaitFor::Frames(2, WaitFor::Update(5));
            tell("at once");
        },
        0);
    auto fixed = application.fixedFrame();
    // A single frame, but long enough for the two fixed steps that the first wait needs.
    step(1, 0.05);
    EXPECT_EQ(told, (Texts{fmt::format("fixed {}", fixed + 2), "at once"}));
    EXPECT_EQ(logged, Texts(2, "Utils: ArgumentOutOfRangeException in WaitFor.Frames, 5"));
}

TEST_F(FlowTest, UntilTestsAtOnceAndEndsWithWhoeverHoldsIt) {
    struct Waits : Actor {
        std::unique_ptr<int> number = std::make_unique<int>(0);
        Task<> Wait() {
            co_await scope.join();
            // The predicate reads a member through this, so it must not be called again once the
            // object has been freed.
            co_await Until([this] { return *number > 3; }, 0);
            tell("never");
        }
    };
    auto waits = Create<Waits>();
    waits->Wait().forget();
    step(2);
    waits->destroy();
    waits = {};    // its predicate would read freed memory
    step(3);
    EXPECT_TRUE(Until([] { return true; }).IsFinished());

    start(
        [](int number) -> Task<> {
            // The first test comes with the call itself and makes number 1, so two later ones are
            // needed to reach 3. The reference is good because number is a parameter and lives in
            // the flow's frame.
            auto ready = Until([&] { return ++number == 3; });
            auto winner = co_await Race({ready, Delay(1000)});
            tellFrame(winner == ready ? "ready" : "late");
            // The test at once makes number 4, and the one in the next frame makes it 5, hence
            // frame 19.
            co_await Until([&] { return ++number == 5; }, 0);
            tellFrame(std::to_string(number));
        },
        0);
    step(40);
    EXPECT_EQ(told, (Texts{"ready@18", "5@19"}));
}

TEST_F(FlowTest, ChainsAndLoopsNeedNoStack) {
    static int got;
    static long sum;
    Promise<> go;
    auto chain = [](Promise<> go, bool fails) {
        auto task = [](Promise<> go, bool fails) -> Task<int> {
            co_await go;
            if (fails) throw std::runtime_error("deep");
            co_return 0;
        }(go, fails);
        // Each task awaits the one before and adds 1, so a chain of 100000 gives 100000. If every
        // ending called the next on the stack, this depth would overflow it, and freeing the
        // frames must not recurse either.
        for (int i = 0; i < 100000; ++i)
            task = [](Task<int> inner) -> Task<int> {
                int value = co_await std::move(inner);
                co_return value + 1;
            }(std::move(task));
        return task;
    };
    start([](Task<int> task) -> Task<> { got = co_await task; }, chain(go, false));
    chain(go, true).forget();
    go.Resolve();
    EXPECT_EQ(got, 100000);
    EXPECT_EQ(logged, Texts{"deep"});

    // Static variables keep their value when the test is repeated in one process.
    sum = 0;
    start(
        [](int times) -> Task<> {
            auto one = [](int i) -> Task<int> { co_return i; };
            // Tasks that are finished at once, awaited a million times in a loop, must not pile up
            // on the stack. Each even number adds 2, which makes 500,000 * 2.
            for (int i = 0; i < times; ++i)
                if (co_await one(i) % 2 == 0 && co_await one(i) >= 0) sum += co_await one(1) ? co_await one(2) : 0;
        },
        1'000'000);
    EXPECT_EQ(sum, 1'000'000);
}

// ---- objects that go meanwhile -------------------------------------------------------------------------------------
struct Panel : Actor {
    // Such a name lies on the heap, so a flow that reads it checks that the object's members have
    // not been destroyed.
    std::string name = "a name that is longer than any small buffer";
    Ref<Panel> label;
    Latest showing;
    Busy busy;

    // Does not join the scope, so it goes on after destroy and may still read the members.
    Task<> Outlives(Promise<> promise) {
        co_await promise;
        tell(name + (alive() ? " is there" : " is gone"));
    }
    // Joins the scope and runs until that ends. It needs no co_return, since the loop has no way
    // out.
    Task<int> Joins() {
        co_await scope.join();
        for (int i = 0;; ++i) {
            co_await WaitFor::Frames(1);
            name = std::to_string(i);
        }
    }
    Task<> Show(std::string what) {
        // Ends the earlier call before the lock is taken. The other way round, the older flow
        // would still hold busy and take would fail.
        co_await showing.newest();
        auto mine = busy.take();
        EXPECT_TRUE(mine);
        co_await Delay(100);
        tell("shown " + what);
    }
    Task<> Relabel() {
        co_await Delay(50);
        label->name = "x";
        tell("never");
    }
    Task<> Again(int depth) {
        co_await showing.newest();
        // The inner call runs to its own wait before this line returns, and it makes the present
        // flow an old one. So the deepest tells first, and the outer ones still tell before they
        // stop.
        if (depth) Again(depth - 1).forget();
        tell(fmt::format("depth {}", depth));
        co_await Promise<>();
        tell("never");
    }
};

TEST_F(FlowTest, AFlowOutlivesItsObjectUnlessItJoinedTheScope) {
    Promise<> promise;
    auto panel = Create<Panel>();
    Ref<Panel> ref = panel;
    panel->Outlives(promise).forget();
    panel->Joins().forget();
    start(
        [](Ref<Panel> panel) -> Task<> {
            try {
                co_await panel->Joins();
            } catch (const Cancelled& error) { tell(error.what()); }
        },
        ref);
    step(3);
    panel->destroy();
    panel = {};
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->Joins().forget(), MissingReference);
    // Destroyed but not freed: Outlives still waits and holds the object. Resolving its promise
    // lets it finish, and the count falls to 0.
    EXPECT_EQ(Object::count(), 1);    // until the last flow on it has ended
    promise.Resolve();
    EXPECT_EQ(Object::count(), 0);
    EXPECT_EQ(told, (Texts{"ended", "2 is gone"}));
    EXPECT_EQ(logged, Texts{});
}

TEST_F(FlowTest, OnlyTheNewestCallGoesOn) {
    auto panel = Create<Panel>();
    panel->Show("a").forget();
    step();
    panel->Show("b").forget();
    EXPECT_TRUE(panel->busy);
    step(20);
    EXPECT_FALSE(panel->busy);
    panel->Again(2).forget();    // the older ones are below it on the stack: they end at their next wait
    EXPECT_EQ(told, (Texts{"shown b", "depth 0", "depth 1", "depth 2"}));
    // One pin is the reference held here and the other the flow of depth 0. The older flows have
    // let go.
    EXPECT_EQ(panel->pins(), 2);
    panel->destroy();
}

TEST_F(FlowTest, AMissingReferenceIsQuietOnceTheFlowsOwnObjectIsGone) {
    auto panel = Create<Panel>(), other = Create<Panel>(), label = Create<Panel>();
    panel->label = other->label = label.get();
    panel->Relabel().forget();
    other->Relabel().forget();
    panel->destroy();
    // Both flows will find their label gone. The one whose panel was destroyed too ends without a
    // word, and only the other logs the missing reference.
    label->destroy();
    step(10);
    EXPECT_EQ(told, Texts{});
    ASSERT_EQ(logged.size(), 1u);
    EXPECT_THAT(logged[0], testing::HasSubstr("missing reference"));
}

TEST_F(FlowTest, AFlowNeedsAnObjectThatIsMade) {
    struct Early : Actor {
        // Runs inside the constructor, before Create is done with the object. Like the panel on
        // the stack below, it gives one line in the log.
        Early() { Run().forget(); }
        Task<> Run() { co_await WaitFor::Frames(1); }
    };
    Create<Early>();
    Panel onTheStack;
    onTheStack.Joins().forget();
    EXPECT_EQ(logged.size(), 2u);
}

TEST_F(FlowTest, AGuardGivenAsParameterMayUseTheObject) {
    struct Guarded : Actor {
        bool busy = false;
        struct Guard {
            bool& flag;
            // Writes into the object. As a parameter the guard lives until the flow's frame is
            // destroyed, so the object may be freed only after that.
            ~Guard() { flag = false; }
        };
        Task<> Run(std::unique_ptr<Guard>, Promise<> promise) { co_await promise; }
    };
    Promise<> promise;
    auto object = Create<Guarded>();
    object->Run(std::make_unique<Guarded::Guard>(object->busy), promise).forget();
    object->destroy();
    object = {};
    promise.Resolve();
}

// ---- threads and the end -------------------------------------------------------------------------------------------
TEST_F(FlowTest, WorkIsDoneElsewhereAndItsResultComesWithAFrame) {
    static std::thread::id there;
    start(
        [](int) -> Task<> {
            std::vector<int> numbers{1, 2, 3};
            // The job gets its own copy of the numbers, as it runs on another thread. The flow
            // itself goes on where step is called, which is why the two thread ids differ.
            int sum = co_await background([numbers] {
                there = std::this_thread::get_id();
                return numbers[0] + numbers[1] + numbers[2];
            });
            tell(fmt::format("{} {}", sum, there == std::this_thread::get_id() ? "here" : "elsewhere"));
            try {
                co_await background([]() -> int { throw std::runtime_error("bad job"); });
            } catch (const std::exception& error) { tell(error.what()); }
        },
        0);
    // How long the job takes is not known, so frames are stepped until both results are in.
    while (told.size() < 2) {
        step();
        std::this_thread::yield();
    }
    EXPECT_EQ(told, (Texts{"6 elsewhere", "bad job"}));
}

TEST_F(FlowTest, WhatIsThrownAwayIsNotFinished) {
    struct Timer {
        std::string name;
        // Flow::dropping tells a destructor whether its flow was thrown away or ran to its end.
        ~Timer() { tell(name + (Flow::dropping ? " abandoned" : " finished")); }
    };
    struct Resolves {
        Promise<> promise;
        ~Resolves() { promise.Resolve(); }
    };
    Promise<> outer;
    auto panel = Create<Panel>();
    start(
        [](Ref<Panel> panel, Promise<> outer) -> Task<> {
            Timer timer{"inner"};
            co_await panel->scope.join();
            Resolves resolves{outer};
            co_await Promise<>();
        },
        panel.get(), outer);
    start(
        [](Promise<> outer) -> Task<> {
            Timer timer{"resumed"};
            co_await outer;
        },
        outer);
    // Locals go in reverse order: first resolves, which wakes the second flow in the middle of the
    // dropping, then the timer. The woken flow runs to its end and must not see the flag, so it
    // reports finished before the first reports abandoned.
    panel->scope.end();
    EXPECT_EQ(told, (Texts{"resumed finished", "inner abandoned"}));

    Promise<> last;
    start(
        [](Promise<> last) -> Task<> {
            Timer timer{"left"};
            Resolves resolves{last};
            co_await Promise<>();
        },
        last);
    start(
        [](Promise<> last) -> Task<> {
            co_await last;
            tell("never");
        },
        last);
    // Flows that still wait are thrown away, so the timer of the one that was left reports
    // abandoned.
    application.shutDown();
    EXPECT_EQ(told.back(), "left abandoned");
}

}
