#include "game/Gameplay/Commands/Command.h"
#include "tests/online/Games.h"

namespace tindlewick::online {
namespace {

using match::GameplayStateId;

TEST(Play, AMatchAgainstTheComputer) {
    server::RunningServer server;
    Game game(server, "device-of-ann");
    game.run([&] { return game.matches->StartTrainingMatch(); });
    game.control("advance", R"({"seconds":1})");
    game.stepUntil([&] { return game.matches->isPlaying(); });
    game.stepUntil([&] { return game.flow->ActiveStateId() == GameplayStateId::Picking; }, 0.01);
}

// When an animation grows longer, the table of the computer's pace must grow with it.
TEST(Play, TheComputerGoesOnWhenItsLastActionHasBeenSeen) {
    server::RunningServer server;
    Game game(server, "device-of-ann");
    game.run([&] { return game.matches->StartTrainingMatch(); });
    game.control("advance", R"({"seconds":1})");
    game.stepUntil([&] { return game.matches->isPlaying(); });
    game.stepUntil([&] { return game.flow->ActiveStateId() == GameplayStateId::Picking; }, 0.01);

    Entered here(&game.application);
    auto listener = Create<Object>();
    auto& events = game.match().events().Commands;
    std::string running;
    int actions = 0;
    auto isAction = [](const Ref<commands::ICommand>& command) {
        auto name = command->info().name;
        return name == "MoveCommand" || name == "AttackCommand" || name == "ExecSkillCommand";
    };
    events.OnCommandPlanned.add(listener.get(), [&](auto& command) {
        if (!isAction(command)) return;
        EXPECT_EQ(running, "") << "still played when " << command->info().name << " came";
        running = command->info().name;
        ++actions;
    });
    events.OnCommandExecuted.add(listener.get(), [&](auto& command) {
        if (isAction(command)) running.clear();
    });
    for (int i = 0; i < 2000 && actions < 15; ++i) {
        if (game.match().isPlayerTurn()) game.match().EndTurn().forget();
        game.control("advance", R"({"seconds":0.2})");
        game.run([&] { return game.match().GetMatchInfo(); });    // its answer comes behind all that was told
        for (int frame = 0; frame < 4; ++frame) game.step(0.05);
    }
    EXPECT_GE(actions, 15);
}

}
}
