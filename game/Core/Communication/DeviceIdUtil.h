#pragma once

#include <string>

namespace tindlewick::communication {

inline constexpr const char* DEVICE_ID_KEY = "uniqueDeviceId";
inline constexpr const char* DEVICE_ID_OVERRIDE = "uniqueDeviceIdOverride";
inline constexpr const char* DEVICE_ID_KEY_BYPASS_ENCRYPTION = "uniqueDeviceIdBypassEncryption";

/// Identifies this installation: made once, kept encrypted in the prefs. Only developers' devices have the other two
/// keys: a fixed id, and the leave to take a plain one over.
std::string GetUniqueDeviceId();

}
