/*
 * Drives random interleavings of flows, promises, events and destruction, and folds what happens
 * into one number that must equal a constant. World::act carries out one random action, and
 * Player::Run is a coroutine that awaits, starts and throws at random; each can lead to the other,
 * directly or through handlers, updates and destructors. They share the World behind the global
 * pointer and draw from its single generator, so the order of the draws is part of the result. For
 * each seed the test builds a fresh application and World, steps them, shuts down, and then
 * expects no Object to be left.
 */
#include "engine/scene/Scenes.h"

#include <gtest/gtest.h>
#include <random>

// Flows that start, settle, fail, end and destroy each other from inside, a million steps of it. The run is the same
// with and without optimisation and sanitizers: a difference means that something depended on freed memory or on an
// address.
namespace tindlewick {

class Player;

namespace {

/// All that the run uses, so that nothing outlives it.
struct World {
    static constexpr std::size_t size = 16;
    // The standard fixes the sequence of mt19937 for a given seed, but not the results of its
    // distributions, which is why pick takes a plain remainder.
    std::mt19937 random;
    std::array<Promise<int>, size> promises;
    std::array<Ref<Player>, size> players;
    std::array<Task<int>, size> tasks;
    std::unique_ptr<Event<int>> event = std::make_unique<Event<int>>();
    std::uint64_t digest = 0xcbf29ce484222325;
    std::int64_t steps = 0;
    int depth = 0;

    // Gives 0 to below - 1. A zero would divide by zero; the callers pass constants of 2 or more.
    std::size_t pick(unsigned below) { return random() % below; }
    std::size_t any() { return pick(size); }
    bool oneIn(unsigned count) { return pick(count) == 0; }
    // The multiplication after each xor makes the result depend on the order of the notes, not
    // just on their values. Overflow wraps, as it does for unsigned numbers.
    void note(std::uint64_t what) { digest = (digest ^ what) * 0x100000001b3; }
    void act();
};
// Points at the run of the current seed. Components and guards have no other way to it, so it must
// be set before the first action and stay valid until shutDown is over.
World* world;

// Counts nested actions and starts. Since act starts flows and flows act, the recursion has no
// other end than possible() turning false at a depth of 20. The destructor lowers the count even
// when an exception passes through.
struct Deeper {
    Deeper() { ++world->depth; }
    ~Deeper() { --world->depth; }
    static bool possible() { return world->depth < 20; }
};

/// A guard that does things while its frame is thrown away.
struct ActsAtTheEnd {
    bool on;
    // Runs wherever the frame of Run ends, be it by return, exception or destruction, so an action
    // may start in the middle of a teardown. It stays quiet while Flow::closing is set.
    ~ActsAtTheEnd() {
        if (on && !Flow::closing && Deeper::possible()) world->act();
    }
};

}

class Player : public Component {
public:
    Latest latest;
    Busy busy;
    // Has to stand before other, which is built from it, because members are initialized in the
    // order of their declaration.
    Scope state{scope};
    Promise<int> answer{scope}, other{state};
    // Being too long for the string's own buffer, it lives on the heap, so a flow that writes to
    // it after its player is gone touches freed memory, which a sanitizer reports.
    std::string text = "some text beyond the small buffer of a string";

    // The name is taken by value because the frame outlives the caller's temporary, such as name +
    // "x". Every draw in here shifts all later ones, so adding or reordering one changes the final
    // digest.
    Task<int> Run(std::string name) {
        world->note(name.size());
        ActsAtTheEnd end{world->oneIn(4)};
        std::shared_ptr<void> mine;
        if (world->oneIn(3)) co_await scope.join();
        if (world->oneIn(4)) co_await latest.newest();
        if (world->oneIn(4)) co_await state.join();
        if (world->oneIn(4)) {
            mine = busy.take();
            if (!mine) co_return 0;
        }
        if (world->oneIn(8)) {
            // A copy, since another Run of the same player may replace other while this one waits.
            auto asked = world->oneIn(2) ? answer : other;
            co_await asked;
        }
        if (world->oneIn(6)) other = Promise<int>(state);
        for (auto rounds = world->pick(6); rounds--;) {
            // The text has 45 characters and its length never changes, so an index of 0 to 39 is
            // always inside. The names passed in are never empty.
            text[world->pick(40)] = name[0];
            auto action = world->pick(11);
            world->note(action);
            try {
                switch (action) {
                case 0: co_await world->promises[world->any()]; break;
                case 1: co_await WaitFor::Frames(int(world->pick(3))); break;
                case 2: co_await Delay(int(world->pick(50))); break;
                case 3:
                    // Awaits a copy of the task, as the slot may be overwritten before it
                    // finishes.
                    if (auto task = world->tasks[world->any()]) co_await task;
                    break;
                case 4:
                    if (auto player = world->players[world->any()]; Deeper::possible()) {
                        // Covers just the synchronous start of the new flow. Held across a
                        // co_await, it would keep the depth raised for as long as this flow is
                        // suspended.
                        Deeper deeper;
                        auto task = player->Run(name + "x");
                        world->tasks[world->any()] = task;
                    }
                    break;
                case 5:
                    if (auto player = world->players[world->any()]; player && Deeper::possible())
                        co_await player->Run("child");
                    break;
                case 6: co_await Race({world->promises[world->any()], Delay(20)}); break;
                case 7: co_await All({world->promises[world->any()], Delay(20)}); break;
                case 8: {
                    int count = 0;
                    // The text is never empty, so the count decides: three calls give false and
                    // the fourth gives true. Reading text still makes each call touch the player.
                    auto ready = Until([&] { return ++count > 3 || text.empty(); }, int(world->pick(2)) * 10);
                    co_await Race({ready, world->promises[world->any()]});
                    break;
                }
                case 9: world->act(); break;
                case 10:
                    if (world->oneIn(3)) throw std::runtime_error("random");
                    break;
                }
            } catch (const std::runtime_error&) {
                // Half of the errors end the flow, the others are swallowed and the next round
                // goes on.
                if (world->oneIn(2)) throw;
            }
        }
        co_return int(text.size());
    }
    void Handle(int value) {
        if (value) text[0] = 'h';
        if (Deeper::possible()) world->act();
        if (world->oneIn(10)) throw std::runtime_error("handler");
    }
    Task<> HandleFlow(int) {
        co_await WaitFor::Frames(1);
        text[1] = 'f';
    }

private:
    void Update() override {
        if (world->oneIn(20)) world->act();
    }
    void Destroyed() override {
        world->note(99);
        if (Deeper::possible()) world->act();
    }
};
COMPONENT(Player, Component)

void World::act() {
    if (!Deeper::possible()) return;
    Deeper deeper;
    ++steps;
    auto slot = any();
    auto player = players[any()];
    // Slot, player and action are drawn for every action, whether used or not. Of the 24 values,
    // 15 to 23 fall to the default, so starting a flow is the most frequent action.
    auto action = pick(24);
    note(action);
    switch (action) {
    case 0:
        if (player && oneIn(3)) player->answer.Resolve(2);
        else promises[slot].Resolve(1);
        break;
    case 1: promises[slot].Reject(std::runtime_error("rejected")); break;
    case 2: promises[slot].Cancel(); break;
    case 3:
    case 4: promises[slot] = {}; break;
    case 5:
    case 6:
        if (player && oneIn(4)) Destroy(&player->object());
        break;
    case 7:
    case 8:
        if (!players[slot]) players[slot] = &newObject("Player")->add<Player>();
        break;
    case 9:
        if (player) player->scope.end();
        break;
    case 10:
        if (player) player->latest.end();
        break;
    case 11:
        if (player) player->state.end();
        break;
    case 12:
        if (!player) break;
        if (oneIn(2)) event->add(player.get(), &Player::Handle);
        else player->state.on(*event, player.get(), &Player::HandleFlow);
        break;
    case 13:
        if (player) event->remove(player.get(), &Player::Handle);
        break;
    case 14:
        // A handler may act and arrive here again, so the event can be fired or replaced while it
        // is still firing. Fifty handlers are the limit before a new event takes its place, and
        // guarded takes the exceptions that Handle throws.
        if (event->size() < 50) guarded([&] { (*event)(int(pick(2))); });
        else event = std::make_unique<Event<int>>();
        break;
    default:
        if (player) tasks[slot] = player->Run("go");
    }
}

TEST(RandomFlows, AreTheSameEverywhereAndLeaveNothingBehind) {
    std::uint64_t digest = 0;
    std::int64_t steps = 0;
    // Each seed makes at least 300 * 10 = 3000 steps, so at most 334 seeds are needed for a
    // million.
    for (unsigned seed = 0; steps < 1'000'000; ++seed) {
        {
            Application application;
            application.log().setSink([](auto&) { world->note(7); });
            World run;
            world = &run;
            run.random.seed(seed);
            for (int frame = 0; frame < 300; ++frame) {
                for (int i = 0; i < 10; ++i) run.act();
                application.step(0.016);
            }
            // Comes before the World goes out of scope, because the Destroyed callbacks still note
            // and act through it.
            application.shutDown();
            // Equal digests would cancel out under xor; adding the seed keeps them apart.
            digest ^= run.digest + seed;
            steps += run.steps;
        }
        ASSERT_EQ(Object::count(), 0) << "seed " << seed;
    }
    // Belongs to this exact order of draws and notes. Any change to the actions, their order or
    // their odds gives another number.
    EXPECT_EQ(digest, 926023122880157429u);
}

}
