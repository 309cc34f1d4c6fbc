#pragma once

#include "engine/base/Culture.h"

namespace tindlewick {

/// "6:04 PM" or "18:04", as the player's country writes it.
std::string shortTime(const Culture& culture, LocalTime time);

/// What the clocks of the player's place showed then.
LocalTime localTime(UtcTime time);

}
