#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick {

/// Places what is in its rectangle, in order, and is as large as that needs where its own size is "auto".
/// Inactive and floating widgets are left out.
class LayoutGroup : public Widget {
public:
    float spacing() const { return _spacing; }
    void setSpacing(float spacing);
    void setPadding(Edges padding);
    virtual void place() = 0;

protected:
    std::vector<Rect*> members() const;
    float _spacing = 0;
    Edges _padding;
    Align _align = Align::Center;
    FIELDS(_spacing, _padding, _align)
};

/// Beside each other. Widgets without a height of their own are as high as the row.
class Row : public LayoutGroup {
public:
    void place() override;
    float neededWidth() override;
    float neededHeight(float width) override;

private:
    bool _reversed = false;
    FIELDS(_reversed)
};

/// Below each other. Widgets without a width of their own are as wide as the column.
class Column : public LayoutGroup {
public:
    void place() override;
    float neededWidth() override;
    float neededHeight(float width) override;

private:
    bool _reversed = false;
    FIELDS(_reversed)
};

/// Rows of equal cells, filled from the upper left. Without a number of columns, as many as fit.
class Grid : public LayoutGroup {
public:
    void place() override;
    float neededWidth() override;
    float neededHeight(float width) override;

private:
    int _columns = 0;
    vec2 _cell{0};    // 0: shares the width, is as high as its highest member
    FIELDS(_columns, _cell)
};

/// On a circle around the middle, clockwise from an angle.
class Ring : public LayoutGroup {
public:
    void place() override;

private:
    float _radius = 100, _from = 0, _angle = 360;    // degrees; 0 is up
    FIELDS(_radius, _from, _angle)
};

}
