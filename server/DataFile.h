#pragma once

#include "engine/base/Map.h"

#include <filesystem>
#include <string>
#include <vector>

namespace tindlewick::server {

/// The server's one file: documents by key. What changed together is added as one block with its hash, so that a crash
/// at any moment leaves all of it or nothing. A damaged file is kept beside the new one, with whatever can be read.
class DataFile {
public:
    using Documents = std::vector<std::pair<std::string, std::string>>;

    DataFile() = default;    ///< keeps nothing
    explicit DataFile(std::filesystem::path file);
    ~DataFile();
    DataFile(const DataFile&) = delete;

    Map<std::string, std::string> takeDocuments() { return std::move(_documents); }
    bool isKept() const { return _file >= 0; }
    const std::string& fault() const { return _fault; }    ///< what was wrong with the file, if anything was
    void keepAside() const;                                ///< a copy, for whoever may still make sense of it
    void write(const Documents& changed);    ///< an empty document is removed; throws when the disk is full
    bool isCrowded() const;                  ///< most of it is old: time to rewrite it
    void rewrite(const Documents& all);

private:
    void read(const std::string& content);

    std::filesystem::path _path;
    int _file = -1;
    std::size_t _size = 0, _freshSize = 0;
    Map<std::string, std::string> _documents;
    std::string _fault;
};

}
