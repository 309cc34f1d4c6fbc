#include "engine/base/Prefs.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace tindlewick {

Prefs::Prefs(std::filesystem::path file) : _file(std::move(file)) {
    std::error_code missing;
    if (!std::filesystem::exists(_file, missing)) return;
    try {
        _values = fromJson<Map<std::string, std::string>>(readFile(_file));
    } catch (const std::exception& error) {
        auto kept = _file;
        kept += ".damaged";
        std::filesystem::rename(_file, kept, missing);
        _fault = fmt::format("{} is damaged and was kept as {}: {}", _file.filename().string(),
                             kept.filename().string(), error.what());
    }
}
Prefs::~Prefs() { save(); }

bool Prefs::has(std::string_view key) const { return _values.contains(std::string(key)); }
std::string Prefs::text(std::string_view key) const {
    auto* value = _values.find(std::string(key));
    return value ? *value : std::string();
}
void Prefs::setText(std::string_view key, std::string value) {
    _values.set(std::string(key), std::move(value));
    _changed = true;
}
void Prefs::remove(std::string_view key) { _changed |= _values.erase(std::string(key)); }

void Prefs::save() {
    if (!_changed || _file.empty()) return;
    try {
        writeFile(_file, toJson(_values));
        _changed = false;
        _fault.clear();
    } catch (const std::exception& error) {
        _fault = fmt::format("the prefs could not be written: {}", error.what());
        logError("{}", _fault);
    }
}

}
