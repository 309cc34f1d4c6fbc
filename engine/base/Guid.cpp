#include "engine/base/Guid.h"

#include "engine/base/Random.h"

#include <charconv>
#include <fmt/format.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace tindlewick {
namespace {
Guid marked(Guid guid) {    // as a random one
    guid.bytes[6] = std::uint8_t((guid.bytes[6] & 0x0f) | 0x40);
    guid.bytes[8] = std::uint8_t((guid.bytes[8] & 0x3f) | 0x80);
    return guid;
}
}

bool Guid::parse(std::string_view text, Guid& guid) {
    if (text.empty()) {
        guid = {};
        return true;
    }
    if (text.size() != 36 || text[8] != '-' || text[13] != '-' || text[18] != '-' || text[23] != '-') return false;
    Guid read;
    std::size_t at = 0;
    for (auto& byte : read.bytes) {
        if (text[at] == '-') ++at;
        if (std::from_chars(text.data() + at, text.data() + at + 2, byte, 16).ptr != text.data() + at + 2) return false;
        at += 2;
    }
    guid = read;
    return true;
}

void Guid::print(std::string& out) const {    // every message is full of them
    static constexpr char digits[] = "0123456789abcdef";
    char text[36], *at = text;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) *at++ = '-';
        *at++ = digits[bytes[i] >> 4];
        *at++ = digits[bytes[i] & 15];
    }
    out.append(text, sizeof text);
}

Guid Guid::random(Random& random) {
    Guid guid;
    std::uint64_t halves[2] = {random.next(), random.next()};
    std::memcpy(guid.bytes.data(), halves, sizeof halves);
    return marked(guid);
}

Guid Guid::random() {
    Guid guid;
    if (RAND_bytes(guid.bytes.data(), int(guid.bytes.size())) != 1)
        throw std::runtime_error("no random numbers to be had");
    return marked(guid);
}

}
