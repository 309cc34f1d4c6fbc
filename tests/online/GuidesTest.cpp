/*
 * Plays a client against a server of its own by presses, taps and waits, and checks where a player
 * is led. NewcomerTest begins with an empty folder and can start the game anew over it, so what a
 * later visit shows comes from that folder and the server. GuidesTest enters with a rich account:
 * a test first prepares a reason for a guide, then loads the hub, waits for the guide's layer and
 * lets the follower go along with it. Preferences named after the guides tell which ones are done,
 * and the tests read them as the proof.
 */
#include "game/Tutorial/Guides.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Items/ItemSelectionController.h"
#include "game/UI/Chests/ClaimChestSequence.h"
#include "game/UI/Journal/Achievements.h"
#include "game/UI/MainMenu/GameModes.h"
#include "tests/game/Start/Games.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"
#include "tools/pictures/Follower.h"
#include "tools/pictures/Pupil.h"

// From a new account to the hub, and where the guides lead from there.
namespace tindlewick::online {
namespace {

using pictures::Follower, scenes::Level;

// ---- a new account
struct NewcomerTest : testing::Test {
    // The table's settings with one switch turned off. The tests here count on the hub, not the
    // lessons, coming right after the choice of a commander.
    static server::GameServerSettings settings() {
        auto settings = Table::settings(1);
        settings.world.newcomersAreTaught = false;
        return settings;
    }
    server::RunningServer server{settings()};
    // Each test gets a random folder, so that no two share an account. It stays the same through
    // every start() of one test, which is what makes the next game a later visit by the same
    // player.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    ~NewcomerTest() override { std::filesystem::remove_all(folder); }

    // Declared after the server and the folder, so it is destroyed before either of them.
    std::optional<start::Game> game;
    // The first call opens the game for a new player, a further one stands for closing the window
    // and coming back. References into the old game, such as what profiles() gave, end here.
    void start() {
        // Without this the argument at(server) would be evaluated while the old game still lives,
        // as emplace destroys it only afterwards.
        game.reset();
        game.emplace(start::Game::at(server), folder);
    }
    // The application is entered only for the lookup. The reference may be used after that, but
    // not beyond the next start().
    profile::ProfileSubsystem& profiles() {
        Entered here(&game->application);
        return library().single<profile::ProfileSubsystem>();
    }
    // Time passes in frames of 0.02 seconds, so one second is about 50 steps. The yield lets other
    // threads get on between frames.
    void passTime(double seconds) {
        for (; seconds > 0; seconds -= 0.02) game->application.step(0.02), std::this_thread::yield();
    }
    // Needs a game at its very first visit and ends in the hub. One step back from Ruvor, who is
    // shown first, leads to Zevid, so a test can tell a real choice from the one that was preset.
    void chooseCommander() {
        game->press("Accept");
        game->waitFor("Welcome to Tindlewick");
        game->type("Username", "Mirabel");
        game->press("That's me");
        game->waitFor("Ruvor");
        game->pressNode("Previous");
        game->waitFor("Zevid");
        game->press("Choose");
        game->waitFor(Level::MainMenu);
    }
    bool isOffered() { return game->shows("Your first match"); }
    void playLessons() {
        Entered here(&game->application);
        // The pupil lets time pass through passTime, so this game's frames go on while it plays;
        // play() is called until it reports that nothing is left.
        pictures::Pupil player([&](double seconds) { passTime(seconds); });
        while (player.play()) {}
    }
    /// Past the result, back to the hub.
    void goHome() {
        Entered here(&game->application);
        // At most one button is pressed in a round, since the second is tried only if the first
        // wasn't there. The 0.3 seconds let the screen change before the level is looked at.
        game->stepUntil([&] {
            game->pressIfThere("Continue") || game->pressIfThere("On to the loot");
            passTime(0.3);
            return scenes::LevelController::Instance()->LoadedLevel() == Level::MainMenu;
        });
        game->waitFor(Level::MainMenu);
    }
};

TEST_F(NewcomerTest, TheRoadLeadsFromTheNameToACommanderToTheLessonsToTheHub) {
    start();
    chooseCommander();
    EXPECT_EQ(profiles().profile().userName, "Mirabel");
    EXPECT_EQ(profiles().profile().commanderType, wire::CommanderType::Zevid);
    game->press("Start");
    game->waitFor(Level::TrainingGrounds);

    start();    // the window was closed during the lessons
    game->waitFor(Level::MainMenu);
    game->waitFor("Your first match");
    game->press("Start");
    game->waitFor(Level::TrainingGrounds);
    // The first Skip only brings up the question, the second one answers it.
    game->press("Skip");
    game->waitFor("Skip the tutorial?");
    game->press("Skip");
    goHome();
    // An offer would need a moment to appear, so its absence means something only after some time
    // in the hub.
    passTime(3);
    EXPECT_FALSE(isOffered());
    game->press("Play");
    // Play leads to a search now. Before the lessons are done or skipped it brings up the offer
    // instead, as a test further down shows.
    game->stepUntil([&] {
        Entered here(&game->application);
        return library().single<match::MatchSubsystem>().isSearching();
    });
}

TEST_F(NewcomerTest, WhoClosesTheWindowDuringTheLessonsIsOfferedThemAgain) {
    start();
    chooseCommander();
    for (int step : steps(40)) {
        SCOPED_TRACE(fmt::format("at step {}", step));
        // In the first round this answers the offer that follows the choice of a commander, in
        // later ones the offer awaited at the end of the round before.
        game->press("Start");
        game->waitFor(Level::TrainingGrounds);
        {
            // This scope has to close before start(): both the entered application and the pupil
            // belong to the game that is about to be replaced.
            Entered here(&game->application);
            pictures::Pupil pupil([&](double seconds) { passTime(seconds); });
            pupil.reading = 0.2;
            // Plays all lessons before the chosen one. For step 3 play() runs twice, next()
            // follows, and then the window closes.
            for (int i = 1; i < step; ++i) pupil.play();
            pupil.next();
        }
        start();
        game->waitFor(Level::MainMenu);
        game->waitFor("Your first match");
    }
}

TEST_F(NewcomerTest, WhoClosesTheWindowBeforeChoosingGoesOnThere) {
    start();
    game->press("Accept");
    game->waitFor("Welcome to Tindlewick");
    game->press("Later");
    game->waitFor("Ruvor");
    game->waitForFlows();    // the server remembers his answer
    start();
    game->waitFor(Level::AfterSignup);
    // Gives the question for a name time to come up again, if it were to. He said "Later" to it,
    // and that counts as an answer.
    passTime(1);
    EXPECT_FALSE(game->shows("Welcome to Tindlewick"));
    game->press("Choose");
    game->waitFor(Level::MainMenu);
}

TEST_F(NewcomerTest, WhoSaysNoIsShownTheWayAtALaterVisitAndFindsItBehindPlay) {
    start();
    chooseCommander();
    game->press("Later");
    passTime(2);
    {
        Entered here(&game->application);
        EXPECT_FALSE(ui::UIInstancer::Instance()->Tutorial()->object().isActive()) << "not at the same visit";
    }
    // The first way is a single press, the second goes through a menu. Each round ends with
    // "Later", so the next one begins in the hub again.
    for (auto& way : std::vector<std::vector<const char*>>{{"Play"}, {"More", "Training"}}) {    // neither is open yet
        for (auto* button : way) game->press(button);
        game->waitFor("Your first match");
        game->press("Later");
        passTime(1);
    }

    // Only a new start counts as a later visit; the check above has shown that the guide keeps
    // quiet during the first one.
    start();
    game->waitFor(Level::MainMenu);
    // The screen belongs to the application, so its size has to be set anew after each start().
    game->application.get<Screen>().size = {2400, 1080};
    const Follower pupil{game->application, [&](double seconds) { passTime(seconds); }};
    game->stepUntil([&] { return pupil.layer(); });
    // At the later visit the guide takes the place of the popup; they don't come together.
    EXPECT_FALSE(isOffered());
    pupil.follow();
    game->waitFor(Level::TrainingGrounds);
    EXPECT_TRUE(profiles().prefs().GetBool("START_TUTORIAL_GUIDE_COMPLETED"));
}

TEST_F(NewcomerTest, AnEndThatTheServerDidNotHearIsToldAgain) {
    start();
    chooseCommander();
    game->press("Start");
    game->waitFor(Level::TrainingGrounds);
    // A second connection, which only steers the server and asks what it was called for. It has
    // nothing to do with the player's account.
    server::Player controls(server, "control-device-1");
    // Just one call is lost, so a repeated one gets through.
    controls.control("fault", R"({"function":"ClaimTutorialCompletion","kind":"drop-before","times":1})");
    {
        Entered here(&game->application);
        // Nobody waits for the answer here, because the call is the one that gets lost.
        profiles().ClaimTutorialCompletion(true, false).forget();
    }
    // The call must have gone out before the game is closed, or the restart would prove nothing
    // about a lost one.
    game->stepUntil([&] { return controls.control("calls").find("ClaimTutorialCompletion") != std::string::npos; });
    start();
    game->waitFor(Level::MainMenu);
    // The test itself doesn't claim a second time, so the flag can only come from what the new
    // game does on its own.
    game->stepUntil([&] { return profiles().profile().claimedTutorialCompletion; });
    EXPECT_FALSE(isOffered());
}

// What the lessons bring goes on a knight.
TEST_F(NewcomerTest, WhoHasTakenTheLessonsOpensAChestAndArmsAKnight) {
    start();
    chooseCommander();
    game->press("Start");
    game->waitFor(Level::TrainingGrounds);
    // Holds to the end of the test, which is fine because no start() follows. The direct calls of
    // library() below rely on it.
    Entered here(&game->application);
    playLessons();
    goHome();
    game->application.get<Screen>().size = {2400, 1080};
    const Follower pupil{game->application, [&](double seconds) { passTime(seconds); }};
    game->stepUntil([&] {
        game->pressIfThere("Claim");    // unless the result has shown it
        return pupil.layer();
    });
    pupil.follow();
    EXPECT_TRUE(profiles().prefs().GetBool("EQUIP_WEAPON_GUIDE_COMPLETED"));
    auto& items = library().single<items::ItemSubsystem>();
    // Looks for a knight in the ranked armory whose weapon is better than common. An empty slot or
    // an unknown item gives no item and doesn't count, and neither does a common weapon.
    EXPECT_TRUE(std::ranges::any_of(
        library().single<armory::ArmorySubsystem>().GetPawns(wire::ArmoryType::Ranked), [&](auto& pawn) {
            auto* weapon = pawn.equipment.find(items::Category::Weapon);
            auto item = weapon ? items.GetItemByNFTId(*weapon) : std::nullopt;
            return pawn.type == wire::PawnType::Knight && item && item->itemType.rarity > items::Rarity::Common;
        }));
    game->stepUntil([] { return library().single<match::MatchSubsystem>().isSearching(); });
}

// ---- the guides of the hub
struct GuidesTest : testing::Test {
    // The order of these three matters: the visitor needs the server, and the follower keeps to
    // the visitor's application and waits through her.
    server::RunningServer server{Table::settings(1)};
    Visitor ann{server, "rich"};
    Follower pupil{ann.game.application, [this](double seconds) { ann.wait(seconds); }};
    profile::ProfileSubsystem& profiles() { return ann.game.single<profile::ProfileSubsystem>(); }

    // Loads the hub anew even if she is there already. Whatever is to call a guide has to be
    // prepared before. It is done when loading has ended and the controller's own object is
    // inactive as well.
    void visitHub() {
        Entered here(&ann.game.application);
        scenes::LevelController::Instance()->Load(Level::MainMenu, true);
        ann.wait(1);
        ann.game.await([] {
            auto* levels = scenes::LevelController::Instance();
            return !levels->IsLoading() && !levels->object().isActive();
        });
    }
    void awaitGuide() {
        ann.game.await([&] { return pupil.layer(); });
    }
    bool isCompleted(const std::string& guide) { return profiles().prefs().GetBool(guide + "_GUIDE_COMPLETED"); }
    void outfitAgain() {
        // A piece of JSON that both calls below put between braces. For an id of 7 the first sends
        // {"user":"7","kind":"rich"}.
        const auto user = fmt::format(R"("user":"{}")", profiles().profile().userId);
        ann.game.control("outfit", fmt::format(R"({{{},"kind":"rich"}})", user));
        ann.game.control("disconnect", fmt::format("{{{}}}", user));
        ann.wait(3);
    }
    /// A hero who is ready for his next level.
    std::string feedHero(const std::string& besides = "") {
        // Returns the id of the first hero that fits. One whose level is full already is taken as
        // he is, another gets 60 runestones first. If none fits, the account is outfitted again
        // and the search starts over.
        auto& heroes = ann.game.single<heroes::HeroesSubsystem>();
        for (auto& hero : heroes.GetHeroes()) {
            if (hero->id == besides) continue;
            const auto breakthrough = hero->GetNextBreakthrough();
            // A hero at level 9 with his next breakthrough at 10 is passed over, since runestones
            // alone wouldn't take him further.
            if (breakthrough && breakthrough->first == hero->level + 1) continue;
            if (hero->CurrentLevelFull()) return hero->id;
            ann.game.run([&] { return heroes.ApplyRunestones(hero->id, 60); });
            return hero->id;
        }
        outfitAgain();    // others come in their place
        return feedHero(besides);
    }
    /// A chest from the last match, which is open already.
    void findChest() {
        auto& items = ann.game.single<items::ItemSubsystem>();
        // Asks anew at each call, because the stacks change with what the server sends while the
        // waits below go on.
        auto closed = [&] {
            std::vector<items::NFTItem> stacks;
            for (auto& type : items.GetItemTypesByNFTTypes(items::ItemSubsystem::ChestTypes()))
                std::ranges::move(items.GetNFTItemsByIdentifier(type.identifier, false, true),
                                  std::back_inserter(stacks));
            return stacks;
        };
        // A chest that is open already is used as it is. Otherwise one is opened from the first
        // closed stack, after a new outfit if there is no stack at all.
        if (!items.GetNextChest()) {
            if (closed().empty()) outfitAgain();
            ann.game.await([&] { return !closed().empty(); });
            ann.game.run([&] { return items.OpenChests(closed().at(0), 1); });
            ann.game.await([&] { return items.GetNextChest(); });
        }
        // Makes the chest count as loot of a match that was never played, and as seen, as if the
        // player had been through the result.
        ann.game.single<match::MatchSubsystem>().AddLootDrop({.pendingChests = {*items.GetNextChest()}});
        ann.game.application.get<items::SeenLoot>().isSeen = true;
    }
    // Compares rarity first, then level, then quality: at equal rarity, level 3 with quality 10
    // beats level 2 with quality 90. There must be at least one weapon for knights, as max has no
    // answer for an empty range.
    items::Item bestSword() {
        items::Filter knightly(false);
        knightly.UpdateCategories(items::Category::Weapon, true).UpdateTypes(wire::PawnType::Knight, true);
        return std::ranges::max(ann.game.single<items::ItemSubsystem>().GetItemsByFilter(knightly), {}, [](auto& it) {
            return std::tuple(it.itemType.rarity, it.itemType.identifier.level, it.nftItem.quality);
        });
    }
    void pressEscape() {
        const int escape = 41;
        // The key goes down and up with time in between, so the two don't fall into the same
        // frame.
        for (auto kind : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp}) {
            ann.game.application.get<InputEvents>().add({.kind = kind, .key = escape});
            ann.wait(0.1);
        }
    }
    /// From wherever a guide has ended.
    void goHome() {
        ann.wait(3);    // a screen may still be on its way
        Entered here(&ann.game.application);
        // Being in the hub isn't enough: the button must also be free to press, which it isn't
        // while something lies over it.
        auto isHome = [&] {
            return std::ranges::any_of(ann.all<Selectable>(), [&](auto* one) {
                return one->object().name() == "Modes" && ann.canPress(*one);
            });
        };
        // Each round sends one Escape and waits about 1.2 seconds in all. After 41 rounds without
        // success, some 49 seconds, it gives up with an exception instead of hanging.
        for (int tries = 0; !isHome(); ++tries) {
            if (tries > 40) throw std::runtime_error("no way leads back to the hub");
            // Every other time: a tap on what was found opens a hint, which takes the next way back.
            if (tries % 2 == 0 && ann.find<chests::ClaimChestSequenceController>())
                pupil.tap({1200, 540}), pupil.tap({1200, 540});
            pressEscape();
            ann.wait(1);
        }
        ann.press("Modes");
    }
};

TEST_F(GuidesTest, CoinsThatWaitAreClaimed) {
    ann.game.control("owe", fmt::format(R"({{"user":"{}"}})", profiles().profile().userId));
    ann.game.await([&] { return profiles().profile().claimableTokens > BigInteger(); });
    visitHub();
    // Two popups come before the guide. Each must be seen to close before the next is awaited, or
    // the second round could take the first popup for its own.
    for (int greeting = 0; greeting < 2; ++greeting) {
        ann.game.await([&] { return ann.openPopup(); });
        ann.wait(0.5);
        ann.press("Later");
        ann.game.await([&] { return !ann.openPopup(); });
    }
    awaitGuide();
    pupil.follow();
    ann.game.await([&] { return profiles().profile().claimableTokens == BigInteger(); });
    EXPECT_TRUE(isCompleted("CLAIM_GOLD"));
}

TEST_F(GuidesTest, WhoWouldRatherFightPressesPlay) {
    findChest();
    visitHub();
    awaitGuide();
    ann.wait(2);
    // Taps a place on the screen rather than pressing the button by name, so the guide's layer is
    // in the way just as it is for a player.
    pupil.tap(ann.find<mainmenu::PlayButton>()->find<Rect>()->onScreen().middle());
    ann.game.await([&] { return !pupil.layer(); });
    EXPECT_TRUE(ann.game.matches->isSearching());
}

TEST_F(GuidesTest, AHeroIsLeadToHisNextLevel) {
    const auto id = feedHero();
    auto& heroes = ann.game.single<heroes::HeroesSubsystem>();
    // Kept as a number, because the hero himself changes while the guide is followed.
    const int level = heroes.GetHeroById(id)->level;
    visitHub();
    awaitGuide();
    auto toast = [&] { return ann.find<journal::AchievementNotification>(); };
    // Watches during the whole guide, not only at its end. The toast is forbidden just while the
    // layer is there; right after that it is awaited.
    pupil.follow([&] {
        if (pupil.layer()) EXPECT_FALSE(toast()) << "it would lie over what one must press";
    });
    ann.game.await(toast);
    EXPECT_EQ(heroes.GetHeroById(id)->level, level + 1);
    EXPECT_TRUE(isCompleted("LEVEL_UP_HERO"));
    EXPECT_EQ(ui::UIInstancer::Instance()->GetCurrentMainMenuFunction(), ui::MainMenuFunction::None);
}

TEST_F(GuidesTest, TheOthersMayRiseBeforeHeLeaves) {
    auto& heroes = ann.game.single<heroes::HeroesSubsystem>();
    std::map<std::string, int> levels;
    for (int i = 0; i < 2; ++i) {
        // The second call passes the first hero's id, the only key in the map by then, so that two
        // different heroes are fed.
        const auto id = feedHero(i ? levels.begin()->first : "");
        levels[id] = heroes.GetHeroById(id)->level;
    }
    visitHub();
    awaitGuide();
    bool hasTrained = false;
    pupil.follow([] {},
                 [&] {
                     // The exchange comes last on purpose. While the blocker is active it isn't
                     // reached, so the flag is set at the first moment when taps are free, and the
                     // rest runs once.
                     if (pupil.layer()->ClickBlocker().object().isActive() || std::exchange(hasTrained, true)) return;
                     ann.wait(1);
                     for (auto* button : ann.all<Selectable>())
                         if (button->object().name() == "All")
                             EXPECT_FALSE(ann.find<tutorial::TutorialPopover>()->find<Rect>()->isUnder(
                                 button->find<Rect>()->onScreen().middle()))
                                 << "it speaks of this button";
                     ann.press("All");
                     ann.press("Continue");
                     ann.wait(1);
                 });
    EXPECT_TRUE(hasTrained);
    // Both have risen by exactly one level, though the guide was about a single hero: "All" took
    // the other one along.
    for (auto& [id, level] : levels) EXPECT_EQ(heroes.GetHeroById(id)->level, level + 1);
    EXPECT_EQ(ui::UIInstancer::Instance()->GetCurrentMainMenuFunction(), ui::MainMenuFunction::None);
}

TEST_F(GuidesTest, WhoHasArmedTheKnightCanPutOnTheRestAtOnce) {
    findChest();
    // The best weapon has to lie free, or the guide would find nothing better to put on the
    // knight.
    ann.game.run([&] { return ann.game.single<armory::ArmorySubsystem>().TakeOff(bestSword().nftItem.id); });
    visitHub();
    awaitGuide();
    bool hasChosen = false;
    pupil.follow([] {},
                 [&] {
                     using Tag = tutorial::EquipWeaponGuideTarget;
                     auto& tags = ann.game.single<tutorial::EquipWeaponGuideTargetStore>();
                     auto* slot = tags.Get<Tag>(
                         [](auto& tag) { return tag.Value() == tutorial::EquipWeaponTarget::RankedArmoryWeaponItem; });
                     // The slot may not be there yet, so it is tested first. As in the test above,
                     // the flag changes only when the other conditions hold.
                     if (!slot || pupil.layer()->ClickBlocker().object().isActive() || std::exchange(hasChosen, true))
                         return;
                     pupil.tap(slot->Target()->onScreen().middle());
                     ann.wait(1);
                     EXPECT_TRUE(ann.find<items::ItemSelectionController>()->IsOpen());
                     EXPECT_FALSE(pupil.layer()->Guide().IsVisible) << "the way back is covered";
                     // Closing the selection uncovers the way back, and the guide must go on from
                     // there to its end.
                     ann.press("Close");
                     ann.wait(1);
                 });
    EXPECT_TRUE(hasChosen);
    EXPECT_TRUE(isCompleted("EQUIP_WEAPON"));
}

TEST_F(GuidesTest, WhoseKnightIsArmedAlreadyGoesStraightToTheNextMatch) {
    findChest();
    {
        Entered here(&ann.game.application);
        auto& armory = ann.game.single<armory::ArmorySubsystem>();
        // A copy, which is changed here and then handed to Change(). The ranked armory must hold a
        // knight, as the result of the search is used at once.
        auto pawn = *std::ranges::find(armory.GetPawns(wire::ArmoryType::Ranked), wire::PawnType::Knight,
                                       &wire::ArmoryPawn::type);
        pawn.equipment.set(items::Category::Weapon, bestSword().nftItem.id);
        armory.SetMode(wire::ArmoryType::Ranked);
        ann.game.run([&] { return armory.Change(pawn, false); });
    }
    visitHub();
    awaitGuide();
    bool wasInArmory = false, hasChosenMode = false;
    // Collected over every call, since a screen that was only passed through would be gone by the
    // end.
    pupil.follow([&] {
        wasInArmory |= ui::UIInstancer::Instance()->GetCurrentMainMenuFunction() == ui::MainMenuFunction::Armory;
        hasChosenMode |= !ann.all<mainmenu::GameModeSelectionController>().empty();
    });
    EXPECT_FALSE(wasInArmory);
    EXPECT_FALSE(hasChosenMode) << "the great button begins it";
    EXPECT_TRUE(isCompleted("EQUIP_WEAPON"));
}

TEST_F(GuidesTest, AScreenThatDoesNotOpenEndsTheGuide) {
    auto& instancer = *ui::UIInstancer::Instance();
    auto expectItFor = [&](const char* guide) {
        SCOPED_TRACE(guide);
        visitHub();
        awaitGuide();
        bool isFirst = true;
        pupil.follow([] {},
                     [&] {    // another one is on its way already
                         // At the first call only, the inventory is sent for, so the screen that
                         // the guide waits for doesn't come.
                         if (std::exchange(isFirst, false))
                             instancer.SpawnMainMenuFunction(ui::MainMenuFunction::Inventory).forget();
                     });
        // A guide that was cut short counts as completed too, and the inventory stays open instead
        // of being closed by it.
        EXPECT_TRUE(isCompleted(guide));
        EXPECT_EQ(instancer.GetCurrentMainMenuFunction(), ui::MainMenuFunction::Inventory);
        ann.press("Back");
        ann.wait(1);
        ann.press("Modes");
    };
    feedHero();
    expectItFor("LEVEL_UP_HERO");
    findChest();
    expectItFor("EQUIP_WEAPON");
}

// ---- bad days: the guide goes on or ends, and its layer never stays
TEST_F(GuidesTest, WhateverHappensTheHubIsThePlayersAgain) {
    // Each mishap happens once per round, in the middle of a guide, and the same checks follow
    // whichever it was.
    const struct {
        const char* name;
        std::function<void()> happen;
    } mishaps[] = {
        {"left by its button",
         [&] {
             auto isWayOut = [](auto* one) { return one->object().name() == "Leave"; };
             if (std::ranges::any_of(ann.all<Selectable>(), isWayOut)) ann.press("Leave");    // it may be at its end
         }},
        {"left by Escape", [&] { pressEscape(); }},
        {"taps elsewhere",
         [&] {
             for (auto place : {vec2(20, 500), vec2(1200, 700), vec2(2380, 900)}) pupil.tap(place);
         }},
        {"another language",
         [&] {
             auto& settings = localization::LocalizationSettings::Instance();
             settings.setSelectedLocale(*settings.locales()[1]);
         }},
        {"another window", [&] { ann.game.application.get<Screen>().size = {1440, 1080}; }},
        {"a lost line",
         [&] { ann.game.control("disconnect", fmt::format(R"({{"user":"{}"}})", profiles().profile().userId)); }},
    };
    // Every guide is paired with every mishap at every step: for LEVEL_UP_HERO that makes 6 times
    // 7, or 42 rounds. The reason for the guide is used up by following it, so it is prepared anew
    // each time.
    const struct {
        std::string name;
        std::vector<int> steps;
        std::function<void()> prepare;
    } guides[] = {
        {"LEVEL_UP_HERO", {0, 1, 2, 3, 4, 5, 6}, [&] { feedHero(); }},
        {"EQUIP_WEAPON", steps(28), [&] { findChest(); }},
    };
    // One guide ends with a search, which is to find nobody here.
    ann.game.control("fault", R"({"function":"MatchmakerAdd","kind":"fail","times":-1})");
    for (auto& guide : guides)
        for (auto& mishap : mishaps)
            for (int step : guide.steps) {
                SCOPED_TRACE(fmt::format("{}: {} at step {}", guide.name, mishap.name, step));
                guide.prepare();
                // The round before has left this set. The guide is to come again, so it must be
                // cleared before the hub is loaded.
                ann.game.run([&] { return profiles().prefs().SetBool(guide.name + "_GUIDE_COMPLETED", false); });
                visitHub();
                awaitGuide();
                int at = 0;
                pupil.follow([&] {
                    // Counts the follower's calls from zero: step 0 strikes at the first call,
                    // step 3 at the fourth.
                    if (at++ == step) mishap.happen();
                });
                EXPECT_TRUE(isCompleted(guide.name));
                // Also a check: it throws if something still lies over the hub. Besides, it clears
                // the screens away for the next round.
                goHome();
            }
}

}
}
