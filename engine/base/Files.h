#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace tindlewick {

std::string readFile(const std::filesystem::path& file);    ///< throws, naming the file
/// Whatever happens meanwhile, the file is then the old one or the new one. Makes its folder.
void writeFile(const std::filesystem::path& file, std::string_view content);

}
