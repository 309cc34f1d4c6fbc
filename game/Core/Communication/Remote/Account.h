#pragma once

#include "game/Core/Communication/Remote/NakamaFeature.h"

namespace tindlewick::communication {

/// Signs players in and out, links their identities, and keeps the session's tokens encrypted in the prefs. It has no
/// state of its own: the session is the backend's. Failures are those of the game server's client.
class Account : public NakamaFeature {
public:
    Account(Pin<NakamaBackend> backend, Ref<NakamaCommunicator> communicator);

    struct Options {
        bool saveSession = true, createAccount = false, autoConnect = true;
    };
    Task<net::SessionRef> LoginDevice(std::string deviceUniqueIdentifier, net::TextMap metadata, Options options);
    Task<net::SessionRef> LoginEmail(std::string email, std::string password, Options options);
    Task<net::SessionRef> RegisterEmail(std::string email, std::string password, Options options);
    Task<net::SessionRef> LoginGoogle(std::string accessToken, Options options);
    Task<net::SessionRef> LoginFacebook(std::string accessToken, Options options);
    Task<net::SessionRef> LoginGameCenter(net::GameCenterIdentity identity, Options options);
    Task<net::SessionRef> LoginApple(std::string token, Options options);

    Task<> Link(net::Credential credential);    ///< to the account that is signed in
    Task<> Unlink(net::Credential credential);
    Task<> Update(net::GameServerClient::AccountChange change);

    /// True when a stored session was good, or could be renewed, and the socket is connected with it.
    Task<bool> RestoreSession();
    void StoreSession(const net::SessionRef& session);
    Task<> Connect(net::SessionRef session) { return backend().Connect(std::move(session)); }
    Task<> Disconnect() { return backend().Disconnect(); }
    void Logout();

    /// The player's values have to name this sign-in, and the backend wants to know when the server has it.
    const std::string& signIn() const { return backend().signIn(); }
    void HandleSignInKept(const std::string& name) { backend().HandleSignInKept(name); }

private:
    void HandleSessionRenewed(const net::SessionRef& old, const net::SessionRef& renewed);
    Task<net::SessionRef> SignIn(net::Credential credential, net::TextMap variables, Options options);
};

}
