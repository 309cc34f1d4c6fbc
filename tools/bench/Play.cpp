// What a running match costs the main thread, beside the bare stage.
#include "tools/bench/Bench.h"
#include "tools/pictures/MatchScene.h"

#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/Showing.h"
#include "engine/graphics/World.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Entities/Pawn.h"

#include <malloc.h>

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

BENCH("a frame of a running match without drawing, by the bare stage", 1.6) {
    Application match, stage;
    fillMatch(match);
    Entered here(&stage);
    openAssets();
    Instantiate(library().get("Stage/Match"));
    for (int i = 0; i < 120; ++i) stage.step(1 / 60.);
    return ratio<WallClock>([&] { frame(match); }, [&] { frame(stage); });
}

// The turn's seconds are written anew, once.
BENCH("allocations in a second of a match in which nobody acts, drawing included", 3) {
    Application match;
    Entered here(&match);
    auto& device = match.set(std::make_shared<graphics::Device>(glm::ivec2(480, 216)));
    fillMatch(match);
    auto second = [&] {
        const auto before = allocations;
        for (int i = 0; i < 60; ++i) {
            device.startFrame();
            match.step(1 / 60.);
        }
        return double(allocations - before);
    };
    for (int i = 0; i < 4; ++i) second();    // until there are as many embers as there will be
    return second();
}

// ---- its pictures, on a phone --------------------------------------------------------------------------------------
namespace {

/// What the last picture cost after a second of a match.
template <class F> double drawn(F cost) {
    Application match;
    Entered here(&match);
    auto& device = match.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
    match.get<Screen>().isTouch = true;
    device.isWatched = false;    // but for the last pictures: without a graphics card each takes a second
    fillMatch(match);
    device.isWatched = true;
    for (int i = 0; i < 3; ++i) {
        device.startFrame();
        match.step(1 / 60.);
    }
    return double(cost(match));
}
graphics::WorldPainter::Costs costs(Application& match) { return match.get<graphics::Showing>().costs(); }

}

BENCH("draw calls of a match's world, shadows included", 115) {
    return drawn([](auto& match) { return costs(match).calls; });
}
BENCH("triangles of a match's world", 110'000) {
    return drawn([](auto& match) { return costs(match).triangles; });
}
BENCH("MB of heap, buffers, textures and targets of a match", 140) {
    const double onDevice = drawn([](auto& match) {
        auto world = costs(match);
        return world.buffers + world.textures + world.targets + Interface::current().bytes();
    });
    auto heap = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
    const double before = heap();
    Application match;    // without a device, whose driver may keep its memory there too
    fillMatch(match);
    const double all = onDevice + heap() - before;
    return all / 1024 / 1024;
}
// ---- its head-up display -----------------------------------------------------------------------------------------
namespace {

/// The display alone, in the middle of a turn, with a pawn selected.
struct Display {
    Application match;
    Entered here{&match};
    match::EventBus* events = nullptr;
    int left = 60;

    Display() {
        match.get<Screen>().isTouch = true;
        fillMatch(match);
        match.get<World>().cameras.clear();
        match.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
        events = &library().single<match::MatchSubsystem>().match()->events();
        events->Gameplay.OnTurnChanged();
        for (int i = 0; i < 4; ++i) second();
    }
    void second() {
        events->Gameplay.OnTimeUpdated(left, 60 - left);
        --left;
        for (int i = 0; i < 60; ++i) {
            match.get<graphics::Device>().startFrame();
            match.step(1 / 60.);
        }
    }
};

}

BENCH("draw calls of the head-up display", 3) { return Display().match.get<Interface>().overlayDrawCalls(); }
BENCH("allocations in a second of the head-up display, with ember, bar and countdown running", 3) {
    Display display;
    const auto before = allocations;
    display.second();
    return double(allocations - before);
}

}
