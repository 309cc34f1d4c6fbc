/*
 * Plays commands through the queue on a stepped clock and compares the order in which they begin
 * and end. plan() fills the metadata of a Hit and queues it, step() moves time forward, and the
 * running coroutines write their progress into the shared list, which the fixture empties before
 * every test.
 */
#include "game/Core/Match/CommandsSubsystem.h"

#include <gtest/gtest.h>

namespace tindlewick::commands {

static std::vector<std::string> course;
struct Blow {
    std::string name;
    std::vector<std::uint8_t> touches;
    int milliseconds = 0;
};

class Hit : public Command<Blow> {
protected:
    void Init() override {
        // Each number becomes the first byte of an id, so two blows that list the same number
        // involve the same pawn.
        for (auto byte : Metadata().touches) _involved.emplace_back().bytes[0] = byte;
    }
    bool IsValid() override { return Metadata().milliseconds >= 0; }
    Task<> Implementation() override {
        course.push_back(Metadata().name + " begins");
        // 13 milliseconds is the mark for a playback that fails. It throws after the first entry,
        // so such a blow begins but never ends in the list.
        if (Metadata().milliseconds == 13) throw std::runtime_error("a missing clip");
        co_await Delay(Metadata().milliseconds);
        course.push_back(Metadata().name + " ends");
    }
};
DATA_ASSET(Hit, ICommand)

struct CommandsSubsystemTest : testing::Test {
    Application application;
    Pin<Hit> hit = Create<Hit>();
    Pin<CommandsSubsystem> queue = Create<CommandsSubsystem>();
    CommandsSubsystemTest() {
        course.clear();
        queue->Setup();
        application.log().setSink([](auto&) {});
    }
    void plan(std::string name, std::vector<std::uint8_t> touches, int milliseconds) {
        queue->Plan(hit->From({name, touches, milliseconds}));
    }
    void step(int milliseconds) {
        // Time passes in frames of 10 milliseconds, and a remainder takes a whole frame: 45 would
        // run five.
        for (; milliseconds > 0; milliseconds -= 10) application.step(0.01);
    }
};

TEST_F(CommandsSubsystemTest, WhoSharesAPawnWaitsAndOthersPlayBesideIt) {
    plan("sword", {1, 2}, 50);
    plan("arrow", {2, 3}, 50);
    plan("spell", {4}, 100);
    // The arrow shares pawn 2 with the sword and waits; the spell, planned last, touches neither
    // and starts at once.
    step(40);
    EXPECT_EQ(course, (std::vector<std::string>{"sword begins", "spell begins"}));
    step(400);
    EXPECT_EQ(course, (std::vector<std::string>{"sword begins", "spell begins", "sword ends", "arrow begins",
                                                "spell ends", "arrow ends"}));
    EXPECT_FALSE(queue->IsExecuting());
}

TEST_F(CommandsSubsystemTest, AFailedPlaybackHoldsNobodyUp) {
    plan("broken", {1}, 13);
    plan("next", {1}, 10);
    step(200);
    EXPECT_EQ(course, (std::vector<std::string>{"broken begins", "next begins", "next ends"}));
}

TEST_F(CommandsSubsystemTest, WaitsEndWithTheirCommandOrAtOnce) {
    auto isCommand = [](auto&) { return true; };
    EXPECT_TRUE(queue->WaitForExecuted(isCommand).IsFinished());
    auto planned = queue->WaitForPlanned(isCommand);
    plan("sword", {1}, 50);
    // Planning alone ends this wait, with no frame in between. The sword is also under way by
    // then, so waiting for its execution ends at once too.
    EXPECT_TRUE(planned.IsFinished());
    EXPECT_TRUE(queue->WaitForExecuting(isCommand).IsFinished());
    auto executed = queue->WaitForExecuted(isCommand);
    // 40 of the sword's 50 milliseconds leave the wait open; the next 100 carry it past the end.
    step(40);
    EXPECT_FALSE(executed.IsFinished());
    step(100);
    EXPECT_TRUE(executed.IsFinished());
}

}
