#pragma once

#include "engine/net/BrowserListener.h"
#include "engine/scene/Library.h"

namespace tindlewick::oauth {

/// Where a provider signs players in whose page leads the browser back to this machine, and what that page is told.
/// Without a client id it isn't offered.
struct OAuthConfig {
    std::string authUri, clientId;
    std::string tokenUri, clientSecret;    ///< for the response type "code", which gives the token only to who asked
    std::string responseType = "code";
    std::vector<std::string> scopes{"openid"};
    int port = 3333;    ///< of the address that was registered with the provider; 0: any free one
    std::string htmlToDisplay;
    FIELDS(authUri, clientId, tokenUri, clientSecret, responseType, scopes, port, htmlToDisplay)
};

struct OAuthResponse {
    bool error = false;    ///< given up, or refused by the player
    net::Query queryParams;
    std::string parameter(std::string_view name) const;    ///< "" when absent
};

/// Signs players in through the system's browser, one at a time. Only an answer to the very question that was asked
/// counts, and no token stands in the log.
class OAuthManager {
public:
    static OAuthManager& Instance() { return Application::current().get<OAuthManager>(); }

    Task<std::string> Login(OAuthConfig config);    ///< the ID token; fails with Cancelled when it is given up
    void Cancel();

private:
    Promise<OAuthResponse> Authorization(const OAuthConfig& config, const std::string& challenge);
    void HandleCallback(net::Query query);
    void Finish(OAuthResponse response);
    static Task<> GiveUpLater();

    std::shared_ptr<net::BrowserListener> _listener;
    std::optional<Promise<OAuthResponse>> _runningPromise;
    std::string _state, _redirectUri;
    Latest _waiting;
};

}
