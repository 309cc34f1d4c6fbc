/*
 * Steps the application through simulated seconds and compares the clips a pet shows with an
 * expected sequence. The fixture instantiates pets from the asset folder, and watch writes down a
 * clip's name whenever it changes. A pet keeps its state between calls of watch, so the
 * expectations within a test build on one another.
 */
#include "game/Gameplay/Entities/Pets/PetAnimations.h"

#include "engine/scene/Library.h"

#include <gtest/gtest.h>

namespace tindlewick::pets {

struct PetsTest : testing::Test {
    Application application;
    PetsTest() { library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER)); }
    static PetAnimator& make(const char* pet) { return *Instantiate(library().get(pet))->find<PetAnimator>(); }
    /// The clips that it shows meanwhile.
    std::string watch(PetAnimator& pet, float seconds) {
        // With last empty at first, the clip already playing is told at the start of a call even
        // if nothing changes.
        std::string seen, last;
        for (int i = 0; i < int(seconds * 20); ++i) {
            application.step(0.05);
            if (auto& clip = pet.find<stage::Figure>()->clip(); clip != last) seen += (last = clip) + " ";
        }
        return seen;
    }
};

TEST_F(PetsTest, FromOneStanceToAnotherAPetGoesByWayOfThoseBetween) {
    auto& doz = make("Pets/Doz");
    doz.find<PetAnimationController>()->setEnabled(false);
    EXPECT_EQ(watch(doz, 1), "Standing ");
    doz.setCurrentStance(Stance::Sleeping);
    EXPECT_EQ(watch(doz, 5), "Sit Sleep Sleeping ");
    doz.Trigger("Stretch", Stance::Standing);
    EXPECT_EQ(watch(doz, 1), "Sleeping ") << "it lies";
    doz.setCurrentStance(Stance::Standing);
    EXPECT_EQ(watch(doz, 5), "Sleep Sit Standing ") << "and gets up by the same way";
    doz.Trigger("Stretch", Stance::Standing);
    EXPECT_EQ(watch(doz, 4), "Stretch Standing ");
}

TEST_F(PetsTest, EachFamilyMovesOfItsOwnAccordNowAndThen) {
    for (auto* pet : {"Pets/Doz", "Pets/Zaze", "Pets/Roviz", "Pets/Zuver"})
        EXPECT_GT(watch(make(pet), 300).size(), 40u) << pet;
}

TEST_F(PetsTest, OneWithWingsLandsAndStaysWhenItIsTold) {
    auto& zuver = make("Pets/Zuver");
    auto& controller = *zuver.find<ZuverAnimationController>();
    controller.setCurrentMode(ZuverMode::FlyingOnly);
    EXPECT_EQ(watch(zuver, 3), "Ground TakeOff Fly ");
    controller.setCurrentMode(ZuverMode::GroundOnly);
    // The long watch would catch a second take-off.
    EXPECT_EQ(watch(zuver, 200), "Land Ground ");
}

}
