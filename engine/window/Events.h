#pragma once

#include "engine/base/InputEvents.h"

#include <optional>

union SDL_Event;

namespace tindlewick {

/// Turns SDL's events into the game's, and numbers the fingers that touch the screen.
class EventReader {
public:
    /// scale: pixels to one unit of the window. None for what the game need not know.
    std::optional<InputEvent> read(const SDL_Event& event, glm::vec2 windowSize, float scale);

private:
    int numberOf(std::int64_t finger);
    std::vector<std::optional<std::int64_t>> _fingers;
};

}
