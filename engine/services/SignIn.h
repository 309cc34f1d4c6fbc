#pragma once

#include "engine/base/Promise.h"

namespace tindlewick::services {

/// An account that the device itself knows. This one is a device without it.
class DeviceSignIn {
public:
    virtual ~DeviceSignIn() = default;
    virtual bool isOffered() const { return false; }
    virtual void start(const std::string& /*webClientId*/) {}    ///< signs in again who was signed in, without a word
    virtual Promise<std::string> signIn() { return Promise<std::string>::Resolved(""); }    ///< gives the ID token
    virtual void signOut() {}
};

/// Proves to a server who somebody is in the device's own register of players.
struct GameCenterResult {
    std::string url, signature, salt, id, alias, bundleId;    // url: of the key that it is signed with
    std::uint64_t timestamp = 0;
};
class GameCenter {
public:
    virtual ~GameCenter() = default;
    virtual bool isOffered() const { return false; }
    virtual Promise<GameCenterResult> signIn() { return Promise<GameCenterResult>::Resolved(GameCenterResult{}); }
};

class GoogleSignIn : public DeviceSignIn {};
class PlayGames : public DeviceSignIn {};

}
