/*
 * Presses at random through a game by way of Fingers and checks at the end that it is back in the
 * hub with nothing to complain of. The seed decides the settings, the outfit and the draws; a run
 * is either calm, or has strikes and, in one test, spoilt answers as well. At intervals the
 * spoiler rests while the fingers calm down and go home, so pressing starts anew from there.
 */
#include "tests/online/Fingers.h"
#include "tests/online/Spoiler.h"
#include "tests/online/Table.h"

namespace tindlewick::online {
namespace {

struct QuickFingers : testing::Test, testing::WithParamInterface<int> {};

/// PRESSES=3000 SEEDS=1-20 goes on for longer, DIARY=1 tells all that was pressed.
void play(int seed, bool isCalm, float spoiltShare = 0) {
    auto settings = Table::settings(std::uint64_t(seed));
    Spoiler spoiler(std::uint64_t(seed), spoiltShare);
    settings.spoil = spoiler;
    spoiler.rest(true);
    settings.world.newcomersAreTaught = seed % 2;    // the others begin with their name
    Fingers fingers(std::move(settings), std::uint64_t(seed));
    auto* wish = std::getenv("PRESSES");
    const int presses = wish ? std::atoi(wish) : 250;
    while (fingers.pressed < 20) fingers.press();
    const std::string outfits[] = {"fresh", "rich", "week"};
    fingers.equip(outfits[seed % 3]);
    spoiler.rest(false);
    fingers.isCalm = isCalm;
    while (fingers.pressed < presses) {
        if (!isCalm && fingers.pressed % 25 == 24) fingers.strike();
        for (int i = 0; i < 40 && fingers.pressed < presses; ++i) fingers.press();
        if (fingers.pressed % 5) continue;
        spoiler.rest(true);
        fingers.calmDown();
        fingers.goHome();
        spoiler.rest(false);
    }
    // Going home for the last time is done without spoilt answers, so what fails here is left over
    // from the presses before.
    spoiler.rest(true);
    fingers.calmDown();
    fingers.goHome();
    if (wish) fmt::print("{} presses, {} answers spoilt\n", fingers.pressed, spoiler.spoilt());
    if (std::getenv("DIARY")) fmt::print("{}\n", fmt::join(fingers.diary, "\n"));
    EXPECT_TRUE(fingers.isInHub());
    EXPECT_THAT(fingers.complaints, testing::IsEmpty());
}

TEST_P(QuickFingers, FindNothingThatIsStuckDeadOrLogged) { play(GetParam(), true); }
TEST_P(QuickFingers, GetHomeOnBadDays) { play(GetParam(), false); }
TEST_P(QuickFingers, GetHomeThoughAThirdOfAllAnswersIsSpoilt) { play(GetParam(), false, 1 / 3.f); }
INSTANTIATE_TEST_SUITE_P(Seeds, QuickFingers, seeds(1, 4));

}
}
