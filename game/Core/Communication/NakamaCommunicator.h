#pragma once

#include "game/Core/Communication/Communicator.h"
#include "game/Core/Communication/Remote/Account.h"
#include "game/Core/Communication/Remote/Matchmaking.h"
#include "game/Core/Communication/Remote/Notifications.h"
#include "game/Core/Communication/Remote/Social.h"

namespace tindlewick::communication {

/// The game server and all it offers. Its events come a frame after those of the backend, and OnConnect only once the
/// server has begun the session.
class NakamaCommunicator : public Communicator {
public:
    void Setup() override;
    Task<> Initialize() override;    ///< chooses the endpoint; a login connects
    void Dispose() override;

    Account& account() const { return *_account; }
    Social& social() const { return *_social; }
    Match& match() const { return *_match; }
    Notifications& notifications() const { return *_notifications; }

    bool HadReconnectSinceLessThan(std::chrono::milliseconds span) const;
    bool HadReconnectSinceMoreThan(std::chrono::milliseconds span) const;
    void StopReconnect() { _backend->StopReconnect(); }
    bool isSignedIn() const { return _backend->session() != nullptr; }

    Event<> OnConnect, OnReconnect;
    Event<bool> OnDisconnect;
    Event<int, bool> OnFailedReconnect;
    Event<std::string> OnError;
    Event<net::MatchmakerMatched> OnMatchMakerMatched;
    Event<net::ServerNotification> OnNotification;
    Event<net::ChannelMessage> OnChannelMessage;
    Event<net::ChannelPresenceEvent> OnChannelPresence;
    Event<net::StatusPresenceEvent> OnStatusPresence;
    Event<net::StreamPresenceEvent> OnStreamPresence;
    Event<net::StreamData> OnStreamState;
    Event<net::MatchPresenceEvent> OnMatchPresence;

private:
    Task<> HandleOnConnect();
    Task<> HandleOnReconnect();
    template <class... A> void relay(Event<A...>& from, Event<A...>& to);
    template <class... A> Task<> RaiseNextFrame(Event<A...>* event, A... arguments);

    Asset<config::ProjectConfig> _projectConfig;
    FIELDS(_projectConfig)

    Pin<NakamaBackend> _backend;
    Pin<Account> _account;
    Pin<Social> _social;
    Pin<Match> _match;
    Pin<Notifications> _notifications;
    std::optional<double> _lastReconnect;    // on the steady clock: the device's own time may jump
    Scope _relaying;
    Latest _starting;
};

}
