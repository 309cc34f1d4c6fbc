#include "game/Core/Communication/Remote/Account.h"
#include "game/Core/Communication/Crypto.h"
#include "game/Core/Communication/DeviceIdUtil.h"

namespace tindlewick::communication {

using net::Credential, net::SessionRef;

Task<SessionRef> Account::SignIn(Credential credential, net::TextMap variables, Options options) {
    if (variables.contains("encryptionKey")) throw std::invalid_argument("'encryptionKey' is not the caller's to set");
    variables.set("encryptionKey", GetUniqueDeviceId());
    auto session = co_await backend().client().Authenticate(credential, options.createAccount, variables);
    if (options.saveSession) StoreSession(session);
    if (options.autoConnect) co_await backend().Connect(session);
    co_return session;
}

Task<SessionRef> Account::LoginDevice(std::string id, net::TextMap metadata, Options options) {
    return SignIn(Credential::Device(std::move(id)), std::move(metadata), options);
}
Task<SessionRef> Account::LoginEmail(std::string email, std::string password, Options options) {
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

Task<> Account::Link(Credential credential) { return backend().client().Link(backend().session(), credential); }
Task<> Account::Unlink(Credential credential) { return backend().client().Unlink(backend().session(), credential); }
Task<> Account::Update(net::GameServerClient::AccountChange change) {
    return backend().client().UpdateAccount(backend().session(), std::move(change));
}

void Account::StoreSession(const SessionRef& session) {
    auto& prefs = Application::current().prefs();
    auto& names = backend().connectionConfig();
    prefs.setText(names.sessionKey(), Crypto::Encrypt(session->authToken));
    if (!session->refreshToken.empty())
        prefs.setText(names.sessionRefreshKey(), Crypto::Encrypt(session->refreshToken));
}

Task<bool> Account::RestoreSession() {
    auto& prefs = Application::current().prefs();
    auto& names = backend().connectionConfig();
    auto token = prefs.text(names.sessionKey()), refresh = prefs.text(names.sessionRefreshKey());
    if (token.empty()) co_return false;

    auto session = net::Session::Restore(Crypto::Decrypt(token), refresh.empty() ? "" : Crypto::Decrypt(refresh));
    if (backend().client().HasExpired(*session)) {
        backend().ClearSession();
        co_return false;
    }
    try {
        co_await backend().Connect(session);
        co_return true;
    } catch (const std::exception&) { co_return false; }
}

void Account::Logout() {
    backend().ClearSession();
    auto& prefs = Application::current().prefs();
    prefs.remove(backend().connectionConfig().sessionKey());
    prefs.remove(backend().connectionConfig().sessionRefreshKey());
}

}
