#pragma once

#include "engine/base/Json.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace tindlewick {

std::string readFile(const std::filesystem::path& file);    ///< throws, naming the file
/// Whatever happens meanwhile, the file is then the old one or the new one. Makes its folder.
void writeFile(const std::filesystem::path& file, std::string_view content);

/// A record from its JSON file. Errors name the file and the place in it.
void readRecord(const std::filesystem::path& file, const Type& type, void* into);
template <class T> T readRecord(const std::filesystem::path& file) {
    T value{};
    readRecord(file, typeOf<T>, &value);
    return value;
}

}
