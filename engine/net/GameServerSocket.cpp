/*
 * Runs the client's WebSocket to the game server: it opens and closes connections, matches answers
 * to calls and raises events for what the server says unasked. The public methods build a
 * ClientMessage for Call or Tell; Call has Connection queue it, number it and promise an answer.
 * Incoming text is parsed by Inbox on the worker thread, stored as a Notice under a mutex and
 * handled by Connection on the application's thread, which owns the calls and flags. Connect must
 * have succeeded before Call or Tell, which throw otherwise.
 */
#include "engine/net/GameServerClient.h"
#include "engine/net/GameServerMessages.h"
#include "engine/net/Network.h"

#include <deque>

namespace tindlewick::net {
namespace {

// Carries one happening from the worker thread to the application's. Inbox fills the members by
// position, as in {Refused, 401}, so their order counts. For Broken, message holds what was read
// before the failure, above all the cid.
struct Notice {
    enum Kind { Opened, Refused, Received, Broken, Closed } kind;
    int httpStatus = 0;
    std::string text;    // why it broke or closed
    ServerMessage message;
};

// The socket's codes are not those of HTTP; callers know only the latter.
int codeOf(int socketCode) {
    // Indexed by the socket's code: 4 gives 5. Codes below 0 or above 7 give 13.
    static constexpr int codes[] = {13, 3, 3, 3, 5, 7, 5, 13};
    return socketCode >= 0 && socketCode < int(std::size(codes)) ? codes[socketCode] : 13;
}

// Turns a message without a cid into an event of the socket. An exact overload wins over the
// template, so body types without one, such as Pong or monostate, land in the template and are
// dropped quietly.
struct Raise {
    GameServerSocket& to;
    void operator()(MatchData& it) { to.OnMatchState(std::move(it)); }
    void operator()(MatchPresenceEvent& it) { to.OnMatchPresence(std::move(it)); }
    void operator()(MatchmakerMatched& it) { to.OnMatchmakerMatched(std::move(it)); }
    void operator()(NotificationList& it) {
        // Each notification gets a guarded call of its own, where other events share the one that
        // deliver makes for the whole notice.
        for (auto& notification : it.notifications) guarded([&] { to.OnNotification(notification); });
    }
    void operator()(ChannelMessage& it) { to.OnChannelMessage(std::move(it)); }
    void operator()(ChannelPresenceEvent& it) { to.OnChannelPresence(std::move(it)); }
    void operator()(StatusPresenceEvent& it) { to.OnStatusPresence(std::move(it)); }
    void operator()(StreamData& it) { to.OnStreamState(std::move(it)); }
    void operator()(StreamPresenceEvent& it) { to.OnStreamPresence(std::move(it)); }
    void operator()(SocketError& it) { to.OnError(it.message); }
    template <class T> void operator()(T&) {}
};

}

/// One connection from its opening to its end; a new Connect makes a new one.
class GameServerSocket::Connection : public Network::Lasting, public std::enable_shared_from_this<Connection> {
public:
    explicit Connection(GameServerSocket& owner, Network& network)
        : _owner(&owner), _network(network), _inbox(std::make_shared<Inbox>(*this, Application::current())) {}
    ~Connection() override { drop(); }

    void open(WebSocketSettings settings) { _socket = _network.transport().open(std::move(settings), _inbox); }
    // Also runs from the destructor, after an earlier drop too, hence the test of _socket.
    // Clearing the Inbox's pointer first makes deliveries already posted do nothing, as transport
    // and tasks can keep the Inbox longer than the connection lives. Must run on the application's
    // thread, like every use of that pointer.
    void drop() override {
        _inbox->connection = nullptr;
        isOpen = false;
        if (_socket) _socket->close();
        _socket = nullptr;
    }
    void expire(double now) override {
        calls.expire(now);
        // A call that ran out of time frees its place, so a message from the line may go out.
        sendNext();
    }
    bool isWaiting() const override { return !calls.empty() || !opened.IsFinished(); }

    // Joins the end of the line even if there is room, which keeps calls in the order they were
    // made. The promise in the line and the returned one share their outcome.
    Promise<ServerMessage> call(ClientMessage message) {
        Promise<ServerMessage> answer;
        _line.emplace_back(std::move(message), answer);
        sendNext();
        return answer;
    }
    // Goes out at once, without a number, past the line and its limit, so it can overtake calls
    // still queued.
    void tell(const ClientMessage& message) { send(message); }
    // Only asks for the end; closed resolves later, in end, once the transport reports it. isOpen
    // falls at once, so nothing more leaves the line.
    void close() {
        isOpen = false;
        isClosing = true;
        if (_socket) _socket->close();
    }

    bool isOpen = false, isClosing = false;
    Promise<> opened, closed;
    WaitingCalls<ServerMessage> calls;

private:
    void send(const ClientMessage& message) {
        // The limit applies to the finished JSON with its escapes and Base64, so the message is
        // written first and measured after. Tell passes this failure to its caller, sendNext turns
        // it into a rejected call.
        auto text = writeMessage(message);
        if (text.size() > _owner->_settings.maxMessageSendSize) throw ApiFailure(3, "this message is too long");
        _socket->send(std::move(text));
    }
    void sendNext() {
        // If maxCallsAtOnce is 2 and three calls are made, the third stays in the line until an
        // answer or a timeout frees a place.
        while (isOpen && _owner && !_line.empty() && calls.size() < _owner->_settings.maxCallsAtOnce) {
            auto [message, answer] = std::move(_line.front());
            _line.pop_front();
            // The time to answer starts here, not when the call was queued. The number becomes the
            // cid by which takeCall finds the promise again.
            auto number = calls.add(answer, _network.now() + _owner->_settings.answerTimeout);
            message.cid = std::to_string(number);
            try {
                // A message that is too long never left, so its number is taken back and only its
                // own call fails; the loop goes on with the next.
                send(message);
            } catch (const ApiFailure&) { calls.take(number)->Reject(std::current_exception()); }
        }
    }

    // Answers are read on the worker thread: a long one costs no frame.
    struct Inbox : WebSocketEvents, std::enable_shared_from_this<Inbox> {
        Inbox(Connection& connection, Application& application) : connection(&connection), application(application) {}
        void opened() override { put({Notice::Opened}); }
        void refused(int httpStatus) override { put({Notice::Refused, httpStatus}); }
        void closed(std::string reason) override { put({Notice::Closed, 0, std::move(reason)}); }
        void received(std::string text) override {
            Notice notice{Notice::Received};
            try {
                // The cid is set before this can throw, so a broken answer still finds its call in
                // handleBroken.
                readMessage(text, notice.message);
            } catch (const FormatError& error) {
                notice.kind = Notice::Broken;
                notice.text = error.what();
            }
            put(std::move(notice));
        }
        void put(Notice notice) {
            {
                std::lock_guard lock(mutex);
                notices.push_back(std::move(notice));
                // Only a notice that finds the queue empty posts a delivery. If others are there,
                // a delivery is already on its way and will take them all.
                if (notices.size() > 1) return;
            }
            // Posted after the lock is released. The task holds the Inbox and not the connection,
            // which may be gone when it runs.
            application.post([self = shared_from_this()] {
                if (self->connection) self->connection->deliver();
            });
        }
        std::mutex mutex;
        std::deque<Notice> notices;
        Connection* connection;    // for the application's thread alone
        Application& application;
    };

    void deliver() {
        std::deque<Notice> notices;
        {
            std::lock_guard lock(_inbox->mutex);
            // The swap empties the queue in one step, so handlers run without the lock and the
            // worker can go on storing.
            notices.swap(_inbox->notices);
        }
        // A handler may drop this connection or release the last other reference to it. self keeps
        // it alive through the loop, and the pointer is tested before each notice, so nothing is
        // handled after a drop.
        auto self = shared_from_this();
        for (auto& notice : notices)
            if (_inbox->connection) guarded([&] { handle(notice); });
    }
    void handle(Notice& notice) {
        switch (notice.kind) {
        case Notice::Opened:
            // close was called while the socket was still opening: a late success must not mark it
            // open again. opened is cancelled in end instead.
            if (isClosing) return;
            // Set before the event, so that OnConnected can already make calls.
            isOpen = true;
            if (_owner) _owner->OnConnected();
            return opened.Resolve();
        case Notice::Refused:
            // Tells Connect's caller whether the attempt was given up, the session was rejected or
            // the server wasn't reached. end cancels opened as well and relies on a settled
            // promise staying as it is.
            if (isClosing) opened.Cancel();
            else if (notice.httpStatus == 401) opened.Reject(ApiFailure(16, "the session is not valid"));
            else opened.Reject(ConnectionFailure("the server can't be reached"));
            return end(notice);
        case Notice::Closed:
            // An end that was asked for is no error, whatever reason comes with it.
            if (!notice.text.empty() && !isClosing && _owner) _owner->OnError(notice.text);
            return end(notice);
        case Notice::Broken: return handleBroken(notice);
        case Notice::Received:
            // Without a cid it is an event. An answer whose number no longer waits, for instance
            // because its time ran out, is dropped.
            if (notice.message.cid.empty()) raise(notice.message);
            else if (auto call = takeCall(notice.message)) call->Resolve(std::move(notice.message));
        }
    }
    std::optional<Promise<ServerMessage>> takeCall(const ServerMessage& message) {
        // Taking the call frees a place, so the next message goes out before this answer is
        // handled.
        auto call = calls.take(std::strtoll(message.cid.c_str(), nullptr, 10));
        sendNext();
        return call;
    }
    void handleBroken(const Notice& notice) {
        if (auto call = takeCall(notice.message)) return call->Reject(FormatError("broken answer: " + notice.text));
        logError("A broken notice of the server was dropped: {}", notice.text);
    }
    void end(const Notice& notice) {
        isOpen = false;
        const bool wasGivenUp = isClosing;    // whoever hears of the end may connect again, which closes this one
        // Calls already sent and calls still in the line are gathered before OnClosed runs, so
        // both kinds share one fate and none stays behind.
        auto waiting = calls.takeAll();
        for (auto& [message, answer] : std::exchange(_line, {})) waiting.push_back(answer);
        opened.Cancel();
        // A refused connection was never open and raises no OnClosed.
        if (notice.kind == Notice::Closed && _owner) _owner->OnClosed();
        for (auto& call : waiting)
            if (wasGivenUp) call.Cancel();
            else call.Reject(ConnectionFailure("the connection to the server was lost"));
        // Comes last: a Connect waiting for this end goes on only after the old calls have been
        // settled.
        closed.Resolve();
    }
    void raise(ServerMessage& message) {
        if (!_owner) return;
        std::visit(Raise{*_owner}, message.body);
    }

    // May be empty by the time a notice arrives, hence the tests before events are raised.
    Ref<GameServerSocket> _owner;
    Network& _network;
    std::deque<std::pair<ClientMessage, Promise<ServerMessage>>> _line;    // what the server has no room for yet
    std::shared_ptr<Inbox> _inbox;
    std::shared_ptr<WebSocket> _socket;
};

GameServerSocket::GameServerSocket(Ref<GameServerClient> client, SocketSettings settings)
    : _client(client), _settings(settings) {}
GameServerSocket::~GameServerSocket() = default;

bool GameServerSocket::IsConnected() const { return _connection && _connection->isOpen; }

Task<> GameServerSocket::Connect(SessionRef session, bool appearOnline, double timeout, std::string language) {
    if (!session) throw ApiFailure(16, "nobody is signed in");
    while (_connection && !_connection->closed.IsFinished()) {    // the newest call wins
        // A loop and not an if: while this call waits, another Connect may have put its own
        // connection in place, which then has to end too. The local copy keeps the earlier one
        // alive across co_await.
        auto earlier = _connection;
        earlier->close();
        co_await earlier->closed;
    }
    auto& network = Application::current().get<Network>();
    auto connection = std::make_shared<Connection>(*this, network);
    _connection = connection;
    network.keep(connection);
    // Token and language are percent-encoded because a & or = in them would split the query.
    // appearOnline is formatted as true or false.
    connection->open({.endpoint = _client->endpoint(),
                      .target = fmt::format("/ws?token={}&format=json&lang={}&status={}",
                                            percentEncoded(session->authToken), percentEncoded(language), appearOnline),
                      .keepAlive = _settings.keepAliveInterval,
                      .sendTimeout = _settings.sendTimeout,
                      .connectTimeout = timeout,
                      .largestMessage = _settings.maxMessageReadSize});
    // Throws what handle put into opened: ApiFailure 16 after a 401, ConnectionFailure for another
    // refusal.
    co_await connection->opened;
}

Task<> GameServerSocket::Close() {
    auto connection = _connection;
    // Nothing to do without a connection or after its end. Two callers at once wait for the same
    // end.
    if (!connection || connection->closed.IsFinished()) co_return;
    connection->close();
    co_await connection->closed;
}

// T is the body the answer must carry; with void any answer except an error will do. An error body
// becomes an ApiFailure with its code translated by codeOf, and an answer with another body a
// FormatError.
template <class T> Task<T> GameServerSocket::Call(ClientMessage message) {
    if (!IsConnected()) throw ConnectionFailure("the connection to the server is closed");
    auto answer = co_await _connection->call(std::move(message));
    if (auto* error = std::get_if<SocketError>(&answer.body)) throw ApiFailure(codeOf(error->code), error->message);
    if constexpr (!std::is_void_v<T>) {
        auto* result = std::get_if<T>(&answer.body);
        if (!result) throw FormatError("the server's answer belongs to another question");
        co_return std::move(*result);
    }
}
// Finishes once the message is handed to the socket. No answer comes, so the caller doesn't learn
// here whether the server accepted it.
Task<> GameServerSocket::Tell(ClientMessage message) {
    if (!IsConnected()) throw ConnectionFailure("the connection to the server is closed");
    _connection->tell(message);
    co_return;
}

Task<FunctionResult> GameServerSocket::CallFunction(std::string name, std::string payload) {
    return Call<FunctionResult>({{}, FunctionResult{std::move(name), std::move(payload)}});
}
bool GameServerSocket::CanCall(const std::string& name, const std::string& payload) const {
    constexpr std::size_t longestNumber = 20;
    // Measures the real JSON, since escaping lengthens the payload: each quote in it takes two
    // characters. The cid is still empty and left out, so its 9 surrounding characters and up to
    // 20 digits are added. With a limit of 4096 the text measured here may have 4067.
    return writeMessage(ClientMessage{"", FunctionResult{name, payload}}).size()
               + std::string_view(R"("cid":"",)").size() + longestNumber
           <= _settings.maxMessageSendSize;
}
Task<MatchmakerTicket> GameServerSocket::AddMatchmaker(std::string query, int minCount, int maxCount,
                                                       TextMap stringProperties,
                                                       Map<std::string, double> numericProperties) {
    return Call<MatchmakerTicket>({{},
                                   MatchmakerAdd{std::move(query), minCount, maxCount, std::move(stringProperties),
                                                 std::move(numericProperties)}});
}
Task<> GameServerSocket::RemoveMatchmaker(std::string ticket) {
    return Call<void>({{}, MatchmakerRemove{std::move(ticket)}});
}
Task<MatchInfo> GameServerSocket::CreateMatch() { return Call<MatchInfo>({{}, MatchCreate{}}); }
Task<MatchInfo> GameServerSocket::JoinMatch(std::string matchId, TextMap metadata) {
    // The token stays empty and is therefore not written.
    return Call<MatchInfo>({{}, MatchJoin{std::move(matchId), {}, std::move(metadata)}});
}
Task<> GameServerSocket::LeaveMatch(std::string matchId) { return Call<void>({{}, MatchLeave{std::move(matchId)}}); }
Task<> GameServerSocket::SendMatchState(std::string matchId, std::int64_t opCode, std::string state,
                                        std::vector<UserPresence> presences) {
    // Sent by Tell, so it isn't numbered and takes no place among the waiting calls. The state
    // becomes Bytes and travels as Base64.
    return Tell({{}, MatchDataSend{std::move(matchId), opCode, {std::move(state)}, std::move(presences)}});
}
Task<> GameServerSocket::UpdateStatus(std::optional<std::string> status) {
    return Call<void>({{}, StatusUpdate{std::move(status)}});
}
Task<UserStatus> GameServerSocket::FollowUsers(std::vector<std::string> userIds) {
    // Follows by id alone; usernames goes out as an empty list.
    return Call<UserStatus>({{}, StatusFollow{std::move(userIds), {}}});
}
Task<> GameServerSocket::UnfollowUsers(std::vector<std::string> userIds) {
    return Call<void>({{}, StatusUnfollow{std::move(userIds)}});
}
Task<Channel> GameServerSocket::JoinChat(std::string target, ChannelType type, bool persistence, bool hidden) {
    // Both flags are filled, so a false is sent as false instead of being left out.
    return Call<Channel>({{}, ChannelJoin{std::move(target), type, persistence, hidden}});
}
Task<> GameServerSocket::LeaveChat(std::string channelId) {
    return Call<void>({{}, ChannelLeave{std::move(channelId)}});
}
Task<ChannelMessageAck> GameServerSocket::WriteChatMessage(std::string channelId, std::string content) {
    return Call<ChannelMessageAck>({{}, ChannelMessageSend{std::move(channelId), std::move(content)}});
}
Task<ChannelMessageAck> GameServerSocket::UpdateChatMessage(std::string channelId, std::string messageId,
                                                            std::string content) {
    return Call<ChannelMessageAck>(
        {{}, ChannelMessageUpdate{std::move(channelId), std::move(messageId), std::move(content)}});
}
Task<ChannelMessageAck> GameServerSocket::RemoveChatMessage(std::string channelId, std::string messageId) {
    return Call<ChannelMessageAck>({{}, ChannelMessageRemove{std::move(channelId), std::move(messageId)}});
}

}
