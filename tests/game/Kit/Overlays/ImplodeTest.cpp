/*
 * Checks the sparks that fly from a confirmed popup to a target on the screen, and that nothing of
 * them is left over. The fixture sets up UIInstancer and two targets. The test then spawns a
 * popup, says yes and removes the newest target while the sparks are flying.
 */
#include "game/Kit/Overlays/Implode.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::ui {

struct ImplodeTest : WidgetTest {
    ImplodeTest() {
        library().single<UIInstancer>().Setup();
        show(R"(
Top: !Kit/TopLevel
Old: !Image+ImplodeParticleTarget {at: -400 0, size: 50}
New: !Image+ImplodeParticleTarget {at: 400 200, size: 50}
)");
        // The popup is defined here as text, added to the files of the scene. Everything else,
        // such as the prefab it names, is taken from the assets folder.
        files.push_back({"Popups/UnclaimedItems.yaml", "!Kit/Popup+ImplodePopup {implodePrefab: Notices/Implode}\n"});
        library().setSource(std::make_shared<TextSource>(files, std::make_shared<FolderSource>(ASSETS_FOLDER)));
    }
    UIInstancer& spawner() { return *UIInstancer::Instance(); }
    std::vector<SparkleController*> sparks() { return at("Top/PermanentOverlay").findAllBelow<SparkleController>(); }
};

TEST_F(ImplodeTest, AYesSendsSparksToTheNewestPlaceThatIsStillThere) {
    // "New" stands last in the scene and so counts as the newest target.
    ASSERT_EQ(spawner().GetLastParticleTarget().get(), &find<Rect>("New"));
    auto spawning = spawner().SpawnImplodePopup(player::PopupType::UnclaimedItems);
    run(0.05f);
    Ref<popups::Popup> popup = *spawning.outcome()->value;
    popup->Show();
    run(0.4f);
    popup->Yes();
    run(1);
    EXPECT_GE(sparks().size(), 3u);
    // With the newest target gone, the one before it takes its place.
    Destroy(&at("New"));
    run(0.1f);
    EXPECT_EQ(spawner().GetLastParticleTarget().get(), &find<Rect>("Old"));
    run(4);    // they arrive all the same
    EXPECT_TRUE(sparks().empty());
    EXPECT_FALSE(root->findBelow<PopupImplodeController>());
    EXPECT_FALSE(popup);
}

}
