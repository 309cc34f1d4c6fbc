/*
 * Packs content into one file for each top folder, named by its SHA-256, and on the game's side
 * downloads, checks and reads such bundles in place of the shipped files. updateIndex has to run
 * before download, which works from the index it fetched. download writes bundles whose hash
 * matches into the folder, and only once all have arrived does install record the new set, let
 * open rebuild the tables and remove old files. read and list use those tables under the mutex.
 */
#include "engine/scene/ContentCache.h"

#include "engine/base/Files.h"
#include "engine/base/Hash.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

#include <deque>
#include <fstream>

namespace tindlewick {
namespace {

bool isIn(const ContentBundle& bundle, const std::string& label) { return label.empty() || bundle.name == label; }
// HUD/Icons/a.png gives HUD. A path without a slash gives itself, so such a file gets a bundle of
// its own.
std::string folderOf(const std::string& path) { return path.substr(0, path.find('/')); }

std::string readPart(const std::filesystem::path& file, std::int64_t start, std::int64_t size) {
    std::string part(std::size_t(size), '\0');
    std::ifstream in(file, std::ios::binary);
    if (!in.seekg(start).read(part.data(), size))
        throw std::runtime_error(fmt::format("{} can't be read", file.string()));
    return part;
}

}

ContentIndex bakeContent(const ContentSource& source, const std::filesystem::path& folder) {
    std::map<std::string, std::pair<std::vector<ContentCache::File>, std::string>> bundles;
    for (auto& path : source.list()) {
        auto content = source.read(path).value();
        auto& [files, all] = bundles[folderOf(path)];
        files.push_back({path, std::int64_t(content.size())});
        all += content;
    }
    ContentIndex index;
    for (auto& [name, bundle] : bundles) {
        // The header has to stay on one line, since open reads it up to the first line break. It
        // lists only sizes: the contents follow in the same order.
        auto content = toJson(bundle.first) + "\n" + bundle.second;
        auto hash = sha256(content);
        index.bundles.push_back({name, std::int64_t(content.size()), hash});
        auto file = folder / hash;
        if (!std::filesystem::exists(file) || readFile(file) != content) writeFile(file, content);
    }
    writeFile(folder / "index.json", toJson(index));
    return index;
}

ContentCache::ContentCache(std::filesystem::path folder, std::shared_ptr<ContentServer> server,
                           std::shared_ptr<ContentSource> shipped)
    : _folder(std::move(folder)), _server(std::move(server)), _shipped(std::move(shipped)) {
    if (!std::filesystem::exists(_folder / "installed.json")) return;
    guarded([&] {
        // A bundle that is missing or damaged drops out of _installed here, so downloadSize counts
        // it again.
        for (auto& bundle : fromJson<ContentIndex>(readFile(_folder / "installed.json")).bundles)
            if (isInstalled(bundle)) _installed.bundles.push_back(bundle);
        open();
    });
}

// A damaged file is taken away, so that it is downloaded again.
bool ContentCache::isInstalled(const ContentBundle& bundle) const {
    auto file = _folder / bundle.hash;
    std::error_code missing;
    if (bundle.hash.find('/') != bundle.hash.npos || !std::filesystem::is_regular_file(file, missing)) return false;
    if (sha256(readFile(file)) == bundle.hash) return true;
    std::filesystem::remove(file, missing);
    return false;
}

void ContentCache::open() {
    std::map<std::string, Place> places;
    std::vector<std::string> replaced;
    for (auto& bundle : _installed.bundles) {
        std::string line;
        std::ifstream in(_folder / bundle.hash, std::ios::binary);
        std::getline(in, line);
        // One more for the line break that getline takes off. After a header of 40 characters,
        // files of 10 and 5 bytes start at 41 and 51.
        auto start = std::int64_t(line.size()) + 1;
        for (auto& file : fromJson<std::vector<File>>(line)) {
            places[file.path] = {bundle.hash, start, file.size};
            start += file.size;
        }
        replaced.push_back(bundle.name);
    }
    // The tables are built before the lock is taken, so readers wait only for the exchange and see
    // either the old set or the new one.
    std::lock_guard lock(_mutex);
    _places = std::move(places);
    _replaced = std::move(replaced);
    ++_edition;
}

// Takes the whole new set, not an addition to the old one. Old files go last: until open has run,
// _places still leads to them.
void ContentCache::install(std::vector<ContentBundle> bundles) {
    _installed.bundles = std::move(bundles);
    writeFile(_folder / "installed.json", toJson(_installed));
    open();
    for (auto& entry : std::filesystem::directory_iterator(_folder)) {
        auto name = entry.path().filename().string();
        auto isNamed = [&](auto& index) {
            return std::ranges::find(index.bundles, name, &ContentBundle::hash) != index.bundles.end();
        };
        std::error_code ignored;
        // A SHA-256 in hex has 64 characters, so index.json and installed.json are passed over.
        // Published bundles stay too, so a download after clear can find them in the folder.
        if (name.size() == 64 && !isNamed(_installed) && !isNamed(_published)) std::filesystem::remove(entry, ignored);
    }
}

// ---- the server ----------------------------------------------------------------------------------------------------
Task<> ContentCache::updateIndex() { return updateIndex(shared_from_this()); }
// The static version holds the cache by a shared_ptr in its own frame, so the cache outlives the
// waits even if its owner lets go.
Task<> ContentCache::download(std::string label) { return download(shared_from_this(), std::move(label)); }

Task<> ContentCache::updateIndex(std::shared_ptr<ContentCache> cache) {
    auto text = co_await cache->_server->fetch("index.json", [](auto) {});
    cache->_published = fromJson<ContentIndex>(text);
}

std::vector<ContentBundle> ContentCache::published(const std::string& label) const {
    std::vector<ContentBundle> found;
    for (auto& bundle : _published.bundles)
        if (isIn(bundle, label)) found.push_back(bundle);
    return found;
}

std::int64_t ContentCache::downloadSize(const std::string& label) const {
    std::int64_t size = 0;
    for (auto& bundle : published(label))
        if (std::ranges::find(_installed.bundles, bundle) == _installed.bundles.end()) size += bundle.size;
    return size;
}

Task<> ContentCache::keep(std::shared_ptr<ContentCache> cache, ContentBundle bundle, Promise<std::string> arriving) {
    auto content = co_await arriving;
    // The throw ends download before install, so the old set stays in use. Bundles written earlier
    // are found by the next try.
    if (sha256(content) != bundle.hash) throw std::runtime_error(fmt::format("{} arrived damaged", bundle.name));
    writeFile(cache->_folder / bundle.hash, content);
}

Task<> ContentCache::download(std::shared_ptr<ContentCache> cache, std::string label) {
    auto wanted = cache->published(label);
    cache->_progress = {0, cache->downloadSize(label)};
    constexpr std::size_t atOnce = 8;    // most are small: it is the asking that takes time
    std::deque<std::pair<ContentBundle, Promise<std::string>>> coming;
    for (auto& bundle : wanted) {
        if (std::ranges::find(cache->_installed.bundles, bundle) != cache->_installed.bundles.end()) continue;
        if (cache->isInstalled(bundle)) {    // an earlier download got that far
            cache->_progress.downloaded += bundle.size;
            continue;
        }
        coming.emplace_back(bundle, cache->_server->fetch(bundle.hash, [cache](std::int64_t bytes) {
            cache->_progress.downloaded += bytes;
        }));
        if (coming.size() < atOnce) continue;
        co_await keep(cache, coming.front().first, coming.front().second);
        coming.pop_front();
    }
    for (; !coming.empty(); coming.pop_front()) co_await keep(cache, coming.front().first, coming.front().second);
    // install replaces the whole set, so what lies outside the label is carried over. With HUD and
    // Maps installed and the label HUD, wanted gets the published HUD and the installed Maps.
    for (auto& bundle : cache->_installed.bundles)
        if (!isIn(bundle, label)) wanted.push_back(bundle);
    cache->install(wanted);
}

void ContentCache::clear(const std::string& label) {
    auto kept = _installed.bundles;
    std::erase_if(kept, [&](auto& bundle) { return isIn(bundle, label); });
    install(kept);
}

// ---- reading -------------------------------------------------------------------------------------------------------
std::optional<std::string> ContentCache::read(const std::string& path) const {
    // Held while the file is read too: install removes old files only after open has had this
    // lock, so no bundle vanishes in the middle of a read.
    std::lock_guard lock(_mutex);
    if (auto place = _places.find(path); place != _places.end())
        return readPart(_folder / place->second.bundle, place->second.start, place->second.size);
    if (!_shipped || std::ranges::find(_replaced, folderOf(path)) != _replaced.end()) return std::nullopt;
    return _shipped->read(path);
}

std::vector<std::string> ContentCache::list() const {
    std::lock_guard lock(_mutex);
    std::vector<std::string> all;
    for (auto& path : _shipped ? _shipped->list() : std::vector<std::string>())
        if (std::ranges::find(_replaced, folderOf(path)) == _replaced.end()) all.push_back(path);
    for (auto& [path, place] : _places) all.push_back(path);
    std::ranges::sort(all);
    return all;
}

}
