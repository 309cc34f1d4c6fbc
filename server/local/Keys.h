#pragma once

namespace tindlewick::server {

// No secrets: the server listens on this machine only, and who may do what is up to each player's own session.
inline constexpr const char* localServerKey = "tindlewick-local";
inline constexpr const char* localHttpKey = "tindlewick-local-http";

}
