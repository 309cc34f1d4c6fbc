/*
 * Runs the item grid, filter panel, filter bar, selection panel and merge grid in small scenes and
 * checks what they make of the views handed to them. Each test builds its scene with show(),
 * fetches controllers by path, feeds them views and lets time pass with run() where an animation
 * or a delay is involved. The tests keep pointers to the same views the lists hold, so a choice
 * made in a list can be read directly from the view.
 */
#include "game/Kit/Items/FilterController.h"
#include "game/Kit/Items/ItemSelectionController.h"
#include "game/Kit/Items/MergeItemController.h"
#include "tests/game/Kit/Items/ItemWidgets.h"

namespace tindlewick::items {

struct ItemListsTest : ItemWidgetTest {
    // The ids run from "bow-0" to "bow-(count-1)", so bows(100) contains "bow-60" while a search
    // for "sword" finds nothing.
    static ItemViews bows(int count) {
        ItemViews views;
        for (int i = 0; i < count; ++i)
            views.push_back(view(NftType::ArcherWeaponEpic1, Level::Three, 100, fmt::format("bow-{}", i)));
        return views;
    }
    // The fields are pasted in behind the size. Without any, the mapping ends in a trailing comma,
    // which YAML allows.
    ItemGridController& open(std::string fields = "") {
        show("List: !Kit/ItemGrid {size: 880 500, " + fields + "}");
        return find<ItemGridController>("List");
    }
};

TEST_F(ItemListsTest, FiveThousandTakeNoMoreCardsThanFifty) {
    auto& grid = open();
    grid.Initialize(bows(50));
    auto few = grid.VisibleEquipmentControllers().size();
    // A grid that made no cards at all would pass the comparison below too, so a lower bound comes
    // first.
    EXPECT_GT(few, 8u);
    grid.Initialize(bows(5000));
    // A hundred times the entries give the same number of cards: cards follow the visible area,
    // not the length of the list.
    EXPECT_EQ(grid.VisibleEquipmentControllers().size(), few);
    grid.Initialize({});
    EXPECT_TRUE(at("List/Empty").isActive());
    EXPECT_FALSE(at("List/List").isActive());
}

TEST_F(ItemListsTest, AnItemIsFoundAndScrolledTo) {
    auto& grid = open();
    grid.Initialize(bows(100));
    EXPECT_TRUE(grid.GetItemViewControllerByNFTId("bow-1")->itemController);
    // An entry beyond the visible area is found with its view, but its itemController is null
    // until it has been scrolled into sight. Callers have to check for that.
    auto far = grid.GetItemViewControllerByNFTId("bow-60");
    EXPECT_EQ(far->itemView->item.nftItem.id, "bow-60");
    EXPECT_FALSE(far->itemController) << "it can't be seen yet";
    EXPECT_FALSE(grid.GetItemViewControllerByNFTId("sword"));
    grid.ScrollToItemByNftId("bow-60", 0.2f).forget();
    // 0.3 s outlasts the scroll of 0.2 s. The entry is then looked up again, because only now does
    // it have a card.
    run(0.3f);
    auto* card = grid.GetItemViewControllerByNFTId("bow-60")->itemController.get();
    ASSERT_TRUE(card);
    EXPECT_TRUE(find<Rect>("List/List").isUnder(card->find<Rect>()->onScreen().middle()));
}

TEST_F(ItemListsTest, ItsFirstEntryDecidesWhichCardsAListHas) {
    auto& grid = open();
    grid.Initialize(bows(3));
    EXPECT_EQ(grid.VisibleEquipmentControllers().size(), 3u);
    // The chest in front means that no equipment cards are made, yet both entries get an element.
    // The three bows before gave three equipment cards.
    grid.Initialize({view(NftType::MiscChestEpic, Level::None), view(NftType::GemAttackRare, Level::One)});
    EXPECT_EQ(grid.VisibleEquipmentControllers().size(), 0u);
    EXPECT_EQ(grid.ActiveElements().size(), 2u);
}

TEST_F(ItemListsTest, WhereOnlyOneCanBeChosenTheLastOneGoesOut) {
    auto& grid = open("selectMultiple: false");
    auto views = bows(3);
    views[0]->selected = true;
    // The handler only ever selects, so whatever gets deselected below is the grid's doing.
    for (auto& view : views) view->OnItemClicked.add(root, [](Ref<ItemView> clicked) { clicked->selected = true; });
    grid.Initialize(views);
    views[2]->FireItemClicked();
    EXPECT_FALSE(views[0]->selected);
    views[1]->FireItemClicked();
    // The second click hits the view that is already selected. Deselecting the previous choice
    // must not clear it when previous and clicked are the same.
    views[1]->FireItemClicked();
    EXPECT_FALSE(views[2]->selected);
    EXPECT_TRUE(views[1]->selected);
}

TEST_F(ItemListsTest, CardsPopInOnceUntilTheListIsReset) {
    auto& grid = open();
    // The elements are asked for anew on each call, so this reads whichever one stands second
    // after the latest Initialize.
    auto scale = [&] { return grid.ActiveElements()[1]->transform().localScale().x; };
    grid.Initialize(bows(5));
    // No frame has run yet: a card starts at scale 0 and would otherwise flash at full size first.
    EXPECT_EQ(scale(), 0);
    run(0.5f);
    EXPECT_EQ(scale(), 1);
    // Filling the list again without Reset keeps the scale at 1, so a mere refresh doesn't replay
    // the animation.
    grid.Initialize(bows(5));
    EXPECT_EQ(scale(), 1);
    grid.Reset();
    grid.Initialize(bows(5));
    EXPECT_EQ(scale(), 0);
}

TEST_F(ItemListsTest, AnyItemHasTheCardThatSuitsIt) {
    show("Place: !Kit/Item {size: 98}");
    auto& place = find<UniversalItemElement>("Place");
    place.Init(view(NftType::ArcherWeaponEpic1, Level::Three));
    EXPECT_TRUE(place.itemController()->find<ItemEquipmentController>());
    // The card is fitted by its scale: a place of 98 shows it at half size.
    EXPECT_FLOAT_EQ(place.itemController()->transform().localScale().x, 0.5f);
    auto group = view(NftType::ArcherWeaponEpic1, Level::Three);
    group->isGroup = true;
    place.Init(group);
    EXPECT_FALSE(place.itemController()->find<ItemEquipmentController>());
    EXPECT_EQ(place.data(), group);
    // The card of the first Init must be gone as soon as the second returns, since no frame runs
    // in between. Otherwise two cards would lie on top of each other.
    EXPECT_EQ(at("Place").children().size(), 1u);
}

// ---- narrowing it ------------------------------------------------------------------------------------------------
TEST_F(ItemListsTest, AFilterHearsOfItsPlayerOnly) {
    show("Panel: !Kit/ItemFilter {}");
    auto& panel = find<FilterController>("Panel");
    Filter filter(false), other(false);
    filter.UpdateRarities(Rarity::Rare, true).UpdateQuality(20, 60);
    int changes = 0;
    // The listener is added before Open, so that a change raised while the toggles and the slider
    // take over the filter's values would be counted.
    panel.onFilterChanged.add(root, [&] { ++changes; });
    panel.Open(&filter);
    run(0.7f);
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(filter.Rarities(), std::vector{Rarity::Rare}) << "showing it changes nothing";
    auto groups = std::string("Panel/Panel/Content/Scroll/Groups/");
    EXPECT_TRUE(find<Toggle>(groups + "Rarities/Toggles/Rare").isOn());
    click(groups + "Classes/Toggles/Mage");
    EXPECT_EQ(filter.PawnTypes(), std::vector{PawnType::Mage});
    EXPECT_EQ(changes, 1);

    auto& quality = find<RangeSlider>(groups + "Quality/Range");
    // Three moves 0.1 s apart raise no change. Another 0.3 s of rest brings exactly one, and it
    // carries the last values, 40 to 60.
    for (float low : {30.f, 35.f, 40.f}) {
        quality.setValues(low, 60);
        run(0.1f);
    }
    EXPECT_EQ(changes, 1) << "it waits for the finger";
    run(0.3f);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(filter.Quality(), MinMax(40, 60));

    // This move is still waiting when the panel gets another filter. If it weren't dropped, 50 to
    // 60 would end up in a filter for which nobody moved the slider.
    quality.setValues(50, 60);
    panel.Init(other);
    run(0.3f);
    EXPECT_EQ(other.Quality(), MinMax(1, 100)) << "the last move was for another filter";
}

TEST_F(ItemListsTest, AFilterBarKeepsItsOwnFilter) {
    // The panel and the bar sit on the same node, so the path "." leads the bar to its own filter
    // controller.
    show("Bar: !Kit/ItemFilter+FilterbarController {filterController: .}");
    auto& bar = find<FilterbarController>("Bar");
    int changes = 0;
    bar.OnFilterUpdate.add(root, [&] { ++changes; });
    bar.Open();
    run(0.6f);
    click("Bar/Panel/Content/Scroll/Groups/Others/Miscellaneous");
    EXPECT_EQ(changes, 1);
    // One toggle switches three categories together, and they still count as a single change.
    EXPECT_EQ(bar.Filter().Categories(), (std::vector{Category::Miscellaneous, Category::Chests, Category::Pets}));
}

TEST_F(ItemListsTest, TheClosedButtonTellsHowMuchIsChosen) {
    // The badge lies outside the bar, on the button that opens it, and is reached by its path from
    // the scene's root.
    show("Open: !Kit/SquareButton {Count: !Kit/Badge {}}\n"
         "Bar: !Kit/ItemFilter+FilterbarController {filterController: ., count: Open/Count}");
    auto& bar = find<FilterbarController>("Bar");
    EXPECT_FALSE(at("Open/Count").isActive());
    bar.Filter().UpdateTypes(PawnType::Mage, true);
    bar.Open();
    run(0.6f);
    click("Bar/Panel/Content/Scroll/Groups/Others/Miscellaneous");
    EXPECT_TRUE(at("Open/Count").isActive());
    // One class set in code and one toggle clicked make 2. The toggle counts once, although it
    // covers three categories.
    EXPECT_EQ(find<Text>("Open/Count/Label").text(), "2");
    bar.Reset();
    EXPECT_FALSE(at("Open/Count").isActive());
}

TEST_F(ItemListsTest, AnEmptyListTellsWhetherThereIsNothingOrTheFilterHidesIt) {
    show("List: !Kit/ItemGrid {size: 800 600}");
    auto& list = find<ItemGridController>("List");
    // Names every part that is active, so comparing the whole string also proves that the others
    // are hidden.
    auto told = [&] {
        return std::string(at("List/Empty").isActive() ? "nothing " : "")
               + (at("List/NoMatch").isActive() ? "no match " : "") + (at("List/List").isActive() ? "items" : "");
    };
    Filter filter(false);
    list.Initialize({}, filter);
    EXPECT_EQ(told(), "nothing ");
    // The list stays as empty as before. Only a filter that has something set turns "nothing" into
    // "no match".
    filter.UpdateTypes(PawnType::Mage, true);
    list.Initialize({}, filter);
    EXPECT_EQ(told(), "no match ");
    list.Initialize({view(NftType::MageHeadRare1, Level::One)}, filter);
    EXPECT_EQ(told(), "items");
}

// ---- choosing one ------------------------------------------------------------------------------------------------
struct Choice : ItemSelectionController::ViewBuilder {
    std::vector<std::string> ids;
    std::string marked, worn;
    // Makes new views on each call and sets a mark only if initial is true. After a later build
    // the panel can't recognise its choice by the view's pointer or by a mark from here.
    ItemViews Build(const ItemSubsystem&, bool initial) override {
        ItemViews views;
        for (auto& id : ids) {
            views.push_back(ItemWidgetTest::view(NftType::ArcherWeaponEpic1, Level::Three, 100, id));
            views.back()->selected = initial && id == marked;
            if (id == worn) views.back()->equipState = EquipState::Equipped;
        }
        return views;
    }
};

TEST_F(ItemListsTest, AChoiceOutlivesAChangeOfTheList) {
    show("Panel: !Kit/ItemSelection {}");
    auto& panel = find<ItemSelectionController>("Panel");
    std::string told;
    panel.onPreSelect.add(root, [&](Ref<ItemView> view) { told += "look " + view->item.nftItem.id + " "; });
    panel.onSelect.add(root, [&](Ref<ItemView> view) { told += "take " + view->item.nftItem.id + " "; });
    auto choice = Create<Choice>();
    choice->ids = {"bow-1", "bow-2", "bow-3"};
    choice->marked = "bow-2";
    panel.Open(choice);
    run(0.6f);
    click("Panel/Panel/Content/Select");
    // Opening with a marked item already reports a look. The click adds only the take.
    EXPECT_EQ(told, "look bow-2 take bow-2 ");

    told.clear();
    // The chosen bow remains but moves from the middle to the end, so a choice remembered by
    // position would be lost.
    choice->ids = {"bow-3", "bow-2"};
    choice->Rebuild();
    panel.HandleSelect();
    EXPECT_EQ(told, "look bow-2 take bow-2 ") << "it is still there";
    choice->ids = {"bow-3"};
    choice->Rebuild();
    // Calling the handler directly goes past the disabled button, so it has to cope with an empty
    // choice itself.
    panel.HandleSelect();
    EXPECT_EQ(told, "look bow-2 take bow-2 ") << "nothing is chosen, so nothing is taken";
    EXPECT_FALSE(find<Selectable>("Panel/Panel/Content/Select").interactable());

    // The builder does mark this bow on opening. Being equipped outweighs the mark, and the button
    // stays off.
    choice->ids = {"bow-1"}, choice->marked = choice->worn = "bow-1";
    panel.Open(choice);
    EXPECT_FALSE(find<Selectable>("Panel/Panel/Content/Select").interactable())
        << "what is worn isn't chosen by itself";
}

// ---- many at once ------------------------------------------------------------------------------------------------
TEST_F(ItemListsTest, MergesThatAreLeftOutStayOut) {
    show("List: !Kit/MergeGrid {size: 1100 400}");
    std::vector<Pin<MergeItemView>> merges;
    for (int i = 0; i < 30; ++i) {
        MergeMatch match{thing(NftType::ArcherWeaponEpic1, Level::Two, 200),
                         thing(NftType::ArcherWeaponEpic1, Level::Two), thing(NftType::ArcherWeaponEpic1, Level::Two)};
        merges.push_back(Create<MergeItemView>(match, GetMergeResultItem(match)));
    }
    auto& grid = find<MergeItemGridController>("List");
    grid.Initialize(merges);
    // A frame has to pass before the click, so that the cards are laid out where it will land.
    run(0.02f);
    click("List/List/Content/Item0/Selected");
    // Merges start out selected, so the click takes this one out.
    EXPECT_FALSE(merges[0]->selected);
    grid.ScrollToPosition(0, 0.05f, Ease::Linear).forget();
    run(0.1f);
    // Going to one end and back to the other makes the grid fill its cards again. The first card
    // must then take its state from the view and not select it afresh.
    grid.ScrollToPosition(1, 0.05f, Ease::Linear).forget();
    run(0.1f);
    EXPECT_FALSE(grid.ActiveElements()[0]->findBelow<MergeItemController>()->itemView()->selected);
    // 30 merges less the one left out, counted over the whole list and not just over the cards in
    // sight.
    EXPECT_EQ(grid.GetSelectedMergeItemViews().size(), 29u);
}

}
