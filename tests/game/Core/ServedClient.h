#pragma once

#include "engine/base/Enums.h"
#include "engine/net/HttpClient.h"
#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Player/PlayerMessages.h"
#include "server/Functions.h"
#include "server/NewPlayers.h"
#include "server/SignIn.h"

// The stores of a client with the real server functions behind them, in one thread and without a socket: thousands of
// steps take no time, and a seed repeats every fault.
namespace tindlewick {

/// What goes wrong between a client and its server, each in so many of a hundred calls.
struct Faults {
    int refused = 0;      // by a server that has other worries
    int late = 0;         // what the server tells by itself overtakes the answer
    int cut = 0;          // the connection is gone, half the time after the call has done its work
    int silent = 0;       // no answer until the client gives up, half the time because the server does it only later
    int toldTwice = 0;    // of a hundred notifications
};

class ServedClient {
public:
    explicit ServedClient(std::uint64_t seed = 1) : random(seed) {
        application.log().setSink([this](const LogLine& line) { logged.push_back(line.text); });
        userId = server::signIn(world, "device", {{"id", "device-of-ann"}}, true, "").userId;
        world.tellNews();
        world.deliver = [this](auto& user, auto& message) {
            if (isConnected && (user.empty() || user == userId)) _news.push_back(message);
        };
        Entered here(&application);
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        communication().Setup();
        auto offer = &Open::offer;
        (nakama().*offer)(Create<Line>(*this));
    }

    template <class T> T& single() { return library().single<T>(); }
    communication::CommunicationSubsystem& communication() { return single<communication::CommunicationSubsystem>(); }
    communication::NakamaCommunicator& nakama() { return communication().nakama(); }

    /// Tells what the server had to tell, and lets the client go on.
    void step(double seconds = 0.1) {
        Entered here(&application);
        clock->advance(seconds);
        world.passTime();
        for (auto& [due, code, data] : std::exchange(_delayed, {}))
            if (due > clock->steadySeconds()) _delayed.push_back({due, code, data});
            else functions.call(world, std::string(nameOf(code)), userId, data);
        world.tellNews();
        auto& backend = (nakama().notifications().*&OpenFeature::backend)();
        for (auto& message : std::exchange(_news, {}))
            for (int times = happens(faults.toldTwice) ? 2 : 1; times--;) {
                if (auto* list = std::get_if<net::NotificationList>(&message.body))
                    for (auto& notification : list->notifications) backend.OnNotification(notification);
                if (auto* data = std::get_if<net::StreamData>(&message.body)) backend.OnStreamState(*data);
            }
        application.step(seconds);
    }
    /// What the flow gives, or throws.
    template <class F> auto run(F&& begin) {
        Entered here(&application);
        auto task = begin();
        for (int i = 0; !task.IsFinished(); ++i) {
            if (i == 10'000) throw std::runtime_error("nothing came");
            step();
        }
        auto& outcome = task.outcome();
        if (outcome->status != Outcome::Resolved) outcome->raise();
        if constexpr (!std::is_void_v<typename std::decay_t<decltype(task)>::value_type>) return *outcome->value;
    }
    void cut() { isConnected = false, _news.clear(); }
    bool isQuiet() const { return _delayed.empty() && world.account(userId).effects.empty(); }
    void reconnect() {
        if (std::exchange(isConnected, true)) return;
        Entered here(&application);
        nakama().OnReconnect();
    }

    template <class T> T read(wire::RpcCode code, const std::string& payload = "{}") {
        auto text = functions.call(world, std::string(nameOf(code)), userId, payload);
        return fromJson<T>(fromJson<wire::RpcResponse>(text).data);
    }

    std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
    server::World world{{.clock = clock}};
    server::Functions functions;
    std::string userId;
    Faults faults;
    Random random;
    bool isConnected = true;
    std::vector<wire::RpcCode> asked;
    std::vector<std::string> logged;
    Application application;

private:
    struct Open : communication::Communicator {
        using Communicator::offer;
    };
    struct OpenFeature : communication::NakamaFeature {
        using NakamaFeature::backend;
    };
    struct Line : wire::IBackend {
        explicit Line(ServedClient& client) : client(client) {}
        ServedClient& client;
        bool isReconnecting() const override { return !client.isConnected; }
        Task<> SendMatchState(std::string, wire::RequestCode, wire::MatchRequest) override { co_return; }
        Task<wire::RpcResponse> SendRequest(wire::RpcCode code, std::string data) override {
            client.asked.push_back(code);
            auto& faults = client.faults;
            if (client.happens(faults.refused))
                co_return wire::RpcResponse{{}, wire::RpcResponseCode::Error, wire::ErrorCode::Generic, "Not now"};
            if (client.isConnected && client.happens(faults.silent)) {
                constexpr int patience = 10'000;    // milliseconds
                const double delay = client.random.range(0, 2) ? client.random.range(0.f, 15.f) : 0;
                client._delayed.push_back({client.clock->steadySeconds() + delay, code, data});
                co_await Delay(patience);
                throw net::ConnectionFailure("the answer took too long");
            }
            const bool isCut = client.happens(faults.cut);
            if (isCut && client.random.range(0, 2)) client.cut();
            if (!client.isConnected) throw net::ConnectionFailure("the line is dead");
            auto answer = client.functions.call(client.world, std::string(nameOf(code)), client.userId, data);
            if (isCut) client.cut();
            client.world.tellNews();
            if (client.happens(faults.late)) co_await WaitFor::Frames(client.random.range(1, 30));
            if (!client.isConnected) throw net::ConnectionFailure("the line is dead");
            co_return fromJson<wire::RpcResponse>(answer);
        }
    };

    bool happens(int percent) { return percent && random.range(0, 100) < percent; }

    struct Delayed {
        double due;
        wire::RpcCode code;
        std::string data;
    };
    std::vector<Delayed> _delayed;
    std::vector<net::ServerMessage> _news;
};

}
