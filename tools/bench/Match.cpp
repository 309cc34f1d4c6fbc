/*
 * Measures what a whole match costs in time, against writing and reading its answers as JSON, and
 * how much memory a match takes in a server's room. For the time, a match that the computer plays
 * against itself is recorded once; its requests are then replayed through the rules, alone or with
 * a client that follows. Recording and replay share one seed, so that the same requests meet the
 * same match. The memory is measured apart from that, with rooms that are opened for two accounts
 * of a fresh world.
 */
#include "engine/base/Json.h"
#include "server/Armies.h"
#include "server/rooms/Rooms.h"
#include "tools/bench/Bench.h"
#include "tools/simulation/Simulation.h"

#include <malloc.h>

namespace tindlewick::bench {
namespace {

/// A match that the computer played against itself, to be played again.
struct Recorded {
    simulation::Ground ground = simulation::Ground::load();
    std::vector<std::pair<wire::RequestCode, wire::MatchRequest>> requests;
    std::vector<rules::Response> answers;

    Recorded() {
        auto strongest = [&](auto& rules, auto& state, Random& random) {
            return gameplay::ai::chooseNext(rules, state, ground.strengths.back(), random);
        };
        // The payloads are parsed here, once, so a replay doesn't pay for reading requests.
        for (auto& request : simulation::Simulation{ground, strongest, strongest}.play(seed).recording.requests)
            requests.emplace_back(request.code, wire::readMatchRequest(request.code, request.payload));
        // Needs the requests complete: the answers are gathered from a first replay, not from the
        // simulation.
        play([&](const auto& result) {
            answers.insert(answers.end(), result.responses.begin(), result.responses.end());
        });
    }
    // Starts with new dice and a new match on each call, so it can be repeated and leaves the
    // record as it is. A client must begin from the state after the start and before the first
    // request, as it hears only the results that follow.
    template <class F> void play(F&& hear, simulation::Follower* client = nullptr) const {
        Random dice(seed);
        rules::Match match(ground.gameplay, dice);
        begin(ground, seed, dice, match);
        if (client) client->begin(match.state());
        for (auto& [code, request] : requests) hear(match.Handle(code, request));
    }
    static constexpr std::uint64_t seed = 4;
};

}

static void writeAndRead(const Recorded& match) {
    for (auto& answer : match.answers)
        std::visit([](auto& record) { fromJson<std::decay_t<decltype(record)>>(toJson(record)); }, answer.data);
}

BENCH("a match through its rules, by writing and reading what they say", 0.6) {
    Recorded match;
    return ratio([&] { match.play([](const auto&) {}); }, [&] { writeAndRead(match); });
}

BENCH("a match through rules, JSON, client and mirror, by the same", 3) {
    Recorded match;
    simulation::Follower client;
    return ratio([&] { match.play([&](const auto& result) { client.hear(result); }, &client); },
                 [&] { writeAndRead(match); });
}

BENCH("kB of memory for a match on the server", 80) {
    server::World world({});
    std::vector<server::MatchSide> sides;
    // Takes the first two accounts. The number of sides is read before the new one is added, so it
    // is 0 for the first, a person, and 1 for the second, the computer.
    world.accounts.each([&](auto& id, auto& account) {
        if (sides.size() < 2)
            sides.push_back({.userId = id,
                             .name = account.profile.username,
                             .isComputer = sides.size() == 1,
                             .armory = toJson(armyOf(world, id, wire::ArmoryType::Ranked))});
    });
    auto rooms = server::matchRooms("assets");
    auto open = [&] {
        auto room = rooms({"match", "ranked", 4, sides[0], sides[1]}, {}, [](auto) {});
        room->join(sides[0].userId);
        room->receive(sides[0].userId, int(wire::RequestCode::SignalReady), "{}");
        for (int second = 0; second < 600; ++second) room->tick(1);
        return room;
    };
    // Opened once and thrown away, so that what is allocated only the first time doesn't count for
    // the matches below.
    open();
    constexpr int count = 20;
    auto before = mallinfo2().uordblks;
    // Keeps all rooms alive until the memory is read. If 20 of them take 1,024,000 bytes, that is
    // 51,200 each, or 50 kB.
    std::vector<std::unique_ptr<server::MatchRoom>> running;
    for (int i = 0; i < count; ++i) running.push_back(open());
    return double(mallinfo2().uordblks - before) / count / 1024;
}

}
