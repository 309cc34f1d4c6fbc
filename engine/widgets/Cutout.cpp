#include "engine/widgets/Cutout.h"

#include "engine/widgets/Interface.h"
#include "engine/widgets/Painter.h"

namespace tindlewick {

COMPONENT(Cutout, Widget)

void Cutout::draw(Painter& painter, const Area& box) {
    auto screen = Interface::current().size();
    painter.ring(box, _radius, _color, 2 * (screen.x + screen.y));    // its round corners lie far outside
}

}
