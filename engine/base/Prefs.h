#pragma once

#include "engine/base/Map.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace tindlewick {

/// The device's small key-value store. On disk it is always the old file or the new one, never half of it; a damaged
/// one is kept beside it and the prefs begin empty.
class Prefs {
public:
    Prefs() = default;    ///< kept in memory only
    explicit Prefs(std::filesystem::path file);
    ~Prefs();

    bool has(std::string_view key) const;
    std::string text(std::string_view key) const;    ///< "" when absent
    void setText(std::string_view key, std::string value);
    void remove(std::string_view key);
    void save();                                           ///< now; else with the application's end
    const std::string& fault() const { return _fault; }    ///< what was wrong with the file, "" when nothing was

private:
    std::filesystem::path _file;
    Map<std::string, std::string> _values;
    std::string _fault;
    bool _changed = false;
};

}
