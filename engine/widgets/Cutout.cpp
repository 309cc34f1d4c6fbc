#include "engine/widgets/Cutout.h"

#include "engine/widgets/Interface.h"
#include "engine/widgets/Painter.h"

namespace tindlewick {

COMPONENT(Cutout, Widget)

void Cutout::draw(Painter& painter, const Area& box) {
    auto screen = Interface::current().size();
    const float radius = std::min(_radius / std::max(_borderScale, 0.01f), std::min(box.width, box.height) / 2);
    painter.ring(box, radius, _color, 2 * (screen.x + screen.y));    // its round corners lie far outside
    if (!_edge || box.width < 1 || box.height < 1) return;
    constexpr int steps = 12;
    constexpr float line = 4, glow = 4;
    for (int i = 0; i < steps; ++i) {
        const float away = 2 * line + float(i) * glow, left = 1 - float(i) / steps;
        painter.ring(box.grown(away), radius + away, _edge->withAlpha(0.5f * left * left), glow);
    }
    painter.ring(box.grown(line), radius + line, {0, 0, 0, 0.8f}, line);
    painter.ring(box, radius, *_edge, line);
}

}
