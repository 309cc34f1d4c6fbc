/*
 * Runs a LevelController on scenes written as short YAML texts and steps time by hand, so fades
 * and loading cost no real waiting. Switch events, cover events and the names of analytics events
 * land in one list, told, whose order shows what happened before what. A test starts a load, lets
 * step carry it on, and then looks at told, the loaded scenes or the controller's object.
 * TestCover and SlowScene supply the delays and the failure.
 */
#include "game/Core/Scenes/LevelController.h"

#include "engine/base/Enums.h"
#include "engine/scene/Library.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Scenes/LoadingCover.h"
#include "game/Core/Scenes/SceneController.h"

#include <gtest/gtest.h>

namespace tindlewick::scenes {

using Names = std::vector<std::string>;

/// A cover that fades for a tenth of a second.
class TestCover : public LoadingCover {
public:
    Task<> Show() override {
        // IsLoading turns true before the fade begins and, in Hide, false before it ends; the fade
        // events tell when a fade is over.
        _up = true;
        OnShowFadeStarted();
        co_await Delay(100);
        OnShowFadeEnded();
    }
    Task<> Hide() override {
        _up = false;
        co_await Delay(100);
        OnHideFadeEnded();
    }
    bool IsLoading() const override { return _up; }
    float TransitionDuration() const override { return 0.1f; }
    void OfferReturn() override { offersReturn = true; }
    bool offersReturn = false;

private:
    bool _up = false;
};
COMPONENT(TestCover, LoadingCover)

/// A scene whose own data takes half a second and then fails.
class SlowScene : public SceneController {
public:
    bool finished = false;

private:
    // Nothing in C++ calls this; the Vedurev scene in SetUp names it as its onDataLoaded
    // operation.
    void Finish() { finished = true; }
    OPERATIONS(Finish)
    Task<> Load() override {
        co_await Delay(500);
        throw std::runtime_error("no data");
    }
};
COMPONENT(SlowScene, SceneController)

struct LevelControllerTest : testing::Test {
    struct Sink : analytics::AnalyticsSink {
        Names& told;
        explicit Sink(Names& told) : told(told) {}
        void LogEvent(const std::string& name, const std::vector<analytics::Param>&) override { told.push_back(name); }
    };
    Application application;
    Names told;
    LevelController* controller = nullptr;

    void SetUp() override {
        std::vector<std::pair<std::string, std::string>> files{
            {"Levels.yaml", "!LevelController\nLoadingScreen: !TestCover {}\n"}};
        files.push_back(
            {"Scenes/Vedurev.yaml",
             "!Node\nArena: !SlowScene\n  additiveLevels: [HeroPreview, Armory]\n  onDataLoaded: SlowScene.Finish\n"});
        // This adds a second, plain Vedurev after the one above. The last test still finds
        // SlowScene there, so the first entry for a path is the one that counts and has to stay
        // ahead of the loop.
        for (auto level : ToList<Level>()) files.push_back({fmt::format("Scenes/{}.yaml", nameOf(level)), "!Node\n"});
        library().setSource(std::make_shared<TextSource>(files));
        application.set<analytics::AnalyticsSink>(std::make_shared<Sink>(told));
        controller = Instantiate<LevelController>(library().get("Levels"));
        // Level switches replace the loaded scenes, so the controller's object is kept apart from
        // them; it does not turn up in scenes().
        application.get<Scenes>().keep(controller->object());
        controller->OnSwitchLevel.add(controller, [this](std::optional<Level> from, Level to) {
            told.push_back(fmt::format("{} -> {}", from ? nameOf(*from) : "none", nameOf(to)));
        });
        controller->OnLoadingScreenShowFadeEnded.add(controller, [this] { told.push_back("covered"); });
        step();
    }
    void step(double seconds = 0.02) {
        // Slices of 0.02 seconds spread a fade of 0.1 over several frames. Rounding can leave a
        // tiny rest and cost one more slice.
        for (; seconds > 0; seconds -= 0.02) application.step(0.02);
    }
    Names scenes() {
        Names names;
        for (auto& scene : application.get<Scenes>().loaded()) names.push_back(scene->name());
        return names;
    }
};

TEST_F(LevelControllerTest, TheGameSwitchesBehindTheLoadingScreen) {
    EXPECT_EQ(LevelController::Instance(), controller);
    controller->Load(Level::Title, false);
    step(0.2);
    EXPECT_EQ(told, (Names{"load_initial_title", "none -> Title", "Title_level_start"}));
    EXPECT_EQ(controller->LoadedLevel(), Level::Title);

    told.clear();
    controller->Load(Level::MainMenu, true);
    EXPECT_TRUE(controller->object().isActive());
    step(0.1);
    EXPECT_EQ(scenes(), Names{"Title"});    // until nothing of it is seen any more
    step(0.3);
    // The end of the old level and the switch are told before the screen is covered, the start of
    // the new one after.
    EXPECT_EQ(told, (Names{"Title_level_end", "Title -> MainMenu", "covered", "MainMenu_level_start"}));
    EXPECT_EQ(scenes(), Names{"MainMenu"});

    controller->HideLoadingScreen().forget();
    step(0.2);
    EXPECT_FALSE(controller->object().isActive());
}

TEST_F(LevelControllerTest, FromALevelThatCanNotBeLoadedThereIsAWayBack) {
    application.log().setSink([](auto&) {});
    // Replaces the source after SetUp has built the controller: Title can still be loaded, but
    // Tutorial has no scene.
    library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
        {"Scenes/Empty.yaml", "!Node\n"}, {"Scenes/Title.yaml", "!Node\n"}}));
    controller->Load(Level::Tutorial, true);
    step(1);
    EXPECT_TRUE(controller->object().findBelow<TestCover>()->offersReturn);
    controller->Load(Level::Title, true);
    step(1);
    EXPECT_EQ(controller->LoadedLevel(), Level::Title);
}

TEST_F(LevelControllerTest, ASecondLoadWaitsForTheFirst) {
    controller->Load(Level::Title, true);
    controller->Load(Level::Tutorial, true);
    step(1);
    // Title has its start before its end, so the second load begins only when the first is
    // complete.
    EXPECT_EQ(told, (Names{"load_initial_title", "none -> Title", "covered", "Title_level_start", "Title_level_end",
                           "Title -> Tutorial", "covered", "Tutorial_level_start"}));
}

TEST_F(LevelControllerTest, AnAdditiveLevelIsLoadedOnceAndAgainAfterItWasUnloaded) {
    controller->Load(Level::MainMenu, false);
    step(0.2);
    controller->LoadAdditive(Level::HeroPreview).forget();
    // Asked for again while the first request is under way, the level still gives only one scene.
    controller->LoadAdditive(Level::HeroPreview).forget();
    step(0.2);
    EXPECT_EQ(scenes(), (Names{"MainMenu", "HeroPreview"}));
    EXPECT_TRUE(controller->LoadAdditive(Level::HeroPreview).IsFinished());

    controller->SetActive(Level::HeroPreview);
    // Armory is not loaded, so making it active changes nothing, and unloading it below does no
    // harm.
    controller->SetActive(Level::Armory);
    EXPECT_EQ(controller->ActiveLevel(), Level::HeroPreview);
    controller->UnloadAdditive(Level::HeroPreview);
    controller->UnloadAdditive(Level::Armory);
    step(0.2);
    EXPECT_EQ(scenes(), Names{"MainMenu"});
    EXPECT_FALSE(controller->LoadAdditive(Level::HeroPreview).IsFinished());
}

TEST_F(LevelControllerTest, ASceneLiftsTheLoadingScreenOnceAllOfItHasEnded) {
    application.log().setSink([](auto&) {});
    controller->Load(Level::Vedurev, true);
    // The fade of 0.1 and the Load of 0.5 seconds follow each other, so after 0.6 the additive
    // levels are there but the data is not. At 1.1 Load has thrown, yet Finish was called and the
    // cover lifted all the same.
    step(0.6);
    EXPECT_EQ(scenes(), (Names{"Vedurev", "HeroPreview", "Armory"}));
    EXPECT_TRUE(controller->IsLoading());
    auto* arena = application.get<Scenes>().active().find<SlowScene>();
    EXPECT_FALSE(arena->finished);
    step(0.5);
    EXPECT_TRUE(arena->finished);
    EXPECT_FALSE(controller->IsLoading());
    EXPECT_FALSE(controller->object().isActive());
}

}
