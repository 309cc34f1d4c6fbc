#include "engine/base/InputEvents.h"

#include "engine/base/Application.h"

namespace tindlewick {

InputEvents::InputEvents(Application& application) {
    application.addPass(Moment::Input, [this] {
        // What is typed before such a key belongs to the field that it leaves, also when frames are slow.
        auto leaves = [](const InputEvent& event) {
            constexpr int enter = 40, escape = 41, tab = 43;
            return event.kind == InputEvent::Kind::KeyDown
                   && (event.key == enter || event.key == escape || event.key == tab);
        };
        auto end = std::ranges::find_if(_coming, leaves);
        if (end == _coming.begin() && end != _coming.end()) ++end;
        _present.assign(std::make_move_iterator(_coming.begin()), std::make_move_iterator(end));
        _coming.erase(_coming.begin(), end);
        for (auto& event : _present)
            if (event.pointer <= InputEvent::mouse && event.kind <= InputEvent::Kind::PointerUp)
                _mousePosition = event.position;
    });
}

}
