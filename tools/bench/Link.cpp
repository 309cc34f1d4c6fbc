// The way to the server, by web sockets and a JSON parser without anything around them.
#include "tools/bench/Bench.h"

#include "engine/base/Guid.h"
#include "engine/net/GameServerClient.h"
#include "engine/net/HttpClient.h"
#include "game/Core/Communication/RPC.h"
#include "server/GameServer.h"
#include "server/NewPlayers.h"
#include "server/SignIn.h"
#include "server/rooms/Rooms.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/json.hpp>
#include <malloc.h>

namespace tindlewick::bench {
namespace {

// Reads a clock as seconds with a fraction: 2 s and 500,000,000 ns give 2.5. The clock may be a
// thread's own, as the one that Serving keeps.
double seconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

/// The game's server with one rich player, on a thread whose work can be told apart.
class Serving {
public:
    static constexpr const char* device = "device-of-a-rich-player";

    // The thread already runs when the body begins, since members are initialized before it, so
    // its handle can be asked for the clock of its processor time.
    explicit Serving(std::filesystem::path dataFile = {}) : _server(settings(std::move(dataFile))) {
        pthread_getcpuclockid(_thread.native_handle(), &_clock);
    }
    // Stopping comes first, as run has to return before the thread can be joined. Both come before
    // the members are destroyed, so the thread never works on a server that is gone.
    ~Serving() {
        _server.stop();
        _thread.join();
    }
    // Static, because it is called while _server is still being made from its result.
    static server::GameServerSettings settings(std::filesystem::path dataFile) {
        server::GameServerSettings settings{.makeRoom = server::matchRooms("assets")};
        settings.world.dataFile = std::move(dataFile);
        return settings;
    }
    /// Seconds of all other threads' work: the least of some runs.
    template <class F> double others(F&& work) const {
        double least = 1e9;
        for (int i = 0; i < 5; ++i) {
            // The process's processor time minus that of the server's thread. Loops that look for
            // an answer without pause therefore count as work of the client's side.
            auto now = [&] { return seconds(CLOCK_PROCESS_CPUTIME_ID) - seconds(_clock); };
            auto start = now();
            work();
            least = std::min(least, now() - start);
        }
        return least;
    }
    int port() const { return _server.port(); }
    const std::string& controlKey() const { return _server.controlKey(); }

private:
    server::GameServer _server;
    // Has to stand after _server, which it uses as soon as it starts, and before _clock, whose
    // initializer runs before the constructor's body fills it in.
    std::thread _thread{[this] { _server.run(); }};
    clockid_t _clock{};
};

/// The client's way: its calls become records.
class Player : public wire::IBackend {
public:
    // Blocks until it is signed in and connected, stepping the current application meanwhile, so
    // one must have been entered before. Each Player uses the same device and thus signs in as the
    // same one.
    explicit Player(const Serving& server) {
        _client =
            Create<net::GameServerClient>(net::Endpoint{"http", "127.0.0.1", server.port()}, server::localServerKey);
        socket = Create<net::GameServerSocket>(_client);
        session = run(_client->Authenticate(net::Credential::Device(Serving::device), true, {}));
        run(socket->Connect(session));
    }
    Task<> SendMatchState(std::string, wire::RequestCode, wire::MatchRequest) override { co_return; }
    Task<wire::RpcResponse> SendRequest(wire::RpcCode code, std::string data) override {
        std::string name(enumeratorsOf<wire::RpcCode>().name(int(code)));
        // Keeps the question as a whole message before data is moved away. The payload is JSON
        // within a JSON string, so toJson turns {} into "{}" with its quotes. The fixed cid is
        // enough because the bare way waits for each answer before it asks again.
        asked.push_back(fmt::format(R"({{"cid":"1","rpc":{{"id":"{}","payload":{}}}}})", name, toJson(data)));
        co_return fromJson<wire::RpcResponse>((co_await socket->CallFunction(name, std::move(data))).payload);
    }
    // Turns a task into a plain call: steps the application until the task is finished, then
    // raises its failure or returns a copy of its value. For a task without a value it only waits.
    template <class T> static T run(const Task<T>& task) {
        waitFor("the server's answer", [&] { return task.IsFinished(); }, [] { Application::current().step(0); });
        if (task.outcome()->status != Outcome::Resolved) task.outcome()->raise();
        if constexpr (!std::is_void_v<T>) return *task.outcome()->value;
    }

    Pin<net::GameServerSocket> socket;
    net::SessionRef session;
    std::vector<std::string> asked;    // as the bare way sends it

private:
    Pin<net::GameServerClient> _client;
};

/// By the clock on the wall: who waits for an answer does no work. By turns, as others use the machine too.
template <class F, class G> double waitingRatio(F&& work, G&& plain) {
    using Clock = std::chrono::steady_clock;
    double first = 1e9, against = 1e9;
    for (int turn = 0; turn < 20; ++turn) {
        // The least is kept for each side by itself, so the two that are divided may come from
        // different turns.
        first = std::min(first, measure<Clock>(work, [] {}, std::chrono::milliseconds(30)));
        against = std::min(against, measure<Clock>(plain, [] {}, std::chrono::milliseconds(30)));
    }
    return first / against;
}

/// Only the bytes. It is another player: each has one socket.
class Bare {
public:
    explicit Bare(const Serving& server) {
        // The client is needed only to get a token; from the handshake on, nothing but the web
        // socket lies between the benchmark and the server. The device with "-1" is also the
        // second one that DataFile makes, so with such a file both players are rich.
        auto client =
            Create<net::GameServerClient>(net::Endpoint{"http", "127.0.0.1", server.port()}, server::localServerKey);
        const auto device = net::Credential::Device(fmt::format("{}-1", Serving::device));
        const auto token = Player::run(client->Authenticate(device, true, {}))->authToken;
        boost::beast::get_lowest_layer(_socket).connect(
            {boost::asio::ip::address_v4::loopback(), std::uint16_t(server.port())});
        // Small messages go out at once instead of waiting to be joined with later ones, which
        // would add delays to the measured time.
        boost::beast::get_lowest_layer(_socket).set_option(boost::asio::ip::tcp::no_delay(true));
        _socket.handshake("127.0.0.1", "/ws?token=" + token);
    }
    void write(const std::string& text) { _socket.write(boost::asio::buffer(text)); }
    /// Looks without pause, as frames do.
    void awaitAnswers(int count) {
        // Reads count messages, whatever they hold; count must be at least 1. Each finished read
        // starts the next one except the last, so no read is left that would refer to this buffer
        // after the return. The buffer is cleared before each read, because reading appends to it.
        boost::beast::flat_buffer buffer;
        std::function<void()> next = [&] {
            buffer.clear();
            _socket.async_read(buffer, [&](boost::system::error_code error, std::size_t) {
                if (error) throw std::runtime_error(error.message());
                if (--count) next();
            });
        };
        next();
        waitFor("answers on the bare socket", [&] { return !count; }, [&] { _io.poll(); });
        // With no read left the context counts as stopped, and a later poll would return without
        // doing anything until it is restarted.
        _io.restart();
    }
    // Returns the next message that begins with a cid, and drops others that the server sends in
    // between. Running the context ends as soon as the read is done, so the 60 seconds are only
    // the limit; an error and a timeout both end in the exception.
    std::string readAnswer() {
        for (;;) {
            boost::beast::flat_buffer buffer;
            bool isRead = false;
            _socket.async_read(buffer, [&](boost::system::error_code error, std::size_t) { isRead = !error; });
            _io.restart();
            _io.run_for(std::chrono::seconds(60));
            if (!isRead) throw std::runtime_error("no answer came on the bare socket");
            if (auto text = boost::beast::buffers_to_string(buffer.data()); text.starts_with("{\"cid\"")) return text;
        }
    }

private:
    // Stands before the socket, which is made from it and has to be destroyed first.
    boost::asio::io_context _io;
    boost::beast::websocket::stream<boost::asio::ip::tcp::socket> _socket{_io};
};

// What the game reads before its hub opens, one after the other.
Task<> loadMainMenu(communication::RPC& rpc, std::string userId) {
    // Each call waits for the one before, so the waiting times add up. The rpc is held by
    // reference and must outlive the task, while userId is a copy of the task's own.
    co_await rpc.GetReferees();
    co_await rpc.GetRefRewards();
    co_await rpc.GetProfile();
    co_await rpc.GetBoosters();
    co_await rpc.GetClaimableItems(userId);
    co_await rpc.GetDust();
    co_await rpc.ReadAllItem({}, 800);
    co_await rpc.ReadAllItemTypes(500);
    co_await rpc.GetPendingChests(10);
    co_await rpc.GetChests();
    co_await rpc.ReadAllOffer(500);
    for (auto type : {wire::ArmoryType::Ranked, wire::ArmoryType::BattleTowerDefense})
        co_await rpc.ReadAllArmoryPawns(type);
    co_await rpc.GetBattleTowerProfile();
    co_await rpc.ReadBattleTowerLeaderboard(50);
    co_await rpc.GetBattleTowerHistory(20);
    co_await rpc.ReadAllHeroDefinitions();
    co_await rpc.ReadAllHeroes(50);
    co_await rpc.ReadAllMercenarys(50);
    co_await rpc.ReadAllQuest();
    co_await rpc.GetSeasonPass();
    co_await rpc.GetShopProducts();
    co_await rpc.GetPurchaseProviders();
    co_await rpc.AdGetRewards();
    co_await rpc.GetDailyLoginRewards();
    co_await rpc.ReadAchievements(200);
    co_await rpc.AssetsReadAll();
    co_await rpc.GetVipSystem();
    co_await rpc.GetBeginnersTrialRewards();
}

/// A data file as the server leaves it, with one rich player who leads so many heroes.
struct DataFile {
    std::filesystem::path path = std::filesystem::temp_directory_path() / Guid::random().text() / "world.db";
    explicit DataFile(int heroes, int players = 1) {
        // The world lives only in this constructor, so it is closed before a server opens the same
        // file.
        server::World world({.dataFile = path});
        for (int i = 0; i < players; ++i) {
            // The first player gets the device that Player signs in with, the next ones get "-1",
            // "-2" and so on.
            auto device = i ? fmt::format("{}-{}", Serving::device, i) : Serving::device;
            auto user = server::signIn(world, "device", {{"id", device}}, true, "").userId;
            world.change([&] {
                server::equip(world, user, world.catalogue().players.rich);
                // The new hero is made once and then copied until there are as many as asked for.
                // With 0 the player keeps what equipping gave.
                auto& has = world.belongings.change(user);
                // Equal ones: each new face would be weighed against those of all others.
                if (heroes)
                    has.heroes.resize(std::size_t(heroes), server::newHero(world, has, wire::PawnType::Knight, 1));
            });
        }
    }
    ~DataFile() { std::filesystem::remove_all(path.parent_path()); }
};

}

BENCH("all that the main menu loads, by bare sockets and three bare parses", 1.5) {
    // Declared before the server, so that the server has stopped when the folder is removed. The
    // second player is the one for the bare socket.
    DataFile data(0, 2);
    Serving server(data.path);
    Application application;
    Entered here(&application);
    auto player = Create<Player>(server);
    auto rpc = Create<communication::RPC>(player);
    Player::run(loadMainMenu(*rpc, player->session->userId));
    // A copy, because each measured run of the menu adds its questions to the player's list again,
    // and the plain side would get longer from run to run.
    auto asked = player->asked;
    Bare bare(server);
    return waitingRatio([&] { Player::run(loadMainMenu(*rpc, player->session->userId)); },
                        [&] {
                            for (auto& question : asked) {
                                bare.write(question);
                                auto answer = bare.readAnswer();
                                for (int i = 0; i < 3; ++i) {
                                    // A fresh pool for each parse gives its memory back in one go,
                                    // which keeps the plain side cheap.
                                    boost::json::monotonic_resource pool;
                                    boost::json::parse(answer, &pool);
                                }
                            }
                        });
}

BENCH("processor time of 10,000 calls, by the same bytes over a bare socket", 2) {
    constexpr int calls = 10'000;
    Serving server;
    Application application;
    Entered here(&application);
    auto player = Create<Player>(server);
    Bare bare(server);
    const auto ours = server.others([&] {
        int answers = 0;
        // The socket and the counter are parameters, not captures, so each coroutine holds its own
        // copies. Only a call that was answered raises the counter.
        auto call = [](Pin<net::GameServerSocket> socket, int* answers) -> Task<> {
            co_await socket->CallFunction("Now", "{}");
            ++*answers;
        };
        for (int i = 0; i < calls; ++i) call(player->socket, &answers).forget();
        waitFor("10,000 answers", [&] { return answers == calls; }, [&] { application.step(0); });
    });
    const auto plain = server.others([&] {
        constexpr int atOnce = 25;    // the server has no room for more
        // After every 25th question, at i = 24, 49 and so on, the 25 answers are read. 10,000 is a
        // multiple of 25; otherwise the last answers would stay unread and be taken for those of
        // the next run.
        for (int i = 0; i < calls; ++i) {
            bare.write(R"({"cid":"12345","rpc":{"id":"Now","payload":"{}"}})");
            if (i % atOnce == atOnce - 1) bare.awaitAnswers(atOnce);
        }
    });
    return ours / plain;
}

BENCH("frames while 5 MB arrive, by the same frames without", 1.3) {
    DataFile data(35'000);
    Serving server(data.path);
    Application application;
    Entered here(&application);
    auto player = Create<Player>(server);
    auto rpc = Create<communication::RPC>(player);
    double least = 1e9;
    for (int i = 0; i < 5; ++i) {
        // The question goes out once per round, and the frames that pass until it is answered are
        // counted. Only this thread's processor time is taken, so the server's work on the answer
        // stays out.
        auto answer = rpc->ReadAllMercenarys(50);
        int frames = 0;
        auto start = seconds(CLOCK_THREAD_CPUTIME_ID);
        waitFor("5 MB", [&] { return answer.IsFinished(); }, [&] { application.step(0), ++frames; });
        auto busy = seconds(CLOCK_THREAD_CPUTIME_ID);
        // Counts down the frames of the first loop: after 3 frames the condition is false at 3, 2
        // and 1 and true at 0, so three more are stepped.
        waitFor("as many frames", [&] { return frames-- == 0; }, [&] { application.step(0); });    // by the same loop
        // Ratios are compared, not times, because each round has its own number of frames.
        least = std::min(least, (busy - start) / (seconds(CLOCK_THREAD_CPUTIME_ID) - busy));
    }
    return least;
}

BENCH("the server's start until its first answer, by reading its data file", 1.5) {
    DataFile data(0, 50);
    Application application;
    Entered here(&application);
    double start = 1e9;
    for (int i = 0; i < 15; ++i) {
        // Wall time from before the server is made until a page has come. The server's end, at the
        // close of each round, is not in it, as the time is taken before.
        auto before = seconds(CLOCK_MONOTONIC);
        Serving server(data.path);
        Player::run(net::getPage(fmt::format("http://127.0.0.1:{}/content", server.port())));
        start = std::min(start, seconds(CLOCK_MONOTONIC) - before);
    }
    // The plain side opens the same file and fills only the two tables. Belongings are offered a
    // document only where the load into accounts returned true.
    return start / measure([&] {
               server::Database file(data.path);
               server::Store store(file);
               server::Table<server::Account> accounts{store, "accounts"};
               server::Table<server::Belongings> belongings{store, "belongings"};
               file.each([&](auto key, auto json) { accounts.load(key, json) && belongings.load(key, json); });
           });
}

BENCH("the server's memory after 1,000 sign-ins, by that after 10", 1.05) {
    Serving server;
    Application application;
    Entered here(&application);
    // Makes players and drops each at once, then steps the application ten times before the bytes
    // in use are read. The server lives in the same process, so its memory is among them. As all
    // use one device, growth comes from signing in and not from more accounts.
    auto signIn = [&](int times) {
        for (int i = 0; i < times; ++i) Create<Player>(server);
        for (int i = 0; i < 10; ++i) application.step(0.01);
        return double(mallinfo2().uordblks);
    };
    // A statement of its own, because the operands of a division may be evaluated in either order,
    // and the 10 sign-ins have to come before the 990.
    auto few = signIn(10);
    return signIn(990) / few;
}

}
