/*
 * Each login or registration ends in SignIn, which authenticates and then, as its options say,
 * stores the session and connects the backend with it. The stored tokens are what RestoreSession
 * reads later, what a renewal replaces and what Logout removes, all under key names from the
 * backend's connection config. Link, Unlink and Update run on the session the backend hands them.
 */
#include "game/Core/Communication/Remote/Account.h"
#include "game/Core/Communication/Crypto.h"
#include "game/Core/Communication/DeviceIdUtil.h"

namespace tindlewick::communication {

using net::Credential, net::SessionRef;

Account::Account(Pin<NakamaBackend> backend_, Ref<NakamaCommunicator> communicator)
    : NakamaFeature(std::move(backend_), communicator) {
    // The body goes through backend() because backend_ has already been moved into the base.
    backend().OnSessionRenewed.add(this, &Account::HandleSessionRenewed);
}

Task<SessionRef> Account::SignIn(Credential credential, net::TextMap variables, Options options) {
    // LoginDevice passes its caller's metadata through to here, so a clash with the reserved name
    // is refused instead of silently overwritten.
    if (variables.contains("encryptionKey")) throw std::invalid_argument("'encryptionKey' is not the caller's to set");
    variables.set("encryptionKey", GetUniqueDeviceId());
    auto session = co_await backend().client().Authenticate(credential, options.createAccount, variables);
    // Storing comes before connecting: if Connect throws, the tokens are already in the prefs and
    // RestoreSession can try them.
    if (options.saveSession) StoreSession(session);
    if (options.autoConnect) co_await backend().Connect(session);
    co_return session;
}

Task<SessionRef> Account::LoginDevice(std::string id, net::TextMap metadata, Options options) {
    return SignIn(Credential::Device(std::move(id)), std::move(metadata), options);
}
Task<SessionRef> Account::LoginEmail(std::string email, std::string password, Options options) {
    // Overrides whatever the caller chose, in this call's own copy of the options.
    options.createAccount = false;
    return SignIn(Credential::Email(std::move(email), std::move(password)), {}, options);
}
Task<SessionRef> Account::RegisterEmail(std::string email, std::string password, Options options) {
    options.createAccount = true;
    return SignIn(Credential::Email(std::move(email), std::move(password)), {}, options);
}
Task<SessionRef> Account::LoginGoogle(std::string accessToken, Options options) {
    return SignIn(Credential::Google(std::move(accessToken)), {}, options);
}
Task<SessionRef> Account::LoginFacebook(std::string accessToken, Options options) {
    return SignIn(Credential::Facebook(std::move(accessToken)), {}, options);
}
Task<SessionRef> Account::LoginGameCenter(net::GameCenterIdentity identity, Options options) {
    return SignIn(Credential::GameCenter(std::move(identity)), {}, options);
}
Task<SessionRef> Account::LoginApple(std::string token, Options options) {
    return SignIn(Credential::Apple(std::move(token)), {}, options);
}

Task<> Account::Link(Credential credential) {
    // Link returns the task without awaiting it, so the lambda holds its own copy of credential; a
    // reference would dangle once Link has returned.
    return backend().WithSession(
        [this, credential](SessionRef session) { return backend().client().Link(session, credential); });
}
Task<> Account::Unlink(Credential credential) {
    return backend().WithSession(
        [this, credential](SessionRef session) { return backend().client().Unlink(session, credential); });
}
Task<> Account::Update(net::GameServerClient::AccountChange change) {
    return backend().WithSession(
        [this, change](SessionRef session) { return backend().client().UpdateAccount(session, change); });
}

void Account::StoreSession(const SessionRef& session) {
    auto& prefs = Application::current().prefs();
    auto& names = backend().connectionConfig();
    prefs.setText(names.sessionKey(), Crypto::Encrypt(session->authToken));
    if (!session->refreshToken.empty())
        prefs.setText(names.sessionRefreshKey(), Crypto::Encrypt(session->refreshToken));
}

// Of a player who lets his session be kept, the next start finds the newest.
void Account::HandleSessionRenewed(const SessionRef& old, const SessionRef& renewed) {
    auto kept = Application::current().prefs().text(backend().connectionConfig().sessionKey());
    // Comparing with the old token keeps a renewal from replacing another session: with A stored,
    // A renewed to B stores B, while a stored C, or no entry as after Logout, stays as it is.
    if (!kept.empty() && Crypto::Decrypt(kept) == old->authToken) StoreSession(renewed);
}

Task<bool> Account::RestoreSession() {
    auto& prefs = Application::current().prefs();
    auto& names = backend().connectionConfig();
    auto token = prefs.text(names.sessionKey()), refresh = prefs.text(names.sessionRefreshKey());
    if (token.empty()) co_return false;

    auto session = net::Session::Restore(Crypto::Decrypt(token), refresh.empty() ? "" : Crypto::Decrypt(refresh));
    // A failure to connect becomes false and the prefs are not touched here, so a later call can
    // try again.
    try {
        co_await backend().Connect(session);
        co_return true;
    } catch (const std::exception&) { co_return false; }
}

// Both keys go, so RestoreSession returns false until a session is stored again.
void Account::Logout() {
    backend().ClearSession();
    auto& prefs = Application::current().prefs();
    prefs.remove(backend().connectionConfig().sessionKey());
    prefs.remove(backend().connectionConfig().sessionRefreshKey());
}

}
