// The screens of a match, phase by phase.
#include "tools/pictures/Picture.h"
#include "tools/pictures/StagedMatch.h"

#include "game/Gameplay/Board/Spawners.h"
#include "game/Gameplay/Entities/Pawn.h"
#include "game/UI/HUD/HeadUpDisplay.h"

namespace tindlewick::pictures {

using wire::MatchPhase, wire::Player;

namespace {

void standOnBoard(StagedMatch& sample) {
    auto& board = *sample.matches().gameplay().Board;
    board.Generate(sample.match().layout());
    for (auto& pawn : sample.match().state().Pawns())
        if (pawn->type == wire::PawnType::Commander)
            board.spawners().Commanders.Spawn(match::recordOf(*pawn),
                                              sample.match().GetPlayerInfo(pawn->player)->commander);
        else board.spawners().Pawns.Spawn(match::recordOf(*pawn));
}

/// The scene of a match, with what a moment later happens in it.
void show(MatchPhase phase, std::function<void(StagedMatch&)> happen) {
    auto& sample = Application::current().set(std::make_shared<StagedMatch>(phase));
    auto& scenes = Application::current().get<Scenes>();
    scenes.fill(scenes.active(), *library().take("Scenes/Vedurev"));
    if (!scenes.active().find<hud::HeadUpDisplay>()) Instantiate(library().get("HUD/HeadUpDisplay"));
    if (phase != MatchPhase::Picking) sample.summon(8);
    standOnBoard(sample);
    PlanAction([&sample, happen] { happen(sample); }, 50);
}
hud::HeadUpDisplay& display(const StagedMatch& sample) { return *sample.matches().gameplay().HUD; }
entities::Pawn& pawn(const StagedMatch& sample, Player player, std::size_t number) {
    return *sample.matches().gameplay().Board->views().Pawns.Get(sample.armory(player)[number].id);
}

}

PICTURE(picking) {
    show(MatchPhase::Picking, [](StagedMatch& sample) {
        sample.match().Start();
        display(sample).BeginPicking().forget();
        PlanAction([&sample] { sample.pick(3, 2, 2); }, 100);
        PlanAction([&sample] { sample.tellTime(23); }, 200);
    });
}

PICTURE(headup) {
    show(MatchPhase::Playing, [](StagedMatch& sample) {
        sample.match().Start();
        sample.turn(MatchPhase::Playing, true);
        sample.tellTime(42);
        pawn(sample, Player::A, 0).Select();
        pawn(sample, Player::B, 1).Target().forget();
    });
}

}
