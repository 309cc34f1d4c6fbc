#pragma once

#include <string>
#include <string_view>

namespace tindlewick {

std::string sha256(std::string_view content);    ///< as 64 small hexadecimal digits

}
