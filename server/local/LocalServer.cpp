/*
 * Lets the games of one machine share a single server process, using nothing but two locked files.
 * A LocalServer is the game's side: it takes a shared lock on "players.lock", then finds the
 * running server or starts one. Presence is the server's side: it holds "server.lock" exclusively,
 * writes its port and control key into it, and probes "players.lock" to learn whether any game is
 * left. The lock tells whether the server is there, the text only where; so text left by a crashed
 * server isn't taken for a running one.
 */
#include "server/local/LocalServer.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "server/local/Keys.h"

#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

extern char** environ;

// Two files are locked, and the system unlocks them whatever happens to their holders: "server.lock" by the server,
// "players.lock" by every game, together.
namespace tindlewick::server {
namespace {

struct Keys {
    std::string serverKey, httpKey, contentUrl;
    FIELDS(serverKey, httpKey, contentUrl)
};

int openFile(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    // Close-on-exec matters: a started server that inherited the game's lease would keep it
    // locked, and would see a player for as long as it ran. There is no O_TRUNC because games open
    // "server.lock" while its text is in use.
    int handle = ::open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (handle < 0)
        throw std::runtime_error(fmt::format("{} can't be opened: {}", file.string(), std::strerror(errno)));
    return handle;
}
// Doesn't wait: false means that somebody else's lock is in the way, or that locking failed.
bool lock(int file, int how) { return ::flock(file, how | LOCK_NB) == 0; }

}

std::filesystem::path gamesFolder() {
    auto* data = std::getenv("XDG_DATA_HOME");
    auto* home = std::getenv("HOME");
    // An empty XDG_DATA_HOME counts as unset. Without HOME as well, the folder lies under the
    // working directory.
    auto folder =
        data && *data ? std::filesystem::path(data) : std::filesystem::path(home ? home : ".") / ".local/share";
    return folder / "tindlewick";
}

ServerAddress ServerAddress::named(const std::string& url, const std::filesystem::path& settingsFile) {
    if (!std::filesystem::exists(settingsFile)) return {url};
    auto all = readRecord<Map<std::string, Keys>>(settingsFile);
    auto* keys = all.find(url);
    if (!keys) throw std::runtime_error(fmt::format("{} has no keys for {}", settingsFile.string(), url));
    return {url, keys->serverKey, keys->httpKey, keys->contentUrl};
}

ServerAddress LocalServer::address() const {
    return {fmt::format("http://127.0.0.1:{}", _port), localServerKey, localHttpKey};
}
std::filesystem::path LocalServer::besideThisProgram() {
    // Goes by the running program's own place, not by the working directory.
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tindlewick-server";
}

// The lease is taken before looking for a server, so that one found running sees a player and
// stays. A constructor that throws gets no destructor call, which is why both failing ways close
// the lease themselves.
LocalServer::LocalServer(const std::filesystem::path& dataFolder, const std::filesystem::path& program)
    : _folder(dataFolder), _lease(openFile(dataFolder / "players.lock")) {
    ::flock(_lease, LOCK_SH);    // waits for a server that is just looking whether to end
    // Where the last one listened, so that games which knew it find the new one after a crash.
    try {
        // Each step runs only if the one before failed. The old port is read before the new server
        // empties the file; if that port can't be had, the last try takes a free one.
        if (find() || start(program, lastPort()) || start(program, 0)) return;
    } catch (...) {
        ::close(_lease);
        throw;
    }
    ::close(_lease);
    throw std::runtime_error(
        fmt::format("the game's server doesn't start: see {}", (dataFolder / "server.log").string()));
}

int LocalServer::lastPort() const {
    auto file = _folder / "server.lock";
    // The text outlives its server, as unlocking doesn't clear it. atoi stops at the space, and an
    // empty file gives 0, a free port.
    return std::filesystem::exists(file) ? std::atoi(readFile(file).c_str()) : 0;
}

bool LocalServer::start(const std::filesystem::path& program, int port) {
    std::string arguments[] = {program.string(), "--data", _folder.string(),
                               "--while-needed", "--port", std::to_string(port)};
    std::vector<char*> list;
    // These pointers lead into arguments, which must therefore live until the spawn is done.
    for (auto& argument : arguments) list.push_back(argument.data());
    list.push_back(nullptr);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, 0, "/dev/null", O_RDONLY, 0);
    auto log = (_folder / "server.log").string();
    posix_spawn_file_actions_addopen(&files, 1, log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    // File actions run in the order they were added, so errors join the log opened just above.
    posix_spawn_file_actions_adddup2(&files, 1, 2);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);    // it outlives this game if another one plays
    pid_t child = 0;
    int error = ::posix_spawn(&child, program.c_str(), &files, &attributes, list.data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    // posix_spawn returns its error instead of setting errno.
    if (error) throw std::runtime_error(fmt::format("the game's server doesn't start: {}", std::strerror(error)));

    bool hasEnded = false;    // it does when another game was quicker: then that one's server is there
    // Up to 1000 rounds of 10 ms, some ten seconds. Once the child has ended, which waitpid also
    // clears away, there is one longer wait and a last look.
    for (int i = 0; i < 1000; ++i) {
        if (find()) return true;
        if (hasEnded) break;
        hasEnded = ::waitpid(child, nullptr, WNOHANG) == child;
        std::this_thread::sleep_for(std::chrono::milliseconds(hasEnded ? 300 : 10));
    }
    return false;
}
LocalServer::~LocalServer() { ::close(_lease); }

bool LocalServer::isRunning() const {
    int file = openFile(_folder / "server.lock");
    // Getting the lock proves that no server holds it. Closing the file gives it back.
    bool isFree = lock(file, LOCK_EX);
    ::close(file);
    return !isFree;
}

bool LocalServer::find() {
    if (!isRunning()) return false;
    try {
        auto text = readFile(_folder / "server.lock");    // "PORT KEY\n" once it listens
        // The file is empty from the server's start until it listens, so without the newline there
        // is no address yet.
        if (!text.ends_with('\n')) return false;
        _port = std::atoi(text.c_str());
        // What stands between the space and the newline: in "4711 abc\n" the space is at 4 and the
        // size is 9, so 3 characters from 5 on, "abc".
        _controlKey = text.substr(text.find(' ') + 1, text.size() - text.find(' ') - 2);
        return _port > 0;
    } catch (const std::exception&) { return false; }
}

Presence::Presence(const std::filesystem::path& dataFolder)
    : _folder(dataFolder), _lock(openFile(dataFolder / "server.lock")), _leases(openFile(dataFolder / "players.lock")) {
    // Empties the file only once the lock is held; otherwise a second server would wipe the
    // address of the first.
    if (lock(_lock, LOCK_EX) && ::ftruncate(_lock, 0) == 0) return;
    ::close(_lock);
    ::close(_leases);
    throw std::runtime_error("another server runs for this data folder");
}
Presence::~Presence() {
    ::close(_lock);
    ::close(_leases);
}
void Presence::tell(int port, const std::string& controlKey) {
    auto text = fmt::format("{} {}\n", port, controlKey);
    // Written in one piece at the start of the emptied file. Nothing is cut off here, so a shorter
    // text told later would leave the end of a longer one behind.
    if (::pwrite(_lock, text.data(), text.size(), 0) != ssize_t(text.size()))
        throw std::runtime_error("the server's address can't be written");
}
bool Presence::isAnybodyPlaying() const {
    // The games' shared locks exclude this one, so it fails while a single game holds its lease.
    if (!lock(_leases, LOCK_EX)) return true;
    ::flock(_leases, LOCK_UN);
    // Unlocked at once, because a new game waits for its shared lock meanwhile.
    return false;
}

}
