/*
 * Plays the heroes' screens against a running server and checks that screen, client store and
 * server agree afterwards. A captain starts with the heroes' list open, picks a hero there, and
 * the tests then press buttons, answer popups and wait as a player would. The main test draws a
 * disturbance and a deed from a seeded source and compares the sides after each deed. The others
 * follow fixed paths undisturbed: raising two heroes in turn, hiring and dismissing one, and
 * training towards the next skill.
 */
#include "engine/widgets/InputField.h"
#include "game/UI/Armory/Training.h"
#include "game/UI/Roster/AddHeroes.h"
#include "game/UI/Roster/HeroDetailController.h"
#include "game/UI/Roster/HeroesController.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"

namespace tindlewick::online {
namespace {

using namespace roster;

/// Somebody who looks after his heroes. What he does may be refused, come late or be cut off.
struct Captain : Visitor {
    explicit Captain(server::RunningServer& server) : Visitor(server, "rich") { open(ui::MainMenuFunction::Heroes); }
    heroes::HeroesSubsystem& store() { return game.single<heroes::HeroesSubsystem>(); }
    profile::ProfileSubsystem& profile() { return game.single<profile::ProfileSubsystem>(); }
    communication::RPC& rpc() { return game.communication->nakama().rpc(); }

    // Needs the heroes' list to be open, as the constructor leaves it. The hero is scrolled to
    // before his display is asked for, and the 0.3 wait outlasts the 0.1 scroll, so the press
    // meets a list at rest.
    void visit(const Hero& hero) {
        Entered here(&game.application);
        auto& list = *find<cards::HeroDisplayGridController>();
        game.run([&] { return list.ScrollTo(hero, 0.1f, Ease::Linear); });
        wait(0.3);
        press(*list.GetDisplay(hero)->find<Toggle>());
        game.await([&] { return find<HeroDetailController>(); });
        wait(1.5);
    }
    void leave() {
        press("Back");
        game.await([&] { return !find<HeroDetailController>(); });
        wait(0.5);
    }
    void say(std::string_view answer) {
        game.await([&] { return openPopup(); });
        wait(0.3);
        press(answer);
    }
    /// Pressed if it is there for this hero now.
    bool tryPress(std::string_view name) {
        Entered here(&game.application);
        // A button matches by its object's name or by the label below it. One that matches but
        // can't be pressed is passed over, so another of the same name further on still gets its
        // chance.
        for (auto* one : all<Selectable>())
            if (auto* label = one->object().findBelow<Text>(false);
                (one->object().name() == name || (label && label->text() == name)) && canPress(*one))
                return press(*one), true;
        return false;
    }

    /// Screen, store and server agree, and nothing waits for ever.
    void expectTruth(const std::string& heroId) {
        Entered here(&game.application);
        game.control("mend");
        game.await([&] { return !isBusy(); });
        wait(12);    // a line that was cut is back
        while (auto* popup = openPopup()) popup->Cancel(), wait(0.5);
        auto told = [](const Hero& hero) {
            return fmt::format("{} {} {} '{}'", hero.id, hero.level, hero.exp, hero.name);
        };
        std::vector<std::string> held, owned;
        for (auto& hero : store().GetHeroes()) held.push_back(told(*hero));
        for (auto& hero : game.run([&] { return rpc().ReadAllMercenarys(50); })) owned.push_back(told(hero));
        EXPECT_THAT(held, testing::UnorderedElementsAreArray(owned));

        // The client's own reckoning is kept before the refresh replaces it with the server's, so
        // a price or refund counted wrongly on the client shows up as a difference.
        const int runestones = profile().profile().runestoneBalance;
        game.run([&] { return profile().RefreshProfile(); });
        EXPECT_EQ(runestones, profile().profile().runestoneBalance);
        // The page is compared only while the hero exists and his page is open. After a dismissal
        // just the lists and the balance count.
        if (auto hero = store().GetHeroById(heroId); hero && find<HeroDetailController>()) {
            std::vector<std::string> texts;
            for (auto* text : all<Text>()) texts.push_back(text->text());
            EXPECT_THAT(texts, testing::Contains(fmt::format("Lv. <color=gold>{}</color>", hero->level)));
            EXPECT_THAT(texts, testing::Contains(store().GetHeroName(*hero)));
        }
    }
};

// The server is declared first because the captain is built on it and has to go before it. The
// parameter seeds every draw, so the same seed draws the same numbers.
struct HeroesTest : testing::TestWithParam<int> {
    server::RunningServer server;
    Captain ann{server};
    Random chance{std::uint64_t(GetParam())};

    void strike() {
        const std::string_view kinds[] = {"", "fail", "delay", "silence", "disconnect"};
        // The draw is used as an index, so its upper bound has to be exclusive: five kinds give 0
        // to 4. An empty kind sends nothing, and the deed runs undisturbed.
        const auto kind = kinds[std::size_t(chance.range(0, int(std::size(kinds))))];
        SCOPED_TRACE(kind);
        if (kind == "disconnect")
            ann.game.control("disconnect", fmt::format(R"({{"user":"{}"}})", ann.profile().profile().userId));
        else if (!kind.empty())
            ann.game.control("fault",
                             fmt::format(R"({{"function":"","kind":"{}","code":13,"seconds":2,"times":1}})", kind));
    }
    std::shared_ptr<Hero> somebody() {
        auto& heroes = ann.store().GetHeroes();
        return heroes[std::size_t(chance.range(0, int(heroes.size())))];
    }
};

TEST_P(HeroesTest, WhateverHappensToAHeroIsTheSameOnTheScreenAndOnTheServer) {
    int rises = 0, anew = 0;
    for (int round = 0; round < 4; ++round) {
        // The same hero object is held for the whole round, and his level is read through it after
        // each deed. So the store has to update heroes in place; with new objects in their stead,
        // rises and anew would stay at zero.
        auto hero = somebody();
        const auto id = hero->id;
        ann.visit(*hero);
        for (int deed = 0; deed < 6 && ann.find<HeroDetailController>(); ++deed) {
            const int level = hero->level;
            SCOPED_TRACE(fmt::format("round {}, deed {}, level {}", round, deed, level));
            strike();
            const int dice = chance.range(0, 8);
            // Throws run from 0 to 7. A 0 renames, a 1 resets a hero who has experience, and the
            // rest try to raise him. tryPress presses as it tests, so the first button that works
            // ends the chain, and the branch for Feed and LevelUp can be empty.
            if (dice == 0) {
                ann.press("Rename");
                ann.game.await([&] { return ann.openPopup(); });
                ann.find<InputField>()->setText(fmt::format("Brunhild {}", deed));
                ann.say("Save");
            } else if (dice == 1 && hero->exp > 0) {
                ann.press("Recycle");
                ann.press("Reset");
                ann.say("Reset");
            } else if (ann.tryPress("Feed") || ann.tryPress("LevelUp")) {
            } else if (ann.tryPress("Open")) {
                ann.wait(0.5);
                ann.tryPress("Confirm");
            }
            ann.expectTruth(id);
            rises += hero->level > level, anew += hero->level < level;
            while (ann.tryPress("Cancel") || ann.tryPress("Claim")) {}    // a price, or what came back
            ann.press("Overview");
            if (HasFailure()) return;
        }
        ann.leave();
    }
    // The comparisons above could all pass with nothing happening. One change of level at least
    // proves that some deed got through.
    EXPECT_GT(rises + anew, 0);
}
INSTANTIATE_TEST_SUITE_P(Play, HeroesTest, seeds(1, 2));

struct RisingTest : HeroesTest {};

TEST_P(RisingTest, OneHeroAfterTheOtherIsRaisedWithWhatIsThere) {
    const std::vector two(ann.store().GetHeroes().begin(), ann.store().GetHeroes().begin() + 2);
    for (auto& hero : two) ann.game.run([&] { return ann.store().ApplyRunestones(hero->id, 100); });
    ann.visit(*two[0]);
    for (auto& hero : two) {
        const int level = hero->level;
        ann.press("LevelUp");
        ann.game.await([&] { return hero->level > level; });
        ann.wait(0.5);
        // After the first hero this button leads to the second, and the next LevelUp depends on
        // that press. After the second nobody may be left ready, so the press has to fail.
        EXPECT_EQ(ann.tryPress("NextReady"), hero == two[0]);
        ann.wait(0.5);
    }
    ann.press("Feed");
    ann.wait(2);
    ann.press("Open");    // the twentieth level has its price
    ann.wait(0.5);
    ann.press("Confirm");
    ann.game.await([&] { return two[1]->level == 20; });
    ann.wait(3);
    std::vector<std::string> texts;
    Entered here(&ann.game.application);
    for (auto* text : ann.all<Text>()) texts.push_back(text->text());
    EXPECT_THAT(texts, testing::Contains(std::to_string(ann.profile().profile().runestoneBalance)));
}
INSTANTIATE_TEST_SUITE_P(Play, RisingTest, testing::Values(1));

struct RecruitingTest : HeroesTest {};

TEST_P(RecruitingTest, WhoIsHiredCanJoinAnArmyAndBeLetGo) {
    auto& armory = ann.game.single<armory::ArmorySubsystem>();
    const auto before = ann.store().GetHeroes().size();
    Entered here(&ann.game.application);
    auto army = armory.pawns();
    std::erase_if(army, [](auto& pawn) { return !pawn.isCore; });    // places for somebody new
    ann.game.run([&] { return armory.SavePawns(army); });

    ann.press("Back");
    auto slideIn = ann.game.run([] { return ui::UIInstancer::Instance()->SpawnSlider(ui::SliderType::AddHero); });
    slideIn->find<cards::AddHeroesPanel>()->Init(false, true);
    slideIn->Show();
    ann.wait(1);
    auto& list = *slideIn->findBelow<cards::HeroDisplayGridController>();
    EXPECT_EQ(list.Count(), int(before - army.size()));
    ann.press("Hire");
    ann.say("Archer");
    ann.press("Hire");
    ann.game.await([&] { return !ann.openPopup(); });
    // Stops here if nobody was hired, since back() would then give an old hero, who would be
    // dismissed below.
    ASSERT_EQ(ann.store().GetHeroes().size(), before + 1);
    const auto hired = ann.store().GetHeroes().back();
    ann.wait(1);
    ann.press("Add");
    ann.game.await([&] { return !slideIn; });
    EXPECT_TRUE(ann.store().HeroIsUsed(hired->id));

    // visit() needs the list again, which was left before the slider came up. The hero is
    // dismissed while he stands in the army, so both store and army must let go of him.
    ann.open(ui::MainMenuFunction::Heroes);
    ann.visit(*hired);
    ann.press("Recycle");
    ann.press("Dismiss");
    ann.say("Dismiss");
    ann.game.await([&] { return !ann.find<HeroDetailController>(); });
    EXPECT_FALSE(ann.store().GetHeroById(hired->id));
    EXPECT_FALSE(ann.store().HeroIsUsed(hired->id));
    ann.expectTruth(hired->id);
}
INSTANTIATE_TEST_SUITE_P(Play, RecruitingTest, testing::Values(1));

TEST(HeroesList, TellsWhatSomebodyHasLearntByANewLevel) {
    server::RunningServer server;
    Captain ann(server);
    const auto hero = ann.game.run([&] { return ann.store().CreateMercenary(heroes::HeroType::MercenaryArcher); });
    ASSERT_TRUE(hero);
    const auto next = *hero->GetNextSkill();
    auto feed = [&] { ann.game.run([&] { return ann.store().ApplyRunestones(hero->id, 100); }); };
    // Feeds once up front and once after each level, so the hero stops one level below his next
    // skill with the last runestones already applied. If the skill comes at level 5 and he starts
    // at 2, he rises to 3 and 4 and is fed three times.
    for (feed(); hero->level < next.first - 1; feed()) ann.game.run([&] { return ann.store().LevelUpHero(hero->id); });

    EXPECT_EQ(armory::NextLesson::Of(hero, 1)->matches, 0) << "he has learnt enough for it";
    auto beginner = std::make_shared<Hero>(*hero);
    beginner->level = 1, beginner->exp = 0;
    const auto lesson = armory::NextLesson::Of(beginner, 30);    // as much as a victory brings
    ASSERT_TRUE(lesson);
    EXPECT_EQ(lesson->skill, next.second);
    EXPECT_THAT(lesson->matches, testing::AllOf(testing::Ge(4), testing::Le(6)));

    // Not awaited, because the popup that comes up during the training has to be answered by the
    // test itself.
    ann.find<armory::HeroTraining>()->TrainAll().forget();
    ann.game.await([&] { return ann.openPopup(); });
    ann.say("Continue");    // all have become stronger
    ann.game.await([&] { return ann.find<cards::LearntSkills>(); });
    Entered here(&ann.game.application);
    EXPECT_EQ(ann.find<cards::LearntSkills>()->findBelow<cards::HeroSkillDisplay>()->skillType(), next.second);
}

}
}
