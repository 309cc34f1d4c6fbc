#include "engine/base/InputEvents.h"

#include "engine/base/Application.h"

namespace tindlewick {

InputEvents::InputEvents(Application& application) {
    application.addPass(Moment::Input, [this] {
        _present.clear();
        _present.swap(_coming);
        for (auto& event : _present)
            if (event.pointer <= InputEvent::mouse && event.kind <= InputEvent::Kind::PointerUp)
                _mousePosition = event.position;
    });
}

}
