/*
 * Keeps a session alive and a socket open to the chosen game server, and picks the way that a
 * request takes. Initialize builds client and socket and listens to them; Connect leaves the name
 * of the sign-in at the server and then opens the socket; a closing that the client didn't ask for
 * leads through HandleClosed into Reconnect. These flows overlap, so they copy _reconnectGuid,
 * _session or _signIn before they wait and compare afterwards: a changed value means that somebody
 * else has taken over. Disconnect changes the guid too, so a copy has to be taken after it.
 */
#include "game/Core/Communication/Remote/NakamaBackend.h"
#include "engine/base/Enums.h"
#include "game/Core/Communication/LongAnswers.h"
#include "protocol/Notifications.h"
#include "protocol/Profile.h"

namespace tindlewick::communication {

using namespace wire;

namespace {

constexpr int reconnectInterval = 500;    // milliseconds
constexpr int noSession = 1000;           // told as the number of attempts
constexpr int travelTime = 5;             // seconds that a session should still be good for
constexpr int patience = 5000;            // milliseconds for questions about sign-ins

// What a game may ask before anybody has signed in.
bool needsNobody(RpcCode code) {
    using enum RpcCode;
    // Without an open socket these go by the HTTP key, even if there is a session.
    return code == CheckVersion || code == CheckVersionV2 || code == CheckDeviceId || code == GetAuthToken
           || code == ForgotPassword || code == Now;
}

// Goes by HTTP, since it is asked while the socket is closed. An error inside a delivered answer
// is thrown like a failed call, so callers catch both in one place.
Task<UserValues> askForUserValues(NakamaBackend& backend) {
    auto answer = co_await backend.WithSession(
        [&](net::SessionRef session) { return backend.client().CallFunction(session, "GetProfile", "{}"); });
    auto response = fromJson<RpcResponse>(answer.payload);
    if (response.isError()) throw RpcException::From(response);
    co_return fromJson<GetProfileResponse>(response.data).userValues;
}

// It has to stand there before the socket opens: an older game whose line is just coming back would find its own name,
// and throw this one out.
Task<> leaveSignIn(NakamaBackend& backend) {
    const auto name = backend.signIn();
    try {
        auto values = co_await askForUserValues(backend);
        // A set isConnected means that Connect has stopped waiting and the socket is already open.
        if (name != backend.signIn() || backend.isConnected()) co_return;    // too late: the player went on without
        values.strings.set(UserValues::lastSignIn, name);
        auto answer = co_await backend.WithSession([&](net::SessionRef session) {
            return backend.client().CallFunction(session, "SetUserValues", toJson(values));
        });
        // The name is compared once more in there, since another sign-in may have begun while this
        // answer was under way.
        if (!fromJson<RpcResponse>(answer.payload).isError()) backend.HandleSignInKept(name);
    } catch (const Ended&) { throw; } catch (const std::exception&) {
        logFailure(std::current_exception());    // the profile's own values bring it later
    }
}

}

net::GameServerClient& NakamaBackend::client() const {
    if (!_client) throw net::ConnectionFailure("no game server has been chosen yet");
    return *_client;
}
net::GameServerSocket& NakamaBackend::socket() const {
    // Called just for its exception: Initialize creates the two together.
    client();
    return *_socket;
}
config::ConnectionConfig& NakamaBackend::connectionConfig() const {
    if (auto* connection = _config ? _config->connection() : nullptr) return *connection;
    throw std::runtime_error("no game server is configured for this environment");
}

// ---- connecting --------------------------------------------------------------------------------------------------
Task<> NakamaBackend::Initialize() {
    if (!_config || !_config->connection()) {
        logError("NakamaBackend: Unable to connect, '_configuration' is null -> Please check your project context for "
                 "the correct '_configuration'");
        // Throws, so nothing below runs without a configuration.
        connectionConfig();
    }
    auto settings = Pin<config::ConnectionConfig>(&connectionConfig());
    // The choice comes before Dispose: until an endpoint is found, and also if none is, an earlier
    // connection stays as it is.
    _connection = co_await settings->Select();
    logInformation("NakamaBackend: Trying to connect to remote backend '{}'", _connection.url());

    Dispose();    // an earlier socket would go on telling what it hears
    _client = Create<net::GameServerClient>(net::Endpoint{_connection.protocol, _connection.host, _connection.port},
                                            settings->serverKey());
    _socket =
        Create<net::GameServerSocket>(Ref<net::GameServerClient>(_client),
                                      net::SocketSettings{.keepAliveInterval = double(settings->keepAliveInterval()),
                                                          .sendTimeout = double(settings->sendTimeout())});
    listen();
}

void NakamaBackend::listen() {
    // Passes a message on one frame later, in a flow of its own. The subscription belongs to
    // _listening, so Dispose cuts it together with the handlers.
    auto relay = [this]<class T>(Event<T>& from, Event<T>& to) {
        _listening.atEnd(from.add(this, [this, &to](T message) { RaiseNextFrame(&to, std::move(message)).forget(); }));
    };
    _listening.on(_socket->OnConnected, this, &NakamaBackend::HandleConnected);
    _listening.on(_socket->OnClosed, this, &NakamaBackend::HandleClosed);
    _listening.on(_socket->OnError, this, &NakamaBackend::HandleError);
    _listening.on(_socket->OnMatchState, this, &NakamaBackend::HandleReceivedMatchState);
    relay(_socket->OnMatchmakerMatched, OnMatchMakerMatched);
    _listening.on(_socket->OnNotification, this, &NakamaBackend::HandleNotification);    // ahead of the closing
    relay(_socket->OnNotification, OnNotification);
    relay(_socket->OnChannelMessage, OnChannelMessage);
    relay(_socket->OnChannelPresence, OnChannelPresence);
    relay(_socket->OnStatusPresence, OnStatusPresence);
    relay(_socket->OnStreamPresence, OnStreamPresence);
    relay(_socket->OnStreamState, OnStreamState);
    // Presences don't wait for the next frame, so a listener may hear one ahead of a match state
    // that arrived just before it.
    _listening.atEnd(_socket->OnMatchPresence.add(
        this, [this](net::MatchPresenceEvent event) { OnMatchPresence(std::move(event)); }));
}

// Whoever signs in or out has the last word: a connection that is still being repaired must not take its place.
Task<> NakamaBackend::Connect(net::SessionRef session) {
    StopReconnect();
    _signIn = Guid::random().text();
    _isSignInKept = false;
    use(std::move(session));
    if (socket().IsConnected()) co_await Disconnect();
    // Taken after Disconnect, which draws a new guid itself: with an earlier copy, a sign-in over
    // an open socket would fail at the check below.
    const auto permission = _reconnectGuid;
    auto leaving = leaveSignIn(*this);
    // If the name is stored after one second, the socket opens then; if the server stays silent,
    // it opens after five, and the sign-in doesn't count as kept.
    co_await Race({IPromise(leaving), Delay(patience)});
    // If the session was cleared meanwhile, this is passed over and Open fails with the signed-out
    // status instead.
    if (_session && permission != _reconnectGuid) throw net::ConnectionFailure("another sign-in came after this one");
    co_await Open(_session);
}
Task<> NakamaBackend::Open(net::SessionRef session) {
    use(std::move(session));
    if (socket().IsConnected()) co_await Disconnect();
    // WithSession may have to renew the session first, and somebody may disconnect in that time.
    // So the guid is compared right before each try to connect.
    co_await WithSession([this, permission = _reconnectGuid](net::SessionRef session) {
        if (permission != _reconnectGuid) throw net::ConnectionFailure("nobody wants this connection any more");
        return socket().Connect(session, false, 30, "en");
    });
}

Task<> NakamaBackend::Disconnect() {
    StopReconnect();
    if (!_socket) co_return;
    // Cleared before the socket closes: HandleClosed then finds false and doesn't reconnect.
    _isConnected = false;
    _manualDisconnect = true;
    // Initialize may put another socket into the field while this one is still closing.
    auto socket = _socket;
    try {
        co_await socket->Close();
    } catch (...) {
        // Left set, it would make the next lost connection look like one that the client closed.
        _manualDisconnect = false;
        throw;
    }
    _manualDisconnect = false;
}

void NakamaBackend::ClearSession() {
    // The session goes first, so a call that is waiting for its renewal finds it gone and fails in
    // successorOf.
    use(nullptr);
    Disconnect().forget();
}

void NakamaBackend::Dispose() {
    if (!_socket) return;
    _listening.end();
    Disconnect().forget();
}

Task<> NakamaBackend::Reconnect() {
    const auto permission = _reconnectGuid = Guid::random();    // one at a time
    // The guid alone can't tell who clears the flag, as StopReconnect changes it without starting
    // a run. A stopped run is still the newest and clears it; one that was replaced by another
    // Reconnect leaves it set.
    const int run = ++_reconnects;
    _isReconnecting = true;
    for (int attempts = 0; permission == _reconnectGuid;) {
        logInformation("Trying to reconnect...");
        if (!_session) {
            logInformation("Session expired");
            _isReconnecting = false;
            OnFailedReconnect(noSession, false);
            co_return;
        }
        std::exception_ptr failure;
        try {
            if (!socket().IsConnected()) {    // a login may have been quicker
                const bool isElsewhere = co_await IsSignedInElsewhere();
                if (permission != _reconnectGuid) break;
                // This draws a new guid by way of Disconnect, so the check behind the catch ends
                // the loop and OnReconnect isn't raised.
                if (isElsewhere) HandleSignedOut();
                else co_await Open(_session);
            }
        } catch (const Ended&) { throw; } catch (...) {
            failure = std::current_exception();
        }
        if (permission != _reconnectGuid) break;
        if (!failure) {
            OnReconnect();
            break;
        }
        logFailure(failure);
        // While the line stays down, listeners hear 1, 2, 3 and so on, with half a second of pause
        // after each. There is no upper limit: success, a new guid or a missing session ends it.
        OnFailedReconnect(++attempts, _isReconnecting);
        co_await Delay(reconnectInterval);
    }
    if (run == _reconnects) _isReconnecting = false;
}

void NakamaBackend::StopReconnect() { _reconnectGuid = Guid::random(); }

// ---- the session -------------------------------------------------------------------------------------------------
void NakamaBackend::use(net::SessionRef session) {
    // Connect and Open both pass the same session through here; only a changed one gets a plan, so
    // there aren't two timers for it.
    if (std::exchange(_session, session) != session && session) RenewLater(session);
}

// Calls renew it when they need it. But the socket may stay open until nothing can be renewed any more.
void NakamaBackend::RenewLater(net::SessionRef session) {
    constexpr std::int64_t soonest = 10, latest = 86400;    // seconds
    const auto now = std::chrono::floor<std::chrono::seconds>(client().serverTime()).time_since_epoch().count();
    // The later of the two ends counts, because a session that has expired can still be renewed
    // until its refresh time is over.
    const auto left = std::max(session->expireTime, session->refreshExpireTime) - now;
    if (left <= 0) return;
    // Waits for half of what is left, within the bounds: 3600 seconds left give 1800, 12 give 10
    // instead of 6, and ten days give one day instead of five.
    PlanAction(
        this,
        [this, session] {
            // A session that came in its place has a plan of its own.
            if (_session == session) KeepSession(session).forget();
        },
        int(std::clamp(left / 2, soonest, latest)) * 1000);
}
Task<> NakamaBackend::KeepSession(net::SessionRef session) {
    try {
        co_await Renew(session);
    } catch (const std::exception&) { logFailure(std::current_exception()); }
    // If it is still the same one, the renewal failed without a sign-out and is planned again. A
    // renewed session was already planned by use.
    if (_session == session) RenewLater(session);
}

Task<net::SessionRef> NakamaBackend::FreshSession() {
    auto session = _session;
    if (!session) throw net::ApiFailure(signedOut, "nobody is signed in");
    if (client().HasExpired(*session, travelTime)) session = co_await Renew(session);
    co_return session;
}

// What one player asked for must not be done for the next.
net::SessionRef NakamaBackend::successorOf(const net::Session& ended) const {
    // The user id decides, not the session: a call may go on with a renewed session of the same
    // player.
    if (_session && _session->userId == ended.userId) return _session;
    throw net::ApiFailure(signedOut, "this player has signed out");
}

Task<net::SessionRef> NakamaBackend::Renew(net::SessionRef ended) {
    if (_session != ended) co_return successorOf(*ended);    // somebody was quicker
    // Whoever comes with the same ended session while it is being renewed joins that request, so
    // the server is asked once.
    if (_renewing.IsFinished() || _ended != ended) {
        _ended = ended;
        _renewing = AskForSession(ended);
    }
    // The field may get another renewal while this caller waits, hence the copy.
    auto renewing = _renewing;
    co_return co_await renewing;
}

Task<net::SessionRef> NakamaBackend::AskForSession(net::SessionRef ended) {
    std::exception_ptr refusal;
    net::SessionRef renewed;
    try {
        renewed = co_await client().RefreshSession(ended);
    } catch (const net::ApiFailure& failure) {
        constexpr int badToken = 3, nobodyKnown = 5;
        // These three count as a refusal. Any other failure goes to the caller and leaves the
        // session in place, so it can be tried again.
        if (failure.statusCode != signedOut && failure.statusCode != badToken && failure.statusCode != nobodyKnown)
            throw;
        refusal = std::current_exception();
    }
    // Stands before the refusal: a refused old session must not sign out the one that has replaced
    // it.
    if (_session != ended) co_return successorOf(*ended);
    if (refusal) {
        HandleSignedOut();
        std::rethrow_exception(refusal);
    }
    // Comes before the event, so listeners that ask for session() already get the new one.
    use(renewed);
    OnSessionRenewed(ended, renewed);
    co_return renewed;
}

void NakamaBackend::HandleSignedOut() {
    // Read first, because ClearSession begins a Disconnect, and that clears _isConnected.
    const bool wasPlaying = _isConnected || _isReconnecting;
    ClearSession();
    if (wasPlaying) OnFailedReconnect(noSession, false);
}

// The server closes the socket in the same moment. Whoever connected again would throw the newer device out. Only if
// this connection has just begun may it be an older game that was about to come back: then the server is asked.
void NakamaBackend::HandleNotification(const net::ServerNotification& notification) {
    constexpr double moment = 10;    // seconds
    if (NotificationCode(notification.code) != NotificationCode::MultiDeviceLogout) return;
    _isThrownOut = true;
    // With a kept sign-in and a connection made at second 100, a notice at 108 leaves the session,
    // and Reconnect asks the server after the closing. At 111 the session is cleared at once. A
    // sign-in that isn't kept can't be compared, so it is cleared too.
    if (!_isSignInKept || Application::current().time() > _connectedAt + moment) ClearSession();
}

Task<std::optional<bool>> NakamaBackend::AskIfSignedInElsewhere() {
    try {
        auto values = co_await askForUserValues(*this);
        auto* last = values.strings.find(UserValues::lastSignIn);
        // If no name is stored there, nobody is taken to be elsewhere.
        co_return last && *last != _signIn;
    } catch (const Ended&) { throw; } catch (const std::exception&) {
        logFailure(std::current_exception());
        co_return std::nullopt;
    }
}

// Fails while the line is down: if it came back right after an unanswered question, the newer device would be thrown
// out. But a server that can be reached and doesn't answer just this must not keep the player out.
Task<bool> NakamaBackend::IsSignedInElsewhere() {
    // Without a kept sign-in the name at the server proves nothing, so the loop is skipped and the
    // last notice decides.
    for (int tries = 0; tries < 2 && _isSignInKept && _session; ++tries) {
        try {
            // The second try begins with a call that needs no session. A failed connection leaves
            // this method as an exception, and Reconnect counts it as a failed attempt.
            if (tries > 0) co_await client().CallFunctionByKey(connectionConfig().httpKey(), "Now", "{}");
        } catch (const net::ApiFailure&) {}    // an answer too
        auto asking = AskIfSignedInElsewhere();
        co_await Race({IPromise(asking), Delay(patience)});
        // No answer within five seconds; asking on would only hold up the attempt.
        if (!asking.IsFinished()) continue;
        if (auto isElsewhere = co_await asking) co_return *isElsewhere;
    }
    co_return _isThrownOut;
}

// ---- what the socket tells ---------------------------------------------------------------------------------------
void NakamaBackend::HandleConnected() {
    logInformation("NakamaBackend: Connection to '{}' successfully established", _connection.url());
    _isThrownOut = false;
    _connectedAt = Application::current().time();
    // Listeners still find isConnected() false here.
    OnConnect();
    _isConnected = true;
}

void NakamaBackend::HandleError(std::string message) {
    logWarning("NakamaBackend: Connection error -> {}", message);
    OnError(message);
}

Task<> NakamaBackend::HandleClosed() {
    logInformation("NakamaBackend: Connection closed");
    // Copied before anyone is told, as Disconnect takes the flag back once its Close has ended.
    bool wasManual = _manualDisconnect;
    Begun();    // or whoever waits for it would wait for ever
    OnDisconnect(wasManual);
    // Reconnects only after a connection that was established. The exchange also keeps a second
    // closing from starting another run.
    if (std::exchange(_isConnected, false) && !wasManual) co_await Reconnect();
}

template <class T> Task<> NakamaBackend::RaiseNextFrame(Event<T>* event, T message) {
    co_await WaitFor::Frames(1);
    (*event)(std::move(message));
}

Task<> NakamaBackend::HandleReceivedMatchState(net::MatchData state) {
    co_await WaitFor::Frames(1);
    auto code = std::int32_t(state.opCode);
    // A code below zero is an error: -3 gives the status -3, while 7 gives the status 0. dataType
    // carries the number in both cases. The data is copied, since the whole state is still passed
    // on below.
    OnMatchStateResponse(
        {.data = state.data.data, .dataType = ResponseCode(code), .statusCode = ErrorCode(std::min(code, 0))});
    OnMatchState(std::move(state));
}

// ---- what the client sends ---------------------------------------------------------------------------------------
Task<> NakamaBackend::SendMatchState(std::string matchId, RequestCode code, MatchRequest state) {
    // There is no way round by HTTP here, unlike in SendRequest.
    return socket().SendMatchState(std::move(matchId), std::int64_t(code), toText(state));
}

Task<RpcResponse> NakamaBackend::SendRequest(RpcCode code, std::string data) {
    const std::string name(nameOf(code));
    // InitSession is let through, as it would otherwise wait behind the others.
    if (socket().IsConnected() && code != RpcCode::InitSession) co_await _begun;
    net::FunctionResult result;
    // Asked again after the wait: HandleClosed also lets the waiting calls go, and these then have
    // to take the way by HTTP.
    if (socket().IsConnected() && socket().CanCall(name, data))
        result = co_await socket().CallFunction(name, std::move(data));
    else if (needsNobody(code))
        result = co_await client().CallFunctionByKey(connectionConfig().httpKey(), name, std::move(data));
    else if (_session)
        result = co_await WithSession([this, name, data = std::move(data)](net::SessionRef session) {
            // Name and data are copied, not moved, because WithSession may run this a second time.
            return client().CallFunction(session, name, data);
        });
    else co_return {"", RpcResponseCode::Error, ErrorCode::NoUser, "Nobody is signed in"};
    if (isLong(result.payload)) co_return co_await readAside<RpcResponse>(std::move(result.payload));
    co_return fromJson<RpcResponse>(result.payload);
}

}
