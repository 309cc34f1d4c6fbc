#pragma once

#include "engine/base/Promise.h"

namespace tindlewick::services {

/// The store's own question for a review; the store decides whether it shows it. This one is a device without a store.
class StoreReview {
public:
    virtual ~StoreReview() = default;
    virtual bool isOffered() const { return false; }
    virtual Promise<std::string> requestFlow() { return Promise<std::string>::Resolved(""); }
    virtual Promise<> launchFlow(const std::string& /*flow*/) { return Promise<>::Resolved(); }
};

}
