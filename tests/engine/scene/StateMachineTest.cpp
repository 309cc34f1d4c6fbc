/*
 * Checks the order of calls in a state machine and how it behaves once it is cleared. Every state
 * writes to a shared list when it is entered or left, the first test adds a listener that writes
 * the announced change, and the lists are compared as a whole. Errors are not thrown but arrive at
 * the log, where the fixture collects them.
 */
#include "engine/scene/StateMachine.h"

#include <gtest/gtest.h>

namespace tindlewick::fsm {

// The numbers show up in the expected texts: "1 to 2" is Hall to Tower.
ENUM(Room, std::int32_t, None = 0, Hall, Tower, Cellar)
static std::vector<std::string> course;

template <Room id> class RoomState : public State<Room> {
public:
    Room GetId() const override { return id; }
    void Enter(State* prev) override {
        State::Enter(prev);
        course.push_back("into " + std::string(enumeratorsOf<Room>().name(int(id))));
    }
    void Leave(State* next) override {
        State::Leave(next);
        course.push_back("out of " + std::string(enumeratorsOf<Room>().name(int(id))));
    }
};

class House : public StateMachine<Room> {
public:
    Room GetDefaultState() const override { return Room::Hall; }
    // Plain pointers to what the Pin members below hold, in the order of the rooms.
    std::vector<State*> GetStates() override { return {&*_hall, &*_tower, &*_cellar}; }

private:
    Pin<RoomState<Room::Hall>> _hall = Create<RoomState<Room::Hall>>();
    Pin<RoomState<Room::Tower>> _tower = Create<RoomState<Room::Tower>>();
    Pin<RoomState<Room::Cellar>> _cellar = Create<RoomState<Room::Cellar>>();
};
DATA_ASSET(House, ScriptableObjectSubsystem)

struct StateMachineTest : testing::Test {
    Application application;
    Pin<House> house = Create<House>();
    std::vector<std::string> errors;
    StateMachineTest() {
        course.clear();
        application.log().setSink([this](auto& line) { errors.push_back(line.text); });
    }
    // Empties the list while returning it, so each expectation sees just what happened since the
    // one before.
    std::vector<std::string> taken() { return std::exchange(course, {}); }
};

TEST_F(StateMachineTest, EveryTransitionTellsThenLeavesThenEnters) {
    house->OnStateChanged.add(
        house.get(), [](Room from, Room to) { course.push_back(fmt::format("{} to {}", int(from), int(to))); });
    house->Start();
    // The first state is entered without a change being announced.
    EXPECT_EQ(taken(), (std::vector<std::string>{"into Hall"}));
    house->Set(Room::Tower);
    EXPECT_EQ(taken(), (std::vector<std::string>{"1 to 2", "out of Hall", "into Tower"}));
    // Setting the state that is already active is a full transition: it is announced, left and
    // entered again.
    house->Set(Room::Tower);
    EXPECT_EQ(taken(), (std::vector<std::string>{"2 to 2", "out of Tower", "into Tower"}));
    // Push leaves Tower but remembers it, so Pop has a state to enter again.
    house->Push(Room::Cellar);
    house->Pop();
    EXPECT_EQ(taken(), (std::vector<std::string>{"2 to 3", "out of Tower", "into Cellar", "3 to 2", "out of Cellar",
                                                 "into Tower"}));
    EXPECT_TRUE(errors.empty());
}

TEST_F(StateMachineTest, AClearedMachineWaitsForItsReset) {
    house->Start();
    house->Push(Room::Tower);
    // Leaves the whole stack from the top down. Hall was already left once when Tower was pushed,
    // hence its second "out of Hall".
    house->Clear();
    EXPECT_EQ(taken(),
              (std::vector<std::string>{"into Hall", "out of Hall", "into Tower", "out of Tower", "out of Hall"}));
    // With nothing on the stack, Set logs an error; ResetTo is what gives the machine a state
    // again.
    house->Set(Room::Cellar);
    EXPECT_EQ(errors.size(), 1u);
    house->ResetTo(Room::Cellar);
    EXPECT_EQ(house->ActiveStateId(), Room::Cellar);
    // Cellar is the only state left, so there is none to return to and a second error is logged.
    house->Pop();
    EXPECT_EQ(errors.size(), 2u);
}

}
