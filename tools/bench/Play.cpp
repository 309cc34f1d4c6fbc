// What a running match costs the main thread, beside the bare stage.
#include "tools/bench/Bench.h"
#include "tools/pictures/MatchScene.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/World.h"
#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::bench {
namespace {

/// A frame without drawing it: all steps, and the lists of what there is to draw.
void frame(Application& application) {
    Entered here(&application);
    application.step(1 / 60.);
    auto* camera = Camera::main();
    application.get<World>().list(
        {.sight = camera->view(), .eye = camera->transform().position(), .forward = camera->transform().forward()});
}

/// With its display, a pawn selected and its reach lit.
void fillMatch(Application& application) {
    Entered here(&application);
    openAssets();
    application.get<Scenes>().create("Match");
    pictures::sampleMatch();
    application.get<Scenes>().active().root("HeadUpDisplay")->setActive(true);
    pictures::sampleBoard().views().Pawns.At({5, 7})->Select();
    pictures::pass(2);
}

}

BENCH("a frame of a running match without drawing, by the bare stage", 1.5) {
    Application match, stage;
    fillMatch(match);
    Entered here(&stage);
    openAssets();
    Instantiate(library().get("Stage/Match"));
    for (int i = 0; i < 120; ++i) stage.step(1 / 60.);
    return ratio([&] { frame(match); }, [&] { frame(stage); });
}

BENCH("allocations in a second of a match in which nobody acts", 0) {
    Application match;
    fillMatch(match);
    for (int i = 0; i < 600; ++i) frame(match);
    const auto before = allocations;
    for (int i = 0; i < 60; ++i) frame(match);
    return double(allocations - before);
}

}
