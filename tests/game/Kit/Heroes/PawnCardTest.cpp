/*
 * Checks the pawn grid, the single pawn card and the pawn filter. The fixture points the library
 * at the asset folder, sets up the subsystems and builds pawns whose type and core flag follow
 * from a number. The tests count events beside the visible state, which tells a choice made by
 * somebody from one that the list merely restores.
 */
#include "game/Kit/Heroes/PawnCard.h"
#include "game/Kit/Heroes/PawnFilter.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::pawns {

struct PawnCardTest : WidgetTest {
    void SetUp() override {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        library().single<communication::CommunicationSubsystem>().Setup();
        library().single<config::ConfigSubsystem>().Setup();
        library().single<items::ItemSubsystem>().Setup();
    }
    ArmoryPawn pawn(int number) {
        using enum items::Category;
        // A random id gives the pawn an identity of its own, by which the list finds it again.
        ArmoryPawn pawn{.id = Guid::random(application.random()), .type = wire::PawnType(number % 4)};
        // Odd numbers are core pawns; even ones, such as pawn(0), are support.
        pawn.isCore = number % 2;
        for (auto slot : {Weapon, Head, Chest, Legs, Feet}) pawn.equipment.set(slot, "");
        return pawn;
    }
};

TEST_F(PawnCardTest, AListRemembersWhoIsChosenWhateverIsScrolledOrBuiltAnew) {
    show("List: !Heroes/PawnGrid {size: 400 600}");
    auto& list = find<PawnCardGridController>("List");
    auto& scroll = find<ScrollView>("List/Viewport");
    std::vector<ArmoryPawn> pawns;
    for (int i = 0; i < 40; ++i) pawns.push_back(pawn(i));
    int told = 0;
    list.OnSelected.add(root, [&](auto&) { ++told; });
    // Both events raise the same counter, so a hidden deselect and select during a rebuild would
    // show up as well.
    list.OnDeselected.add(root, [&](auto&) { ++told; });

    list.Initialize({});
    EXPECT_TRUE(at("List/Empty").isActive());
    list.Initialize(pawns);
    run(0.05f);
    EXPECT_FALSE(at("List/Empty").isActive());
    list.Select(pawns[1]);
    EXPECT_EQ(told, 1);
    for (float place : {0.5f, 0.f, 1.f}) {
        scroll.setVerticalPosition(place);
        run(0.05f);
        auto* chosen = list.GetSelected();
        // When the chosen pawn is scrolled out of sight both sides are null, so the comparison
        // holds at all three places.
        EXPECT_EQ(chosen, list.GetCard(pawns[1].id)) << place;
    }
    EXPECT_TRUE(list.GetSelected());
    // The chosen pawn moves from index 1 to 0; the selection must follow its id and not its place.
    std::swap(pawns[0], pawns[1]);
    list.Initialize(pawns);
    run(0.05f);
    ASSERT_TRUE(list.GetSelected());
    EXPECT_EQ(list.GetSelected()->armoryPawn(), pawns[0]);
    EXPECT_EQ(told, 1) << "nobody chose anything since";
}

TEST_F(PawnCardTest, ACardTellsWhatItsPawnWearsAndWhyItIsOff) {
    show("Card: !Heroes/PawnCard {}");
    auto& card = find<PawnCard>("Card");
    card.Init(pawn(0));
    EXPECT_NE(find<Text>("Card/Power/Content/Value").text(), "0");
    EXPECT_TRUE(at("Card/SupportIcon").isActive() && at("Card/Marks/Feet").isActive());

    card.SetOverpowered(true, true);
    card.SetUnderpowered(true, true);
    // The two flags are kept apart: taking one away leaves the other, so the card stays off and
    // names the remaining reason.
    card.SetOverpowered(false, true);
    run(0.05f);
    EXPECT_FALSE(card.IsEnabled());
    EXPECT_EQ(find<Text>("Card/Flag/Label").text(), "Too weak");
    EXPECT_TRUE(at("Card/Flag").isActive());
    card.SetUnderpowered(false, true);
    run(0.05f);
    EXPECT_TRUE(card.IsEnabled() && !at("Card/Flag").isActive());

    int empty = 0;
    card.OnEmptySelected.add(root, [&] { ++empty; });
    card.Init(wire::EmptyArmoryPawn());
    card.Select();
    EXPECT_EQ(empty, 1);
}

TEST_F(PawnCardTest, TheFilterShowsTheReserveOnlyInMatches) {
    using enum wire::PawnType;
    using cards::Filter;
    show("Filter: !Heroes/Filter {}");
    auto& filter = find<cards::PawnFilter>("Filter");
    // Include takes either a pawn in a match, whose core flag counts, or a bare type.
    auto match = [](wire::PawnType type, bool isCore) {
        GameplayPawn pawn{.type = type};
        pawn.isCore = isCore;
        return pawn;
    };
    EXPECT_TRUE(filter.Include(match(Mage, true)) && !filter.Include(match(Mage, false)) && filter.Include(Mage));
    // The wait begins before Reset, which changes nothing on a fresh filter and so must not finish
    // it.
    auto changed = filter.WaitForChanged();
    filter.Reset();
    EXPECT_FALSE(changed.IsFinished());
    filter.ToggleSupport(true);
    // With support on, a pawn outside the core passes, while a bare Mage no longer does.
    EXPECT_TRUE(changed.IsFinished() && filter.Include(match(Mage, false)) && !filter.Include(Mage));
    click("Filter/Toggles/Knights");
    // Choosing Knights narrows the types: a bare Knight passes again and an Archer fails although
    // it is core.
    EXPECT_TRUE(filter.Include(match(Knight, false)) && filter.Include(Knight) && !filter.Include(match(Archer, true)));
    EXPECT_TRUE(filter.GetToggle(Filter::Knights)->isOn());
}

}
