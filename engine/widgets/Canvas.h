#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick {

ENUM(CanvasSpace, std::int32_t, Overlay = 0, World)

/// The root of an interface. An overlay covers the screen, one unit of the theme for each of the screen's; a canvas in
/// the world lies in the plane of its transform, as the main camera sees it: scale it to 0.01, and a label of 32 units
/// is a third of a square high. One below another canvas only sorts: its branch is drawn above all that has a lower
/// order.
class Canvas final : public Component {
public:
    static constexpr std::string_view companion = "Rect";

    CanvasSpace space() const { return _space; }
    int order() const { return _order; }    ///< higher ones lie above; among equals the later one
    void setOrder(int order) { _order = order; }
    Rect* hit(vec2 pixel) const;    ///< the topmost widget that takes the pointer, on this canvas alone

private:
    friend class Interface;
    void Enabled() override;
    void Disabled() override;
    CanvasSpace _space = CanvasSpace::Overlay;
    int _order = 0;
    FIELDS(_space, _order)
};

/// Keeps its rectangle away from the edge of the screen, as far as the theme says. It belongs on a node that fills the
/// part of the screen where nothing is covered.
class ScreenMargin final : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    Edges edges() const;

private:
    bool _across = true, _down = true;
    FIELDS(_across, _down)
};

}
