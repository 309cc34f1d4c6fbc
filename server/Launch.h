#pragma once

#include "engine/base/Map.h"

#include <filesystem>
#include <string>

namespace tindlewick::server {

/// The server that games on this machine share. It runs as long as somebody holds one of these, and ends soon after the
/// last is gone, however it went.
class LocalServer {
public:
    /// Finds the one that runs for this data folder or starts the program. Throws when it can't be started.
    LocalServer(const std::filesystem::path& dataFolder, const std::filesystem::path& program,
                const std::filesystem::path& content, const std::filesystem::path& assets);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    int port() const { return _port; }
    const std::string& controlKey() const { return _controlKey; }    ///< see GameServer.h
    bool isRunning() const;                                          ///< false after a crash: make a new one

private:
    bool find();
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
