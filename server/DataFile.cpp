/*
 * Keeps documents in a file of blocks: write appends what changed as one block, and the
 * constructor plays the blocks back in order, the later ones winning. _size is the length up to
 * which the file is known to be good; the constructor and a failed write cut the file back to it.
 * Once isCrowded finds too much old matter, rewrite can put a single block in place of them all.
 */
#include "server/DataFile.h"

#include "engine/base/Files.h"

#include <cerrno>
#include <charconv>
#include <cstring>
#include <fcntl.h>
#include <unistd.h>

namespace tindlewick::server {
namespace {

constexpr std::string_view mark = "\nblock ";

// Eight bytes at a time: the whole file is checked at each start.
std::uint64_t hashOf(std::string_view text) {
    std::uint64_t hash = 0xCBF29CE484222325 ^ text.size();
    for (; text.size() >= 8; text.remove_prefix(8)) {
        std::uint64_t word;
        std::memcpy(&word, text.data(), 8);
        hash = (hash ^ word) * 0x9E3779B97F4A7C15;
        hash ^= hash >> 32;
    }
    for (unsigned char c : text) hash = (hash ^ c) * 0x100000001B3;
    return hash;
}
// Only reading accepts this one; new blocks are written with hashOf.
std::uint64_t olderHashOf(std::string_view text) {
    std::uint64_t hash = 0xCBF29CE484222325;
    for (unsigned char c : text) hash = (hash ^ c) * 0x100000001B3;
    return hash;
}

// "\nblock HASH SIZE\n", then SIZE bytes: a line for each document, its key and its JSON.
std::string blockOf(const DataFile::Documents& documents) {
    // Reading splits a line at its first space and ends it at the newline, so a key may hold
    // neither, and the JSON no raw newline. An empty JSON leaves nothing behind the space, which
    // is read as a removal.
    std::string body;
    for (auto& [key, json] : documents) (body += key) += ' ', (body += json) += '\n';
    return fmt::format("{}{:016x} {}\n{}", mark, hashOf(body), body.size(), body);
}

struct Head {
    std::uint64_t hash = 0;
    std::size_t size = 0, length = 0;
};
// Expects the text right behind the mark; length counts the head with its newline.
// "00000000000000ff 5" and a newline give hash 255, size 5 and length 19.
std::optional<Head> readHead(std::string_view text) {
    Head head;
    auto end = text.data() + text.size();
    auto hash = std::from_chars(text.data(), end, head.hash, 16);
    if (hash.ec != std::errc() || hash.ptr == end || *hash.ptr != ' ') return {};
    auto size = std::from_chars(hash.ptr + 1, end, head.size);
    if (size.ec != std::errc() || size.ptr == end || *size.ptr != '\n') return {};
    head.length = std::size_t(size.ptr + 1 - text.data());
    return head;
}

}

DataFile::DataFile(std::filesystem::path file) : _path(std::move(file)) {
    if (std::filesystem::exists(_path)) read(readFile(_path));
    else if (_path.has_parent_path()) std::filesystem::create_directories(_path.parent_path());
    _file = ::open(_path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (_file < 0) throw std::runtime_error(fmt::format("{} can't be written", _path.string()));
    if (::ftruncate(_file, off_t(_size)) != 0) throw std::runtime_error("the end of the data file can't be cut off");
}
DataFile::~DataFile() {
    if (_file >= 0) ::close(_file);
}

void DataFile::read(const std::string& content) {
    std::string_view rest = content;
    bool damaged = false;
    while (!rest.empty()) {
        // An append cut off within the mark itself is no damage.
        if (mark.starts_with(rest)) break;
        auto start = rest.find(mark);
        damaged |= start != 0;
        if (start == rest.npos) break;
        rest.remove_prefix(start + mark.size());
        auto head = readHead(rest);
        if (!head || rest.size() - head->length < head->size) {
            // The last write didn't come to its end: nobody had an answer to it.
            bool isLast = rest.find(mark) == rest.npos;
            // A head that was cut off has no newline yet, so one that has it and still can't be
            // read is damage even at the end.
            damaged |= !isLast || (!head && rest.find('\n') != rest.npos);
            if (isLast) break;
            continue;
        }
        auto body = rest.substr(head->length, head->size);
        // After a mismatch the search goes on right behind the mark, not behind the body: a wrong
        // size could otherwise skip good blocks.
        if (hashOf(body) != head->hash && olderHashOf(body) != head->hash) {
            damaged = true;
            continue;
        }
        rest.remove_prefix(head->length + head->size);
        _size = content.size() - rest.size();
        while (!body.empty()) {
            auto line = body.substr(0, body.find('\n'));
            body.remove_prefix(line.size() + 1);
            auto space = std::min(line.find(' '), line.size());
            std::string key(line.substr(0, space));
            if (space + 1 < line.size()) _documents.set(key, std::string(line.substr(space + 1)));
            else _documents.erase(key);
        }
    }
    for (auto& [key, json] : _documents) _freshSize += key.size() + json.size();
    if (!damaged) return;
    // The copy comes before writeFile replaces the content; if copying throws, the file is still
    // as it was.
    keepAside();
    _fault =
        fmt::format("{0} is damaged; it is kept as {0}.damaged, and what could be read of it goes on", _path.string());
    Documents kept(_documents.begin(), _documents.end());
    writeFile(_path, blockOf(kept));
    // The constructor cuts the file to _size, which must now fit the new content and not the
    // damaged one.
    _size = std::filesystem::file_size(_path);
}

void DataFile::keepAside() const {
    auto aside = _path;
    aside += ".damaged";
    std::filesystem::copy_file(_path, aside, std::filesystem::copy_options::overwrite_existing);
}

void DataFile::write(const Documents& changed) {
    if (_file < 0 || changed.empty()) return;
    auto block = blockOf(changed);
    for (std::string_view rest = block; !rest.empty();) {
        auto written = ::write(_file, rest.data(), rest.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) {
            // Taken before ftruncate, which may set errno anew.
            auto reason = std::strerror(errno);
            [[maybe_unused]] auto cut = ::ftruncate(_file, off_t(_size));
            throw std::runtime_error(fmt::format("{} can't be written: {}", _path.string(), reason));
        }
        rest.remove_prefix(std::size_t(written));
    }
    _size += block.size();
}

// With 10 MiB fresh at the last start or rewrite, the file is crowded above 72 MiB.
bool DataFile::isCrowded() const { return _file >= 0 && _size > 4 * _freshSize + 32 * 1024 * 1024; }

void DataFile::rewrite(const Documents& all) {
    if (_file < 0) return;
    auto block = blockOf(all);
    writeFile(_path, block);
    // Opened again by name, so that later blocks go to the file now found there, even if writeFile
    // has put a new one in the old one's place.
    int fresh = ::open(_path.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC);
    if (fresh < 0) throw std::runtime_error(fmt::format("{} can't be written", _path.string()));
    ::close(std::exchange(_file, fresh));
    _size = _freshSize = block.size();
}

}
