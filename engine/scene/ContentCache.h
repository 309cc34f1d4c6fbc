#pragma once

#include "engine/base/Waits.h"
#include "engine/scene/Content.h"

#include <atomic>
#include <mutex>

namespace tindlewick {

/// A folder of assets/ as one file: a line that lists its files, then their contents one after another.
struct ContentBundle {
    std::string name;    // of the folder, which is also its label
    std::int64_t size = 0;
    std::string hash;
    FIELDS(name, size, hash)
    bool operator==(const ContentBundle&) const = default;
};
struct ContentIndex {
    std::vector<ContentBundle> bundles;
    FIELDS(bundles)
};

/// Writes a bundle for each folder of the source, named by its hash, and index.json. What is there already and whole
/// stays.
ContentIndex bakeContent(const ContentSource& source, const std::filesystem::path& folder);

/// Where new content is published: a web server, or for tests whatever they like.
class ContentServer {
public:
    virtual ~ContentServer() = default;
    /// "index.json", or a bundle by its hash. `arrived` hears of the bytes that came since it was called last.
    virtual Promise<std::string> fetch(std::string name, std::function<void(std::int64_t)> arrived) = 0;
};

/// Content that was downloaded, kept in a folder. It takes the place of the files shipped with the game only once all
/// that belongs to a label is there and has the right hash. An empty label means everything.
class ContentCache : public ContentSource, public std::enable_shared_from_this<ContentCache> {
public:
    ContentCache(std::filesystem::path folder, std::shared_ptr<ContentServer> server,
                 std::shared_ptr<ContentSource> shipped);

    Task<> updateIndex();    ///< asks the server what there is
    std::vector<ContentBundle> published(const std::string& label = {}) const;
    std::int64_t downloadSize(const std::string& label = {}) const;    ///< in bytes; 0 when nothing is new
    Task<> download(std::string label = {});                           ///< a few at a time; fails when one does
    struct Progress {
        std::int64_t downloaded = 0, total = 0;
        float fraction() const { return total ? float(double(downloaded) / double(total)) : 0; }
    };
    Progress progress() const { return _progress; }    ///< of the last download
    void clear(const std::string& label = {});         ///< back to the files shipped with the game

    std::optional<std::string> read(const std::string& path) const override;
    std::vector<std::string> list() const override;
    int edition() const override { return _edition; }

private:
    struct File {
        std::string path;
        std::int64_t size = 0;
        FIELDS(path, size)
    };
    struct Place {
        std::string bundle;
        std::int64_t start, size;
    };
    friend ContentIndex bakeContent(const ContentSource&, const std::filesystem::path&);
    static Task<> updateIndex(std::shared_ptr<ContentCache> cache);
    static Task<> download(std::shared_ptr<ContentCache> cache, std::string label);
    static Task<> keep(std::shared_ptr<ContentCache> cache, ContentBundle bundle, Promise<std::string> arriving);
    bool isInstalled(const ContentBundle& bundle) const;
    void install(std::vector<ContentBundle> bundles);
    void open();

    std::filesystem::path _folder;
    std::shared_ptr<ContentServer> _server;
    std::shared_ptr<ContentSource> _shipped;
    ContentIndex _published, _installed;
    Progress _progress;

    std::atomic<int> _edition = 0;
    mutable std::mutex _mutex;    // other threads read while bundles are exchanged
    std::map<std::string, Place> _places;
    std::vector<std::string> _replaced;    // folders that come from a bundle, with what they no longer have
};

}
