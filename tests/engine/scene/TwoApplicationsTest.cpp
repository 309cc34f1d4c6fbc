/*
 * Checks that several applications in one process do not disturb each other, be it on two threads
 * or by turns on one. Each client has its own clock, seed and culture, and its Writer notes a line
 * that depends on all of them. Both clients first play alone, and the lines from then are what the
 * mixed runs must repeat. A second test follows an event, a promise and a destruction from outside
 * any entered application back to the one they belong to.
 */
#include "engine/scene/Catalog.h"

#include <gtest/gtest.h>
#include <latch>
#include <thread>

// A test runs two clients, a server one rules engine a room, a simulation a match on every core.
namespace tindlewick {
namespace {

/// A client of its own time, country and chance, that plays for a while and writes down all it met.
struct Client {
    Application application;
    std::vector<std::string> told;
    Client(int year, std::string culture, std::uint64_t seed)
        : application({.clock = std::make_shared<SteppedClock>(std::chrono::sys_days(std::chrono::January / 1 / year)),
                       .seed = seed,
                       .culture = std::move(culture)}) {}
    void begin();
    void step() { application.step(0.02); }
};

}

class Diary : public DataAsset {
public:
    int pages = 0;
    FIELDS(pages)
};
DATA_ASSET(Diary, DataAsset)

class Writer : public Component {
public:
    std::vector<std::string>* told = nullptr;

private:
    Task<> Start() override {
        co_await scope.join();
        for (;;) {
            // The lambda takes the number by value, so the worker thread never reads the asset.
            // The first answer is 7 * 2 = 14, the next 16, because pages grows by one after each.
            int job = co_await background([pages = _diary->pages] { return pages * 2; });
            ++_diary->pages;
            auto& application = Application::current();
            // Only the day is written, so a varying number of steps spent waiting for the worker
            // leaves no trace; it would take 4,320,000 steps of 0.02 seconds to reach the next
            // day.
            told->push_back(fmt::format("{} {} {} {} {}", job, culture().shortDate(application.clock().localNow()),
                                        culture().format(1234.5, "N2"), application.random().range(0, 1000), _own));
            co_await Delay(50);
        }
    }
    Asset<Diary> _diary;
    int _own = 0;
    FIELDS(_diary, _own)
};
COMPONENT(Writer, Component)

namespace {

void Client::begin() {
    // Makes this client's application the current one until the end of the function, so library()
    // and Instantiate work on it.
    Entered here(&application);
    library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
        {"Diary.yaml", "!Diary\npages: 7\n"}, {"Writer.yaml", "!Writer {diary: Diary, own: 3}\n"}}));
    // The pointer has to be set before the first step, as Start writes through it without a check.
    Instantiate<Writer>(library().get("Writer"))->told = &told;
}

// The client is built directly in the caller's variable and never moved, so the address of told
// that begin hands out stays valid.
Client first() { return Client(2026, "en-US", 1); }
Client second() { return Client(2031, "de-DE", 2); }

// The worker answers when it likes; nothing else may depend on that.
void play(Client& client) {
    while (client.told.size() < 20) {
        client.step();
        std::this_thread::yield();
    }
}

}

TEST(TwoApplications, RunOnTwoThreadsOrInTurnAsEachAlone) {
    std::vector<std::string> alone[2];
    for (int i : {0, 1}) {
        auto client = i ? second() : first();
        client.begin();
        play(client);
        alone[i] = client.told;
    }
    EXPECT_TRUE(alone[0][0].starts_with("14 1/1/2026 1,234.50 ")) << alone[0][0];
    EXPECT_TRUE(alone[1][0].starts_with("14 1.1.2031 1.234,50 ")) << alone[1][0];

    // Holds each thread until the other has arrived, so that the two runs overlap.
    std::latch together(2);
    auto run = [&](int i) {
        auto client = i ? second() : first();
        together.arrive_and_wait();
        client.begin();
        play(client);
        EXPECT_EQ(client.told, alone[i]);
    };
    {
        // Joins at the end of the block, before alone and the latch can go away.
        std::jthread other(run, 1);
        run(0);
    }

    auto a = first(), b = second();
    a.begin();
    b.begin();
    while (a.told.size() < 20 || b.told.size() < 20) {
        if (a.told.size() < 20) a.step();
        if (b.told.size() < 20) b.step();
        std::this_thread::yield();
    }
    EXPECT_EQ(a.told, alone[0]);
    EXPECT_EQ(b.told, alone[1]);
}

TEST(TwoApplications, HandlesEventsAndPromisesFindTheirOwn) {
    Application a, b;
    Ref<SceneObject> object;
    Promise<> go;
    std::int64_t frame = 0;
    Event<> event;
    {
        Entered here(&a);
        object = newObject("A's");
        // Everything the flow needs is passed as a parameter, which the frame copies. A capture
        // would be lost, since the lambda itself is a temporary that is gone while the flow still
        // waits.
        [](Promise<> go, std::int64_t* frame) -> Task<> {
            co_await go;
            co_await WaitFor::Frames(1);
            *frame = Application::current().frame();
        }(go, &frame)
                                                     .forget();
        // The event is fired later with no application entered, yet the handler must find a as the
        // current one.
        event.add(object.get(), [&] { EXPECT_EQ(&Application::current(), &a); });
    }
    a.step(0.02);
    // Puts the frame counts of the two apart, 1 against 5, so a mix-up would show in the recorded
    // frame.
    for (int i = 0; i < 5; ++i) b.step(0.02);
    EXPECT_EQ(object->name(), "A's");
    event();
    go.Resolve();
    // The flow belongs to a, so a step of b must not move it. The following step of a is its
    // second frame, hence the 2.
    b.step(0.02);
    EXPECT_EQ(frame, 0);
    a.step(0.02);
    EXPECT_EQ(frame, 2);
    Destroy(object);
    b.step(0.02);
    a.step(0.02);
    EXPECT_FALSE(object);
}

}
