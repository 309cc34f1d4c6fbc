/*
 * Checks a grid that keeps widgets for the visible rows and binds them to new data while
 * scrolling. A test element counts its bindings, which shows how much work a scroll causes, and
 * the first and last active elements tell which part of the data is in view. Each test goes
 * through open(), which builds the list, fills it, lets one frame pass and then sets the count to
 * zero.
 */
#include "game/Kit/PooledGridController.h"
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::kit {

class NumberElement : public PooledElement<int> {
public:
    // Shared by all elements, so it counts the bindings of the whole grid.
    static int bound;
    const int& data() const override { return _shown; }
    void setData(const int& data) override { _shown = data, ++bound; }
    int _shown = -1;
};
int NumberElement::bound = 0;
COMPONENT(PooledElement<int>, Component)
COMPONENT(NumberElement, PooledElement<int>)

class NumberGrid : public PooledGridController<int, NumberElement> {};
COMPONENT(NumberGrid::Grid, PooledScrollRectController)
COMPONENT(NumberGrid, NumberGrid::Grid)

struct PooledGridTest : WidgetTest {
    NumberGrid* grid = nullptr;
    // Entry i holds i * 10, so a value tells its index: 230 is entry 23. A cell is 96 by 120 with
    // a spacing of 8, which puts columns 104 apart and rows 128 apart.
    void open(float width, int count, std::string_view mode = "Left", bool fillsRows = false) {
        files.push_back({"Number.yaml", "!NumberElement+Rect {size: 96 120}"});
        show(fmt::format("List: !ScrollView+NumberGrid {{size: {} 500, scrollRect: List, layoutSpacing: 8, "
                         "template: Number, gridSpacingMode: {}, fillsRows: {}, Content: !Rect {{anchor: fillTop}}}}",
                         width, mode, fillsRows));
        grid = &find<NumberGrid>("List");
        std::vector<int> numbers;
        for (int i = 0; i < count; ++i) numbers.push_back(i * 10);
        grid->Initialize(numbers);
        application.step(0.01);
        NumberElement::bound = 0;
    }
    // Gives the data of the first and last active element, or "none" for an empty grid, where
    // front() and back() must not be called.
    std::string seen() {
        auto elements = grid->ActiveElements();
        return elements.empty() ? "none" : fmt::format("{}-{}", elements.front()->data(), elements.back()->data());
    }
};

// Four columns need 4 * 96 + 3 * 8 = 408, so 400 holds three. At 440 there are 32 to spare: Right
// puts all of it in front (32 + 104 = 136), Center half (16 + 104 = 120), SpaceEvenly a fifth, cut
// to 6, before each column (6 + 104 + 6 = 116). SpaceBetween at 460 shares 52 among three gaps, 17
// each, giving 121. A single column has no gap to divide by, and even 50 keeps one column.
TEST_F(PooledGridTest, AsManyColumnsAsFit) {
    struct {
        float width;
        const char* mode;
        int columns;
        float secondX;
    } cases[] = {{400, "Left", 3, 104},        {408, "Left", 4, 104},     {460, "SpaceBetween", 4, 121},
                 {440, "SpaceEvenly", 4, 116}, {440, "Center", 4, 120},   {440, "Right", 4, 136},
                 {96, "SpaceBetween", 1, 0},   {50, "SpaceBetween", 1, 0}};
    for (auto& one : cases) {
        SCOPED_TRACE(fmt::format("{} {}", one.width, one.mode));
        open(one.width, 9, one.mode);
        EXPECT_EQ(grid->Columns(), one.columns);
        EXPECT_FLOAT_EQ(grid->ActiveElements()[1]->rect().at().x, one.secondX);
        Destroy(root);
        application.step(0.01);
    }
}

// The four cells share 440 - 24 = 416, so each is 104 wide and the second begins at 112. The
// growth is in the scale, 104 / 96, and the layout width stays 96.
TEST_F(PooledGridTest, CardsGrowUntilARowIsFull) {
    open(440, 9, "Left", true);
    auto& second = grid->ActiveElements()[1]->rect();
    EXPECT_EQ(grid->Columns(), 4);
    EXPECT_FLOAT_EQ(second.at().x, 112);
    EXPECT_FLOAT_EQ(second.width() * second.transform().localScale().x, 104);
    EXPECT_FLOAT_EQ(second.width(), 96) << "what is on it keeps its layout";
}

TEST_F(PooledGridTest, TenThousandEntriesTakeNoMoreWidgetsThanAHundred) {
    open(410, 100);
    auto few = grid->ActiveElements().size();
    Destroy(root);
    open(410, 10'000);
    EXPECT_EQ(grid->ActiveElements().size(), few);
    // Six rows of four are kept for a window of 500.
    EXPECT_EQ(seen(), "0-230");

    auto& list = find<ScrollView>("List");
    // 130 is just past the first row's 128, so that row leaves and one of four elements comes in
    // below.
    list.setOffset({0, 130});
    EXPECT_EQ(seen(), "40-270");
    EXPECT_EQ(NumberElement::bound, 4) << "only the row that came in";
    // Position 0 is the bottom end and 1 the top; entry 9999 holds 99990.
    list.setVerticalPosition(0);
    EXPECT_EQ(grid->ActiveElements().back()->data(), 99'990);
    grid->ScrollToPosition(1, 0.2f, Ease::Linear).forget();
    run(0.3f);
    EXPECT_EQ(seen(), "0-230");
}

TEST_F(PooledGridTest, EditsShowAtOnce) {
    open(410, 5);
    std::string told;
    grid->OnDataAdded.add(root, [&](int number) { told += fmt::format("+{} ", number); });
    grid->OnDataRemoved.add(root, [&](int number) { told += fmt::format("-{} ", number); });
    // The checks follow the edits without a frame between them, so the elements must be up to date
    // when the call returns.
    grid->Insert(0, 7);
    EXPECT_EQ(seen(), "7-40");
    grid->RemoveAt(0);
    grid->Remove(40);
    // There is no such entry. The list stays as it is, but OnDataRemoved is still raised with the
    // value asked for.
    grid->Remove(12345);
    EXPECT_EQ(seen(), "0-30");
    for (int i = 0; i < 30; ++i) grid->Add(i);
    find<ScrollView>("List").setVerticalPosition(0);
    EXPECT_EQ(grid->ActiveElements().back()->data(), 29) << "the new rows can be reached";
    grid->Clear();
    EXPECT_EQ(seen(), "none");
    // Just the beginning is compared, since 29 more additions follow.
    EXPECT_TRUE(told.starts_with("+7 -7 -40 -12345 +0 "));
}

}
