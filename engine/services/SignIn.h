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

class GoogleSignIn : public DeviceSignIn {};
class PlayGames : public DeviceSignIn {};

}
