#pragma once

#include "engine/base/Promise.h"

#include <string>

namespace tindlewick::services {

/// Buying through the store that the device came with. This one is a device without it.
class PlatformStore {
public:
    virtual ~PlatformStore() = default;
    virtual void start() {}
    virtual bool isReady() const { return false; }
    /// The payload comes from the game's server, which also learns from the store how it has ended.
    virtual Promise<> buy(const std::string& /*productId*/, const std::string& /*payload*/) {
        return Promise<>::Rejected(std::make_exception_ptr(std::runtime_error("this device has no store")));
    }
};

}
