#pragma once

#include "engine/net/GameServerClient.h"
#include "engine/net/GameServerMessages.h"
#include "engine/net/Network.h"
#include "protocol/Backend.h"
#include "protocol/MatchResponses.h"
#include "server/GameServer.h"
#include "server/rooms/Rooms.h"

#include <ctime>
#include <gtest/gtest.h>
#include <source_location>

// A server and its players, each a client of its own, over real sockets. Nothing waits for time: the server's clock
// moves by control, and a player steps until the answer is there.
namespace tindlewick::server {

class RunningServer {
public:
    explicit RunningServer(std::filesystem::path dataFile = {}) : RunningServer(settings(std::move(dataFile))) {}
    explicit RunningServer(GameServerSettings settings)
        : _server(std::move(settings)), _thread([this] { _server.run(); }) {}
    ~RunningServer() {
        _server.stop();
        _thread.join();
    }
    GameServer* operator->() { return &_server; }

    static GameServerSettings settings(std::filesystem::path dataFile) {
        GameServerSettings settings{.makeRoom = matchRooms(ASSETS_FOLDER), .timePasses = false};
        settings.world.dataFile = std::move(dataFile);
        settings.world.clock = std::make_shared<SteppedClock>();
        settings.world.newcomersAreTaught = true;
        return settings;
    }

private:
    GameServer _server;
    std::thread _thread;
};

/// What an ended flow gave, or throws.
template <class T> T resultOf(const Task<T>& task) {
    auto& outcome = task.outcome();
    if (outcome->status != Outcome::Resolved) outcome->raise();
    if constexpr (!std::is_void_v<T>) return *outcome->value;
}

/// What a test waits for stands at this place.
using Place = std::source_location;
inline std::runtime_error nothingCame(const Place& at) {
    return std::runtime_error(fmt::format("nothing came, {}:{}", at.file_name(), at.line()));
}

class Player {
public:
    explicit Player(RunningServer& server, std::string device = "test-device-0001")
        : _controlKey(server->controlKey()), _address{"http", "127.0.0.1", server->port()}, _device(std::move(device)) {
        Entered here(&application);
        client = Create<net::GameServerClient>(_address, localServerKey);
        socket = Create<net::GameServerSocket>(client);
    }

    /// What the flow gives, or throws.
    template <class F> auto run(F&& begin, Place at = Place::current()) {
        Entered here(&application);
        auto task = begin();
        stepUntil([&] { return task.IsFinished(); }, at);
        return resultOf(task);
    }
    template <class F> void stepUntil(F isDone, Place at = Place::current()) {
        const auto limit = std::clock() + 60 * CLOCKS_PER_SEC;    // of work: the machine may stand still meanwhile
        while (!isDone()) {
            application.step(0);
            std::this_thread::yield();
            if (std::clock() > limit) throw nothingCame(at);
        }
    }

    void signIn() {
        session = run([&] { return client->Authenticate(net::Credential::Device(_device), true, {}); });
    }
    void connect() {
        if (!session) signIn();
        run([&] { return socket->Connect(session); });
    }
    wire::RpcResponse call(const std::string& function, const std::string& payload = "{}") {
        auto ask = [&] {
            return socket->IsConnected() && socket->CanCall(function, payload)
                       ? socket->CallFunction(function, payload)
                       : client->CallFunction(session, function, payload);
        };
        try {
            return fromJson<wire::RpcResponse>(run(ask).payload);
        } catch (const net::ApiFailure& failure) {
            if (failure.statusCode != 16) throw;
        }
        signIn();    // the session has ended with the server's clock
        return fromJson<wire::RpcResponse>(run(ask).payload);
    }
    /// The result of a call that must not be refused.
    template <class T> T get(const std::string& function, const std::string& payload = "{}") {
        auto response = call(function, payload);
        if (response.isError()) throw std::runtime_error(function + ": " + response.statusText);
        return fromJson<T>(response.data);
    }
    std::string control(const std::string& name, const std::string& body = "{}", Place at = Place::current()) {
        net::HttpRequest request{.method = "POST", .url = _address.url() + "/control/" + name, .body = body};
        request.timeout = 3600;    // days may pass in it, and the machine may stand still
        request.headers.set("Authorization", "Bearer " + _controlKey);
        request.headers.set("Connection", "close");    // one that was kept may end in the moment in which it is used
        auto answer = run([&] { return net::sendHttp(request); }, at);
        if (!answer.succeeded()) throw std::runtime_error(answer.body);
        return answer.body;
    }
    const std::string& id() const { return session->userId; }

    Application application;
    Pin<net::GameServerClient> client;
    Pin<net::GameServerSocket> socket;
    net::SessionRef session;

private:
    std::string _controlKey;
    net::Endpoint _address;
    std::string _device;
};

}
