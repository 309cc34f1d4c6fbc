/*
 * Reads the drawn boards from the asset folder into plain layouts, with a temporary application
 * whose library and random source serve for the loading.
 */
#include "rules/boards/Boards.h"

#include "engine/base/Application.h"
#include "rules/boards/EditorLayout.h"

namespace tindlewick::board {

std::vector<DrawnBoard> loadBoards(const std::filesystem::path& assets) {
    constexpr std::string_view folder = "Layouts/";
    Application application({.seed = ~0ull});    // its ids must not be those of a match's pawns
    // Must come before toLayout, which draws its ids from the current application.
    Entered entered(&application);
    auto& library = application.get<Library>();
    auto source = std::make_shared<FolderSource>(assets);
    library.setSource(source);
    std::vector<DrawnBoard> boards;
    for (auto& path : source->list())
        if (path.starts_with(folder)) {
            // "Layouts/Hill.json" is asked for as "Layouts/Hill" and listed as "Hill".
            auto name = path.substr(0, path.rfind('.'));
            boards.push_back({name.substr(folder.size()), library.asset<EditorLayout>(name).toLayout()});
        }
    return boards;
}

}
