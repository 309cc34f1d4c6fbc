/*
 * Checks in which order scenes are torn down and built, how several requests follow each other,
 * and what unloading and merging do to the active scene. The scenes are short texts held in
 * memory, and the Witness components in them append every life-cycle call to one shared list that
 * is compared as a whole. A request does nothing until the application is stepped, so the tests
 * ask first, then step, then look.
 */
#include "engine/scene/SceneLoading.h"

#include "engine/scene/Library.h"

#include <gtest/gtest.h>

namespace tindlewick {
namespace {

// Shared by all witnesses and outlives a single test, so SetUp has to clear it.
std::vector<std::string> told;

}

/// Tells what happens to it, and whether the scene's other one could still be read meanwhile.
class Witness : public Component {
public:
    Ref<Witness> other;
    FIELDS(other)

private:
    void tell(std::string_view what) {
        // The word "alone" is added when the partner can no longer be read. None of the expected
        // lists contains it, so both partners must stay readable until the last of them has been
        // told of its destruction.
        told.push_back(fmt::format("{} {}{}", object().name(), what, other ? "" : " alone"));
    }
    void Created() override { tell("created"); }
    void Enabled() override { tell("enabled"); }
    Task<> Start() override {
        tell("started");
        co_return;
    }
    void Disabled() override { tell("disabled"); }
    void Destroyed() override { tell("destroyed"); }
};
COMPONENT(Witness, Component)

struct SceneLoadingTest : testing::Test {
    Application application;
    // Initialized from the application, which therefore has to be declared first.
    Scenes& scenes = application.get<Scenes>();
    void SetUp() override {
        told.clear();
        application.log().setSink([](auto&) {});
        // One and Two hold pairs that refer to each other. Bad names a component that does not
        // exist, on its second line, which is the line the error must give.
        library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
            {"Scenes/One.yaml", "!Node\nA: !Witness {other: B}\nB: !Witness {other: A}\n"},
            {"Scenes/Two.yaml", "!Node\nC: !Witness {other: D}\nD: !Witness {other: C}\n"},
            {"Scenes/Bad.yaml", "!Node\nC: !Wittness {}\n"},
        }));
    }
    void step(int frames = 1) {
        while (frames--) application.step(0.02);
    }
    std::vector<std::string> loaded() {
        std::vector<std::string> names;
        for (auto& scene : scenes.loaded()) names.push_back(scene->name());
        return names;
    }
    using Names = std::vector<std::string>;
};

TEST_F(SceneLoadingTest, TheOldSceneIsGoneBeforeAnythingOfTheNewOneIsCreated) {
    LoadScene("One").forget();
    // The request alone has created nothing yet.
    EXPECT_EQ(told, Names{});
    step();
    EXPECT_EQ(told, (Names{"A created", "B created", "A enabled", "B enabled", "A started", "B started"}));
    told.clear();
    LoadScene("Two").forget();
    step(2);
    EXPECT_EQ(told, (Names{"A disabled", "B disabled", "A destroyed", "B destroyed", "C created", "D created",
                           "C enabled", "D enabled", "C started", "D started"}));
    EXPECT_EQ(loaded(), Names{"Two"});
}

TEST_F(SceneLoadingTest, WhoAsksMeanwhileWaitsAndAFailureChangesNothing) {
    // All three are asked for before any frame runs. After one step the first is finished; the
    // second then fails without removing One, and the third is still carried out after that
    // failure.
    auto first = LoadScene("One"), second = LoadScene("Bad"), third = LoadScene("Two", LoadSceneMode::Additive);
    step();
    EXPECT_TRUE(first.IsFinished());
    step(10);
    EXPECT_EQ(second.outcome()->status, Outcome::Rejected);
    EXPECT_NE(describe(second.outcome()->error).find("Scenes/Bad.yaml:2: there is no component 'Wittness'"),
              std::string::npos);
    EXPECT_EQ(loaded(), (Names{"One", "Two"}));
    // An additive load leaves the active scene as it was.
    EXPECT_EQ(scenes.active().name(), "One");
}

TEST_F(SceneLoadingTest, MergedObjectsStayAndUnloadingTheActiveSceneMakesTheMainOneActive) {
    LoadScene("One").forget();
    auto two = LoadScene("Two", LoadSceneMode::Additive);
    step(5);
    auto& scene = **two.outcome()->value;
    scenes.setActive(scene);
    // New objects go to the active scene, here Two. Only kept is taken out of it by keep, so it
    // survives the unloading while extra goes with its scene.
    auto* extra = newObject("Extra");
    auto* kept = newObject("Kept");
    scenes.keep(*kept);
    EXPECT_EQ(extra->scene(), &scene);

    Ref<SceneObject> gone = extra, stays = kept;
    UnloadScene(&scene).forget();
    step(2);
    EXPECT_FALSE(gone);
    EXPECT_EQ(scenes.active().name(), "One");

    auto again = LoadScene("Two", LoadSceneMode::Additive);
    step(3);
    scenes.merge(**again.outcome()->value, scenes.active());
    EXPECT_EQ(loaded(), Names{"One"});
    // A and B of One together with C and D, which were merged in from Two.
    EXPECT_EQ(scenes.active().roots().size(), 4u);
    EXPECT_TRUE(scenes.active().root("C")->find<Witness>()->isActive());

    // A plain load replaces the remaining scene, and the kept object outlives that as well.
    LoadScene("Two").forget();
    step(3);
    EXPECT_TRUE(stays);
}

}
