#pragma once

#include <algorithm>
#include <array>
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

/// The people of one class in an army. Whoever joins takes the id of one of the rarest, so that nobody meets his twin.
class Likenesses {
public:
    void add(std::string_view heroId) { ++_counts[std::size_t(faceOf(heroId))]; }
    bool isRarest(std::string_view heroId) const {
        return _counts[std::size_t(faceOf(heroId))] == *std::ranges::min_element(_counts);
    }

private:
    std::array<int, faces> _counts{};
};

}
