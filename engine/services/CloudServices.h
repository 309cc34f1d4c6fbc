#pragma once

#include "engine/base/Promise.h"

namespace tindlewick::services {

/// What analytics, crash reports and push messages of a phone build on. This one is a device without them.
class CloudServices {
public:
    virtual ~CloudServices() = default;
    virtual bool isOffered() const { return false; }
    /// Looks whether everything is there that they need, and mends what it can: "" or what is wrong.
    virtual Promise<std::string> checkDependencies() { return Promise<std::string>::Resolved("not offered"); }
};

}
