#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick {

/// Darkens the whole screen but for its own rectangle: a hole that can be moved and made larger like any widget. It
/// takes no pointer. With an `edge` it is framed by a line that glows.
class Cutout final : public Widget {
public:
    Color color() const { return _color; }
    void setColor(Color color) { _color = color; }
    float borderScale() const { return _borderScale; }
    void setBorderScale(float scale) { _borderScale = scale; }    ///< 2: its corners are half as round
    void draw(Painter& painter, const Area& box) override;

private:
    Color _color{0, 0, 0, 0.6f};
    std::optional<Color> _edge;
    float _radius = 14, _borderScale = 1;
    FIELDS(_color, _edge, _radius, _borderScale)
};

}
