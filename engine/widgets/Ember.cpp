#include "engine/widgets/Ember.h"

#include "engine/widgets/Bar.h"
#include "engine/widgets/Theme.h"

namespace tindlewick {

COMPONENT(Ember, Widget)

void Ember::Created() { _bar = findAbove<Bar>(); }

void Ember::LateUpdate() {
    auto& rect = this->rect();
    rect.setAtX(rect.above()->width() * _bar->shown() - rect.width() / 2);
    _next -= Application::current().deltaTime();
    if (_next > 0) return;
    _next = Theme::current().motion("flicker");
    transform().setLocalScale(vec3(_random.range(0.9f, 1.1f)));
}

}
