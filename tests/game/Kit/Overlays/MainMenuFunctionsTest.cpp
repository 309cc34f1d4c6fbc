#include "game/Kit/Overlays/UIInstancer.h"

#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "tests/engine/widgets/Widgets.h"

#include <gmock/gmock.h>

namespace tindlewick::ui {
namespace {

using mainmenu::MainMenuFunctionController;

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
        for (auto* name : {"Shop", "Inventory"})
            files.push_back({fmt::format("Functions/{}.yaml", name), "!Node+MainMenuFunctionController\n"});
        application.set<analytics::AnalyticsSink>(reports);
        show("Top: !Kit/TopLevel");
        spawner = &library().single<UIInstancer>();
        spawner->Setup();
        spawner->OnMainMenuFunctionSpawned.add(
            root, [this](MainMenuFunction function) { told.push_back(fmt::format("open {}", int(function))); });
        spawner->OnMainMenuFunctionLeft.add(
            root, [this](MainMenuFunction function) { told.push_back(fmt::format("left {}", int(function))); });
    }
    SceneObject* screen(const char* name) { return root->at(fmt::format("Top/{}(Clone)", name)); }
    bool hasDoors() { return root->at("Top/Doors(Clone)"); }
};

TEST_F(MainMenuFunctionsTest, AScreenIsMadeReadyBehindClosedDoorsOnceHoweverOftenItIsAskedFor) {
    spawner->SpawnMainMenuFunction(MainMenuFunction::Shop, {{"tab", "Gold"}}).forget();
    spawner->SpawnMainMenuFunction(MainMenuFunction::Shop).forget();
    spawner->SpawnMainMenuFunction(MainMenuFunction::Marketplace).forget();    // there is none yet
    run(0.3f);
    EXPECT_TRUE(hasDoors());
    EXPECT_FALSE(screen("Shop")) << "they are still closing";
    run(0.5f);
    ASSERT_TRUE(screen("Shop"));
    EXPECT_EQ(*screen("Shop")->find<MainMenuFunctionController>()->metaData().find("tab"), "Gold");
    EXPECT_TRUE(told.empty()) << "they stay closed for a while";
    run(2);
    EXPECT_FALSE(hasDoors());
    EXPECT_EQ(told, std::vector<std::string>{"open 4"});
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::Shop);
}

TEST_F(MainMenuFunctionsTest, TheScreenBelowComesBackWhenTheUpperOneIsLeft) {
    spawner->SpawnMainMenuFunction(MainMenuFunction::Inventory).forget();
    run(3);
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
    EXPECT_EQ(told, (std::vector<std::string>{"open 3", "open 4", "left 4", "left 3"}));
    EXPECT_EQ(reports->names, (std::vector<std::string>{"open_mainmenu_function", "close_mainmenu_function",
                                                        "close_mainmenu_function"}));
}

struct Chests : mainmenu::ClaimChestSequence {
    void Activate() override { told += "on "; }
    void Deactivate() override { told += "off "; }
    void Preview(items::NftType type) override { told += fmt::format("closed {} ", nameOf(type)); }
    std::string told;
};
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
    auto opening = spawner->SpawnClaimChest();
    run(2);
    EXPECT_FALSE(opening.IsFinished()) << "the stage hasn't come yet";
    spawner->RegisterClaimChest(&chests);
    run(2);
    ASSERT_TRUE(opening.IsFinished());
    EXPECT_EQ(chests.told, "on ");
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::None);
    spawner->LeaveFunction(&(*opening.outcome()->value)->object());
    EXPECT_EQ(told, (std::vector<std::string>{"open 7", "left 7"}));
    spawner->StartPreviewChest(items::NftType::MiscChestRare);
    spawner->StopPreviewChest();
    EXPECT_EQ(chests.told, "on on closed MiscChestRare off ");
}

TEST_F(MainMenuFunctionsTest, ABrokenScreenOpensTheDoorsAgain) {
    files.push_back({"Functions/Forge.yaml", "!Nonsense\n"});
    show("");
    application.log().setSink([](const LogLine&) {});
    spawner->SpawnMainMenuFunction(MainMenuFunction::Forge).forget();
    run(3);
    spawner->SpawnMainMenuFunction(MainMenuFunction::Shop).forget();
    run(3);
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), MainMenuFunction::Shop);
}

}
}
