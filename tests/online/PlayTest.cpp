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

}
}
