#pragma once

#include "engine/base/Screen.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

ENUM(CanvasSpace, std::int32_t, Overlay = 0, World)

/// The root of an interface. An overlay covers the screen, one unit of the theme for each of the screen's; a canvas in
/// the world lies in the plane of its transform. One below another canvas only sorts by its own order.
class Canvas final : public Component {
public:
    static constexpr std::string_view companion = "Rect";

    CanvasSpace space() const { return _space; }
    int order() const { return _order; }    ///< higher ones lie above; among equals the later one
    void setOrder(int order) { _order = order; }
    float unit() const;    ///< pixels for a unit
    bool isRoot() const;

    /// The topmost widget under a point that takes the pointer, on this canvas alone.
    Rect* hit(vec2 pixel) const;

private:
    CanvasSpace _space = CanvasSpace::Overlay;
    int _order = 0;
    FIELDS(_space, _order)
};

/// Fills the canvas as far as nothing of the screen's edge or notch lies in the way, less the theme's margins.
class SafeArea final : public Component {
public:
    static constexpr std::string_view companion = "Rect";

private:
    bool _margins = true;
    FIELDS(_margins)
};

}
