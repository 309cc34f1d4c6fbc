/*
 * Reads and lists content by relative path, from a folder on disk or from texts in memory, which
 * hide files of the same path in the source behind them.
 */
#include "engine/scene/Content.h"

#include "engine/base/Files.h"

#include <algorithm>

namespace tindlewick {

std::optional<std::string> FolderSource::read(const std::string& path) const {
    auto file = (_folder / path).lexically_normal();
    std::error_code missing;
    // Two dots in a row are refused anywhere, even in a name like a..b. A missing file gives
    // nothing and doesn't throw.
    if (path.find("..") != path.npos || !std::filesystem::is_regular_file(file, missing)) return std::nullopt;
    return readFile(file);
}

std::vector<std::string> FolderSource::list() const {
    std::vector<std::string> all;
    std::error_code missing;
    // With the error code, a folder that can't be opened gives an empty list.
    for (auto& entry : std::filesystem::recursive_directory_iterator(_folder, missing))
        if (entry.is_regular_file()) all.push_back(entry.path().lexically_relative(_folder).generic_string());
    std::ranges::sort(all);
    return all;
}

std::optional<std::string> TextSource::read(const std::string& path) const {
    for (auto& [name, text] : _files)
        if (name == path) return text;
    return _rest ? _rest->read(path) : std::nullopt;
}

std::vector<std::string> TextSource::list() const {
    auto all = _rest ? _rest->list() : std::vector<std::string>();
    for (auto& [name, text] : _files)
        if (std::ranges::find(all, name) == all.end()) all.push_back(name);
    std::ranges::sort(all);
    return all;
}

}
