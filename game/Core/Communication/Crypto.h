#pragma once

#include "engine/scene/Library.h"

namespace tindlewick::communication {

/// What stored values are encrypted with. It keeps them from being read at a glance, not from one who has the game.
/// Whatever a player's device has stored depends on these two: they never change.
class CryptoSettings : public SingleAsset {
public:
    const std::string& passPhrase() const { return _passPhrase; }
    const std::string& salt() const { return _salt; }

private:
    std::string _passPhrase, _salt;
    FIELDS(_passPhrase, _salt)
};

struct Crypto {
    static std::string Encrypt(const std::string& data);    ///< as Base64; equal texts give equal results
    static std::string Decrypt(std::string data);           ///< throws for anything that Encrypt didn't make
};

/// A key pair for one answer that nobody else may read.
class RsaKey {
public:
    static RsaKey Generate();
    std::string ExportPublicKeyToPEMFormat() const;    ///< nine numbers, the form that the server reads
    std::string ExportPrivateKey() const;
    std::string Decrypt(const std::string& base64) const;

private:
    std::shared_ptr<void> _key;
};

}
