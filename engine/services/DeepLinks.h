#pragma once

#include "engine/base/Map.h"

#include <functional>
#include <string>

namespace tindlewick::services {

/// The link through which the app was opened.
struct DeepLink {
    Map<std::string, std::string> parameters, metadata;
    std::string error;    ///< "" when none
};

/// Tells of such links. This one is a device where none come.
class DeepLinks {
public:
    virtual ~DeepLinks() = default;
    virtual void startSession(std::function<void(const DeepLink&)> /*opened*/) {}
};

}
