#pragma once

#include <filesystem>
#include <string>

namespace tindlewick::server {

/// Where the games of this machine keep their data: the server's in "server", each profile's in "profiles/NAME".
std::filesystem::path gamesFolder();

/// Where a game plays, and the keys that open it.
struct ServerAddress {
    std::string url, serverKey, httpKey;
    std::string contentUrl;    ///< where new content is published; none: on the server itself
    /// Another server. Its keys stand in a settings file: {"https://its.address": {"serverKey": …, "httpKey": …}}, with
    /// "contentUrl" if that has an address of its own.
    /// Without such a file they are empty.
    static ServerAddress named(const std::string& url, const std::filesystem::path& settingsFile);
};

/// The server that games on this machine share. It runs as long as somebody holds one of these, and ends soon after the
/// last is gone, however it went.
class LocalServer {
public:
    /// Finds the one that runs for this data folder or starts the program. Throws when it can't be started.
    explicit LocalServer(const std::filesystem::path& dataFolder,
                         const std::filesystem::path& program = besideThisProgram());
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    ServerAddress address() const;
    const std::string& controlKey() const { return _controlKey; }    ///< see GameServer.h
    bool isRunning() const;                                          ///< false after a crash: make a new one

    static std::filesystem::path besideThisProgram();    ///< build/…/tindlewick-server, run from the root of the tree

private:
    bool find();
    bool start(const std::filesystem::path& program, int port);    // 0: a free one
    int lastPort() const;
    std::filesystem::path _folder;
    int _lease = -1, _port = 0;
    std::string _controlKey;
};

/// What the running server keeps in its data folder: that it is there, and where.
class Presence {
public:
    /// Throws when another server already serves this folder.
    explicit Presence(const std::filesystem::path& dataFolder);
    ~Presence();
    void tell(int port, const std::string& controlKey);
    bool isAnybodyPlaying() const;

private:
    std::filesystem::path _folder;
    int _lock = -1, _leases = -1;
};

}
