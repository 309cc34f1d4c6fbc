#pragma once

#include "engine/scene/Component.h"
#include "engine/widgets/Measures.h"

namespace tindlewick {

class Canvas;
class Widget;
class LayoutGroup;

/// The place and size of a widget: every node of an interface has one. It hangs on anchors of the one above, or a
/// layout group places it. Sizes are right whenever they are asked for; laid out again is only what changed.
/// Units are those of the theme, y grows upwards, and scale and turn are those of the transform.
class Rect final : public Component {
public:
    static constexpr std::string_view companion = "Rect";    // a plain node among widgets has one too

    vec2 size() const;
    float width() const { return size().x; }
    float height() const { return size().y; }
    void setSize(Size size);
    void setWidth(float width) { setSize({width, _size.height}); }
    void setHeight(float height) { setSize({_size.width, height}); }

    vec2 at() const;    ///< from the anchors to the pivot: what others call the anchored position
    void setAt(vec2 at);
    void setAtX(float x) { setAt({x, at().y}); }
    void setAtY(float y) { setAt({at().x, y}); }

    Anchors anchor() const { return _anchor; }
    void setAnchor(Anchors anchor);
    vec2 pivot() const;
    void setPivot(vec2 pivot);    ///< `at` stays, so the widget moves
    void setMargin(Edges margin);
    void setGrow(float grow);
    void setFloating(bool floating);

    /// Its corners on the screen, in pixels from the upper left one; of a turned widget the box around it.
    Area onScreen() const;
    vec2 toScreen(vec2 local = {0, 0}) const;    ///< from the pivot, y up, to pixels
    vec2 fromScreen(vec2 pixel) const;           ///< and back
    bool isUnder(vec2 pixel) const;              ///< whether it shows there, whatever lies above it
    Area box() const;                            ///< as the painter sees it: the pivot is the origin, y down

    Canvas* canvas() const;
    Rect* parent() const;
    void layOutNow() const;    ///< all that is stale on this canvas
    void contentChanged();     ///< widgets call it when what they need may have changed its size

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    Anchors _anchor;
    vec2 _pivot{NAN};    // not given: that of the anchors
    vec2 _at{0};
    Size _size;
    Edges _margin;             // where the anchors fill, and around it in a layout group
    float _grow = 0;           // its share of what a row or column has left
    bool _floating = false;    // no layout group places it
    vec2 _least{0}, _most{1e9f};
    FIELDS(_anchor, _pivot, _at, _size, _margin, _grow, _floating, _least, _most)
};

}
