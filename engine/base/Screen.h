#pragma once

#include <glm/glm.hpp>

namespace tindlewick {

/// The glass that the game is seen through, in pixels: the window keeps it right, cameras and canvases read it.
/// Application::current().get<Screen>()
struct Screen {
    glm::ivec2 size{1920, 1080};
    struct Notch {
        int left = 0, top = 0, right = 0, bottom = 0;
        friend bool operator==(const Notch&, const Notch&) = default;
    };
    Notch notch;             ///< what rounded corners, cameras and gesture bars take at each side
    int keyboard = 0;        ///< what an on-screen keyboard covers below
    bool isTouch = false;    ///< held in the hand: larger units, and no pointer that hovers
    friend bool operator==(const Screen&, const Screen&) = default;
};

}
