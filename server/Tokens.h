#pragma once

#include "engine/base/Map.h"

#include <optional>
#include <string>

namespace tindlewick::server {

/// What a session token says. It is signed, so the server keeps no list of sessions.
struct Claims {
    std::string userId, username;
    Map<std::string, std::string> variables;
    std::int64_t issued = 0, expires = 0;    ///< Unix seconds
    bool refreshes = false;                  ///< good for new sessions only
};
std::string signToken(const Claims& claims, const std::string& secret);
std::optional<Claims> readToken(const std::string& token, const std::string& secret);    ///< none: forged or damaged

std::string randomSecret();
/// For passwords: slow on purpose, and different for equal ones.
std::string hashPassword(const std::string& password, const std::string& salt = {});
bool isPassword(const std::string& password, const std::string& hash);
bool sameSecret(const std::string& a, const std::string& b);    ///< takes as long wherever they differ

}
