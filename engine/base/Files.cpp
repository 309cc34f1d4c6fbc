#include "engine/base/Files.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <fmt/format.h>
#include <fstream>
#include <stdexcept>
#include <unistd.h>

namespace tindlewick {

std::string readFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary | std::ios::ate);
    if (!in || std::filesystem::is_directory(file))
        throw std::runtime_error(fmt::format("{} can't be read", file.string()));
    std::string content(std::size_t(in.tellg()), '\0');
    in.seekg(0).read(content.data(), std::streamsize(content.size()));
    if (!in) throw std::runtime_error(fmt::format("{} can't be read to its end", file.string()));
    return content;
}

void writeFile(const std::filesystem::path& file, std::string_view content) {
    auto fail = [&] {
        throw std::runtime_error(fmt::format("{} can't be written: {}", file.string(), std::strerror(errno)));
    };
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    auto fresh = file;
    fresh += ".new";
    int handle = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    if (handle < 0) fail();
    bool whole = true;
    for (auto rest = content; whole && !rest.empty();) {
        auto written = ::write(handle, rest.data(), rest.size());
        if (written < 0) whole = errno == EINTR;
        else rest.remove_prefix(std::size_t(written));
    }
    whole = whole && ::fsync(handle) == 0;
    if (::close(handle) != 0 || !whole) {
        ::unlink(fresh.c_str());
        fail();
    }
    if (::rename(fresh.c_str(), file.c_str()) != 0) fail();
}

void readRecord(const std::filesystem::path& file, const Type& type, void* into) {
    try {
        readJson(readFile(file), type, into);
    } catch (const JsonError& error) { throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what())); }
}

}
