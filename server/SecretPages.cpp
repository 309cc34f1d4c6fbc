/*
 * Hands out secrets that open one page for one owner until a set time. The map is keyed by the
 * secret's hash, so the secret itself leaves only as the result of open, and ownerOf and close
 * hash what they are given to find the entry.
 */
#include "server/SecretPages.h"

#include "engine/base/Hash.h"
#include "server/Tokens.h"

namespace tindlewick::server {

std::string SecretPages::open(const std::string& page, const std::string& owner, std::int64_t now,
                              std::int64_t seconds) {
    // Entries of other owners that have run out go too, which keeps the map from growing without a
    // timer.
    std::erase_if(_opened, [&](auto& one) {
        return one.second.until <= now || (one.second.page == page && one.second.owner == owner);
    });
    auto secret = randomSecret();
    _opened[sha256(secret)] = {page, owner, now, now + seconds};
    return secret;
}

std::optional<std::string> SecretPages::ownerOf(const std::string& page, const std::string& secret,
                                                std::int64_t now) const {
    auto found = _opened.find(sha256(secret));
    // The end is exclusive: opened at 100 for 60 seconds, a page still answers at 159 and no more
    // at 160.
    if (found == _opened.end() || found->second.page != page || found->second.until <= now) return {};
    return found->second.owner;
}

std::int64_t SecretPages::openedAt(const std::string& page, const std::string& owner) const {
    for (auto& [secret, one] : _opened)
        if (one.page == page && one.owner == owner) return one.at;
    return 0;
}

void SecretPages::close(const std::string& secret) { _opened.erase(sha256(secret)); }

}
