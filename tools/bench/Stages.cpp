// What it costs that somebody stands in a screen.
#include "tools/bench/Bench.h"

#include "engine/graphics/Device.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Interface.h"
#include "game/UI/Stages/Previews.h"

namespace tindlewick::bench {

BENCH("a full inventory with a figure on its stage beside it, by the inventory alone", 1.3) {
    Application application;
    Entered here(&application);
    openAssets();
    std::string screen = R"(!Canvas
Background: !Image {sprite: Textures/Hub, fit: Cover, anchor: fill}
Stage: !Kit/StageView {level: HeroPreview, anchor: right, size: 900 1000}
Cards: !Grid
  columns: 8
  spacing: 12
  anchor: topLeft
)";
    for (int i = 0; i < 48; ++i)
        screen +=
            fmt::format("  Card{}: !Kit/ItemCard+ItemSample {{item: {{type: {}, level: Three, quality: 0.{}}}}}\n", i,
                        i % 2 ? "ArcherWeaponEpic1" : "KnightChestRare1", 20 + i);
    library().setSource(
        std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{{"Full.yaml", screen}},
                                     std::make_shared<FolderSource>("assets")));
    auto& device = application.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
    Instantiate(library().get("Full"));
    auto& stage = *Instantiate(library().get("Scenes/HeroPreview"))->find<stages::HeroPreview>();
    auto frame = [&] {
        device.startFrame();
        application.step(1 / 60.);
        device.show();
    };
    // Few frames: without a graphics card each takes long, whoever does the work.
    auto quickest = [&] {
        double best = 1e9;
        for (int i = 0; i < 10; ++i) {
            const auto start = WorkClock<>::now();
            frame();
            best = std::min(best, std::chrono::duration<double>(WorkClock<>::now() - start).count());
        }
        return best;
    };
    double alone = 1e9, together = 1e9;
    for (int turn = 0; turn < 4; ++turn) {
        stage.StopPreview();
        for (int i = 0; i < 3; ++i) frame();
        alone = std::min(alone, quickest());
        stage.StartPreview(wire::PawnType::Knight, false);
        for (int i = 0; i < 3; ++i) frame();
        const auto laidOut = Interface::current().laidOut();
        together = std::min(together, quickest());
        if (Interface::current().laidOut() != laidOut) return INFINITY;    // only the figure moved
    }
    return together / alone;
}

}
