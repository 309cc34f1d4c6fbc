#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tindlewick {

/// Where the files of assets/ come from: the folder itself, or a bundle that was downloaded. Usable from any thread.
class ContentSource {
public:
    virtual ~ContentSource() = default;
    virtual std::optional<std::string> read(const std::string& path) const = 0;    ///< "HUD/TurnDisplay.yaml"
    virtual std::vector<std::string> list() const = 0;                             ///< every path, sorted
    virtual int edition() const { return 0; }    ///< another one, once its files changed
};

class FolderSource : public ContentSource {
public:
    explicit FolderSource(std::filesystem::path folder) : _folder(std::move(folder)) {}
    std::optional<std::string> read(const std::string& path) const override;
    std::vector<std::string> list() const override;

private:
    std::filesystem::path _folder;
};

/// A test's own files, by path; what it doesn't hold comes from another source, if one is given.
class TextSource : public ContentSource {
public:
    explicit TextSource(std::vector<std::pair<std::string, std::string>> files,
                        std::shared_ptr<ContentSource> rest = nullptr)
        : _files(std::move(files)), _rest(std::move(rest)) {}
    std::optional<std::string> read(const std::string& path) const override;
    std::vector<std::string> list() const override;

private:
    std::vector<std::pair<std::string, std::string>> _files;
    std::shared_ptr<ContentSource> _rest;
};

}
