/*
 * Checks what an event does while its list of handlers changes, fails or loses its owners, and how
 * scopes end the subscriptions and flows that belong to them. Handlers and flows report with tell,
 * and a test compares the order of these reports in told; errors that nobody took are found in
 * logged. The second half uses Stage, whose flows join its scope and then end it, destroy the
 * object or start new flows in the middle of the ending.
 */
#include "Flows.h"

#include "engine/base/AnyRef.h"

namespace tindlewick {

struct EventTest : FlowTest {};

// A handler that can change the event during a raise. Whoever sets removes or addsItself must also
// give it the event, which is used without a check.
struct Listener : Actor {
    std::string name;
    Event<int>* event = nullptr;
    Listener* removes = nullptr;
    bool addsItself = false;
    explicit Listener(std::string name, Event<int>* event = nullptr) : name(std::move(name)), event(event) {}

    void Hear(int value) {
        tell(fmt::format("{}{}", name, value));
        // The member is cleared before the call, so the removal happens in one raise only.
        if (removes) event->remove(std::exchange(removes, nullptr), &Listener::Hear);
        if (std::exchange(addsItself, false)) event->add(this, &Listener::Hear);
    }
    void Same(int value) { tell(fmt::format("{}{}", name, value)); }
    void Same() { tell(name); }
    void Fail(int) { throw std::runtime_error("handler"); }
    // The co_return is not reached, but it makes this a coroutine: the exception ends up in the
    // task and not with the caller.
    Task<> FailingFlow(int) {
        throw std::runtime_error("flow");
        co_return;
    }
};

TEST_F(EventTest, ARaiseGoesOverTheListAsItWas) {
    Event<int> event;
    auto a = Create<Listener>("a", &event), b = Create<Listener>("b", &event);
    a->removes = b.get();
    a->addsItself = true;
    event.add(a.get(), &Listener::Hear);
    event.add(b.get(), &Listener::Hear);
    event.add(b.get(), &Listener::Hear);
    // In this raise a removes one of b's two entries and adds itself at the end. The round still
    // goes over the old list, a b b, and only the next one sees a b a.
    event(1);
    event(2);
    EXPECT_EQ(told, (Texts{"a1", "b1", "b1", "a2", "b2", "a2"}));

    told.clear();
    event.remove(b.get(), &Listener::Fail);    // was never added
    b->destroy();
    event(3);
    EXPECT_EQ(told, (Texts{"a3", "a3"}));
}

TEST_F(EventTest, WhatIsHandedOnUntypedReachesWhoNamesItsClass) {
    Event<AnyRef> event;
    auto a = Create<Listener>("a");
    auto owner = Create<Object>();
    std::vector<Ref<Listener>> heard;
    event.add(owner.get(), [&](const Ref<Listener>& one) { heard.push_back(one); });
    event(a.get());
    // Null is a valid value for any class and arrives as an empty reference, while an object of
    // another class throws.
    event(nullptr);
    EXPECT_EQ(heard, (std::vector<Ref<Listener>>{a, nullptr}));
    EXPECT_THROW(event(owner.get()), MissingReference) << "that is no listener";

    const AnyRef kept = a.get();
    EXPECT_TRUE(kept);
    a->destroy();
    EXPECT_FALSE(kept.as<Listener>());
}

TEST_F(EventTest, AFailureStopsTheRestUnlessItIsAFlows) {
    Event<int> event;
    auto a = Create<Listener>("a");
    event.add(a.get(), &Listener::FailingFlow);
    event.add(a.get(), &Listener::Hear);
    event.add(a.get(), &Listener::Fail);
    event.add(a.get(), &Listener::Hear);
    EXPECT_THROW(event(1), std::runtime_error);
    // The flow's error is logged and the round goes on. The error of Fail reaches the raiser, so
    // the second Hear is not called.
    EXPECT_EQ(told, Texts{"a1"});
    EXPECT_EQ(logged, Texts{"flow"});
}

TEST_F(EventTest, AHandlerMayDestroyTheEvent) {
    struct Model : Actor {
        Event<std::string> changed;
    };
    auto model = Create<Model>();
    auto owner = Create<Actor>();
    model->changed.add(owner.get(), [&](const std::string& text) {
        // Drops the object that holds the event while the event is being raised. The second
        // handler must still be called, and with intact text.
        model = {};
        tell(text);
    });
    model->changed.add(owner.get(), [](const std::string& text) { tell(text); });
    std::string text = "some text that does not fit a small buffer";
    model->changed(text);
    EXPECT_EQ(told, (Texts{text, text}));
}

TEST_F(EventTest, TheSignaturePicksTheOverloadAndTheUndoTakesJustItsOwn) {
    Event<int> numbered;
    Event<> plain;
    auto a = Create<Listener>("a");
    numbered.add(a.get(), &Listener::Same);
    plain.add(a.get(), &Listener::Same);
    auto undo = numbered.add(a.get(), [](int value) { tell(fmt::format("function {}", value)); });
    numbered(1);
    undo();
    // A second undo does nothing. In particular it does not take away the entry that a made
    // itself.
    undo();
    numbered(2);
    plain();
    EXPECT_EQ(told, (Texts{"a1", "function 1", "a2", "a"}));
}

TEST_F(EventTest, AnAddressUsedAgainIsNotTheSameListener) {
    Event<int> event;
    for (int i = 0; i < 1000; ++i) {
        // Each listener dies at the end of its turn, so the next may get the same address. An
        // event that went by the address alone would mix them up.
        auto listener = Create<Listener>("x");
        event.add(listener.get(), &Listener::Hear);
    }
    auto living = Create<Listener>("living");
    event.add(living.get(), &Listener::Hear);
    event.remove(living.get(), &Listener::Hear);
    event(1);
    EXPECT_EQ(told, Texts{});
    EXPECT_LT(event.size(), 100u);    // the dead are swept
}

// ---- scopes --------------------------------------------------------------------------------------------------------
struct Stage : Actor {
    // Ends with the component's scope but can also be ended alone, and it can be used again
    // afterwards.
    Scope inState{scope};
    // Tied to the scope: when that ends, whoever waits for the promise gets Ended.
    Promise<int> answer{scope};
    void Enter(Event<int>& turn) { inState.on(turn, this, &Stage::Turn); }
    void Turn(int turn) {
        tell(std::to_string(turn));
        inState.end();
    }
    Task<> Asks() {
        co_await answer;
        tell("never");
    }
    // A guard that starts a new flow on the object from its destructor, which runs while the scope
    // is throwing out the old flow. Nothing is started once Flow::closing is set.
    struct Restarts {
        Stage* stage;
        ~Restarts() {
            if (!Flow::closing) stage->Loop().forget();
            tell("restarted");
        }
    };
    Task<> Loop() {
        co_await scope.join();
        for (;;) co_await WaitFor::Frames(1);
    }
    Task<> Stubborn() {
        co_await scope.join();
        Restarts restarts{this};
        co_await Promise<>();
    }
    Task<> EndsItself() {
        co_await scope.join();
        // Ending the scope does not cut off the code that is running. The flow goes on to its next
        // co_await and stops there.
        scope.end();
        tell("goes on");
        co_await Delay(0);
        tell("never");
    }
    Task<> DestroysItself() {
        co_await scope.join();
        destroy();
        tell("goes on");
        co_await Promise<>::Resolved();    // finished, and still a wait
        tell("never");
    }
};

TEST_F(EventTest, AScopeLeavesTheVeryEventThatItJoined) {
    Event<int> first, second;
    auto stage = Create<Stage>();
    stage->Enter(first);
    first(1);
    first(2);
    stage->Enter(second);
    // The scope has joined the second event by now, so this is the one it has to leave.
    stage->destroy();
    second(3);
    EXPECT_EQ(told, Texts{"1"});
}

TEST_F(EventTest, APromiseEndsWithItsComponent) {
    auto stage = Create<Stage>();
    // A copy shares the state of the promise and may outlive the component. Resolving it later
    // does nothing and logs nothing.
    auto answer = stage->answer;
    stage->Asks().forget();
    start(
        [](Promise<int> answer) -> Task<> {
            try {
                co_await answer;
            } catch (const Ended&) { tell("ended"); }
        },
        answer);
    stage->destroy();
    stage = {};
    EXPECT_EQ(Object::count(), 0);
    EXPECT_EQ(told, Texts{"ended"});
    answer.Resolve(1);
    EXPECT_EQ(logged, Texts{});
}

TEST_F(EventTest, GuardsMayStartFlowsWhileTheScopeEnds) {
    auto stage = Create<Stage>();
    stage->Stubborn().forget();
    stage->Stubborn().forget();
    stage->scope.end();
    EXPECT_EQ(stage->pins(), 3);    // ours, and the two that were started again
    stage->Stubborn().forget();
    stage->destroy();
    // Destroying is final: the loops that the guards started, even the one begun during this call,
    // are ended and hold no pin.
    EXPECT_EQ(stage->pins(), 1);
    EXPECT_EQ(told, Texts(3, "restarted"));
}

TEST_F(EventTest, AFlowThatEndsItselfStopsAtItsNextWait) {
    auto stage = Create<Stage>();
    stage->EndsItself().forget();
    stage->DestroysItself().forget();
    step(3);
    EXPECT_EQ(told, (Texts{"goes on", "goes on"}));
}

}
