#include "engine/scene/ContentCache.h"
#include "server/WebPages.h"

#include <fmt/format.h>

// What a content server publishes, made of assets/. It may run on the same folder again: old bundles stay, for players
// who are downloading them.
int main(int count, char** arguments) {
    if (count != 3) {
        fmt::print(stderr, "content ASSETS FOLDER: writes the bundles, index.json and the pages into FOLDER\n");
        return 2;
    }
    try {
        const std::filesystem::path assets = arguments[1], folder = arguments[2];
        auto index = tindlewick::bakeContent(tindlewick::FolderSource(assets), folder);
        tindlewick::server::publishPages(assets / ".." / "server/data/pages", assets, folder);
        std::int64_t size = 0;
        for (auto& bundle : index.bundles) size += bundle.size;
        fmt::print("{} bundles, {:.1f} MB\n", index.bundles.size(), double(size) / 1'048'576);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
