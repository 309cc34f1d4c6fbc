#pragma once

#include "engine/base/Type.h"

#include <functional>
#include <memory>

namespace tindlewick::server {

/// One side of a match as the server seats it.
struct MatchSide {
    std::string userId, name;
    bool isComputer = false;    ///< the room plays this side itself
    float strength = 0;         ///< of the computer, 0 the weakest to 2 the strongest
    std::int32_t commanderType = 0, commanderPet = 0;
    std::string armory = "[]";    ///< JSON list of the protocol's GameplayPawn, without places and match ids
    FIELDS(userId, name, isComputer, strength, commanderType, commanderPet, armory)
};
struct MatchSetup {
    std::string matchId, mode;    ///< the mode as the protocol spells it: "ranked", "training", …
    std::uint64_t seed = 0;
    MatchSide a, b;
    std::vector<std::string> lastBoards;    ///< on which its players fought before: another one comes
    FIELDS(matchId, mode, seed, a, b, lastBoards)
};

struct RoomMessage {
    std::string receiver;    ///< a user id, or empty for all who are in
    std::int64_t opCode = 0;
    std::string payload;
    std::string speaker{};    ///< of the computer's side, by its user id: this belongs into the match's chat
};

/// A running match without sockets: the server hands in what players do and the passing time, and sends what comes out.
/// Whoever calls it names a user id that the server has checked; the room still refuses who doesn't belong to it or is
/// not on turn, by a message whose op code is the negative error code. Everything happens inside the calls.
class MatchRoom {
public:
    using Send = std::function<void(RoomMessage)>;
    virtual ~MatchRoom() = default;

    /// The player's join has been answered: the start, or what it takes to go on, may be sent from here on.
    virtual void join(const std::string& userId) = 0;
    /// The connection is gone. The player may come back: the match goes on by its clock.
    virtual void leave(const std::string& userId) = 0;
    virtual void receive(const std::string& userId, std::int64_t opCode, const std::string& payload) = 0;
    virtual void tick(double seconds) = 0;

    /// JSON of the protocol's MatchResultResponse without the players' results, once the match has ended: the server
    /// books it, fills in what it brought, and tells both sides (the room sends no op code 1). "countsA" and "countsB"
    /// may stand beside its fields: what each side did, for quests and achievements, as {"PawnsKilled": 3}.
    virtual std::optional<std::string> result() const = 0;

    virtual std::string board() const = 0;    ///< its name
    virtual std::string save() const = 0;     ///< JSON from which a server started later goes on
};

/// Makes a match; with a state that save() gave, it goes on from there.
using MakeMatchRoom =
    std::function<std::unique_ptr<MatchRoom>(MatchSetup setup, const std::string& state, MatchRoom::Send send)>;

}
