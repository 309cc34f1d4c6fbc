#pragma once

#include "game/Core/Communication/Types/Board.h"

#include <filesystem>

namespace tindlewick::board {

struct Board {
    std::string name;
    Layout layout;
};

/// All boards that designers drew, for whoever plays without a scene.
std::vector<Board> loadBoards(const std::filesystem::path& assets);

}
