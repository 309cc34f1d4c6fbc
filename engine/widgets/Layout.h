#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick {

/// Places what is in its rectangle, in order, and is as large as that needs where its own size is "auto".
/// Inactive and floating widgets are left out.
class LayoutGroup : public Widget {
public:
    float spacing() const { return _spacing; }
    void setPadding(Edges padding);
    virtual void place() = 0;

protected:
    std::vector<Rect*> members() const;
    Area room() const;    // of its rectangle, below its upper left corner
    float _spacing = 0;
    Edges _padding;
    Align _align = Align::Center;
    FIELDS(_spacing, _padding, _align)
};

/// Beside each other, from the left. Who has `grow` shares what the others leave, who fills downwards is as high as the
/// row. If it gets too narrow, widgets without a width of their own give way.
class Row : public LayoutGroup {
public:
    Row() { _align = Align::Left; }
    void place() override;
    float neededWidth() override;
    float neededHeight(float width) override;

private:
    std::vector<float> widths(float room) const;
    bool _reversed = false;    // from the right: the opponent's side
    bool _spread = false;      // from edge to edge, with equal gaps
    FIELDS(_reversed, _spread)
};

/// Below each other, from above. Widgets without a width of their own are as wide as the column, who has `grow` shares
/// what the others leave of its height.
class Column : public LayoutGroup {
public:
    Column() { _align = Align::Top; }
    void place() override;
    float neededWidth() override;
    float neededHeight(float width) override;

private:
    bool _reversed = false;
    FIELDS(_reversed)
};

/// Rows of equal cells, from the upper left. Without a number of columns, as many as fit.
class Grid : public LayoutGroup {
public:
    Grid() { _align = Align::TopLeft; }
    void setColumns(int columns);
    void setCell(Size cell);
    void place() override;
    float neededWidth() override;
    float neededHeight(float width) override;

private:
    struct Cells {
        int columns;
        float width;
        std::vector<float> heights;
    };
    Cells cells(float room) const;
    int _columns = 0;
    Size _cell;    // auto: an equal share of the width, as high as the highest of its row
    FIELDS(_columns, _cell)
};

/// On a circle around the middle, clockwise from an angle.
class Ring : public LayoutGroup {
public:
    void place() override;

private:
    float _radius = 100, _from = 0, _angle = 360;    // degrees; 0 is above
    FIELDS(_radius, _from, _angle)
};

/// Keeps its width and height in proportion where the height is "auto".
class Aspect final : public Widget {
public:
    float neededHeight(float width) override { return width / _ratio; }

private:
    float _ratio = 1;
    FIELDS(_ratio)
};

}
