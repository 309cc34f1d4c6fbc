#pragma once

#include "server/Chat.h"
#include "server/World.h"
#include "server/rooms/MatchRoom.h"

#include <deque>

namespace tindlewick::server {

/// One of the world's own players who has beaten him, and comes again until he is beaten; none where they couldn't
/// meet.
const Account* victorOf(const World& world, const std::string& userId);

/// The matchmaker and the running matches: who is in them, what they say to their rooms, and the booking of their ends.
class Matches {
public:
    Matches(World& world, Chat& chat, MakeMatchRoom makeRoom);

    std::string search(const ClientRef& client, const net::MatchmakerAdd& request);    ///< gives the ticket
    void cancel(const Client& client, const std::string& ticket);

    net::MatchInfo create(const ClientRef& client);    ///< without a room: its members talk among themselves
    net::MatchInfo join(const ClientRef& client, const net::MatchJoin& request);
    /// After the answer to the join has gone out: a room's first words come behind it.
    void joined(const Client& client, const std::string& matchId);
    void leave(const Client& client, const std::string& matchId);
    void receive(const Client& client, const net::MatchDataSend& message);
    void disconnect(const Client& client);
    /// Forgets one that can't go on, or it would keep its players from their next.
    void drop(std::string matchId);

    void tick(double seconds);
    void setRivalStrength(int strength) { _strength = strength; }    ///< 0 to 2; -1: by rank
    /// What the matches say from now on reaches that player so much later, in its order.
    void setDelay(const std::string& userId, double seconds) { _delays[userId] = std::int64_t(seconds * 1000); }

private:
    struct Ticket {
        std::string id, mode, opponent;
        ClientRef client;
        net::MatchmakerUser user;
    };
    struct UnderWay {
        std::int64_t due;
        ClientRef client;
        net::MatchData data;
    };
    struct CutOff {
        std::int64_t due;
        net::MatchPresenceEvent event;
    };
    struct Running {
        std::unique_ptr<MatchRoom> room;    // none for one that players created
        Members members;
        std::set<std::string> knownUsers;    // all who have ever joined
        bool isChanged = false;
    };
    void leaveRoom(Running& running, const Client& client);    ///< unless another line of his is there
    void pair();
    void seat(std::vector<Ticket> tickets, std::string rival);
    std::string rivalFor(const std::string& userId);
    void prepareRival(MatchSetup& setup);    ///< side B, for a player below the ranks where people meet
    MatchSide sideOf(const std::string& userId, bool isComputer, wire::ArmoryType army) const;
    Running& open(const std::string& matchId);
    void tell(const ClientRef& client, const net::MatchData& data);
    void settle(const std::string& matchId, Running& match);    ///< keeps the room's state, or books its end

    World& _world;
    Chat& _chat;
    MakeMatchRoom _makeRoom;
    std::vector<Ticket> _tickets;
    std::map<std::string, std::vector<std::string>> _met;    // a player's last rivals, the latest at the end
    std::map<std::string, std::int64_t> _searching;    // since when, by user: tickets are replaced while one searches
    std::map<std::string, Running> _running;
    std::map<std::string, std::int64_t> _delays;    // milliseconds, by user
    std::vector<UnderWay> _underWay;
    std::vector<CutOff> _cutOff;
    int _strength = -1;
};

}
