#pragma once

#include "engine/scene/Component.h"
#include "engine/widgets/Measures.h"

namespace tindlewick {

class Canvas;
class Drawn;
class Interface;
class LayoutGroup;
class OpacityGroup;
class ScreenMargin;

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

    /// From the anchors to the pivot: what others call the anchored position. In a layout group, from its place there.
    vec2 at() const;
    void setAt(vec2 at);
    void setAtX(float x) { setAt({x, at().y}); }
    void setAtY(float y) { setAt({at().x, y}); }

    vec2 smallest() const { return _smallest; }
    void setSmallest(vec2 size);

    Anchors anchor() const { return _anchor; }
    void setAnchor(Anchors anchor);
    vec2 pivot() const;
    void setPivot(vec2 pivot);    ///< `at` stays, so the widget moves
    Edges margin() const { return _margin; }
    void setMargin(Edges margin);
    float grow() const { return _grow; }
    void setGrow(float grow);
    bool isFloating() const { return _floating; }
    void setFloating(bool floating);

    /// Where it shows, in pixels from the upper left corner of the window; of a turned widget the box around it.
    Area onScreen() const;
    vec2 toScreen(vec2 local = {0, 0}) const;    ///< from the pivot, y up, to pixels
    vec2 fromScreen(vec2 pixel) const;           ///< and back
    bool isUnder(vec2 pixel) const;              ///< whether it lies there, whatever lies above it
    Area box() const;                            ///< as the painter sees it: the pivot is the origin, y down

    Rect* above() const;
    Canvas* canvas() const;    ///< the one that is its root
    void contentChanged();     ///< widgets say so when what they need may have another size

    // ---- for layout groups
    float neededWidth();    ///< without its margin
    float neededHeight(float width);
    bool isWidthGiven() const { return _size.width >= 0; }
    bool isHeightGiven() const { return _size.height >= 0; }
    void assign(const Area& box);          ///< its place below the upper left corner of the one above
    const std::vector<Rect*>& inside();    ///< what is active below it, in order
    bool isEmptyGroup();                   ///< it takes no room, and no gap beside it

private:
    friend class Interface;
    friend class Painting;
    friend class Hitting;
    struct Part {
        Ref<Component> component;
        Drawn* drawn;
    };
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Moved() override;
    const std::vector<Part>& parts();
    void join(Rect* above);
    void childrenChanged();
    void forgetNeeds();
    bool needsChanged();
    void changed();    // its place or size, as authored
    void placeByAnchors(vec2 above);
    void placeInside();
    void moveTo(vec2 local);
    void adoptMove() const;

    Anchors _anchor;
    vec2 _pivot{NAN};    // not given: that of the anchors
    mutable vec2 _at{0};
    Size _size;
    Edges _margin;             // where the anchors fill, and around it in a layout group
    float _grow = 0;           // its share of what a row or column has left
    bool _floating = false;    // no layout group places it
    vec2 _smallest{0}, _largest{1e9f};
    FIELDS(_anchor, _pivot, _at, _size, _margin, _grow, _floating, _smallest, _largest)

    Rect* _above = nullptr;
    std::vector<Rect*> _inside;
    std::vector<Part> _parts;
    std::size_t _componentCount = 0;
    LayoutGroup* _group = nullptr;
    OpacityGroup* _opacity = nullptr;
    ScreenMargin* _screenMargin = nullptr;
    Canvas* _canvas = nullptr;
    vec2 _laid{0};               // its size
    mutable vec2 _written{0};    // its local position, as the layout left it
    struct Needs {
        float width = -1, heightFor = -1, height = -1;
    } _needs, _before;
    bool _insideStale = true, _placeStale = true, _queued = false, _placed = false, _hidesOutside = false;
};

}
