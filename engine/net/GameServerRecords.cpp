/*
 * Converts raw bytes to Base64 and back with OpenSSL's block functions, sizing the buffer for the
 * largest result first and cutting it to the true length afterwards.
 */
#include "engine/net/GameServerRecords.h"

#include <openssl/evp.h>

namespace tindlewick::net {

bool Bytes::parse(std::string_view text, Bytes& bytes) {
    auto padding = text.size() - (text.find_last_not_of('=') + 1);
    if (text.size() % 4 || padding > 2) return false;
    bytes.data.resize(text.size() / 4 * 3);
    auto size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data.data()),
                                reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    if (size < 0) return false;
    // TQ== has a padding of 2: the decoder reports 3 bytes and one, M, is kept.
    bytes.data.resize(std::size_t(size) - padding);    // the decoder counts the padding
    return true;
}

void Bytes::print(std::string& out) const {
    auto start = out.size();
    // One byte needs 4 characters and the zero: 5 are reserved, 4 kept.
    out.resize(start + (data.size() + 2) / 3 * 4 + 1);    // the encoder ends with a zero
    auto size = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(out.data() + start),
                                reinterpret_cast<const unsigned char*>(data.data()), int(data.size()));
    out.resize(start + std::size_t(size));
}

}
