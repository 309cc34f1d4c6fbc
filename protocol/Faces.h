#pragma once

#include <cstdint>
#include <string_view>

namespace tindlewick::heroes {

constexpr int faces = 8;    ///< of each class

/// Which of the people of his class a hero is. It is drawn from his id, so that he is the same one everywhere.
inline int faceOf(std::string_view heroId) {
    std::uint32_t hash = 2166136261u;
    for (unsigned char c : heroId) hash = (hash ^ c) * 16777619u;
    return int((hash ^ hash >> 16) % faces);
}

}
