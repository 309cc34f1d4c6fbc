/*
 * Plays pets from their prefabs and reads the names of the clips they show, to check how stances,
 * triggers and flight modes lead from one clip to the next. Most tests make a pet and let watch
 * step the time while it collects the names. The last one hangs a commander in a hall and checks
 * the side and fur colour of the pet that Setup gives him.
 */
#include "game/Board/Entities/Pets/PetAnimations.h"

#include "engine/scene/Library.h"
#include "game/Board/Entities/Commander.h"

#include <gtest/gtest.h>

namespace tindlewick::pets {

struct PetsTest : testing::Test {
    Application application;
    PetsTest() { library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER)); }
    static PetAnimator& make(const char* pet) { return *Instantiate(library().get(pet))->find<PetAnimator>(); }
    /// The clips that it shows meanwhile.
    std::string watch(PetAnimator& pet, float seconds) {
        std::string seen, last;
        for (int i = 0; i < int(seconds * 20); ++i) {
            application.step(0.05);
            // A name is added only when the clip changes, so a clip that loops appears once.
            if (auto& clip = pet.find<stage::Figure>()->clip(); clip != last) seen += (last = clip) + " ";
        }
        return seen;
    }
};

TEST_F(PetsTest, FromOneStanceToAnotherAPetGoesByWayOfThoseBetween) {
    auto& doz = make("Pets/Doz");
    // Without its controller the pet starts nothing by itself, so the clips below come from the
    // test's own calls.
    doz.find<PetAnimationController>()->setEnabled(false);
    EXPECT_EQ(watch(doz, 1), "Standing ");
    doz.setCurrentStance(Stance::Sleeping);
    EXPECT_EQ(watch(doz, 5), "Sit Sleep Sleeping ");
    // Stretch belongs to standing, so a sleeping pet ignores it. Nor is it kept for later: no
    // Stretch follows when the pet gets up.
    doz.Trigger("Stretch", Stance::Standing);
    EXPECT_EQ(watch(doz, 1), "Sleeping ") << "it lies";
    doz.setCurrentStance(Stance::Standing);
    EXPECT_EQ(watch(doz, 5), "Sleep Sit Standing ") << "and gets up by the same way";
    doz.Trigger("Stretch", Stance::Standing);
    EXPECT_EQ(watch(doz, 4), "Stretch Standing ");
}

TEST_F(PetsTest, EachFamilyMovesOfItsOwnAccordNowAndThen) {
    // The length counts characters, not clips: "Standing " alone has nine, so more than 40 takes
    // several changes.
    for (auto* pet : {"Pets/Doz", "Pets/Zaze", "Pets/Roviz", "Pets/Zuver"})
        EXPECT_GT(watch(make(pet), 300).size(), 40u) << pet;
}

TEST_F(PetsTest, OneWithWingsLandsAndStaysWhenItIsTold) {
    auto& zuver = make("Pets/Zuver");
    auto& controller = *zuver.find<ZuverAnimationController>();
    controller.setCurrentMode(ZuverMode::FlyingOnly);
    EXPECT_EQ(watch(zuver, 3), "Ground TakeOff Fly ");
    controller.setCurrentMode(ZuverMode::GroundOnly);
    // In 200 seconds no second TakeOff may appear.
    EXPECT_EQ(watch(zuver, 200), "Land Ground ");
}

TEST_F(PetsTest, APetWearsTheColoursOfItsMasterAndItsOwnCoat) {
    auto& hall = *newObject("Hall");
    auto& master = *Instantiate<entities::Commander>(library().get("Pawns/Display/Rorevo"), &hall);
    // Set before Setup, so that the pet has a side to take over.
    master.find<SkinnedRenderer>()->setSide(1);
    auto coatOf = [&](items::NftType type) {
        master.Setup(type);
        // The step lets the previous pet go, so the search below finds the new one.
        application.step(0.01);
        auto* pet = hall.findBelow<Pet>()->object().findBelow<SkinnedRenderer>();
        EXPECT_EQ(pet->side(), 1);
        return pet->material().getColor("_Fur");
    };
    EXPECT_FALSE(coatOf(items::NftType::PetZuverRed) == coatOf(items::NftType::PetZuverBlue));
    master.Setup({});
    application.step(0.01);
    EXPECT_FALSE(hall.findBelow<Pet>());
}

}
