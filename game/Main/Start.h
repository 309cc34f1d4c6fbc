#pragma once

#include <functional>
#include <span>
#include <string>

namespace tindlewick {

/// What the command line asks of the game. An area adds its own flag with a row of the table in Start.cpp.
struct Start {
    std::string profile;     ///< keeps its data apart
    std::string server;      ///< instead of this machine's own
    std::string launcher;    ///< the program that updates the game
    bool showsFrameRate = false;
    std::function<void()> scene = boot;    ///< fills the first scene

    static void boot();
    static Start read(std::span<char*> arguments);    ///< throws std::invalid_argument, with the help
};

}
