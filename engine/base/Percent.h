#pragma once

#include <string>

namespace tindlewick {

class Culture;

/// A number of hundredths with its sign, as the player's country writes it: "62%", or "62 %" with a blank that never
/// breaks a line.
std::string percent(std::string number);
std::string percent(std::string number, const Culture& culture);

}
