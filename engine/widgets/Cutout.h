#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick {

/// Darkens the whole screen but for its own rectangle: a hole that can be moved and made larger like any widget. It
/// takes no pointer.
class Cutout final : public Widget {
public:
    Color color() const { return _color; }
    void setColor(Color color) { _color = color; }
    void draw(Painter& painter, const Area& box) override;

private:
    Color _color{0, 0, 0, 0.6f};
    float _radius = 14;
    FIELDS(_color, _radius)
};

}
