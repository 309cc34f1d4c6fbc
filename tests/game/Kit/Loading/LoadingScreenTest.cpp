/*
 * Checks that a loading screen goes away only for the level it was last shown for. Requests to
 * hide it that belong to an earlier level are made while the next one is already on its way, and
 * they must come to nothing.
 */
#include "engine/scene/Library.h"
#include "engine/scene/Scenes.h"
#include "game/Core/Scenes/LevelController.h"

#include <gtest/gtest.h>

namespace tindlewick::loading {

using scenes::Level, scenes::LevelController;

TEST(LoadingScreenTest, OnlyTheLevelForWhichItWasShownLiftsIt) {
    Application application;
    // The screen and the scenes come from short texts, while the assets folder stands behind them
    // for everything else.
    library().setSource(std::make_shared<TextSource>(
        std::vector<std::pair<std::string, std::string>>{{"Levels.yaml", R"(!Canvas+LevelController
LoadingScreen: !Rect+OpacityGroup+LoadingScreen
  minimumLoadingDuration: 1200
  TextComponent: !Text {}
  TipNumberComponent: !Text {}
  ReturnOffer: !Rect {}
)"},
                                                         {"Scenes/Empty.yaml", "!Node\n"},
                                                         {"Scenes/Title.yaml", "!Node\n"},
                                                         {"Scenes/MainMenu.yaml", "!Node\n"}},
        std::make_shared<FolderSource>(ASSETS_FOLDER)));
    auto* levels = Instantiate<LevelController>(library().get("Levels"));
    // Keeps the controller's node alive while the levels it loads replace one another.
    application.get<Scenes>().keep(levels->object());
    std::vector<std::optional<Level>> lifted;
    levels->OnHideLoadingScreen.add(levels, [&](std::optional<Level> level) { lifted.push_back(level); });
    auto pass = [&](double seconds) {
        for (; seconds > 0; seconds -= 0.02) application.step(0.02);
    };
    pass(0.1);

    levels->Load(Level::Title, true);
    pass(0.8);
    levels->HideLoadingScreen().forget();    // it stays for a moment, so that its tip can be read
    // The request for the title is still waiting when this load takes over the screen, so it must
    // not lift it later.
    levels->Load(Level::MainMenu, true);
    pass(0.2);
    levels->HideLoadingScreen().forget();    // by what the old level still had to load
    pass(3);
    EXPECT_TRUE(levels->IsLoading());
    EXPECT_TRUE(lifted.empty());
    levels->HideLoadingScreen().forget();
    pass(1);
    // Three requests, but a single lift, and it names the main menu.
    EXPECT_EQ(lifted, (std::vector<std::optional<Level>>{Level::MainMenu}));
    EXPECT_FALSE(levels->object().isActive());
}

}
