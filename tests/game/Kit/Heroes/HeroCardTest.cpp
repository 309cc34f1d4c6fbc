/*
 * Checks a hero card's experience bar, its empty state and its flags. SetUp gives the hero a
 * definition with evenly spaced experience steps and shows one card, which the tests then fill
 * through Init. Parts of the card are judged by whether they are active.
 */
#include "game/Kit/Heroes/HeroDisplayController.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::cards {

struct HeroCardTest : WidgetTest {
    heroes::Hero hero{.id = "one", .level = 2, .exp = 150, .type = wire::PawnType::Knight, .name = "Edda"};
    HeroDisplayController* card = nullptr;

    void SetUp() override {
        heroes::HeroDefinition kind{.heroType = heroes::HeroType::MercenaryKnight};
        // Steps lie 100 apart. The hero at level 2 moves between 100 and 200, so 150 experience
        // fills half the bar.
        for (int level = 0; level <= 30; ++level) kind.levelExperienceSteps.push_back(level * 100);
        hero.heroType = kind.heroType;
        hero.definition = std::make_shared<const heroes::HeroDefinition>(kind);
        show("Card: !Heroes/Card {slider: Progress, Progress: !Kit/Bar {}}");
        card = &find<HeroDisplayController>("Card");
    }
    bool shows(const char* part) { return at(std::string("Card/") + part).isActive(); }
};

TEST_F(HeroCardTest, TheBarRunsFromLevelToLevelAndAsksForABreakthrough) {
    auto& bar = find<Bar>("Card/Progress");
    card->Init({.hero = hero, .settings = HeroDisplaySettings{}});
    EXPECT_FLOAT_EQ(bar.value(), 0.5f);
    EXPECT_FALSE(shows("LevelUp"));
    // 150 + 70 = 220 passes the step at 200, so the card offers a level up and the planned part is
    // full.
    auto added = card->AddEXP(70);
    run(0.2f);
    EXPECT_TRUE(shows("AddedExpText") && !added.IsFinished());
    run(2);
    EXPECT_TRUE(added.IsFinished() && shows("LevelUp") && !shows("AddedExpText"));
    EXPECT_FLOAT_EQ(bar.value(), 0.5f) << "what is new shines behind it";
    EXPECT_FLOAT_EQ(find<Image>("Card/Progress/Planned").fillAmount(), 1);

    hero.level = 30;    // there is nothing above
    card->Init({.hero = hero, .settings = HeroDisplaySettings{}});
    EXPECT_FALSE(shows("LevelUp"));
    // Without a definition there are no steps to measure against, and the card must cope.
    hero.definition = nullptr;
    card->Init({.hero = hero, .settings = HeroDisplaySettings{}});
    EXPECT_FALSE(shows("LevelUp"));
}

TEST_F(HeroCardTest, ACardWithNobodyIsAPlaceToFill) {
    int chosen = 0;
    card->OnEmptySelected.add(card, [&](auto&) { ++chosen; });
    // An empty card may tell of its choice through OnEmptySelected only.
    card->OnSelected.add(card, [](auto&) { ADD_FAILURE(); });
    card->Init(HeroDisplay{});
    EXPECT_TRUE(shows("EmptyToggle"));
    click("Card/EmptyToggle");
    EXPECT_TRUE(card->isSelected());
    EXPECT_EQ(chosen, 1);
}

TEST_F(HeroCardTest, AFlaggedCardStaysOff) {
    card->Init({.hero = hero, .settings = HeroDisplaySettings{.readOnly = false}});
    EXPECT_TRUE(card->IsEnabled());
    card->SetOverpowered(true, true);
    // Enabling does not outweigh the flag; the card comes on again once the flag is taken away.
    card->SetEnabled(true);
    EXPECT_FALSE(card->IsEnabled());
    card->SetOverpowered(false, true);
    EXPECT_TRUE(card->IsEnabled());
}

}
