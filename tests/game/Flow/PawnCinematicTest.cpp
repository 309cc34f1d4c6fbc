/*
 * Plays the films of several pawns in one scene and reads from its tree which pawns are shown and
 * what holds the sword. Time passes only through wait, so each expectation belongs to a known
 * moment of a film.
 */
#include "game/Flow/PawnCinematic.h"

#include "engine/scene/Library.h"
#include "engine/scene/Scenes.h"
#include "game/Board/Entities/DisplayPawn.h"
#include "game/Board/Weapons/Weapons.h"

#include <gmock/gmock.h>

namespace tindlewick::scenes {

TEST(PawnCinematicTest, OneFilmAfterTheOther) {
    Application application;
    Entered here(&application);
    library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
    application.get<Scenes>().create("Film");
    auto& film = *Instantiate<PawnCinematic>(library().get("Pawns/Cinematic"));
    // Goes in slices of 0.05 seconds, so that clips and timers pass through their middle instead
    // of leaping to the end.
    auto wait = [&](double seconds) {
        for (; seconds > 0; seconds -= 0.05) application.step(0.05);
    };
    auto seen = [&] {
        std::vector<wire::PawnType> types;
        for (auto* pawn : film.object().findAllBelow<entities::DisplayPawn>(false)) types.push_back(pawn->type());
        return types;
    };
    using testing::ElementsAre, wire::PawnType;
    wait(0.2);
    EXPECT_THAT(seen(), ElementsAre());
    film.Play(PawnType::Archer).forget();
    wait(1.5);
    // Both are asked for while the archer's film still runs, and neither takes his place.
    film.Play(PawnType::Knight).forget();
    film.Play(PawnType::Commander).forget();
    EXPECT_THAT(seen(), ElementsAre(PawnType::Archer));
    wait(5);
    EXPECT_FALSE(film.isPlaying());
    film.Play(PawnType::Knight).forget();
    EXPECT_THAT(seen(), ElementsAre(PawnType::Knight));

    auto& sword = film.object().findBelow<tools::Sword>()->object();
    // The sword changes its parent in the tree: 2.5 seconds into the film it hangs below the hand,
    // five seconds later it no longer does.
    auto isHeld = [&] { return sword.parent()->name() == "RightHand"; };
    EXPECT_FALSE(isHeld());
    wait(2.5);
    EXPECT_TRUE(isHeld());    // drawn by the clip
    wait(5);
    EXPECT_FALSE(isHeld());
}

}
