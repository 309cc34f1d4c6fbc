#pragma once

#include "engine/base/Map.h"

#include <map>
#include <optional>
#include <string>

namespace tindlewick::server {

/// Addresses of pages that are meant for one player alone. They wait in memory, and not as they stand in the address.
class SecretPages {
public:
    /// The last part of the address. The owner's earlier one for the same page ends.
    std::string open(const std::string& page, const std::string& owner, std::int64_t now, std::int64_t seconds);
    std::optional<std::string> ownerOf(const std::string& page, const std::string& secret, std::int64_t now) const;
    /// When the owner's page was opened last, as long as it is; else 0.
    std::int64_t openedAt(const std::string& page, const std::string& owner) const;
    void close(const std::string& secret);

private:
    struct Opened {
        std::string page, owner;
        std::int64_t at, until;
    };
    std::map<std::string, Opened> _opened;
};

}
