/*
 * Runs the player's stores against a real server on this machine and checks that what they hold is
 * what the server would tell. The fixture prepares the stores, signs in and loads them; run()
 * starts a request and steps the application until it has finished. A second connection, controls,
 * asks the server directly and makes chosen functions fail. Tests watch the order of events in
 * happened and compare both sides with difference(). The last one mixes random operations with
 * random faults and waits for the two sides to meet again.
 */
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Core/Player/PlayerMessages.h"
#include "tests/server/Players.h"

#include <gmock/gmock.h>

namespace tindlewick::heroes {
namespace {

using armory::ArmorySubsystem, assets::AssetsSubsystem, profile::ProfileSubsystem;
using testing::ElementsAre;
using wire::ArmoryPawn, wire::ArmoryType;

/// The stores of profile, items, armies, heroes and assets of somebody who has no screens.
struct RosterTest : testing::Test {
    // The server comes first, because the members after it connect to it or ask for its port while
    // they are made, and it has to outlive them.
    server::RunningServer server;
    server::Player controls{server, "control-device-1"};
    Application application;
    Entered here{&application};
    std::string user;
    std::vector<std::string> happened;

    // Error messages go into the same list as the events, as "banner", so a test sees where among
    // them one was shown.
    struct Messages : player::PlayerMessages {
        explicit Messages(std::vector<std::string>& happened) : happened(happened) {}
        std::vector<std::string>& happened;
        void ShowErrorMessage(std::exception_ptr) override { happened.push_back("banner"); }
    };

    template <class T> static T& the() { return library().single<T>(); }
    // The comma makes prepare() run before the first store is fetched. It uses the server, the
    // application and happened, so those must stay declared above this line, and the other stores
    // below it.
    HeroesSubsystem& heroes = (prepare(), the<HeroesSubsystem>());
    ArmorySubsystem& armory = the<ArmorySubsystem>();
    AssetsSubsystem& stocks = the<AssetsSubsystem>();
    ProfileSubsystem& profiles = the<ProfileSubsystem>();
    communication::NakamaCommunicator& nakama = the<communication::CommunicationSubsystem>().nakama();

    void prepare() {
        application.log().setSink([](const LogLine&) {});
        application.set<player::PlayerMessages>(std::make_shared<Messages>(happened));
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        the<config::ProjectConfig>().UseServer(fmt::format("http://127.0.0.1:{}", server->port()));
    }
    template <class F> void stepUntil(F isDone) {
        const auto begin = std::chrono::steady_clock::now();
        double played = 0;
        while (!isDone()) {
            application.step(0.01);
            played += 0.01;
            // Played time may run at most twenty times as fast as real time: a step of 0.01 takes
            // at least half a millisecond. Without the brake, timeouts counted in played time
            // could pass before the server has answered.
            while (std::chrono::steady_clock::now() - begin < std::chrono::duration<double>(played / 20))
                std::this_thread::sleep_for(std::chrono::microseconds(50));    // the server needs time to answer
            // At that pace 400 played seconds are at least 20 real ones. The message names the
            // flows that still wait, which shows what got stuck.
            if (played > 400)
                throw std::runtime_error("nothing came: "
                                         + fmt::format("{}", fmt::join(application.waitingFlows(), "\n")));
        }
    }
    // Finishes the task and hands out its result. A task that failed throws here, which one test
    // relies on with EXPECT_THROW.
    template <class F> auto run(F begin) {
        auto task = begin();
        stepUntil([&] { return task.IsFinished(); });
        return server::resultOf(task);
    }

    RosterTest() {
        for (ScriptableObjectSubsystem* subsystem : std::initializer_list<ScriptableObjectSubsystem*>{
                 &the<events::EventHub>(), &the<config::ConfigSubsystem>(),
                 &the<communication::CommunicationSubsystem>(), &profiles, &the<items::ItemSubsystem>(), &armory,
                 &heroes, &stocks, &the<notifications::NotificationSubsystem>()})
            subsystem->Setup();
        run([&] { return the<communication::CommunicationSubsystem>().Initialize(); });
        signIn("device-of-ann");
        // The server has to outfit the player before load(), otherwise the stores would read the
        // account as it was without these things.
        control("outfit", R"("kind":"rich")");
        load();
    }

    void signIn(const std::string& device) {
        // The account belongs to the device: it is made at the first login, and signing in again
        // from the same device leads to the same user. The stores aren't read here, so a test can
        // look at them between signIn() and load().
        user = run([&] { return nakama.account().LoginDevice(device, {}, {.createAccount = true}); })->userId;
        the<events::EventHub>().FireUserLoggedIn();
    }
    void load() {
        run([&] { return profiles.Refresh(); });
        run([&] { return the<items::ItemSubsystem>().LoadData(); });
        run([&] { return armory.Refresh(); });
        run([&] { return heroes.Refresh(); });
        run([&] { return stocks.Refresh(); });
    }
    void control(const std::string& name, const std::string& body) {
        // Adds the user to the body, which is why callers pass it without the outer braces:
        // "kind":"rich" becomes an object with user and kind. Faults set this way are meant for
        // the current user.
        controls.control(name, fmt::format(R"({{"user":"{}",{}}})", user, body));
    }
    template <class T> T ask(const std::string& function, const std::string& payload = "{}") {
        // Asks in the user's name but past his stores, so the answer is the server's own view. The
        // payload travels as a string inside the request, hence toJson turns text that is already
        // JSON into a quoted string.
        auto reply = fromJson<wire::RpcResponse>(controls.control(
            "call", fmt::format(R"({{"user":"{}","name":"{}","payload":{}}})", user, function, toJson(payload))));
        return fromJson<T>(reply.data);
    }

    /// Where the stores say something else than the server; "" when they agree.
    std::string difference() {
        std::string different;
        auto compare = [&](const char* what, const std::string& held, const std::string& served) {
            if (held == served) return;
            // Finds the first character that differs and shows 80 before it and 80 from there on.
            // A difference at 200 is shown from 120; one at 30 is shown from the start. If one
            // text is the beginning of the other, the place is the end of the shorter, which
            // substr still accepts.
            auto first = std::size_t(std::ranges::mismatch(held, served).in1 - held.begin());
            auto from = std::min(first, std::size_t(80)), length = std::size_t(160);
            different += fmt::format("{}\n  held   …{}\n  served …{}\n", what, held.substr(first - from, length),
                                     served.substr(first - from, length));
        };
        for (auto type : {ArmoryType::Ranked, ArmoryType::BattleTowerAttack}) {
            auto served = ask<wire::ReadAllPawnsResponse>("ReadAllPawns", toJson(wire::ArmoryRequest{type}));
            // The held messages are expected in order of their type, so the served ones are put in
            // that order; those of equal type stay as the server sent them. The pawns aren't
            // sorted, because their order is part of what has to agree.
            std::ranges::stable_sort(served.errors, {}, &wire::ArmoryMessage::messageType);
            compare("army", toJson(armory.GetPawns(type)), toJson(served.pawns));
            compare("messages", toJson(armory.GetMessages(type)), toJson(served.errors));
        }
        // The order of the heroes isn't compared, so both sides are sorted by id. The list is
        // taken by value, which leaves the caller's alone.
        auto sorted = [](std::vector<Hero> heroes) {
            std::ranges::sort(heroes, {}, &Hero::id);
            return toJson(heroes);
        };
        std::vector<Hero> held;
        for (auto& hero : heroes.GetHeroes()) held.push_back(*hero);
        compare("heroes", sorted(held),
                sorted(ask<wire::ReadAllHeroResponse>("ReadMercenarys", R"({"amount":1000})").heroes));
        std::vector<assets::NakamaAsset> owned;
        for (auto& asset : stocks.GetAssets()) owned.push_back(asset->data);
        compare("assets", toJson(owned), toJson(ask<wire::AssetsReadAllResponse>("AssetsReadAll").assets));
        auto& profile = profiles.profile();
        auto served = ask<wire::GetProfileResponse>("GetProfile");
        // Serves for the held profile and for the server's answer, which name these fields alike.
        // The user values are passed separately because the profile holds them behind a pointer.
        auto told = [](auto& it, auto& values) {
            return fmt::format("{} {} {} {} {}", it.premiumBalance, it.runestoneBalance, it.tokenBalance.text(),
                               int(it.commanderType), toJson(values));
        };
        compare("profile", told(profile, *profile.userValues), told(served, served.userValues));
        return different;
    }
};

TEST_F(RosterTest, HeroesAreHiredNamedTrainedAndDismissed) {
    // Writes a name into happened for each call of the event, so ElementsAre can check both which
    // events came and in what order.
    auto hear = [&](auto& event, const char* name) {
        event.add(&heroes, [this, name](auto&) { happened.push_back(name); });
    };
    hear(heroes.OnMercenaryAdded, "hired");
    hear(heroes.OnHeroRenamed, "renamed");
    hear(heroes.OnRunestonesApplied, "runestones");
    hear(heroes.OnHeroLevelUp, "level");
    hear(heroes.OnHeroUpdate, "reset");
    hear(heroes.OnDismissMercenary, "dismissed");
    hear(armory.OnPawnChanged, "pawn");
    hear(armory.OnPawnResigned, "resigned");

    auto hero = run([&] { return heroes.CreateMercenary(HeroType::MercenaryMage); });
    ASSERT_TRUE(hero && hero->definition);
    EXPECT_EQ(heroes.GetHeroById(hero->id), hero);
    EXPECT_FALSE(hero->name.empty());
    // He joins both armies. That is why a level later changes two pawns, and his dismissal resigns
    // two.
    for (auto type : {ArmoryType::Ranked, ArmoryType::BattleTowerAttack}) {
        armory.SetMode(type);
        EXPECT_TRUE(run([&] { return armory.RecruitHero(*hero, false); }));
    }
    EXPECT_TRUE(heroes.HeroIsUsed(hero->id));
    run([&] { return heroes.Rename(hero->id, "Wilma"); });
    EXPECT_EQ(heroes.GetHeroName(*hero), "Wilma");
    EXPECT_TRUE(hero->definition);
    // Exactly as many as the level needs, so it is full afterwards and LevelUpHero can go ahead.
    run([&] { return heroes.ApplyRunestones(hero->id, hero->GetLevelExperienceRequirement()); });
    const int level = hero->level;
    ASSERT_TRUE(hero->CurrentLevelFull());
    happened.clear();
    run([&] { return heroes.LevelUpHero(hero->id); });
    // The same Hero object is updated in place; the pointer taken when he was hired shows the new
    // level.
    EXPECT_EQ(hero->level, level + 1);
    EXPECT_THAT(happened, ElementsAre("pawn", "pawn", "level"));

    happened.clear();
    // With true the reset is just tried: the answer shows the hero at level 1, while the held one
    // stays as he is and no event comes. With false it is done, and the result is empty.
    auto wouldBe = run([&] { return heroes.ResetHero(hero->id, true); });
    EXPECT_EQ(wouldBe->hero.level, 1);
    EXPECT_EQ(hero->level, level + 1);
    EXPECT_FALSE(run([&] { return heroes.ResetHero(hero->id, false); }));
    EXPECT_EQ(hero->level, 1);
    run([&] { return heroes.DismissMercenary(hero->id); });
    EXPECT_FALSE(heroes.GetHeroById(hero->id));
    EXPECT_THAT(happened, ElementsAre("reset", "resigned", "resigned", "dismissed"));
    // He is gone already. The second attempt doesn't throw out of run() but shows an error
    // message.
    run([&] { return heroes.DismissMercenary(hero->id); });
    EXPECT_EQ(happened.back(), "banner");
    stepUntil([&] { return difference().empty(); });
}

TEST_F(RosterTest, AnArmyThatCantBeReadDoesntSeemEmptyWithoutAWord) {
    // The constructor has loaded the army before this, so it is the next read that gets an answer
    // nobody can make sense of. The player must be told, exactly once.
    controls.control("fault", R"({"function":"ReadAllPawns","kind":"nonsense"})");
    happened.clear();
    run([&] { return armory.LoadData(ArmoryType::Ranked); });
    EXPECT_THAT(happened, ElementsAre("banner"));
}

TEST_F(RosterTest, AnArmyIsChangedPawnByPawnAndTheServerJudgesIt) {
    auto hear = [&](auto& event, const char* name) {
        // Takes any number of arguments, as these events don't all pass the same.
        event.add(&armory, [this, name](auto&...) { happened.push_back(name); });
    };
    hear(armory.OnPawnRecruited, "recruited");
    hear(armory.OnPawnResigned, "resigned");
    hear(armory.OnPawnChanged, "changed");
    hear(armory.OnPawnMoved, "moved");
    hear(armory.OnPawnsSaved, "saved");
    hear(armory.OnValidate, "judged");

    // An item is worn by one pawn, and taken off by its id.
    auto worn = armory.GetEquippedItems();
    ASSERT_FALSE(worn.empty());
    EXPECT_TRUE(armory.ItemIsEquipped(worn[0]));
    const int power = armory.GetCurrentArmoryAp(true);
    run([&] { return armory.UnequipItem(worn[0]); });
    EXPECT_FALSE(armory.ItemIsEquipped(worn[0]));
    EXPECT_LT(armory.GetCurrentArmoryAp(true), power);
    // One pawn is changed and the army is judged anew. The judgement comes before the word of the
    // change, and the same order is expected of a resignation further down.
    EXPECT_THAT(happened, ElementsAre("judged", "changed"));

    // The screen goes on to the other army before the answer comes.
    auto pawn = armory.pawns()[0];
    pawn.isCore = !pawn.isCore;
    happened.clear();
    // The request is for the ranked army, but its answer arrives while the other one is shown. It
    // must be written to the army it was sent for: the tower army stays as it was, and the change
    // is there after switching back.
    auto moving = armory.Change(pawn, true);
    armory.SetMode(ArmoryType::BattleTowerAttack);
    const auto tower = toJson(armory.pawns());
    stepUntil([&] { return moving.IsFinished(); });
    EXPECT_EQ(toJson(armory.pawns()), tower);
    armory.SetMode(ArmoryType::Ranked);
    EXPECT_EQ(armory.pawns()[0].isCore, pawn.isCore);
    EXPECT_EQ(armory.movedPawn()->id, pawn.id);
    EXPECT_THAT(happened, ElementsAre("judged", "changed", "moved"));

    happened.clear();
    auto army = armory.SortPawns(armory.pawns(), player::SortKey::AP, player::SortDirection::Descending);
    EXPECT_GE(armory.GetAncientPower(army[0]), armory.GetAncientPower(army.back()));
    run([&] { return armory.SavePawns(army); });
    EXPECT_EQ(toJson(armory.pawns()), toJson(army));
    // Saving the whole army is told the other way round than a single change: saved first, then
    // judged.
    EXPECT_THAT(happened, ElementsAre("saved", "judged"));

    happened.clear();
    // Copied, because the pawn leaves the list when it resigns and its hero is still needed to
    // recruit it again.
    const auto one = *armory.First([](auto& pawn) { return pawn.isCore; }, ArmoryType::Ranked);
    run([&] { return armory.Resign(one); });
    // Without a core pawn the ranked army breaks a rule. The other army has its own messages and
    // must stay free of them.
    EXPECT_TRUE(armory.HasErrors(ArmoryType::Ranked));
    EXPECT_FALSE(armory.HasErrors(ArmoryType::BattleTowerAttack));
    // A commander is no hero to recruit. The answer is empty, and the list of events below shows
    // nothing of the attempt.
    EXPECT_FALSE(run([&] { return armory.RecruitHero({.type = wire::PawnType::Commander}, true); }));
    // With true the pawn is also given equipment, and the pattern wants all five places filled, in
    // this order.
    auto again = run([&] { return armory.RecruitHero(*heroes.GetHeroById(one.heroId), true); });
    EXPECT_THAT(toJson(again->equipment), testing::MatchesRegex(".*Head.*Chest.*Legs.*Feet.*Weapon.*"));
    EXPECT_THAT(happened, ElementsAre("judged", "resigned", "recruited", "judged"));
    stepUntil([&] { return difference().empty(); });
}

TEST_F(RosterTest, WhatWasFoundIsPutOnByWhoeverGainsByIt) {
    const auto worn = armory.GetEquippedItems();
    const auto& id = worn.at(0);
    for (auto& one : worn) run([&] { return armory.UnequipItem(one); });    // the rank's limit is far then
    // Held as a copy, since the store's items may be replaced while the requests below are played.
    const auto found = *the<items::ItemSubsystem>().GetItemByNFTId(id);
    const auto fittings = armory.FittingsOf({found});
    ASSERT_EQ(fittings.size(), 1u);
    EXPECT_EQ(fittings[0].pawn.type, found.itemType.pawnType);
    ASSERT_FALSE(fittings[0].Gains().empty());
    for (auto& gain : fittings[0].Gains()) EXPECT_GT(gain.after.fine, gain.before.fine);
    // The market says the same of a thing that isn't his yet.
    const auto comparison = armory.Compare(found.itemType, *the<items::ItemSubsystem>().GetAttributeStack(found));
    ASSERT_TRUE(comparison && comparison->isAllowed);
    EXPECT_EQ(comparison->pawn.id, fittings[0].pawn.id);
    EXPECT_GT(comparison->gain, 0);

    const int power = armory.GetCurrentArmoryAp(false);
    // Makes the next saving of a pawn fail. PutOn then says false and nothing is worn; the same
    // call succeeds right after, so a failure leaves nothing behind that stands in its way.
    control("fault", R"("function":"SavePawn","kind":"fail")");
    EXPECT_FALSE(run([&] { return armory.PutOn(fittings); }));
    EXPECT_FALSE(armory.ItemIsEquipped(id));
    EXPECT_TRUE(run([&] { return armory.PutOn(fittings); }));
    EXPECT_TRUE(armory.ItemIsEquipped(id));
    EXPECT_GT(armory.GetCurrentArmoryAp(false), power);
    EXPECT_TRUE(armory.FittingsOf({found}).empty()) << "somebody wears it";

    run([&] { return armory.UnequipItem(id); });
    // The server knows no item with the id "promised". Putting it on has to lead to the real one,
    // and it is the real id that is worn afterwards.
    auto promised = found;    // as a reward is told, twice
    promised.nftItem.id = "promised";
    const auto twice = armory.FittingsOf({promised, promised});
    EXPECT_TRUE(run([&] { return armory.PutOn(twice); }));
    EXPECT_TRUE(armory.ItemIsEquipped(id));

    run([&] { return armory.UnequipItem(id); });
    // The same item told twice, and the promise together with the item itself in either order.
    // Each time there is one thing to wear, so one fitting must come out.
    for (auto& told : {std::vector{found, found}, {promised, found}, {found, promised}}) {
        auto things = armory.FittingsOf(told);
        EXPECT_EQ(things.size(), 1u) << "one thing told twice fits one hero";
    }
    // Two presses that chose different heroes: the second finds it worn.
    auto other = fittings;
    const auto* twin =
        armory.First([&](auto& pawn) { return pawn.type == fittings[0].pawn.type && pawn.id != fittings[0].pawn.id; },
                     ArmoryType::Ranked);
    ASSERT_TRUE(twin);
    other[0].pawn = *twin;
    // Not awaited, so the second call begins while the first is still on its way. It succeeds too,
    // and the stores agree with the server without further waiting.
    armory.PutOn(fittings).forget();
    EXPECT_TRUE(run([&] { return armory.PutOn(other); }));
    EXPECT_EQ(difference(), "");
}

TEST_F(RosterTest, TheBestNeverTakesPowerFromTheArmy) {
    auto& things = the<items::ItemSubsystem>();
    for (int i = 0; i < 5; ++i) {
        const int power = armory.GetCurrentArmoryAp(false);
        // The fittings are asked for anew in each round, because what was put on before changes
        // what is still better. When nothing is left to gain, the loop ends early. Equal power is
        // allowed, a loss isn't, neither for one pawn nor for the army.
        const auto better = armory.Improving(things.GetEquipment());
        for (auto& fitting : better) EXPECT_GE(fitting.after.values.ancientPower, fitting.before.values.ancientPower);
        if (better.empty()) break;
        ASSERT_TRUE(run([&] { return armory.PutOn(better); }));
        EXPECT_GE(armory.GetCurrentArmoryAp(false), power);
    }
}

TEST_F(RosterTest, ValuesOfThePlayerOutliveARefreshAndALostAnswer) {
    auto& prefs = profiles.prefs();
    run([&] { return prefs.SetString("pendingPayment", "ticket"); });
    // The refresh is on its way when the next value is set, so its answer shows the profile from
    // before. It must not wipe out the newer value.
    auto refreshing = profiles.RefreshProfile();
    prefs.SetBool("TUTORIAL_OPENED", true).forget();    // the reply on its way doesn't know it
    stepUntil([&] { return refreshing.IsFinished(); });
    EXPECT_TRUE(prefs.GetBool("TUTORIAL_OPENED"));
    run([&] { return prefs.SetInt("n", 1); });
    EXPECT_EQ(prefs.GetString("pendingPayment"), "ticket");

    control("fault", R"("function":"SetUserValues","kind":"drop-before")");
    // The request is lost and the caller hears of it through the exception, but the value isn't
    // given up: after KeepUp() the store holds 2, and difference() then checks that the server has
    // it too.
    EXPECT_THROW(run([&] { return prefs.SetInt("n", 2); }), wire::RpcException);
    profiles.KeepUp().forget();    // a newer one may take over
    stepUntil([&] { return prefs.GetInt("n") == 2; });
    stepUntil([&] { return difference().empty(); });

    // The next player on this device: nothing is his before his own profile has come, and nothing is erased.
    const auto ann = user;
    signIn("device-of-ben");
    EXPECT_FALSE(prefs.HasKey("pendingPayment"));
    EXPECT_TRUE(heroes.GetHeroes().empty() && armory.pawns().empty() && stocks.GetAssets().empty());
    // Set before his profile has been read, and awaited after load(). It must neither be lost when
    // the profile arrives nor replace the values that the server already has.
    auto setting = prefs.SetBool("EMOTES_SILENCED", true);
    load();
    stepUntil([&] { return setting.IsFinished(); });
    EXPECT_EQ(difference(), "");
    signIn("device-of-ann");
    EXPECT_EQ(user, ann);
    // The same again for somebody who has stored values: the early one is added, the old payment
    // entry is still there, and nothing of the other player's settings has come over.
    auto early = prefs.SetInt("early", 3);
    load();
    stepUntil([&] { return early.IsFinished(); });
    EXPECT_EQ(prefs.GetString("pendingPayment"), "ticket");
    EXPECT_FALSE(prefs.HasKey("EMOTES_SILENCED"));
    EXPECT_EQ(difference(), "");
}

// Another seed: --gtest_filter=RosterTest.* --gtest_shuffle --gtest_random_seed=N; --gtest_repeat goes on from there.
TEST_F(RosterTest, WhateverHappensTheStoresEndWhereTheServerIs) {
    // random_seed() is 0 unless the tests are shuffled, so a plain run draws from seed 1 each time
    // and can be repeated.
    Random random(std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1);
    nakama.OnReconnect.add(&heroes, [&] {    // as the hub does
        for (communication::PlayerStore* store :
             std::initializer_list<communication::PlayerStore*>{&profiles, &armory, &heroes, &stocks})
            store->KeepUp().forget();
    });
    // The upper end of range is excluded, so the size is the right bound, but the list must not be
    // empty. The helpers below therefore give a blank hero or pawn when there is none, which also
    // tries requests for somebody who doesn't exist.
    auto any = [&](auto& list) { return list[std::size_t(random.range(0, int(list.size())))]; };
    auto hero = [&] { return heroes.GetHeroes().empty() ? std::make_shared<Hero>() : any(heroes.GetHeroes()); };
    auto pawn = [&] { return armory.pawns().empty() ? ArmoryPawn{} : any(armory.pawns()); };
    auto& prefs = profiles.prefs();
    // Each operation stands beside the name of the server function it calls, so that a fault can
    // be aimed at it. Two entries may share a name where they lead to the same function. A new
    // operation needs the right name here, or its faults miss it.
    const std::pair<const char*, std::function<IPromise()>> operations[] = {
        {"RecruitMercenary", [&] { return IPromise(heroes.CreateMercenary(HeroType(random.range(1, 5)))); }},
        {"RenameHero",
         [&] { return IPromise(heroes.Rename(hero()->id, fmt::format("Aldo {}", random.range(0, 99)))); }},
        {"ApplyRunestones", [&] { return IPromise(heroes.ApplyRunestones(hero()->id, random.range(1, 20))); }},
        {"LevelUpHero", [&] { return IPromise(heroes.LevelUpHero(hero()->id)); }},
        {"LevelUpHero", [&] { return IPromise(heroes.BreakthroughHero(hero()->id)); }},
        {"ResetHero", [&] { return IPromise(heroes.ResetHero(hero()->id, random.range(0, 2))); }},
        {"DismissMercenary", [&] { return IPromise(heroes.DismissMercenary(hero()->id)); }},
        {"SavePawn", [&] { return IPromise(armory.RecruitHero(*hero(), random.range(0, 2))); }},
        {"SavePawn",
         [&] {
             auto changed = pawn();
             changed.isCore = !changed.isCore;
             return IPromise(armory.Change(changed, true));
         }},
        {"SavePawns",
         [&] {
             auto army = armory.pawns();
             std::ranges::reverse(army);
             return IPromise(armory.SavePawns(army));
         }},
        {"DeletePawn", [&] { return IPromise(armory.Resign(pawn())); }},
        {"SavePawn",
         [&] {
             auto worn = armory.GetEquippedItems();
             return IPromise(armory.UnequipItem(worn.empty() ? "" : any(worn)));
         }},
        {"ReadAllPawns", [&] { return IPromise(armory.LoadData(armory.GetMode())); }},
        {"AssetsClaimEnergy", [&] { return IPromise(stocks.AssetsClaimEnergy(assets::EnergyType::Stamina, "free")); }},
        {"AssetsBuyEnergy", [&] { return IPromise(stocks.AssetsBuyEnergy(assets::EnergyType::Stamina, 1, 10)); }},
        {"SetCommander", [&] { return IPromise(profiles.SetCommander(wire::CommanderType(random.range(0, 3)), {})); }},
        {"SetUserValues",
         [&] { return IPromise(prefs.SetInt(fmt::format("n{}", random.range(0, 5)), random.range(0, 99))); }},
        {"GetProfile", [&] { return IPromise(profiles.RefreshProfileFast()); }},
    };
    constexpr const char* kinds[] = {"fail", "nonsense", "drop-before", "drop-after", "cut"};
    for (int i = 0; i < 60 && !HasFailure(); ++i) {
        std::string story;
        std::vector<IPromise> running;
        // One to five operations are started without waiting for one another, with up to 19 frames
        // between them, so their requests and answers overlap. One in four is given a fault, and
        // before one in four the shown army is chosen anew.
        for (int n = random.range(1, 6); n > 0; --n) {
            auto& [function, begin] = operations[random.range(0, int(std::size(operations)))];
            if (random.range(0, 4) == 0) {
                auto kind = kinds[random.range(0, int(std::size(kinds)))];
                controls.control("fault", fmt::format(R"({{"function":"{}","kind":"{}"}})", function, kind));
                // The story lists the operations in the order they were started, each with its
                // fault in front, and is printed when the round fails.
                story += fmt::format("{}: ", kind);
            }
            if (random.range(0, 4) == 0)
                armory.SetMode(random.range(0, 2) ? ArmoryType::Ranked : ArmoryType::BattleTowerAttack);
            story += fmt::format("{}\n", function);
            running.push_back(begin());
            for (int steps = random.range(0, 20); steps > 0; --steps) application.step(0.01);
        }
        try {
            // Waits for the end of each, whether it succeeded or not. Their results aren't asked
            // for, since failures are to be expected here.
            stepUntil([&] { return std::ranges::all_of(running, &IPromise::IsFinished); });
            // The comparison calls the same server functions as the stores do, so faults that
            // nobody has met yet must be gone before it.
            controls.control("mend");
            std::string different = "?";
            // The stores may need time to catch up after a lost answer. They get up to 100 tries
            // of 20 frames, about 20 played seconds in all, and the loop ends as soon as both
            // sides agree. The "?" lets it begin and can't pass for agreement.
            for (int tries = 0; tries < 100 && !different.empty(); ++tries) {
                for (int steps = 0; steps < 20; ++steps) application.step(0.01), std::this_thread::yield();
                different = difference();
            }
            EXPECT_EQ(different, "") << "after\n" << story;
        } catch (const std::exception& error) { ADD_FAILURE() << error.what() << "\nafter\n" << story; }
    }
}

}
}
