#pragma once

#include "engine/base/Type.h"

namespace tindlewick::config {

/// The servers that a build talks to.
ENUM(Environment, std::int32_t, None = 0, Production, Staging, Local, Testing)

/// The store that the installed app came from.
ENUM(Vendor, std::int32_t, None = 0, GooglePlay, AppStore)

}
