/*
 * Passes each message of one player to the other until a surrender decides the match.
 */
#include "server/RelayRoom.h"

#include "engine/base/Json.h"

namespace tindlewick::server {
namespace {

class RelayRoom : public MatchRoom {
public:
    RelayRoom(MatchSetup setup, const std::string& state, Send send)
        : _setup(std::move(setup)), _send(std::move(send)) {
        // An empty state is a new room; otherwise it is the number that save wrote, and 0 still
        // means that nobody has won.
        if (!state.empty()) _winner = fromJson<int>(state);
    }
    void join(const std::string&) override {}
    void leave(const std::string&) override {}
    void receive(const std::string& userId, std::int64_t opCode, const std::string& payload) override {
        bool byA = userId == _setup.a.userId;
        // Whoever plays neither side is ignored.
        if (!byA && userId != _setup.b.userId) return;
        // The other side wins: 2 when a gives up, 1 when b does. The surrender itself isn't passed
        // on; the match ends through result.
        if (opCode == surrender) _winner = byA ? 2 : 1;
        else _send({byA ? _setup.b.userId : _setup.a.userId, opCode, payload});
    }
    void tick(double) override {}
    std::optional<std::string> result() const override {
        if (!_winner) return {};
        return fmt::format(R"({{"matchId":"{}","winningPlayer":{}}})", _setup.matchId, _winner);
    }
    std::string save() const override { return toJson(_winner); }

private:
    static constexpr std::int64_t surrender = 5;
    MatchSetup _setup;
    Send _send;
    int _winner = 0;
};

}

std::unique_ptr<MatchRoom> makeRelayRoom(MatchSetup setup, const std::string& state, MatchRoom::Send send) {
    return std::make_unique<RelayRoom>(std::move(setup), state, std::move(send));
}

}
