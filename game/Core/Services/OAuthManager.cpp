/*
 * Signs a player in through the system's browser and comes back with an ID token. Login makes a
 * secret verifier, Authorization opens the provider's page with a digest of it and listens on this
 * machine, and HandleCallback checks what the browser brings against _state. An answer, Cancel and
 * the timeout of GiveUpLater all end in Finish, which closes the listener and resolves the promise
 * that Login waits for. If the answer holds a code instead of a token, Login trades it at
 * tokenUri, with the verifier as proof that both requests came from here.
 */
#include "game/Core/Services/OAuthManager.h"

#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/net/HttpClient.h"

#include <openssl/evp.h>

namespace tindlewick::oauth {
namespace {

const std::string prefix = LogAssistant::Prefix("Oauth");

// What a provider returns behind a "#" no browser sends on: the page asks again with it.
constexpr auto page = R"(<!doctype html><meta charset="utf-8"><title>Tindlewick</title>
<style>body{background:#12191d;color:#fff1e2;font:20px sans-serif;text-align:center;padding-top:30vh}</style>
<h1>Authorization successfull, return to the app!</h1>
<script>if (location.href.includes("#")) location.replace(location.href.replace("/#", "?"))</script>
)";

// PKCE asks for a verifier of at least 43 characters, more than the usual text of one Guid has, so
// two are joined. The state and the nonce are made the same way.
std::string secret() { return Guid::random().text() + Guid::random().text(); }

/// The provider hears it first; what it was made of comes only with the request for the token.
std::string challengeOf(const std::string& verifier) {
    unsigned char digest[32];
    EVP_Digest(verifier.data(), verifier.size(), digest, nullptr, EVP_sha256(), nullptr);
    // Base64 turns each 3 bytes into 4 characters: 32 bytes make 11 groups, the last one padded,
    // so 44 characters. EVP_EncodeBlock also writes a closing zero, hence one more. The last group
    // holds 2 bytes and ends in a single "=", which leaves 43 characters to keep.
    std::string text(44 + 1, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), digest, sizeof digest);
    text.resize(43);    // without its filling
    // S256 is defined on the URL alphabet of Base64. With "+" or "/" left in, the provider's own
    // digest of the verifier would not match.
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}

std::string joined(std::initializer_list<std::pair<const char*, std::string>> parameters) {
    std::string text;
    // Empty values are left out, and the "&" depends on what has been written so far, not on the
    // position: {"a", ""} followed by {"b", "1"} gives "b=1". This serves the page's address as
    // well as the body of the token request.
    for (auto& [name, value] : parameters)
        if (!value.empty()) text += fmt::format("{}{}={}", text.empty() ? "" : "&", name, net::percentEncoded(value));
    return text;
}

struct Tokens {
    std::string idToken;
    FIELDS((idToken, as("id_token")))
};
}

std::string OAuthResponse::parameter(std::string_view name) const {
    auto found = std::ranges::find(queryParams, name, [](auto& each) { return std::string_view(each.first); });
    return found != queryParams.end() ? found->second : "";
}

Task<std::string> OAuthManager::Login(OAuthConfig config) {
    // The coroutine gets config as a parameter, so its frame owns a copy for as long as it waits.
    // The lambda captures nothing, because the closure itself is gone once this statement ends.
    return [](OAuthConfig config) -> Task<std::string> {
        const auto verifier = secret();
        auto& manager = Instance();
        auto response = co_await manager.Authorization(config, challengeOf(verifier));
        // Cancel, the timeout and a refusal by the provider look alike here and all reach the
        // caller as Cancelled.
        if (response.error) throw Cancelled();
        // Response types that deliver the token directly are done here and need no tokenUri.
        if (auto token = response.parameter("id_token"); !token.empty()) co_return token;
        // The redirect address must be the very one the page was opened with, so it is read from
        // the manager and not built again. An empty client secret is dropped by joined.
        auto answer = co_await net::sendHttp({.method = "POST",
                                              .url = config.tokenUri,
                                              .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                                              .body = joined({{"grant_type", "authorization_code"},
                                                              {"code", response.parameter("code")},
                                                              {"redirect_uri", manager._redirectUri},
                                                              {"client_id", config.clientId},
                                                              {"client_secret", config.clientSecret},
                                                              {"code_verifier", verifier}})});
        auto token = answer.succeeded() ? fromJson<Tokens>(answer.body).idToken : "";
        if (token.empty()) throw net::ApiFailure(16, "The provider gave no token.");
        co_return token;
    }(std::move(config));
}

Promise<OAuthResponse> OAuthManager::Authorization(const OAuthConfig& config, const std::string& challenge) {
    // An earlier sign-in ends first: its Login gets Cancelled, and its listener lets go of the
    // port before the next one wants it.
    Cancel();
    _state = secret();
    auto& application = Application::current();
    _listener = std::make_shared<net::BrowserListener>(application, config.port,
                                                       config.htmlToDisplay.empty() ? page : config.htmlToDisplay,
                                                       [this](net::Query query) { HandleCallback(std::move(query)); });
    // The port is asked of the listener and not of config, since 0 there means any free one and
    // the provider must be told the real number.
    _redirectUri = fmt::format("http://127.0.0.1:{}/", _listener->port());
    logInformation("{}: Listening for OAuth callback...", prefix);
    const bool isCode = config.responseType == "code";
    // HandleCallback drops what arrives while there is no promise, so it has to stand before the
    // page opens.
    auto promise = _runningPromise.emplace();
    const bool isOpen =
        application.platform().openPage(config.authUri + "?"
                                        + joined({{"response_type", config.responseType},
                                                  {"client_id", config.clientId},
                                                  {"redirect_uri", _redirectUri},
                                                  {"scope", fmt::format("{}", fmt::join(config.scopes, " "))},
                                                  {"state", _state},
                                                  {"nonce", secret()},
                                                  {"code_challenge", isCode ? challenge : ""},
                                                  {"code_challenge_method", isCode ? "S256" : ""}}));
    // Without a page no answer can come, so the caller hears of it at once and not after the five
    // minutes of GiveUpLater.
    if (!isOpen) {
        _listener.reset();
        promise.Reject(std::runtime_error(localization::translated("Login/NoBrowser")));
    } else GiveUpLater().forget();
    return promise;
}

void OAuthManager::HandleCallback(net::Query query) {
    if (!_runningPromise) return;
    OAuthResponse response{false, std::move(query)};
    logInformation("{}: Received OAuth callback...", prefix);
    const bool hasToken = !response.parameter("id_token").empty() || !response.parameter("code").empty();
    for (auto& [name, value] : response.queryParams)    // all else may be a secret
        if (name.starts_with("error")) logInformation("{}: Response -> {}: {}", prefix, name, value);
    // This also drops the first request when the answer sits behind "#": it arrives without a
    // state, the listener stays open, and the page's script asks again with the parameters in the
    // query.
    if (response.parameter("state") != _state) return;    // not what was asked here
    response.error = !hasToken;
    if (hasToken || !response.parameter("error").empty()) Finish(std::move(response));
}

void OAuthManager::Cancel() { Finish({.error = true, .queryParams = {}}); }

// Whoever closes the browser's page tells nobody, and the button that asked waits.
Task<> OAuthManager::GiveUpLater() {
    // In milliseconds: 5 * 60'000 is 300'000, five minutes.
    constexpr int patience = 5 * 60'000;
    co_await Instance()._waiting.newest();
    co_await Delay(patience);
    Instance().Cancel();
}

void OAuthManager::Finish(OAuthResponse response) {
    // Ends the wait of GiveUpLater, whose Cancel would otherwise hit a later sign-in.
    _waiting.end();
    _listener.reset();
    // The member is emptied before the promise resolves, so a second Finish finds nothing to
    // resolve, and whoever is woken may start a new sign-in.
    if (auto promise = std::exchange(_runningPromise, {})) promise->Resolve(std::move(response));
}

}
