#pragma once

#include "engine/base/Files.h"
#include "engine/base/Replace.h"

// Terms, privacy policy and the like: pages for the browser, in the languages of the game. The game's own server shows
// them, and whoever publishes content elsewhere puts them beside it.
namespace tindlewick::server {

inline std::string pageText(const std::filesystem::path& file, const std::filesystem::path& assets) {
    auto text = readFile(file);
    replaceAll(text, "{credits}", readFile(assets / ".." / "CREDITS"));
    return text;
}

/// Under the names by which the game opens them.
inline void publishPages(const std::filesystem::path& pages, const std::filesystem::path& assets,
                         const std::filesystem::path& folder) {
    for (auto& page : std::filesystem::directory_iterator(pages))
        writeFile(folder / "pages" / page.path().stem(), pageText(page.path(), assets));
}

}
