/*
 * Loads the real stage levels from the assets folder and checks the figures that stand on them. A
 * level is loaded beside the running scene, and a StageView in the widget tree shows what its
 * camera sees. The previews put figures on a turntable, and pointer events on the view turn them.
 * Positions, facing and child counts are read from the scene itself, so most tests need a few
 * frames between a call and its check.
 */
#include "game/Kit/Stages/HeroEnvironmentDisplay.h"

#include "engine/scene/SceneLoading.h"
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::stages {

struct StagesTest : WidgetTest {
    // Additive loading keeps the scene with the widgets. The result is null if the level isn't
    // there after 0.1 s.
    Scene* load(const std::string& level) {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        LoadScene(level, LoadSceneMode::Additive).forget();
        run(0.1f);
        return application.get<Scenes>().find(level);
    }
    // Expects the controller on the level's first root. The level is loaded before the view that
    // names it is shown.
    template <class T> T& open(const char* level) {
        T* stage = load(level)->roots()[0]->template find<T>();
        show(fmt::format("Stage: !StageView {{level: {}, size: 800 900}}\nCard: !Heroes/Card {{anchor: left}}", level));
        return *stage;
    }
    static vec3 facing(const PawnPreview& preview) { return preview.shown()->transform().forward(); }
};

TEST_F(StagesTest, EveryStageComesAsALevel) {
    for (auto* level : {"Armory", "HeroPreview", "CommanderBackground", "RovizPreview", "ZuverPreview", "SeasonPass",
                        "KnightBackground", "HunterBackground", "MageBackground", "ClericBackground"})
        EXPECT_TRUE(load(level)) << level;
}

TEST_F(StagesTest, OneFigureStandsThereAndTurnsWithAFinger) {
    auto& preview = open<HeroPreview>("HeroPreview");
    auto& view = find<StageView>("Stage");
    auto& place = preview.turntable().place();
    EXPECT_FALSE(view.camera()) << "nobody is there to be seen";

    // Two starts without a frame between them: the Knight must be gone, not standing beside the
    // Mage.
    preview.StartPreview(wire::PawnType::Knight, false);
    preview.StartPreview(wire::PawnType::Mage, false);
    run(0.05f);
    EXPECT_EQ(place.children().size(), 1u);
    EXPECT_EQ(preview.shown()->type(), wire::PawnType::Mage);
    ASSERT_TRUE(view.camera() && view.camera()->isActive());
    EXPECT_EQ(view.camera()->pixels(), glm::ivec2(800, 900));

    const auto front = facing(preview);
    // Remembered to prove that a drag doesn't cause the widgets to be laid out again.
    const auto laidOut = application.get<Interface>().laidOut();
    const auto middle = view.rect().onScreen().middle();
    pointer(Kind::PointerMove, middle);
    pointer(Kind::PointerDown, middle);
    pointer(Kind::PointerMove, middle + vec2(150, 0));
    // A dot product below 0.2 means a turn of more than about 78 degrees for 150 units of drag.
    EXPECT_LT(glm::dot(facing(preview), front), 0.2f);
    pointer(Kind::PointerUp, middle + vec2(150, 0));
    const auto turned = facing(preview);
    pointer(Kind::PointerMove, middle);
    EXPECT_NEAR(glm::dot(facing(preview), turned), 1, 1e-4f) << "the finger has let go";
    EXPECT_EQ(application.get<Interface>().laidOut(), laidOut) << "only the figure moved";

    // The same type as a ghost is a new figure, so the turn made by the finger is gone.
    preview.StartPreview(wire::PawnType::Mage, true);
    run(0.05f);
    EXPECT_EQ(place.children().size(), 1u);
    EXPECT_TRUE(preview.shown()->isGhost());
    EXPECT_NEAR(glm::dot(facing(preview), front), 1, 1e-4f) << "whoever comes faces the camera";

    auto& camera = preview.turntable().camera();
    // Stopping both empties the place and switches the camera off.
    preview.StopPreview();
    run(0.05f);
    EXPECT_TRUE(place.children().empty() && !camera.isActive());
}

TEST_F(StagesTest, TheCameraComesCloseForABreakthroughAndGoesBack) {
    auto& preview = open<HeroPreview>("HeroPreview");
    preview.StartPreview(wire::PawnType::Cleric, false);
    auto& camera = preview.turntable().camera().transform();
    // Taken before any movement. The second breakthrough starts while the camera is on its way,
    // and it must return to this point, not to where it was overtaken.
    const auto before = camera.position();
    auto closer = preview.StartBreakthrough();
    run(0.3f);
    preview.StartBreakthrough().forget();    // the next one comes while it is on its way
    run(1);
    EXPECT_LT(camera.position().x, before.x - 1);
    run(2);
    EXPECT_NEAR(glm::distance(camera.position(), before), 0, 1e-3f);
}

TEST_F(StagesTest, ACommanderBringsHisBannerAndHisPet) {
    auto& preview = open<CommanderPreview>("CommanderBackground");
    preview.SetPet(items::NftType::PetDoz);    // nobody is there yet
    auto& banner = *preview.object().at("Activator/Banner/Cloth")->find<MeshRenderer>();
    auto first = preview.SetType(wire::CommanderType::Rorevo);
    run(0.02f);
    // The first commander has no predecessor to fade from, so his task ends within a frame and the
    // banner is at 1.
    EXPECT_TRUE(first.IsFinished());
    EXPECT_FLOAT_EQ(banner.material().getFloat("_Fade"), 1);

    preview.SetPet(items::NftType::PetDoz);
    // The commander and his pet.
    EXPECT_EQ(preview.turntable().place().children().size(), 2u);
    auto second = preview.SetType(wire::CommanderType::Zevid);
    run(0.5f);
    // Halfway after 0.5 s, so the change of banners takes about a second; the task ends with it.
    EXPECT_NEAR(banner.material().getFloat("_Fade"), 0.5f, 0.05f);
    EXPECT_EQ(preview.turntable().place().children().size(), 1u) << "the pet went with its master";
    run(0.6f);
    EXPECT_TRUE(second.IsFinished());
}

TEST_F(StagesTest, CompanionsOfOtherKindsDontStandThere) {
    auto& preview = open<PetPreviewController>("RovizPreview");
    // This stage refuses a pet of another kind and stays empty instead of showing a wrong one.
    preview.StartPreview(items::NftType::PetZuverRed);
    EXPECT_FALSE(preview.turntable().shown());
    preview.StartPreview(items::NftType::PetDoz);
    EXPECT_TRUE(preview.turntable().shown() && preview.object().at("Activator/Doz")->isActive());
    preview.StopPreview();
    // A second stop finds nothing to remove and must do no harm.
    preview.StopPreview();
    EXPECT_FALSE(preview.turntable().shown());
}

TEST_F(StagesTest, WhatLiesOverAHeroMakesRoomWhileHeTurnsAndHisRiseIsSeen) {
    auto& preview = open<HeroPreview>("HeroPreview");
    // The panels named by overlayToHide fade out during a drag and come back after the release,
    // each within 0.3 s.
    show("Stage: !Heroes/Environment {size: 800 900, overlayToHide: Panels}\nPanels: !OpacityGroup {anchor: left}");
    auto& overlay = find<OpacityGroup>("Panels");
    heroes::Hero hero{.id = "one", .type = wire::PawnType::Knight};
    find<HeroEnvironmentDisplay>("Stage").Init(hero);
    run(0.05f);

    const auto middle = find<StageView>("Stage").rect().onScreen().middle();
    pointer(Kind::PointerMove, middle);
    pointer(Kind::PointerDown, middle);
    pointer(Kind::PointerMove, middle + vec2(40, 0));
    run(0.3f);
    EXPECT_FLOAT_EQ(overlay.alpha(), 0);
    pointer(Kind::PointerUp, middle + vec2(40, 0));
    run(0.3f);
    EXPECT_FLOAT_EQ(overlay.alpha(), 1);

    auto& store = library().single<heroes::HeroesSubsystem>();
    auto& feet = *preview.shown()->locations().Get(entities::StaticLocation::Feet);
    // Level-ups are announced for all heroes. This one has another id than the hero on show, so no
    // effect may appear at his feet.
    store.OnHeroLevelUp(std::make_shared<heroes::Hero>(heroes::Hero{.id = "another"}));
    EXPECT_TRUE(feet.children().empty());
    store.OnHeroLevelUp(std::make_shared<heroes::Hero>(hero));
    // The effect hangs below the feet as soon as the call returns.
    EXPECT_EQ(feet.children().size(), 1u);
    store.OnHeroBreakthrough(std::make_shared<heroes::Hero>(hero));
    // The effect of a breakthrough sits at the chest and is given a second to appear.
    run(1);
    EXPECT_EQ(preview.shown()->locations().Get(entities::StaticLocation::Chest)->children().size(), 1u);
}

TEST_F(StagesTest, TheBookOfTheSeasonIsSeen) {
    auto& season = open<SeasonPassSceneController>("SeasonPass");
    season.Activate();
    run(0.05f);
    auto& stage = *season.find<Turntable>();
    auto* book = stage.shown()->findBelow<MeshRenderer>();
    ASSERT_TRUE(book && book->isActive());
    const auto place = stage.camera().worldToScreen(book->bounds().center);
    // A positive z lies in front of the camera. The view is 800 by 900, so 400 and 450 mark its
    // middle, with more room allowed in height than in width.
    EXPECT_GT(place.z, 0);
    EXPECT_NEAR(place.x, 400, 100);
    EXPECT_NEAR(place.y, 450, 200);
    season.Deactivate();
    run(0.05f);
    EXPECT_FALSE(stage.camera().isActive());
}

}
