#pragma once

#include <functional>

namespace tindlewick::config {

/// The program on a desktop that has installed the game and brings its updates. Without one there is nothing to start.
struct Launcher {
    std::function<void()> start;
};

}
