#pragma once

#include "engine/scene/Component.h"
#include "engine/services/DeepLinks.h"

namespace tindlewick::deeplinks {

/// Keeps what the link told through which the app was opened. It goes with the login that may create the account.
class DeeplinkHandler : public Component {
public:
    static DeeplinkHandler* Instance();
    const Map<std::string, std::string>& DeepLinkMetadata() const { return _metadata; }
    void CallbackWithLinkContent(const services::DeepLink& link);

private:
    Task<> Start() override;
    Map<std::string, std::string> _metadata;
};

Map<std::string, std::string> DeepLinkMetadata();    ///< empty where nobody listens

}
