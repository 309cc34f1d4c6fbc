#pragma once

#include "engine/services/SignIn.h"
#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Player/SignInServices.h"
#include "game/Core/Services/OAuthManager.h"

namespace tindlewick::social {

ENUM(Provider, std::int32_t, Email = 0, Google, GooglePlay, Apple, GameCenter, Facebook, Device)
ENUM(Method, std::int32_t, OAuth = 0, Native)
ENUM(OAuthProvider, std::int32_t, None = 0, Facebook, Google, Apple)

/// Where a provider signs players in, and what its page is told. Without a client id it isn't offered.
struct OAuthParams {
    std::string authUri, clientId, responseType, responseMode = "fragment", nonce;
    std::vector<std::string> scopes;
    Map<config::Environment, std::string> redirectUris;
    FIELDS(authUri, clientId, responseType, responseMode, nonce, scopes, redirectUris)

    std::string GetUrl(config::Environment environment, const std::string& state) const;
};

struct OAuthResponse {
    OAuthProvider provider{};
    std::string token;
};

/// Lets the player sign in with an account from elsewhere, on the device or on the provider's page in the browser. The
/// page sends the token to the game server, which is asked for it until it has come; such requests outlive the game for
/// five minutes. On a desktop it may also lead the browser back to the game itself.
class SocialSubsystem : public ScriptableObjectSubsystem, public player::SignInServices {
public:
    bool IsOffered(Provider provider, Method method) const;    ///< its button is hidden otherwise
    bool IsOffered(Provider provider) const { return IsOffered(provider, MethodOf(provider)); }
    Method MethodOf(Provider provider) const;    ///< the device's own, where it has one
    Promise<std::string> Login(Provider provider, Method method);
    Promise<services::GameCenterResult> LoginGameCenter();
    void Logout() override;

    bool HasResumableOAuthRequests() const;
    Task<OAuthResponse> ResumeOAuthRequests();    ///< no provider when there are none

    void Setup() override;
    void Update() override;
    void Dispose() override;

private:
    struct OAuthRequestPromise {
        OAuthProvider provider;
        std::string state;
        Promise<std::string> token;
        int attempts = 0;
    };
    const OAuthParams* paramsOf(Provider provider) const;
    const oauth::OAuthConfig* ComesBackHere(Provider provider) const;    // none: to the game server
    Promise<std::string> Authorize(OAuthProvider provider, const OAuthParams& params);
    Task<> PerformOAuthRequests();

    Asset<config::ProjectConfig> _projectConfig;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    std::string _googleWebClientId;
    OAuthParams _googleOAuthParams, _appleOAuthParams;
    Map<Provider, oauth::OAuthConfig> _oAuthConfigs;    // on desktops
    FIELDS(_projectConfig, _communicationSubsystem, _googleWebClientId, _googleOAuthParams, _appleOAuthParams,
           _oAuthConfigs)

    std::vector<OAuthRequestPromise> _pendingOAuthRequestPromises;
    float _timer = 0;
    Busy _oAuthRequestsRunning;
};

}
