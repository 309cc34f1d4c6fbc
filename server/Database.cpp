#include "server/Database.h"

#include "engine/base/Log.h"

#include <cstring>
#include <fcntl.h>
#include <future>
#include <sqlite3.h>
#include <sys/sendfile.h>
#include <unistd.h>

namespace tindlewick::server {
namespace {

using std::filesystem::path;

// Four words at a time, each its own way: the whole file is checked at each start.
std::int64_t hashOf(std::string_view key, std::string_view json) {
    constexpr std::uint64_t factor = 0x9E3779B97F4A7C15;
    std::uint64_t sums[4] = {key.size(), json.size(), 1, 2};
    for (auto text : {key, json}) {
        for (; text.size() >= sizeof sums; text.remove_prefix(sizeof sums)) {
            std::uint64_t words[4];
            std::memcpy(words, text.data(), sizeof words);
            for (int i = 0; i < 4; ++i) sums[i] = (sums[i] ^ words[i]) * factor, sums[i] ^= sums[i] >> 32;
        }
        for (unsigned char c : text) sums[0] = (sums[0] ^ c) * factor, sums[0] ^= sums[0] >> 32;
    }
    for (int i = 1; i < 4; ++i) sums[0] = (sums[0] ^ sums[i]) * factor, sums[0] ^= sums[0] >> 32;
    return std::int64_t(sums[0]);
}

path with(path file, std::string_view ending) { return file += ending; }
path copyOf(const path& file) { return with(file, ".copy"); }
path walOf(const path& file) { return with(file, "-wal"); }    // what isn't in the file itself yet

// Copies of damaged files don't replace each other.
path asideOf(const path& file) {
    auto aside = with(file, ".damaged");
    for (int i = 2; std::filesystem::exists(aside); ++i) aside = with(file, fmt::format(".damaged-{}", i));
    return aside;
}

// It holds secrets, and SQLite would let others read it. One that exists isn't opened here: to close it again would
// take away this process's locks.
void makeFile(const path& file) {
    if (int made = ::open(file.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600); made >= 0) ::close(made);
}

// As a blob it needs no zero at its end, and so no copy.
std::string_view textOf(sqlite3_stmt* row, int column) {
    auto* text = static_cast<const char*>(sqlite3_column_blob(row, column));
    return {text ? text : "", std::size_t(sqlite3_column_bytes(row, column))};
}

/// Goes through the rows until the last, or until one that can't be read: then it returns false.
template <class F> bool eachRow(sqlite3* database, const char* sql, F visit) {
    sqlite3_stmt* rows = nullptr;
    if (sqlite3_prepare_v2(database, sql, -1, &rows, nullptr) != SQLITE_OK) return false;
    int step;
    while ((step = sqlite3_step(rows)) == SQLITE_ROW) visit(rows);
    sqlite3_finalize(rows);
    return step == SQLITE_DONE;
}

// What every call needs is prepared once.
enum Statement { Begin, Put, Remove, Commit };
constexpr const char* statements[] = {"BEGIN",
                                      ("INSERT INTO documents (key, json, hash) VALUES (?1, ?2, ?3) "
                                       "ON CONFLICT (key) DO UPDATE SET json = ?2, hash = ?3"),
                                      "DELETE FROM documents WHERE key = ?1", "COMMIT"};

constexpr auto allDocuments = "SELECT number, key, json, hash FROM documents ORDER BY number";
constexpr auto allKeys = "SELECT number, key FROM documents ORDER BY key";
bool isSound(sqlite3_stmt* row) { return hashOf(textOf(row, 1), textOf(row, 2)) == sqlite3_column_int64(row, 3); }

/// The pages and how they hang together; what stands in them shows as it is read.
bool isInOrder(sqlite3* database) {
    bool isGood = false;
    return eachRow(database, "PRAGMA quick_check(1)", [&](auto* row) { isGood = textOf(row, 0) == "ok"; }) && isGood;
}
/// A copy; nobody else has it.
template <class F> auto reading(const path& copy, F read) {
    sqlite3* database = nullptr;
    sqlite3_open_v2(copy.c_str(), &database, SQLITE_OPEN_READWRITE, nullptr);
    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> open(database, sqlite3_close);
    return read(database);
}

}

Database::Database(path file) : _path(std::move(file)) {
    if (_path.has_parent_path()) std::filesystem::create_directories(_path.parent_path());
    if (!open()) recover();
}

void Database::close() {
    for (auto& statement : _statements) sqlite3_finalize(std::exchange(statement, nullptr));
    sqlite3_close(std::exchange(_database, nullptr));
    if (_reader >= 0) ::close(std::exchange(_reader, -1));
}

bool Database::open() {
    makeFile(_path);
    int result = sqlite3_open_v2(_path.c_str(), &_database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    // What was answered outlives the server at once, and a power cut costs no more than the last moments.
    for (auto* sql : {"PRAGMA locking_mode = EXCLUSIVE", "PRAGMA page_size = 16384", "PRAGMA journal_mode = WAL",
                      "PRAGMA synchronous = NORMAL", "BEGIN IMMEDIATE"})
        if (result == SQLITE_OK) result = sqlite3_exec(_database, sql, nullptr, nullptr, nullptr);
    bool isNew = true;
    if (result == SQLITE_OK)
        eachRow(_database, "SELECT 1 FROM sqlite_master WHERE name = 'documents'", [&](auto*) { isNew = false; });
    bool isLost = isNew && std::filesystem::exists(copyOf(_path));
    if (result == SQLITE_OK && isNew && !isLost)
        result = sqlite3_exec(_database,
                              "CREATE TABLE documents (number INTEGER PRIMARY KEY, key TEXT NOT NULL UNIQUE, "
                              "json TEXT NOT NULL, hash INTEGER NOT NULL)",
                              nullptr, nullptr, nullptr);
    if (result == SQLITE_OK) result = sqlite3_exec(_database, "COMMIT", nullptr, nullptr, nullptr);
    // Its head may also name a format that SQLite doesn't know, or only reads.
    const bool isReadOnly = result == SQLITE_OK && sqlite3_db_readonly(_database, "main") == 1;
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT || result == SQLITE_ERROR
        || (isReadOnly && ::access(_path.c_str(), W_OK) == 0))
        return false;
    if (result == SQLITE_OK) {
        for (std::size_t i = 0; i < _statements.size(); ++i)
            sqlite3_prepare_v3(_database, statements[i], -1, SQLITE_PREPARE_PERSISTENT, &_statements[i], nullptr);
        return !isLost;
    }
    std::string reason = result == SQLITE_BUSY ? "another server uses it" : sqlite3_errmsg(_database);
    close();
    throw std::runtime_error(fmt::format("{} can't be opened: {}", _path.string(), reason));
}

void Database::recover() {
    std::map<std::int64_t, Documents::value_type> found;    // by number
    auto take = [&](auto* row) {
        auto& [key, json] = found[sqlite3_column_int64(row, 0)];
        key = textOf(row, 1), json = isSound(row) ? textOf(row, 2) : "";
    };
    if (!eachRow(_database, allDocuments, take))
        eachRow(_database, "SELECT number, key, json, hash FROM documents ORDER BY number DESC", take);
    // Of what can't be read, the index still tells the key.
    eachRow(_database, allKeys, [&](auto* row) {
        auto& [key, json] = found[sqlite3_column_int64(row, 0)];
        if (json.empty()) key = textOf(row, 1);
    });
    close();
    _isCopied = false;

    Documents documents, before;
    reading(copyOf(_path), [&](auto* copy) {
        return eachRow(copy, allDocuments, [&](auto* row) {
            if (isSound(row)) before.emplace_back(textOf(row, 1), textOf(row, 2));
        });
    });
    const std::map<std::string_view, std::string_view> earlier(before.begin(), before.end());
    for (auto& [number, document] : found) {
        auto& [key, json] = document;
        if (auto known = earlier.find(key); json.empty() && known != earlier.end()) json = known->second;
        if (!json.empty()) documents.push_back(std::move(document));
    }
    // Where even the way to them is lost, little is found, and nobody deletes that much between two starts.
    if (documents.size() < before.size() / 2) documents = std::move(before);

    auto aside = asideOf(_path), fresh = with(_path, ".new");
    std::filesystem::copy_file(_path, aside);
    if (std::filesystem::exists(walOf(_path))) std::filesystem::copy_file(walOf(_path), walOf(aside));
    std::filesystem::remove(fresh);
    std::filesystem::remove(walOf(fresh));
    Database(fresh).write(documents);
    if (std::filesystem::exists(walOf(fresh)))
        throw std::runtime_error(fmt::format("{} is damaged, and there is no room for a new one", _path.string()));
    std::filesystem::remove(walOf(_path));
    std::filesystem::rename(fresh, _path);
    open();
    _fault =
        fmt::format("{} is damaged; it is kept as {}. What could be read of it goes on, the rest as it was when the "
                    "server last started",
                    _path.string(), aside.string());
}

// Meanwhile another thread copies the file and looks through the copy's pages: it is ready sooner than the documents.
void Database::each(const Visit& visit) {
    if (!_database) return;
    auto copying = std::async(std::launch::async, [this, isSettled = guarded([&] { settle(); })] {
        return isSettled && guarded([&] { copyTo(newCopy()); }) && reading(newCopy(), isInOrder);
    });
    bool isWhole = true;
    std::int64_t unindexed = 0;    // 0 when the index leads to all of them and nowhere else
    auto placeOf = [](auto* row) { return hashOf(textOf(row, 1), std::to_string(sqlite3_column_int64(row, 0))); };
    auto show = [&](auto* row) {
        unindexed ^= placeOf(row);
        if (isWhole &= isSound(row)) visit(textOf(row, 1), textOf(row, 2));
    };
    isWhole &= eachRow(_database, allDocuments, show);
    std::string last;
    isWhole &= eachRow(_database, allKeys, [&](auto* row) {
        unindexed ^= placeOf(row);
        isWhole &= last < textOf(row, 1);
        last = textOf(row, 1);
    });
    _isCopied = copying.get();
    if (isWhole && !unindexed && (_isCopied || isInOrder(_database))) return;    // there may be no room for a copy
    recover();
    isWhole = true;
    eachRow(_database, allDocuments, show);
}

void Database::check(int result) const {
    if (result != SQLITE_OK)
        throw std::runtime_error(fmt::format("{} can't be written: {}", _path.string(), sqlite3_errmsg(_database)));
}
void Database::run(int statement) {
    sqlite3_step(_statements[statement]);
    check(sqlite3_reset(_statements[statement]));    // which tells how the step went
}

void Database::write(const Documents& changed) {
    if (!_database || changed.empty()) return;
    _isCopied = false;
    try {
        run(Begin);
        for (auto& [key, json] : changed) {
            const auto statement = json.empty() ? Remove : Put;
            sqlite3_bind_text(_statements[statement], 1, key.data(), int(key.size()), SQLITE_STATIC);
            if (statement == Put) {
                sqlite3_bind_text(_statements[Put], 2, json.data(), int(json.size()), SQLITE_STATIC);
                sqlite3_bind_int64(_statements[Put], 3, hashOf(key, json));
            }
            run(statement);
        }
        run(Commit);
    } catch (...) {
        if (!sqlite3_get_autocommit(_database)) sqlite3_exec(_database, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

// ---- copies -------------------------------------------------------------------------------------------------------
void Database::settle() {
    check(sqlite3_wal_checkpoint_v2(_database, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr));
    if (_reader < 0) _reader = ::open(_path.c_str(), O_RDONLY | O_CLOEXEC);
}

// The system copies a file in a fraction of the time that SQLite takes.
void Database::copyTo(const path& file) const {
    std::filesystem::remove(file);
    makeFile(file);
    const int to = ::open(file.c_str(), O_WRONLY | O_CLOEXEC);
    const auto size = off_t(std::filesystem::file_size(_path));
    off_t copied = 0;
    while (copied < size && ::sendfile(to, _reader, &copied, std::size_t(size - copied)) > 0) {}
    if (::close(to) == 0 && copied == size) return;
    std::filesystem::remove(file);
    throw std::runtime_error(
        fmt::format("{} can't be written: {} of {} bytes found room", file.string(), copied, size));
}
path Database::newCopy() const { return with(copyOf(_path), ".new"); }

void Database::keepCopy() {
    if (!_database) return;
    if (!_isCopied) settle(), copyTo(newCopy());
    _isCopied = false;
    std::filesystem::rename(newCopy(), copyOf(_path));
}
void Database::keepAside() {
    if (!_database) return;
    settle();
    copyTo(asideOf(_path));
}

}
