/*
 * Plays the bench's cases on a real board and compares what is drawn with the state of the match.
 * The parameter is the length of one frame, and every wait is made of such frames, so each test
 * runs once with short frames and once with long ones. SetUp readies the subsystems and puts the
 * debugger on the stage; a test then starts a case with Debug, steps the application and looks at
 * differences() or at the errors that the log sink has gathered.
 */
#include "engine/scene/Scenes.h"
#include "game/Board/Bench/AbilityDebugger.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Audio/AudioController.h"

#include <gmock/gmock.h>

namespace tindlewick {
namespace {

/// Every case of the bench, as the player or the opponent plays it.
struct BenchTest : testing::TestWithParam<double> {
    Application application;
    Entered here{&application};
    std::vector<std::string> errors;
    Ref<bench::AbilityDebugger> debugger;

    void SetUp() override {
        application.log().setSink([this](const LogLine& line) {
            if (line.level == LogLevel::Error || line.level == LogLevel::Exception) errors.push_back(line.text);
        });
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        library().single<communication::CommunicationSubsystem>().Setup();
        library().single<items::ItemSubsystem>().Setup();
        library().single<commands::CommandsSubsystem>().Setup();
        library().single<match::MatchSubsystem>().Setup();
        application.get<Scenes>().setActive(application.get<Scenes>().create("bench"));
        debugger = Instantiate(library().get("Stage/BenchDebugger"))->find<bench::AbilityDebugger>();
    }
    // Whole frames are played, so the time is rounded up: at 0.1 a wait of 0.25 takes three
    // frames.
    void step(double seconds) {
        for (; seconds > 0; seconds -= GetParam()) application.step(GetParam());
    }
    std::vector<std::string> cases() { return library().paths("Bench"); }

    /// What is drawn otherwise than the match has it.
    std::vector<std::string> differences() {
        auto& matches = library().single<match::MatchSubsystem>();
        Ref<board::Board> board = matches.gameplay().Board;
        std::vector<std::string> different;
        for (auto& pawn : matches.match()->state().Pawns()) {
            auto* shown = board->views().Pawns.Get(pawn->id);
            auto name = pawn->coordinates.ToString();
            // Everything below reads the drawn pawn, so a missing one is noted once and skipped.
            if (!shown) {
                different.push_back(name + " isn't shown");
                continue;
            }
            // Height is left out, and a tenth of a unit on the ground is allowed. This catches a
            // pawn whose coordinates are right while its body stands elsewhere.
            const auto way = shown->tile()->transform().position() - shown->transform().position();
            if (shown->coordinates() != pawn->coordinates || glm::length(vec2(way.x, way.z)) > 0.1f)
                different.push_back(name + " stands elsewhere");
            if (shown->attributes().hitpoints() != pawn->attributes.hitpoints())
                different.push_back(name + " has other hitpoints");
            if (shown->statusEffects().effects().size() != pawn->statusEffects.size())
                different.push_back(name + " is held by something else");
            if (!shown->ui()->healthbar().isShown()) different.push_back(name + " has no bar");
        }
        return different;
    }
};

TEST_P(BenchTest, EveryCaseLeavesTheBoardAsTheMatchHasIt) {
    // If the folder weren't found, the loop would have nothing to play and the test would pass.
    ASSERT_GT(cases().size(), 20u);
    for (auto& path : cases())
        for (bool isMirrored : {false, true}) {
            debugger->Debug(&library().asset<bench::AbilityCase>(path), isMirrored).forget();
            auto& commands = library().single<commands::CommandsSubsystem>();
            // The commands may not have begun right after Debug. Without this wait the next loop
            // could end at once and the board would be compared before the case was played.
            for (int i = 0; i < 200 && !commands.IsExecuting(); ++i) application.step(GetParam());
            double seconds = 0;
            for (; commands.IsExecuting() && seconds < 9; seconds += GetParam()) application.step(GetParam());
            // The allowance grows with the frame: 3.35 seconds at 1/60, 4.6 at 0.1. The loop gives
            // up at 9, so a case that hangs fails here and doesn't block the run.
            EXPECT_LT(seconds, 3.1 + 15 * GetParam()) << path << " takes too long";
            step(1.5);
            EXPECT_THAT(differences(), testing::IsEmpty()) << path << (isMirrored ? ", mirrored" : "");
        }
    EXPECT_THAT(errors, testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(AtAnyPace, BenchTest, testing::Values(1 / 60., 0.1));

// It would give away where he appears.
TEST_P(BenchTest, WhoeverIsNowhereHasNoBar) {
    debugger->Debug(&library().asset<bench::AbilityCase>("Bench/Blink")).forget();
    step(2);
    Ref<board::Board> board = library().single<match::MatchSubsystem>().gameplay().Board;
    auto* mage = board->views().Pawns.First(wire::Player::A, wire::PawnType::Mage);
    EXPECT_FALSE(mage->ui()->healthbar().isShown());
    step(2);
    EXPECT_TRUE(mage->ui()->healthbar().isShown());
}

TEST_P(BenchTest, TheBoardMayGoInTheMiddleOfAnything) {
    for (auto& path : cases())
        for (double seconds : {1.6, 2.2, 2.8}) {
            // Each case is cut off at three different moments. Commands are cleared before the
            // debugger is reset, and the frames after it let anything left over log its error.
            debugger->Debug(&library().asset<bench::AbilityCase>(path)).forget();
            step(seconds);
            library().single<commands::CommandsSubsystem>().Clear();
            debugger->Reset();
            step(0.3);
        }
    // Whatever still waits for its time gets three more seconds to come due before the errors are
    // read.
    step(3);
    EXPECT_THAT(errors, testing::IsEmpty());
}

}
}
