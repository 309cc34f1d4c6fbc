/*
 * Places widgets in rows, columns, grids and rings, and tells how large such a group has to be.
 * Each place() takes the members and the padded room, works out sizes, and hands every member one
 * rectangle through assign(), with y counting downwards. Width is settled before height, because
 * neededHeight() takes a width. Row and Grid each use one helper, widths() and cells(), for both
 * placing and measuring, so the two agree for the same width.
 */
#include "engine/widgets/Layout.h"

#include "engine/base/Log.h"

namespace tindlewick {

COMPONENT(LayoutGroup, Widget)
COMPONENT(Row, LayoutGroup)
COMPONENT(Column, LayoutGroup)
COMPONENT(Grid, LayoutGroup)
COMPONENT(Ring, LayoutGroup)
COMPONENT(Aspect, Widget)

void LayoutGroup::setPadding(Edges padding) {
    // Compares the old value with the new one, so that setting the same padding again does not
    // make the layout stale.
    if (std::exchange(_padding, padding) != padding) rect().contentChanged();
}

// Order here is order on the screen. Gaps are counted over this list, so what is left out leaves
// no gap behind either.
std::vector<Rect*> LayoutGroup::members() const {
    std::vector<Rect*> members;
    for (auto* child : rect().inside())
        if (!child->isFloating() && !child->isEmptyGroup()) members.push_back(child);
    return members;
}

Area LayoutGroup::room() const {
    auto size = rect().size();
    return Area{0, 0, size.x, size.y}.without(_padding);
}

static float outerWidth(Rect& member) { return member.neededWidth() + member.margin().across(); }
// One gap fewer than members. The test for none is needed because the count is unsigned: 0 - 1
// would wrap to a huge number.
static float gaps(std::size_t members, float spacing) { return members ? float(members - 1) * spacing : 0; }

// ---- row ---------------------------------------------------------------------------------------------------------
std::vector<float> Row::widths(float room) const {
    // Must walk the same members in the same order as place() and neededHeight(), which match the
    // widths to them by index.
    auto members = this->members();
    room -= gaps(members.size(), _spacing);
    std::vector<float> widths;
    float taken = 0, growing = 0, yielding = 0;
    for (auto* member : members) {
        float width = member->neededWidth();
        widths.push_back(width);
        // Only the margin of a growing member counts as taken; its width is replaced below by its
        // share of what is left.
        if (member->grow() > 0) growing += member->grow(), taken += member->margin().across();
        else {
            taken += width + member->margin().across();
            if (!member->isWidthGiven()) yielding += width;
        }
    }
    // Negative when the row is too narrow. Growing members then get 0, and those without a given
    // width shrink by one factor: two of 200 in a room of 300 leave -100, so each becomes 200 * (1
    // - 100 / 400) = 150. A shortage of up to half a unit shrinks nothing.
    float left = room - taken;
    for (std::size_t i = 0; i < members.size(); ++i)
        if (members[i]->grow() > 0) widths[i] = std::max(0.f, left) * members[i]->grow() / growing;
        else if (left < -0.5f && !members[i]->isWidthGiven()) widths[i] *= std::max(0.f, 1 + left / yielding);
    return widths;
}

void Row::place() {
    auto room = this->room();
    auto members = this->members();
    auto widths = this->widths(room.width);
    float total = gaps(members.size(), _spacing);
    for (std::size_t i = 0; i < members.size(); ++i) total += widths[i] + members[i]->margin().across();
    auto share = shareOf(_align);
    float spacing = _spacing;
    // The free room goes into the gaps: with a room of 300, three members and a total of 240, each
    // of the two gaps grows by 30. The total then fills the room, so that alignment shifts
    // nothing. A single member has no gap and is aligned as usual.
    if (_spread && members.size() > 1) {
        spacing += std::max(0.f, room.width - total) / float(members.size() - 1);
        total = std::max(total, room.width);
    }
    float x = room.x + std::max(0.f, room.width - total) * share.x;
    // Starts at the right edge and runs leftwards, so the alignment is mirrored: Left begins at
    // the right edge.
    if (_reversed) x = room.x + room.width - std::max(0.f, room.width - total) * share.x;
    for (std::size_t i = 0; i < members.size(); ++i) {
        auto& member = *members[i];
        auto margin = member.margin();
        float free = room.height - margin.along();
        float height = member.anchor().fillsDown() ? free : member.neededHeight(widths[i]);
        // Only a height of the member's own may exceed the row; a calculated one is cut to the
        // free height.
        if (!member.isHeightGiven()) height = std::min(height, std::max(free, 0.f));
        // The share counts from below but y from above, hence 1 - share.y.
        float y = room.y + margin.top + (free - height) * (1 - share.y);
        float step = widths[i] + margin.across();
        // Going leftwards, x is the right edge of the member, so its step comes off before it is
        // placed, and only the gap after.
        if (_reversed) x -= step;
        member.assign({x + margin.left, y, widths[i], height});
        x += _reversed ? -spacing : step + spacing;
    }
}

float Row::neededWidth() {
    auto members = this->members();
    float width = _padding.across() + gaps(members.size(), _spacing);
    for (auto* member : members) width += outerWidth(*member);
    return width;
}

// Heights depend on the widths the members will really get, so these are shared out first, within
// the padding.
float Row::neededHeight(float width) {
    auto members = this->members();
    auto widths = this->widths(width - _padding.across());
    float height = 0;
    for (std::size_t i = 0; i < members.size(); ++i)
        height = std::max(height, members[i]->neededHeight(widths[i]) + members[i]->margin().along());
    return height + _padding.along();
}

// ---- column ------------------------------------------------------------------------------------------------------
static float widthIn(Rect& member, float room) {
    // A given width is kept unless the anchors fill across; otherwise the member gets the room
    // less its margins, but not below 0.
    float free = room - member.margin().across();
    return member.isWidthGiven() && !member.anchor().fillsAcross() ? member.neededWidth() : std::max(0.f, free);
}

void Column::place() {
    auto room = this->room();
    auto members = this->members();
    std::vector<float> heights;
    float taken = gaps(members.size(), _spacing), growing = 0;
    for (auto* member : members) {
        // Growing members enter with 0, so that taken holds just their margins; their heights
        // follow once the rest is known.
        heights.push_back(member->grow() > 0 ? 0 : member->neededHeight(widthIn(*member, room.width)));
        taken += heights.back() + member->margin().along();
        growing += member->grow();
    }
    float left = std::max(0.f, room.height - taken);
    auto share = shareOf(_align);
    // Growing members use up the free height, so alignment has something to shift only without
    // them. In a column that is too low left is 0: nothing shrinks, and the members run over its
    // end.
    float y = room.y + (growing > 0 ? 0 : left * (1 - share.y));
    if (_reversed) y = room.y + room.height - (growing > 0 ? 0 : left * (1 - share.y));
    for (std::size_t i = 0; i < members.size(); ++i) {
        auto& member = *members[i];
        auto margin = member.margin();
        // With 150 left and grow values of 1 and 2, the heights are 50 and 100.
        if (member.grow() > 0) heights[i] = left * member.grow() / growing;
        float width = widthIn(member, room.width);
        float x = room.x + margin.left + (room.width - margin.across() - width) * share.x;
        float step = heights[i] + margin.along();
        if (_reversed) y -= step;
        member.assign({x, y + margin.top, width, heights[i]});
        y += _reversed ? -_spacing : step + _spacing;
    }
}

float Column::neededWidth() {
    float width = 0;
    for (auto* member : members()) width = std::max(width, outerWidth(*member));
    return width + _padding.across();
}

// Growing members count with the height they need themselves, unlike in place().
float Column::neededHeight(float width) {
    auto members = this->members();
    float height = _padding.along() + gaps(members.size(), _spacing);
    for (auto* member : members)
        height += member->neededHeight(widthIn(*member, width - _padding.across())) + member->margin().along();
    return height;
}

// ---- grid --------------------------------------------------------------------------------------------------------
void Grid::setColumns(int columns) {
    if (std::exchange(_columns, columns) != columns) rect().contentChanged();
}

void Grid::setCell(Size cell) {
    if (!(std::exchange(_cell, cell) == cell)) rect().contentChanged();
}

// Without a number of columns, n cells and n - 1 gaps must fit: a room of 320 with cells of 100
// and a spacing of 10 gives 330.5 / 110, so 3. The half unit forgives rounding. At least one
// column remains, since the index is divided by it.
Grid::Cells Grid::cells(float room) const {
    auto members = this->members();
    Cells cells{_columns, _cell.width, {}};
    if (cells.columns <= 0)
        cells.columns = _cell.width > 0 ? std::max(1, int((room + _spacing + 0.5f) / (_cell.width + _spacing)))
                                        : std::max(1, int(members.size()));
    if (cells.width < 0) cells.width = (room - gaps(std::size_t(cells.columns), _spacing)) / float(cells.columns);
    for (std::size_t i = 0; i < members.size(); ++i) {
        if (i % std::size_t(cells.columns) == 0) cells.heights.push_back(std::max(0.f, _cell.height));
        // With an automatic height each row starts at 0 and rises to its highest member, measured
        // at the final cell width.
        if (_cell.height < 0)
            cells.heights.back() = std::max(cells.heights.back(), members[i]->neededHeight(cells.width));
    }
    return cells;
}

void Grid::place() {
    auto room = this->room();
    auto members = this->members();
    auto cells = this->cells(room.width);
    auto share = shareOf(_align);
    float width = float(cells.columns) * cells.width + gaps(std::size_t(cells.columns), _spacing);
    float left = room.x + std::max(0.f, room.width - width) * share.x, y = room.y;
    for (std::size_t i = 0; i < members.size(); ++i) {
        auto column = i % std::size_t(cells.columns), row = i / std::size_t(cells.columns);
        if (column == 0 && i > 0) y += cells.heights[row - 1] + _spacing;
        // Six members in four columns leave two cells empty in the last row. Centered, with cells
        // of 100 and a spacing of 10, it moves right by 2 * 110 * 0.5 = 110. Changing left is fine
        // here because no row follows.
        if (column == 0 && members.size() - i < std::size_t(cells.columns))    // a short last row is aligned, too
            left += float(std::size_t(cells.columns) + i - members.size()) * (cells.width + _spacing) * share.x;
        members[i]->assign({left + float(column) * (cells.width + _spacing), y, cells.width, cells.heights[row]});
    }
}

float Grid::neededWidth() {
    auto members = this->members();
    float cell = _cell.width;
    if (cell < 0)
        for (auto* member : members) cell = std::max(cell, member->neededWidth());
    // Without a number of columns the grid asks for the width of one row with everything in it.
    auto columns = _columns > 0 ? std::size_t(_columns) : members.size();
    return std::max(0.f, cell) * float(columns) + gaps(columns, _spacing) + _padding.across();
}

float Grid::neededHeight(float width) {
    auto cells = this->cells(width - _padding.across());
    float height = _padding.along() + gaps(cells.heights.size(), _spacing);
    for (float row : cells.heights) height += row;
    return height;
}

// ---- ring --------------------------------------------------------------------------------------------------------
void Ring::place() {
    auto members = this->members();
    auto middle = room().middle();
    // On a full circle the last member must not land on the first, so four stand 90 degrees apart.
    // An open arc has members at both ends: three over 180 degrees stand at 0, 90 and 180. The
    // minimum of 1 avoids dividing by zero for a single member.
    float steps = std::abs(_angle) >= 360 ? float(members.size()) : std::max(1.f, float(members.size()) - 1);
    for (std::size_t i = 0; i < members.size(); ++i) {
        float angle = glm::radians(_from + _angle * float(i) / steps);
        float width = members[i]->neededWidth(), height = members[i]->neededHeight(width);
        // Sine across and minus cosine down put 0 degrees above the middle; half the size is taken
        // off because assign() wants the upper left corner.
        members[i]->assign({middle.x + std::sin(angle) * _radius - width / 2,
                            middle.y - std::cos(angle) * _radius - height / 2, width, height});
    }
}

}
