// What the hub costs, a screen that rests, and one in which somebody stands.
#include "tools/bench/Bench.h"

#include "engine/graphics/Device.h"
#include "engine/graphics/Showing.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Interface.h"
#include "game/Kit/Stages/Previews.h"

#include <malloc.h>

namespace tindlewick::bench {

using AllThreads = WorkClock<CLOCK_PROCESS_CPUTIME_ID>;    // without a graphics card the driver has many

// Of a few frames: without a graphics card each takes long.
static double quickestFrame(Application& application, graphics::Device& device) {
    // Leaves entering the application to the caller. The least of eight frames counts, so a single
    // dear frame, such as the first with its one-off work, doesn't show in the result.
    double best = 1e9;
    for (int i = 0; i < 8; ++i) {
        const auto start = AllThreads::now();
        device.startFrame();
        application.step(1 / 60.);
        device.show();
        // Without this wait, the driver could still be at work on the picture when the clock is
        // read.
        glFinish();
        best = std::min(best, std::chrono::duration<double>(AllThreads::now() - start).count());
    }
    return best;
}

// `behind` is spliced in as YAML between the canvas and the cards. It must therefore start at the
// outermost indentation, and needs no line break at its end, as the text after it begins with one.
static std::string fullInventory(const std::string& behind) {
    auto screen = "!Canvas\n" + behind + R"(
Cards: !Grid
  columns: 8
  spacing: 12
  anchor: topLeft
)";
    // 48 cards in 8 columns make six rows. The quality is put together from digits: i = 0 gives
    // 0.20 and i = 47 gives 0.67. From i = 80 on it would become 0.100 and fall again.
    for (int i = 0; i < 48; ++i)
        screen +=
            fmt::format("  Card{}: !Kit/ItemCard+ItemSample {{item: {{type: {}, level: Three, quality: 0.{}}}}}\n", i,
                        i % 2 ? "ArcherWeaponEpic1" : "KnightChestRare1", 20 + i);
    return screen;
}

// The order matters: openAssets sets a source of its own, which is then replaced by one that knows
// the screen as "Full" and has the assets' folder behind it for the kit's parts that the screen
// names.
static void openWith(const std::string& screen) {
    openAssets();
    library().setSource(
        std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{{"Full.yaml", screen}},
                                     std::make_shared<FolderSource>("assets")));
}

/// The hub as it comes, without a server.
static void openHub(Application& application) {
    Entered here(&application);
    openAssets();
    Instantiate(library().get("Start/Project"));
    // The parts are taken out of both scenes one by one, leaving out each scene's "Controller".
    for (std::string scene : {"MainMenuBackgroundDusk", "MainMenu"})
        for (auto& part : library().get("Scenes/" + scene).children())
            if (part->name() != "Controller") Instantiate(*part);
    for (int i = 0; i < 3; ++i) application.step(1 / 60.);    // with a device each is drawn
}

BENCH("MB of heap, buffers, textures and targets of the hub", 190) {
    double onDevice = 0;
    {
        // This hub ends with its block, before the heap is read for the first time. Only the sum
        // of its bytes is carried on.
        Application hub;
        Entered here(&hub);
        hub.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
        openHub(hub);
        const auto& world = hub.get<graphics::Showing>().costs();
        onDevice = double(world.buffers + world.textures + world.targets + Interface::current().bytes());
    }
    auto heap = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
    // Read before the second hub is made, so that whatever the first left on the heap isn't
    // counted as the hub's.
    const double before = heap();
    Application hub;    // without a device, whose driver may keep its memory there too
    openHub(hub);
    return (onDevice + heap() - before) / 1024 / 1024;
}

BENCH("a frame of a resting screen, with its place and a full inventory, by one of the hub's court", 1) {
    // Each screen gets an application and a device of its own, so neither pays for what the other
    // has loaded.
    auto frame = [](const std::string& screen) {
        Application application;
        Entered here(&application);
        openWith(screen);
        auto& device = application.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
        Instantiate(library().get("Full"));
        // These eight frames are thrown away: they take the one-off work of a new screen, so that
        // the next eight show it at rest.
        quickestFrame(application, device);
        return quickestFrame(application, device);
    };
    return frame(fullInventory("Place: !Kit/Place {place: Inventory}")) / frame("!Node\nCourt: !Stage/Hub {}\n");
}

BENCH("drawing a full inventory with a figure on its stage beside it, by the inventory alone", 1.3) {
    Application application;
    Entered here(&application);
    openWith(fullInventory(R"(Place: !Kit/Place {place: Inventory}
Stage: !Kit/StageView {level: HeroPreview, anchor: right, size: 900 1000})"));
    auto& device = application.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
    Instantiate(library().get("Full"));
    // The preview's scene is already there when the inventory is measured alone, so the two
    // figures differ by the shown knight and not by the scene around it.
    auto& stage = *Instantiate(library().get("Scenes/HeroPreview"))->findBelow<stages::HeroPreview>();
    const double alone = quickestFrame(application, device);
    stage.StartPreview(wire::PawnType::Knight, false);
    // Lets the figure arrive first: what its appearance costs or lays out once belongs neither to
    // the time nor to the count that follows.
    quickestFrame(application, device);
    const auto laidOut = Interface::current().laidOut();
    const double together = quickestFrame(application, device);
    // A single layout during the last eight frames makes the result infinite. Otherwise 10 ms
    // alone and 12 ms together give 1.2, which is within the limit.
    return Interface::current().laidOut() == laidOut ? together / alone : INFINITY;    // only the figure moved
}

}
