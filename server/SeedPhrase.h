#pragma once

#include <string>
#include <vector>

namespace tindlewick::server {

/// The words from which a wallet can be made again; always the same for the same wallet and secret.
std::string seedPhrase(const std::vector<std::string>& words, const std::string& wallet, const std::string& secret);

/// For whoever has the private half of the key alone, as Base64. Throws when it is no key.
std::string encryptFor(const std::string& publicKeyPem, const std::string& text);

}
