#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace tindlewick::server {

using Documents = std::vector<std::pair<std::string, std::string>>;    ///< JSON by key

/// What the server keeps, in one SQLite file. What changed together is one transaction, so that a crash at any moment
/// leaves all of it or nothing. Each document has a hash, for SQLite doesn't notice changed bytes, and beside the file
/// stands a copy from the last start: what was damaged comes from there.
class Database {
public:
    Database() = default;    ///< keeps nothing
    /// Throws when another server has the file.
    explicit Database(std::filesystem::path file);
    ~Database() { close(); }
    Database(const Database&) = delete;

    /// All documents, in the order in which they were made. If one turns out to be damaged, all come once more, mended.
    using Visit = std::function<void(std::string_view key, std::string_view json)>;
    void each(const Visit& visit);
    bool isKept() const { return _database; }
    const std::string& fault() const { return _fault; }    ///< what was wrong with the file, once all were visited
    void write(const Documents& changed);    ///< an empty document is removed; throws when the disk is full

    void keepCopy();     ///< the file as it is now is sound
    void keepAside();    ///< as it is now, for whoever may still make sense of it

private:
    bool open();    ///< false when it is damaged
    void close();
    void recover();
    void run(int statement);
    void check(int result) const;
    void settle();    ///< what isn't in the file itself yet goes there
    void copyTo(const std::filesystem::path& file) const;
    std::filesystem::path newCopy() const;

    std::filesystem::path _path;
    sqlite3* _database = nullptr;
    std::array<sqlite3_stmt*, 4> _statements{};
    int _reader = -1;          // of the same file, for copies; to close it earlier would take away the database's lock
    bool _isCopied = false;    // as it is now, but not in the place of the last copy yet
    std::string _fault;
};

}
