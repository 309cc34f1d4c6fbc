#include "engine/base/Hash.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <stdexcept>

namespace tindlewick {

std::string sha256(std::string_view content) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(content.data(), content.size(), hash, &size, EVP_sha256(), nullptr))
        throw std::runtime_error("no hash could be made");
    return fmt::format("{:02x}", fmt::join(hash, hash + size, ""));
}

}
