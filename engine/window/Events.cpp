/*
 * Translates SDL events into InputEvents for the window's loop. Positions and movements come out
 * in pixels, whether SDL gave them in window units or as fractions of the window. The one state
 * kept between calls is the table of fingers, so the same reader has to see a finger's whole path
 * from down to up.
 */
#include "engine/window/Events.h"

#include <SDL2/SDL_events.h>
#include <SDL2/SDL_stdinc.h>

namespace tindlewick {

using Kind = InputEvent::Kind;

// Gives a finger the lowest free slot, or a new one at the end. With fingers 71 and 72 down as 0
// and 1, lifting 71 empties slot 0, and the next finger, 73, becomes 0 while 72 stays 1.
int EventReader::numberOf(std::int64_t finger) {
    auto known = std::ranges::find(_fingers, std::optional(finger));
    if (known == _fingers.end()) known = std::ranges::find(_fingers, std::optional<std::int64_t>());
    if (known == _fingers.end()) known = _fingers.emplace(known);
    *known = finger;
    return int(known - _fingers.begin());
}

static InputEvent atMouse(Kind kind, int x, int y, float scale) {
    InputEvent event{.kind = kind};
    event.position = glm::vec2(x, y) * scale;
    return event;
}

static InputEvent ofKey(const SDL_KeyboardEvent& key) {
    InputEvent event{.kind = key.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp};
    // Android's back button thus acts as Escape.
    event.key = key.keysym.scancode == SDL_SCANCODE_AC_BACK ? SDL_SCANCODE_ESCAPE : key.keysym.scancode;
    event.shift = key.keysym.mod & KMOD_SHIFT;
    event.control = key.keysym.mod & (KMOD_CTRL | KMOD_GUI);    // the command key of a Mac
    event.isRepeat = key.repeat;
    return event;
}

std::optional<InputEvent> EventReader::read(const SDL_Event& event, glm::vec2 windowSize, float scale) {
    switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        auto kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::PointerDown : Kind::PointerUp;
        auto button = atMouse(kind, event.button.x, event.button.y, scale);
        // Negative numbers keep mouse buttons apart from fingers, which count from 0: left is -1,
        // right is -3.
        button.pointer = -int(event.button.button);
        return button;
    }
    case SDL_MOUSEMOTION: {
        auto move = atMouse(Kind::PointerMove, event.motion.x, event.motion.y, scale);
        move.delta = glm::vec2(event.motion.xrel, event.motion.yrel) * scale;
        return move;
    }
    case SDL_MOUSEWHEEL: {
        auto wheel = atMouse(Kind::Wheel, event.wheel.mouseX, event.wheel.mouseY, scale);
        // Counted in wheel steps, not window units, so the scale stays out of it.
        wheel.delta = {event.wheel.preciseX, event.wheel.preciseY};
        return wheel;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        auto& finger = event.tfinger;
        InputEvent touch{.kind = event.type == SDL_FINGERDOWN ? Kind::PointerDown
                                 : event.type == SDL_FINGERUP ? Kind::PointerUp
                                                              : Kind::PointerMove};
        touch.pointer = numberOf(finger.fingerId);
        // SDL gives 0 to 1 across the window: 0.5 in a window 1280 wide at scale 2 is pixel 1280.
        touch.position = glm::vec2(finger.x, finger.y) * windowSize * scale;
        touch.delta = glm::vec2(finger.dx, finger.dy) * windowSize * scale;
        // Freed only after the number is in the event, so that the lift still carries the finger's
        // own number.
        if (event.type == SDL_FINGERUP) _fingers[touch.pointer].reset();
        return touch;
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP: return ofKey(event.key);
    case SDL_TEXTINPUT: {
        InputEvent typed{.kind = Kind::Text};
        typed.text = event.text.text;
        return typed;
    }
    case SDL_TEXTEDITING: {
        InputEvent composition{.kind = Kind::Composition};
        composition.text = event.edit.text;
        composition.caret = event.edit.start;
        return composition;
    }
    // Comes instead of the plain event when a composition outgrows its fixed buffer, because the
    // window asks for it with a hint.
    case SDL_TEXTEDITING_EXT: {
        InputEvent composition{.kind = Kind::Composition};
        composition.text = event.editExt.text;
        composition.caret = event.editExt.start;
        SDL_free(event.editExt.text);    // SDL leaves a long one to its reader
        return composition;
    }
    default: return std::nullopt;
    }
}

}
