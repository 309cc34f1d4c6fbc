#include "tools/pictures/Picture.h"

#include "game/Gameplay/Board/Layout/EditorLayout.h"
#include "game/Gameplay/Board/PathRenderer.h"
#include "game/Gameplay/Board/Spawners.h"
#include "game/Gameplay/Board/TileRenderer.h"

namespace tindlewick::pictures {

using namespace board;

/// The scene of a match without its match.
static Board& fillBoard(const std::string& layout) {
    auto& scenes = Application::current().get<Scenes>();
    scenes.fill(scenes.active(), *library().take("Scenes/Vedurev"));
    auto& board = *scenes.active().find<Board>();
    board.Generate(library().asset<EditorLayout>("Layouts/" + layout).toLayout());
    return board;
}

static void place(Board& board, Player player, const std::vector<std::pair<wire::PawnType, BoardCoordinates>>& pawns) {
    int number = 1;
    for (auto& [type, at] : pawns) {
        wire::GameplayPawn pawn;
        pawn.id = Guid::random(Application::current().random());
        pawn.type = type, pawn.player = player, pawn.coordinates = at;
        pawn.hitpoints = pawn.maxHitpoints = 100, pawn.range = 4;
        pawn.heroId = fmt::format("hero-{}", number++);
        board.spawners().Pawns.Spawn(pawn);
    }
    wire::GameplayPawn commander;
    commander.player = player, commander.type = wire::PawnType::Commander;
    commander.hitpoints = commander.maxHitpoints = 100;
    board.spawners().Commanders.Spawn(
        commander, {player == Player::A ? wire::CommanderType::Rorevo : wire::CommanderType::Zevid, {}});
}

PICTURE(board) {
    using enum wire::PawnType;
    auto& board = fillBoard("Meadow");
    place(board, Player::A,
          {{Cleric, {2, 2}},
           {Knight, {6, 3}},
           {Mage, {4, 5}},
           {Knight, {7, 6}},
           {Cleric, {3, 7}},
           {Archer, {5, 7}},
           {Archer, {4, 10}},
           {Mage, {6, 10}}});
    place(board, Player::B,
          {{Archer, {8, 1}},
           {Mage, {10, 1}},
           {Mage, {9, 4}},
           {Archer, {11, 5}},
           {Knight, {9, 7}},
           {Cleric, {11, 8}},
           {Knight, {8, 10}},
           {Archer, {12, 10}}});
    Coordinates reach;
    for (int row = 2; row < 9; ++row)
        for (int column = 4; column < 11; ++column)
            if (BoardCoordinates at{row, column}; at.Distance({5, 7}) < 4 && !board.views().Pawns.At(at))
                reach.push_back(at);
    board.find<TileRenderer>()->Draw(TileRendererContextBuilder()
                                         .Pawn(Archer)
                                         .Origin({5, 7})
                                         .Space(ActionType::Attack, &attackSpace(Archer))
                                         .ActionFlag(ActionType::Attack, true)
                                         .Actionables(ActionType::Move, reach)
                                         .Actionables(ActionType::Attack, {{8, 10}})
                                         .Targets(ActionType::Attack, {{9, 7}})
                                         .Build());
    board.find<PathRenderer>()->Draw({{5, 7}, {{5, 8}, {6, 8}, {7, 8}}});
}

}
