#pragma once

#include "engine/base/Event.h"
#include "engine/base/Promise.h"

namespace tindlewick::services {

/// Messages that reach the phone from outside, one of its cloud services. This one is a device without them.
class PushMessages {
public:
    virtual ~PushMessages() = default;
    virtual Promise<> requestPermission() { return Promise<>::Resolved(); }
    Event<std::string> OnTokenReceived, OnMessageReceived;    ///< the address of this device; a message's text
};

/// What the phone asks its owner before an app may do something. This one allows nothing and asks nothing.
class Permissions {
public:
    virtual ~Permissions() = default;
    virtual bool has(const std::string& /*permission*/) const { return false; }
    virtual Promise<bool> request(const std::string& /*permission*/) { return Promise<bool>::Resolved(false); }
};

}
