#include "game/Core/Profile/ProfilePrefs.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::profile {

DATA_ASSET(ProfilePrefs, InitializableScriptableObject)

namespace {

template <class T> std::optional<T> get(const Map<std::string, T>& values, const std::string& key) {
    auto* value = values.find(key);
    return value ? std::optional<T>(*value) : std::nullopt;
}

}

wire::UserValues& ProfilePrefs::values() const { return *_profileSubsystem->profile().userValues; }

bool ProfilePrefs::HasKey(const std::string& key) const {
    auto& all = values();
    return all.ints.contains(key) || all.bools.contains(key) || all.strings.contains(key) || all.floats.contains(key);
}

Task<> ProfilePrefs::SetInt(std::string key, int value) {
    values().ints.set(key, value);
    return Send();
}
Task<> ProfilePrefs::SetBool(std::string key, bool value) {
    values().bools.set(key, value);
    return Send();
}
Task<> ProfilePrefs::SetString(std::string key, std::string value) {
    values().strings.set(key, std::move(value));
    return Send();
}
Task<> ProfilePrefs::SetFloat(std::string key, float value) {
    values().floats.set(key, value);
    return Send();
}

std::optional<int> ProfilePrefs::TryGetInt(const std::string& key) const { return get(values().ints, key); }
std::optional<bool> ProfilePrefs::TryGetBool(const std::string& key) const { return get(values().bools, key); }
std::optional<std::string> ProfilePrefs::TryGetString(const std::string& key) const {
    return get(values().strings, key);
}
std::optional<float> ProfilePrefs::TryGetFloat(const std::string& key) const { return get(values().floats, key); }

}
