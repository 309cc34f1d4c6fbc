/*
 * Draws the flame in a pass of its own, with a shader that gets the screen's size, the foot, the
 * time and the flame's size.
 */
#include "game/UI/Title/Flame.h"

namespace tindlewick::title {

COMPONENT(Flame, Component)

void Flame::Created() {
    auto& application = Application::current();
    if (!application.find<graphics::Device>()) return;    // nobody looks
    _program = std::make_unique<graphics::Program>("Flame");
    // The pass holds a Ref, not a bare pointer, so it does nothing once the component is gone.
    application.addPass(Moment::Drawing, [flame = Ref(this)] {
        if (flame && flame->isActive()) flame->draw();
    });
}

void Flame::draw() const {
    auto& application = Application::current();
    _program->use();
    _program->set("screen", application.get<graphics::Device>().size());
    _program->set("foot", _foot);
    _program->set("time", {float(application.time()), _size});
    glDisable(GL_BLEND);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}
