/*
 * Signs the player in with an account from elsewhere: through the device's own service, through
 * OAuthManager on a desktop, or on a page in the browser whose token the game server then holds.
 * For the last way Authorize writes a random state to the prefs, queues a promise and opens the
 * page, and Update has PerformOAuthRequests ask the server for each queued state. The first token
 * to come settles the whole queue. After a restart ResumeOAuthRequests queues the stored requests
 * that are still fresh, and the same polling serves them.
 */
#include "game/Core/Services/SocialSubsystem.h"

#include "engine/base/Json.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/net/HttpClient.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::social {

DATA_ASSET(SocialSubsystem, ScriptableObjectSubsystem)

namespace {
constexpr const char* _OAUTH_REQUEST_KEY = "OAuthReqs";
constexpr float _UPDATE_INTERVAL = 1;
constexpr std::int64_t secondsToResume = 300;

// The time of day and not the time since the start, because stored timestamps are compared in a
// later run of the game.
std::int64_t unixSeconds() {
    return std::chrono::floor<std::chrono::seconds>(Application::current().clock().utcNow()).time_since_epoch().count();
}

// One request as it stands in the prefs. Its age decides, not the valid flag: with a timestamp of
// 1000 it is fresh up to 1299 and stale from 1300 on.
struct OAuthRequest {
    std::string state;
    OAuthProvider provider{};
    std::int64_t timestamp = 0;
    bool valid = true;    // only written, for who reads the text
    FIELDS((state, as("State")), (provider, as("Provider")), (timestamp, as("Timestamp")), (valid, as("Valid")))

    bool isFresh() const { return unixSeconds() - timestamp < secondsToResume; }
};
struct OAuthRequests {
    std::vector<OAuthRequest> value;
    FIELDS((value, as("Value")))
};

OAuthRequests storedRequests() {
    auto text = Application::current().prefs().text(_OAUTH_REQUEST_KEY);
    if (!text.empty()) try {
            return fromJson<OAuthRequests>(text);
        } catch (const JsonError&) {}    // damaged: it must not stand in the way of the next sign-in
    return {};
}

/// Nobody may guess it: whoever knows it gets the token.
std::string GenerateOAuthState() {
    auto state = Guid::random().text();
    for (int i = 0; i < 3; ++i) {
        std::uint32_t chance;
        std::memcpy(&chance, Guid::random().bytes.data(), sizeof chance);
        // The sum lies between 0x3FFFFFFF and 0x7FFFFFFE, so each round adds exactly eight hex
        // digits and needs no padding.
        state += fmt::format("{:X}", 0x3FFFFFFF + chance % 0x40000000);
    }
    return state;
}

// For what this device can't do: the caller gets a promise that has already failed, while Login
// throws for combinations that it doesn't support at all.
Promise<std::string> rejected(const char* reason) {
    Promise<std::string> token;
    token.Reject(std::runtime_error(reason));
    return token;
}
}

std::string OAuthParams::GetUrl(config::Environment environment, const std::string& state) const {
    auto* redirect = redirectUris.find(environment);
    auto url = authUri;
    // The first parameter is set off with "?" and the later ones with "&", so authUri must not
    // bring a query of its own. Empty values are written too: an empty nonce gives "&nonce=".
    auto separator = '?';
    for (auto& [name, value] : std::initializer_list<std::pair<const char*, std::string>>{
             {"client_id", clientId},
             {"response_type", responseType},
             {"response_mode", responseMode},
             {"scope", fmt::format("{}", fmt::join(scopes, " "))},
             {"redirect_uri", redirect ? *redirect : "http://localhost:3000"},
             {"state", state},
             {"nonce", nonce}})
        url += fmt::format("{}{}={}", std::exchange(separator, '&'), name, net::percentEncoded(value));
    return url;
}

void SocialSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    auto& application = Application::current();
    // A shared pointer that shares an empty owner counts nothing and deletes nothing, so letting
    // go of the service leaves this object alone.
    application.set<SignInServices>(std::shared_ptr<SignInServices>(std::shared_ptr<void>(), this));    // the library's
    application.get<services::PlayGames>().start({});
    application.get<services::GoogleSignIn>().start(_googleWebClientId);
}

// The stored requests stay in the prefs, so a sign-in that is still open can be resumed. The
// emptied queue is also how a running PerformOAuthRequests notices that it should stop.
void SocialSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    oauth::OAuthManager::Instance().Cancel();
    _pendingOAuthRequestPromises.clear();
}

const OAuthParams* SocialSubsystem::paramsOf(Provider provider) const {
    if (provider == Provider::Google) return &_googleOAuthParams;
    return provider == Provider::Apple ? &_appleOAuthParams : nullptr;
}

// Gives a config on a desktop and if it has a client id. Null sends the caller the way over the
// game server.
const oauth::OAuthConfig* SocialSubsystem::ComesBackHere(Provider provider) const {
    auto* config = _oAuthConfigs.find(provider);
    const bool isDesktop = Application::current().platform().kind() == Platform::Kind::Desktop;
    return config && !config->clientId.empty() && isDesktop ? config : nullptr;
}

bool SocialSubsystem::IsOffered(Provider provider, Method method) const {
    auto& application = Application::current();
    if (method == Method::OAuth) {
        auto* params = paramsOf(provider);
        return ComesBackHere(provider) || (params && !params->clientId.empty());
    }
    if (provider == Provider::Google) return application.get<services::GoogleSignIn>().isOffered();
    if (provider == Provider::GameCenter) return application.get<services::GameCenter>().isOffered();
    return provider == Provider::GooglePlay && application.get<services::PlayGames>().isOffered();
}

// Google, Apple and Facebook fall back to the browser where the device offers nothing. Other
// providers get Native even if they aren't offered, so IsOffered still has to be asked.
Method SocialSubsystem::MethodOf(Provider provider) const {
    const bool isOnline = provider == Provider::Google || provider == Provider::Apple || provider == Provider::Facebook;
    return isOnline && !IsOffered(provider, Method::Native) ? Method::OAuth : Method::Native;
}

// Its result is more than a token text, so Login can't return it and throws for this provider
// instead.
Promise<services::GameCenterResult> SocialSubsystem::LoginGameCenter() {
    auto& gameCenter = Application::current().get<services::GameCenter>();
    if (gameCenter.isOffered()) return gameCenter.signIn();
    Promise<services::GameCenterResult> result;
    result.Reject(std::runtime_error("Wrong platform"));
    return result;
}

// The game goes on behind the browser, which may open unseen.
static void PointToBrowser() { player::playerMessages().ShowToast(localization::translated("Login/InBrowser"), true); }

Promise<std::string> SocialSubsystem::Login(Provider provider, Method method) {
    bool isNative = method == Method::Native;
    // This comes before the switch, so a provider with a usable config signs in here on a desktop,
    // even Facebook, which the switch would turn away.
    if (auto* config = isNative ? nullptr : ComesBackHere(provider)) {
        PointToBrowser();
        return ToPromise(oauth::OAuthManager::Instance().Login(*config));
    }
    auto& application = Application::current();
    switch (provider) {
    case Provider::Google: {
        if (!isNative) return Authorize(OAuthProvider::Google, _googleOAuthParams);
        auto& google = application.get<services::GoogleSignIn>();
        if (!google.isOffered()) return rejected("Wrong platform");
        google.signOut();    // so that the player can choose the account again
        return google.signIn();
    }
    case Provider::GooglePlay: {
        if (!isNative) throw std::invalid_argument("Google Play does not support web-based OAuth login flows.");
        auto& playGames = application.get<services::PlayGames>();
        return playGames.isOffered() ? playGames.signIn() : rejected("Wrong platform");
    }
    case Provider::Apple:
        return isNative ? rejected("Wrong platform") : Authorize(OAuthProvider::Apple, _appleOAuthParams);
    case Provider::GameCenter:
        throw std::invalid_argument(isNative ? "Game Center provider needs to be used with a separate method call: "
                                               "SocialSubsystem::LoginGameCenter."
                                             : "Game Center does not support web-based OAuth login flows.");
    case Provider::Facebook: throw std::invalid_argument("Facebook provider is currently not supported.");
    default: throw std::out_of_range("provider");
    }
}

void SocialSubsystem::Logout() {
    Application::current().get<services::GoogleSignIn>().signOut();
    Application::current().get<services::PlayGames>().signOut();
}

// ---- in the browser ----------------------------------------------------------------------------------------------

Promise<std::string> SocialSubsystem::Authorize(OAuthProvider provider, const OAuthParams& params) {
    auto& application = Application::current();
    OAuthRequestPromise request{provider, GenerateOAuthState(), {}};
    auto stored = storedRequests();
    stored.value.push_back({request.state, provider, unixSeconds()});
    // Stale entries are marked but stay in the list; readers go by isFresh.
    for (auto& each : stored.value) each.valid = each.isFresh();
    // Stored before the page opens, since the game may be closed while the browser is in front.
    application.prefs().setText(_OAUTH_REQUEST_KEY, toJson(stored));
    // The queue holds a copy, and PerformOAuthRequests resolves that one. The promise returned
    // below has to share its outcome.
    _pendingOAuthRequestPromises.push_back(request);

    PointToBrowser();
    // The page gets the state with the environment behind a colon, while the server is later asked
    // for the bare state.
    auto state = request.state + ":" + _projectConfig->environmentString();
    application.platform().openPage(params.GetUrl(_projectConfig->environment(), state));
    return request.token;
}

void SocialSubsystem::Update() {
    _timer += Application::current().deltaTime();
    if (_timer < _UPDATE_INTERVAL) return;
    // What exceeds the interval is dropped: with frames of 0.4 seconds the server is asked at the
    // third, after 1.2 seconds, and the count starts again from 0.
    _timer = 0;
    PerformOAuthRequests().forget();
}

Task<> SocialSubsystem::PerformOAuthRequests() {
    // A round may take longer than the interval. The next one then leaves at once, and the same
    // state isn't asked for twice in parallel.
    auto running = _oAuthRequestsRunning.take();
    if (!running) co_return;
    // Goes by index because Authorize may add to the vector during the wait, which can move its
    // elements and would break a reference or iterator.
    for (std::size_t i = 0; i < _pendingOAuthRequestPromises.size(); ++i) {
        std::string token;
        try {
            token =
                co_await _communicationSubsystem->nakama().rpc().GetAuthToken(_pendingOAuthRequestPromises[i].state);
        } catch (const std::exception&) {}                          // the player is still at the page
        if (i >= _pendingOAuthRequestPromises.size()) co_return;    // disposed of meanwhile
        if (token.empty()) {
            ++_pendingOAuthRequestPromises[i].attempts;
            continue;
        }
        // One token is enough, so nothing is left to resume after a restart.
        Application::current().prefs().remove(_OAUTH_REQUEST_KEY);
        // The queue is emptied before any promise settles, so a request that is started in answer
        // to one isn't rejected along with the old ones.
        auto requests = std::exchange(_pendingOAuthRequestPromises, {});
        requests[i].token.Resolve(token);
        // The loop meets the winner as well, so it counts on a promise keeping its first outcome.
        for (auto& other : requests) other.token.Reject(std::runtime_error("Logged in with other provider"));
        co_return;
    }
}

// Stale entries count here too, so ResumeOAuthRequests may still come back without a provider.
bool SocialSubsystem::HasResumableOAuthRequests() const { return !storedRequests().value.empty(); }

Task<OAuthResponse> SocialSubsystem::ResumeOAuthRequests() {
    Promise<OAuthResponse> first;
    bool isWaiting = false;
    for (auto& stored : storedRequests().value) {
        if (!stored.isFresh()) continue;
        isWaiting = true;
        OAuthRequestPromise request{stored.provider, stored.state, {}};
        // The provider is copied because stored is gone when the token arrives. Each request
        // shares the promise first, and the one that gets its token fills it in.
        request.token.OnResolve().add(this, [first, provider = stored.provider](const std::string& token) {
            first.Resolve(OAuthResponse{provider, token});
        });
        // Nothing is asked here; the next rounds that Update starts take care of it.
        _pendingOAuthRequestPromises.push_back(request);
    }
    if (!isWaiting) co_return {};
    co_return co_await first;
}

}
