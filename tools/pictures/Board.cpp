#include "game/Gameplay/Entities/Pawn.h"
#include "tools/pictures/Picture.h"
#include "tools/pictures/MatchScene.h"

namespace tindlewick::pictures {

using wire::Player;

static void choose(board::BoardCoordinates at) { sampleBoard().views().Pawns.At(at)->Select(); }

static void plan(actions::ActionPtr action) {
    auto* match = library().single<match::MatchSubsystem>().match();
    match->events().Actions.OnPlanned(action);
}

PICTURE(board) {
    sampleMatch();
    choose({5, 7});
    pass(0.4);
}

PICTURE(board_red) { sampleMatch("Meadow", Player::B); }

PICTURE(board_selectable) { sampleMatch("Ruins"); }

PICTURE(board_move) {
    sampleMatch();
    choose({5, 7});
    pass(0.4);
    plan(std::make_shared<actions::MoveAction>(board::Path{{5, 7}, {{6, 7}, {6, 8}, {6, 9}}}));
    pass(0.4);
}

PICTURE(board_attack) {
    sampleMatch();
    choose({5, 7});
    pass(0.4);
    plan(std::make_shared<actions::AttackAction>(board::BoardCoordinates{5, 7}, board::BoardCoordinates{7, 8},
                                                 wire::TargetType::Pawn));
    pass(0.4);
}

}
