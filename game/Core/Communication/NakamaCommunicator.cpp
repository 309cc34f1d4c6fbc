/*
 * Builds the backend and the services that share it, and passes the backend's events on to this
 * object's own listeners. Setup has to run before Initialize, which subscribes to the backend;
 * Initialize drops its earlier subscriptions first, so running it again doesn't raise an event
 * twice. A connect isn't relayed like the rest: it leads to InitSession, and OnConnect is raised
 * only when that has succeeded.
 */
#include "game/Core/Communication/NakamaCommunicator.h"

namespace tindlewick::communication {

DATA_ASSET(NakamaCommunicator, SingleAsset)

void Communicator::offer(Pin<wire::IBackend> backend) {
    _gameplay = Create<Gameplay>(backend);
    _rpc = Create<RPC>(backend);
}

void Communicator::Dispose() {
    if (_gameplay) _gameplay->Dispose();
    if (_rpc) _rpc->Dispose();
}

void NakamaCommunicator::Setup() {
    _backend = Create<NakamaBackend>(Ref<config::ProjectConfig>(_projectConfig));
    Ref<NakamaCommunicator> self = this;
    _account = Create<Account>(_backend, self);
    _social = Create<Social>(_backend, self);
    _match = Create<Match>(_backend, self);
    _notifications = Create<Notifications>(_backend, self);
    offer(_backend);
}

Task<> NakamaCommunicator::Initialize() {
    _relaying.end();
    _relaying.on(_backend->OnConnect, this, &NakamaCommunicator::HandleOnConnect);
    _relaying.on(_backend->OnReconnect, this, &NakamaCommunicator::HandleOnReconnect);
    relay(_backend->OnDisconnect, OnDisconnect);
    relay(_backend->OnFailedReconnect, OnFailedReconnect);
    relay(_backend->OnError, OnError);
    relay(_backend->OnMatchMakerMatched, OnMatchMakerMatched);
    relay(_backend->OnNotification, OnNotification);
    relay(_backend->OnChannelMessage, OnChannelMessage);
    relay(_backend->OnChannelPresence, OnChannelPresence);
    relay(_backend->OnStatusPresence, OnStatusPresence);
    relay(_backend->OnStreamPresence, OnStreamPresence);
    relay(_backend->OnStreamState, OnStreamState);
    relay(_backend->OnMatchPresence, OnMatchPresence);
    return _backend->Initialize();
}

void NakamaCommunicator::Dispose() {
    // The services are disposed of while the backend they were built on still exists, and the
    // relays are cut before it goes, so nothing it raises while closing is relayed.
    Communicator::Dispose();
    if (_notifications) _notifications->Dispose();
    _relaying.end();
    if (_backend) _backend->Dispose();
}

template <class... A> void NakamaCommunicator::relay(Event<A...>& from, Event<A...>& to) {
    _relaying.atEnd(from.add(this, [this, &to](A... a) { RaiseNextFrame(&to, std::move(a)...).forget(); }));
}
template <class... A> Task<> NakamaCommunicator::RaiseNextFrame(Event<A...>* event, A... arguments) {
    // The arguments are held by value in the coroutine and outlast the backend's call. The event
    // is held by pointer, so its owner has to live through the frame.
    co_await WaitFor::Frames(1);
    (*event)(std::move(arguments)...);
}

// The server wants to begin a session before anything else is asked of it. One that refuses to is asked again, beside
// all else. A connection that is lost meanwhile begins its own when it is back.
Task<> NakamaCommunicator::HandleOnConnect() {
    _backend->HoldCalls();
    co_await _starting.newest();
    co_await WaitFor::Frames(1);
    for (GrowingPause pause; _backend->isConnected(); co_await pause.next()) {
        try {
            co_await rpc().InitSession();
        } catch (const wire::RpcException&) {
            logFailure(std::current_exception());
            _backend->Begun();
            continue;
        } catch (const Ended&) {    // a newer connection begins
            // Begun isn't called here: the newer attempt has called HoldCalls for itself, and
            // would have its hold lifted too early.
            throw;
        } catch (...) {
            _backend->Begun();
            throw;
        }
        _backend->Begun();
        OnConnect();
        co_return;
    }
}

Task<> NakamaCommunicator::HandleOnReconnect() {
    co_await WaitFor::Frames(1);
    _lastReconnect = Application::current().clock().steadySeconds();
    OnReconnect();
}

bool NakamaCommunicator::HadReconnectSinceLessThan(std::chrono::milliseconds span) const {
    // The clock counts seconds, so a span of 1500 ms is compared as 1.5. The bound itself still
    // counts as within the span.
    return _lastReconnect
           && Application::current().clock().steadySeconds() - *_lastReconnect
                  <= std::chrono::duration<double>(span).count();
}
bool NakamaCommunicator::HadReconnectSinceMoreThan(std::chrono::milliseconds span) const {
    // Without a reconnect so far both questions are answered with false, so one isn't simply the
    // opposite of the other.
    return _lastReconnect && !HadReconnectSinceLessThan(span);
}

}
