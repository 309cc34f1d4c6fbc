#pragma once

#include <cstdint>
#include <glm/glm.hpp>
#include <string>
#include <vector>

namespace tindlewick {

/// One thing that mouse, touch or keyboard did. Places are in pixels of the window, from its upper left corner.
struct InputEvent {
    enum class Kind : std::uint8_t {
        PointerDown,
        PointerMove,
        PointerUp,
        PointerCancel,
        Wheel,
        KeyDown,
        KeyUp,
        Text,          // typed, whole characters
        Composition    // what an input method shows before it is typed
    };
    static constexpr int mouse = -1;    // left button; fingers count from 0, further buttons from -2 down

    Kind kind{};
    int pointer = mouse;
    glm::vec2 position{0}, delta{0};    // delta: of a move, or the turns of the wheel
    int key = 0;                        // by place on the keyboard, as SDL numbers them
    bool shift = false, control = false, isRepeat = false;
    std::string text;
    int caret = 0;    // inside a composition
};

/// The events of the present frame, in order: the window adds them before a step, and so may a test.
class InputEvents {
public:
    explicit InputEvents(class Application& application);
    void add(InputEvent event) { _coming.push_back(std::move(event)); }
    const std::vector<InputEvent>& all() const { return _present; }
    glm::vec2 mousePosition() const { return _mousePosition; }

private:
    std::vector<InputEvent> _coming, _present;
    glm::vec2 _mousePosition{-1};
};

}
