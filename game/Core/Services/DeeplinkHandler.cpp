/*
 * Receives deep links from the running session and keeps their metadata for whoever asks through
 * the free function. Start publishes the component as the current instance before it opens the
 * session, so a link can arrive right away.
 */
#include "game/Core/Services/DeeplinkHandler.h"

#include "engine/base/Json.h"

namespace tindlewick::deeplinks {

COMPONENT(DeeplinkHandler, Component)

namespace {
struct TheDeeplinkHandler {
    Ref<DeeplinkHandler> instance;
};
}

DeeplinkHandler* DeeplinkHandler::Instance() { return Application::current().get<TheDeeplinkHandler>().instance.get(); }

Task<> DeeplinkHandler::Start() {
    Application::current().get<TheDeeplinkHandler>().instance = this;
    // The Ref lets a link that arrives after the component is gone be ignored.
    Application::current().get<services::DeepLinks>().startSession([self = Ref(this)](const services::DeepLink& link) {
        if (self) self->CallbackWithLinkContent(link);
    });
    co_return;
}

void DeeplinkHandler::CallbackWithLinkContent(const services::DeepLink& link) {
    if (!link.error.empty()) {
        logError("Error : {}", link.error);
        return;
    }
    // A link without parameters leaves the metadata of an earlier one in place.
    if (link.parameters.empty()) return;
    logInformation("Deeplink params : {}", toJson(link.parameters));
    _metadata = link.metadata;
    _metadata.erase("encryptionKey");    // the login's own: a made-up link must not keep anybody out
}

Map<std::string, std::string> DeepLinkMetadata() {
    auto* handler = DeeplinkHandler::Instance();
    return handler ? handler->DeepLinkMetadata() : Map<std::string, std::string>();
}

}
