#pragma once

#include "engine/net/HttpClient.h"
#include "server/Chat.h"
#include "server/Functions.h"
#include "server/Matches.h"
#include "server/SignIn.h"
#include "server/Tokens.h"
#include "server/local/Keys.h"

#include <deque>
#include <thread>

namespace tindlewick::server {

struct GameServerSettings {
    WorldSettings world;
    int port = 0;    ///< 0: a free one
    std::string serverKey = localServerKey, httpKey = localHttpKey;
    std::string controlKey;    ///< none: a secret one
    MakeMatchRoom makeRoom;
    std::string address;    ///< at which players reach this server; none: this machine's own
    MailSettings mail;
    std::filesystem::path publishedContent;    ///< index and bundles, served under /content/; made of the assets if new
    std::int64_t refreshLength = 3600;         ///< seconds in which a session can be renewed
    bool timePasses = true;                    ///< else it moves by the control "advance" only
    std::function<void(std::string&)> spoil;    ///< a test's: what becomes of each function's answer on its way
};

/// The game's server on this machine: it speaks what the online service speaks, over one world. Everything runs on the
/// thread that calls run(); other threads only stop it.
///
/// Whoever knows the control key may also, by POST /control/NAME with an object: notify, stream, fault, mend, advance,
/// disconnect, late, expire, reset, outfit, deed, owe, rivals, calls, call. See Controls.cpp.
class GameServer : Service {
public:
    explicit GameServer(GameServerSettings settings);
    ~GameServer() override;
    int port() const { return _listener.port(); }
    const std::string& controlKey() const { return _controlKey; }
    void run();
    void stop() { _listener.stop(); }
    void stopOnSignals() { _listener.stopOnSignals(); }
    /// Asked every second; once it says no, run() ends.
    void runWhile(std::function<bool()> isNeeded) { _isNeeded = std::move(isNeeded); }

private:
    struct Fault {    // of the next calls of a function, or of an address: "/v2/account"
        std::string function, kind;
        int code = 13;
        double seconds = 0;
        int times = 1;
        FIELDS(function, kind, code, seconds, times)
    };
    struct Delayed {
        std::int64_t due;
        std::function<void()> answer;
    };

    void request(const HttpCall& call, std::function<void(HttpReply)> answer) override;
    bool admits(const HttpCall& call) override;
    void opened(const HttpCall& call, std::shared_ptr<ClientSocket> socket) override;
    void received(ClientSocket& socket, std::string text) override;
    void closed(ClientSocket& socket) override;
    std::string date() override;

    HttpReply account(const HttpCall& call);
    HttpReply notifications(const HttpCall& call);
    HttpReply leaderboard(const HttpCall& call);
    HttpReply content(const HttpCall& call);
    HttpReply page(const HttpCall& call);
    HttpReply invitation(const HttpCall& call);
    HttpReply signedInElsewhere(const HttpCall& call);
    struct Control;
    std::string control(const std::string& name, const std::string& body);
    std::string player(const HttpCall& call) const;    ///< who asks; refuses without a session
    void keepSessions();
    std::string session(const std::string& userId, bool created, const TextMap& variables) const;
    std::optional<Claims> sessionOf(const std::string& token) const;

    /// Runs a server function with whatever a test wished for it; `answer` gets the reply, or why there is none.
    using Answer = std::function<void(std::string reply, std::optional<net::ApiFailure> failure, Mishap mishap)>;
    void callFunction(std::string name, std::string userId, std::string payload, Answer answer);

    Fault faultOf(std::string_view name);    ///< none, mostly
    void keepSilent(std::function<void()> answer) { _delayed.push_back({INT64_MAX, std::move(answer)}); }
    bool fails(const HttpCall& call, const std::function<void(HttpReply)>& answer);
    void handle(const ClientRef& client, net::ClientMessage& message);
    void deliver(const std::string& userId, const net::ServerMessage& message);
    void tellStatus(const Client& client, bool joins);
    void pass(double seconds);
    void tick();

    GameServerSettings _settings;
    std::string _controlKey;
    std::unique_ptr<World> _world;
    std::unique_ptr<Mailer> _mailer;
    Functions _functions;
    std::unique_ptr<Chat> _chat;
    std::unique_ptr<Matches> _matches;
    std::map<ClientSocket*, ClientRef> _clients;
    std::map<std::string, std::int64_t> _renewable;    // user ids: see the control "advance"
    std::vector<Fault> _faults;
    bool _tellsTwice = false;    // what it tells by itself
    std::vector<Delayed> _delayed;
    std::deque<std::string> _calls;    // names, for tests
    std::function<bool()> _isNeeded;
    std::chrono::steady_clock::time_point _lastTick;
    std::int64_t _ticks = 0;
    Listener _listener;
};

}
