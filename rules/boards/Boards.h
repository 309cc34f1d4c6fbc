#pragma once

#include "protocol/BoardRecords.h"

#include <filesystem>

namespace tindlewick::board {

struct DrawnBoard {
    std::string name;
    Layout layout;
};

/// All boards that designers drew, for whoever plays without a scene.
std::vector<DrawnBoard> loadBoards(const std::filesystem::path& assets);

}
