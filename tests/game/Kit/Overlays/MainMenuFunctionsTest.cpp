/*
 * Drives UIInstancer inside a small widget tree and follows each function from the request to its
 * departure. A request names a function by enum value, a file under Functions/ supplies the
 * screen, and the screen ends up below Top with (Clone) after its name. Spawned and left events
 * are written to told with their enum number, so one string list shows both order and count. The
 * tests step time by hand, because the transition, the moment the screen appears and the spawned
 * event lie apart.
 */
#include "game/Kit/Overlays/UIInstancer.h"

#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "tests/engine/widgets/Widgets.h"

#include <gmock/gmock.h>

namespace tindlewick::ui {
namespace {

using mainmenu::MainMenuFunctionController;

// Keeps the names of the events and drops their parameters, so a test can compare the sequence
// alone.
struct Reports : analytics::AnalyticsSink {
    std::vector<std::string> names;
    void LogEvent(const std::string& name, const std::vector<analytics::Param>&) override { names.push_back(name); }
    void SetUserProperty(const std::string&, const std::string&) override {}
    void SetUserId(const std::string&) override {}
};

/// A hub in which a shop and the inventory exist.
struct MainMenuFunctionsTest : WidgetTest {
    std::shared_ptr<Reports> reports = std::make_shared<Reports>();
    std::vector<std::string> told;
    UIInstancer* spawner = nullptr;

    MainMenuFunctionsTest() {
        // The function's name is also its file name. Only these two are given here, so a test that
        // needs another function has to push its file before spawning it.
        for (auto* name : {"Shop", "Inventory"})
            files.push_back({fmt::format("Functions/{}.yaml", name), "!Node+MainMenuFunctionController\n"});
        application.set<analytics::AnalyticsSink>(reports);
        show("Top: !Kit/TopLevel");
        // Setup runs once Top is in the tree and the analytics sink is set; the listeners follow
        // before anything is spawned, so told holds every event from the start.
        spawner = &library().single<UIInstancer>();
        spawner->Setup();
        spawner->OnMainMenuFunctionSpawned.add(
            root, [this](MainMenuFunction function) { told.push_back(fmt::format("open {}", int(function))); });
        spawner->OnMainMenuFunctionLeft.add(
            root, [this](MainMenuFunction function) { told.push_back(fmt::format("left {}", int(function))); });
    }
    SceneObject* screen(const char* name) { return root->at(fmt::format("Top/{}(Clone)", name)); }
    // Null once the transition has gone, which makes it usable as a test for whether one is still
    // running.
    loading::FunctionTransitionController* way() { return root->findBelow<loading::FunctionTransitionController>(); }
};

// Three requests are made without a frame between them. The second one for the Shop brings no
// metadata and must not wipe out the first one's, so tab is still Gold. Neither it nor the
// Marketplace adds an event, so told ends with a single entry.
TEST_F(MainMenuFunctionsTest, AScreenIsMadeReadyOnItsPlaceOnceHoweverOftenItIsAskedFor) {
    spawner->SpawnMainMenuFunction(MainMenuFunction::Shop, {{"tab", "Gold"}}).forget();
    spawner->SpawnMainMenuFunction(MainMenuFunction::Shop).forget();
    spawner->SpawnMainMenuFunction(MainMenuFunction::Marketplace).forget();    // there is none yet
    run(0.1f);
    EXPECT_TRUE(way());
    EXPECT_FALSE(screen("Shop")) << "the hub can still be seen";
    // That makes 0.25 s in all: the screen exists by now, but its spawned event is still to come.
    run(0.15f);
    ASSERT_TRUE(screen("Shop"));
    EXPECT_EQ(*screen("Shop")->find<MainMenuFunctionController>()->metaData().find("tab"), "Gold");
    EXPECT_TRUE(told.empty()) << "the place is seen alone for a while";
    run(2);
    EXPECT_FALSE(way());
    EXPECT_EQ(told, std::vector<std::string>{"open 4"});
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::Shop);
}

TEST_F(MainMenuFunctionsTest, TheScreenBelowComesBackWhenTheUpperOneIsLeft) {
    spawner->SpawnMainMenuFunction(MainMenuFunction::Inventory).forget();
    run(3);
    // A sub function lies over the current one, which is switched off but kept. It is there after
    // 0.1 s, when a main function would still be behind its transition.
    spawner->SpawnMainMenuSubFunction(MainMenuFunction::Shop).forget();
    run(0.1f);
    EXPECT_FALSE(screen("Inventory")->isActive());
    screen("Shop")->find<MainMenuFunctionController>()->Close();
    run(0.1f);
    EXPECT_TRUE(screen("Inventory")->isActive());
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::Inventory);
    screen("Inventory")->find<MainMenuFunctionController>()->Close();
    run(0.1f);
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::None);
    // Functions are left in the reverse order of their opening. The analytics differ from the
    // events: both closings are reported, but of the two openings just the one made with
    // SpawnMainMenuFunction.
    EXPECT_EQ(told, (std::vector<std::string>{"open 3", "open 4", "left 4", "left 3"}));
    EXPECT_EQ(reports->names, (std::vector<std::string>{"open_mainmenu_function", "close_mainmenu_function",
                                                        "close_mainmenu_function"}));
}

// A stage that writes down what is asked of it, so the order of calls can be read from one string.
struct Chests : mainmenu::ClaimChestSequence {
    void Activate() override { told += "on "; }
    void Deactivate() override { told += "off "; }
    void Preview(items::NftType type) override { told += fmt::format("closed {} ", nameOf(type)); }
    std::string told;
};
// Activates the stage as soon as Init hands it over, so an "on " in the record proves that the
// screen was given the registered stage.
struct ChestScreen : mainmenu::ClaimChestController {
    void Init(mainmenu::ClaimChestSequence& sequence) override { sequence.Activate(); }
    Task<> AnimateNextChest() override { return {}; }
};
COMPONENT(Chests, mainmenu::ClaimChestSequence)
COMPONENT(ChestScreen, mainmenu::ClaimChestController)

TEST_F(MainMenuFunctionsTest, ChestsAreOpenedOnAStageOfTheirOwn) {
    files.push_back({"Functions/ClaimChests.yaml", "!Node+ChestScreen\n"});
    show("Top: !Kit/TopLevel\nChests: !Chests {}");
    auto& chests = find<Chests>("Chests");
    // The task stays open until a stage is registered, however long that takes; the screen alone
    // isn't enough to finish it.
    auto opening = spawner->SpawnClaimChest();
    run(2);
    EXPECT_FALSE(opening.IsFinished()) << "the stage hasn't come yet";
    spawner->RegisterClaimChest(&chests);
    run(2);
    ASSERT_TRUE(opening.IsFinished());
    EXPECT_EQ(chests.told, "on ");
    // The chest screen tells of its opening and leaving like the others, yet it doesn't become the
    // current main menu function.
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::None);
    // No time passes between this call and the check, so the leaving has to be told within
    // LeaveFunction itself.
    spawner->LeaveFunction(&(*opening.outcome()->value)->object());
    EXPECT_EQ(told, (std::vector<std::string>{"open 7", "left 7"}));
    spawner->StartPreviewChest(items::NftType::MiscChestRare);
    spawner->StopPreviewChest();
    // The first "on " is from the screen's Init, the second from the preview. No "off " stands
    // between them, so leaving the screen didn't deactivate the stage.
    EXPECT_EQ(chests.told, "on on closed MiscChestRare off ");
}

TEST_F(MainMenuFunctionsTest, ThePlaceComesBeforeThePanelsAndLeavesAfterThem) {
    files.push_back({"Functions/Forge.yaml", "!Canvas+MainMenuFunctionController\nplace: Place\npanels: Panels\n"
                                             "Place: !Kit/Place {place: Forge}\nPanels: !Rect+OpacityGroup {}\n"});
    show("Top: !Kit/TopLevel");
    // Looks the screen up anew at each call and may be used only while the Forge stands.
    auto panels = [&] { return screen("Forge")->at("Panels")->find<OpacityGroup>()->alpha(); };
    spawner->SpawnMainMenuFunction(MainMenuFunction::Forge).forget();
    run(0.1f);
    ASSERT_TRUE(way());
    EXPECT_EQ(way()->place().place(), kit::PlaceName::Forge);
    while (way()) run(0.02f);
    // The loop above stops within 0.02 s of the transition's end, early enough to catch the panels
    // near the start of their fade.
    EXPECT_LT(panels(), 0.3f);
    run(1);
    EXPECT_EQ(panels(), 1);
    screen("Forge")->find<MainMenuFunctionController>()->Close();
    run(0.1f);
    EXPECT_LT(panels(), 1);
    // The Forge counts as current until its panels have faded. After 0.3 s in all the screen is
    // gone and the transition back to the hub is running.
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::Forge);
    run(0.2f);
    EXPECT_FALSE(screen("Forge"));
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::None);
    EXPECT_TRUE(way()) << "the hub comes through it";
    run(0.5f);
    EXPECT_FALSE(way());
}

TEST_F(MainMenuFunctionsTest, ABrokenScreenIsNoHindranceForTheNextOne) {
    files.push_back({"Functions/Forge.yaml", "!Nonsense\n"});
    show("");
    // The broken file may write to the log; this sink drops whatever arrives.
    application.log().setSink([](const LogLine&) {});
    spawner->SpawnMainMenuFunction(MainMenuFunction::Forge).forget();
    // The failed attempt gets time to end, so the Shop's request meets what it left behind: a
    // function stuck as current or in progress would block it.
    run(3);
    spawner->SpawnMainMenuFunction(MainMenuFunction::Shop).forget();
    run(3);
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::Shop);
}

}
}
