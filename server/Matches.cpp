/*
 * Leads players from a matchmaker ticket to a finished match. Searches wait as tickets until
 * `pair` seats two players together, or one player with a computer-led opponent. `seat` then
 * writes the match into the world, opens its room and tells the players, who come in through
 * `join` and `joined`. What players send goes through the room, and `settle` afterwards either
 * saves the room's state or books its result and ends the match. Matches made by `create` have no
 * room; their messages are merely passed between members. `tick` drives all that depends on time:
 * delayed messages, late notices of cut lines, pairing and the rooms' clocks.
 */
#include "server/Matches.h"

#include "engine/base/Guid.h"
#include "engine/base/Log.h"
#include "server/Armies.h"
#include "server/Catalogue.h"
#include "server/MatchRewards.h"
#include "server/Rewards.h"
#include "server/Rivals.h"

namespace tindlewick::server {
namespace {

constexpr std::int64_t patience = 10'000;    // milliseconds until a rival of the world takes the seat
constexpr int mostTickets = 3;               // of one player, who changes his search before the last one is withdrawn
constexpr auto amongPeople = wire::Rank::LordII;    // from here on rivals play their best

// A missing property counts as a default value, so a search without a "mode" is refused later by
// the check of modes instead of failing here.
template <class T> T property(const Map<std::string, T>& properties, const std::string& name) {
    auto* found = properties.find(name);
    return found ? *found : T{};
}
struct Cost {
    assets::EnergyType energy;
    float amount;
};
// The tower costs one attempt. Ranked matches take their stamina cost from the catalogue and are
// free if it names none; other modes cost 0 stamina.
Cost costOf(const World& world, std::string_view mode) {
    if (mode == "battle-tower") return {assets::EnergyType::BattleTowerAttempt, 1};
    auto* table = world.catalogue().rewards.energies.find(assets::EnergyType::Stamina);
    auto* ranked = table && mode == "ranked" ? table->costs.find("ranked") : nullptr;
    return {assets::EnergyType::Stamina, ranked ? float(*ranked) : 0};
}
// Both are needed: the flag alone is worth nothing once `victorOf` no longer finds a rival to take
// revenge on.
bool hasFreeRevenge(const World& world, const std::string& userId) {
    return world.account(userId).isRevengeFree && victorOf(world, userId);
}
// Whoever has too little by now plays all the same: his opponent waits.
void payForMatch(World& world, const std::string& userId, std::string_view mode) {
    // The free revenge is spent in place of stamina, so the next ranked match costs the usual
    // amount again.
    if (mode == "ranked" && hasFreeRevenge(world, userId)) {
        world.accounts.change(userId).isRevengeFree = false;
        return;
    }
    auto [energy, cost] = costOf(world, mode);
    // Takes no more than is there: with a cost of 5 and 3 left, 3 are taken and the balance ends
    // at 0, not at -2.
    changeEnergy(world, userId, energy, -std::min(cost, energyNow(world, world.account(userId), energy)));
}

void checkChallenge(World& world, const std::string& userId, const std::string& opponent) {
    auto& account = world.account(userId);
    if (!account.tower.registered) throw SocketFailure{3, "The tower wasn't entered yet"};
    // Being listed as a challenger isn't enough, as the list may still name an account that no
    // longer exists.
    if (std::ranges::find(account.challengers, opponent) == account.challengers.end() || !world.accounts.find(opponent))
        throw SocketFailure{3, "There is no such opponent"};
}

// The game asks for these as well; others needn't.
void checkReady(const World& world, const std::string& userId, std::string_view mode) {
    auto [energy, cost] = costOf(world, mode);
    const bool isFree = mode == "ranked" && hasFreeRevenge(world, userId);
    if (!isFree && energyNow(world, world.account(userId), energy) < cost)
        throw SocketFailure{3, mode == "ranked" ? "Not enough stamina" : "No attempts are left"};
    auto& armies = world.belongings.find(userId)->armories;
    auto type = armyFor(mode);
    // A player without an army of this type, or with an empty one, is judged by his ranked army.
    if (auto* own = armies.find(type); !own || own->empty()) type = wire::ArmoryType::Ranked;    // which then plays
    // Warnings let the army pass; a fault of another kind stops the search.
    for (auto& fault : faultsOf(world, userId, type))
        if (fault.messageType != wire::ArmoryMessageType::Warning)
            throw SocketFailure{3, "The army isn't ready for a match"};
}

// Makes a presence for an account that needn't have a client connected. The random id is new at
// each call, so two calls for one account give presences that differ.
net::MatchmakerUser userOf(const Account& account) {
    return {{account.profile.userId, Guid::random().text(), account.profile.username}, {}, {}};
}

}

// Null unless the victor still exists, is a rival of the world and stands no higher than the
// player now. A player who falls below his victor's rank therefore loses the revenge until he has
// climbed back.
const Account* victorOf(const World& world, const std::string& userId) {
    auto& account = world.account(userId);
    auto* victor = world.accounts.find(account.victor);
    return victor && victor->isRival && victor->profile.currentRank <= account.profile.currentRank ? victor : nullptr;
}

// A stored match without a result is one that was still running. If its room can't be opened
// again, the match is dropped, which frees its players for new searches.
Matches::Matches(World& world, Chat& chat, MakeMatchRoom makeRoom)
    : _world(world), _chat(chat), _makeRoom(std::move(makeRoom)) {
    // What ran when the server ended goes on when its players come back.
    for (auto& id : _world.matches.ids([](auto&, auto& match) { return match.result.empty(); }))
        if (!guarded([&] { open(id); })) drop(id);
}

// Ends a match without booking a result. The id is taken by value, so it stays valid even if the
// caller's string belongs to an entry that is erased here.
void Matches::drop(std::string matchId) {
    if (!_world.matches.find(matchId)) return;
    _running.erase(matchId);
    _world.change([&] {
        auto& setup = _world.matches.find(matchId)->setup;
        // The account may be gone, or busy with another match by now; comparing the id keeps that
        // other match untouched.
        for (auto* side : {&setup.a, &setup.b})
            if (auto* account = _world.accounts.find(side->userId); account && account->runningMatch == matchId)
                _world.accounts.change(side->userId).runningMatch.clear();
        _world.matches.remove(matchId);
    });
}

// ---- the matchmaker ----------------------------------------------------------------------------------------------
std::string Matches::search(const ClientRef& client, const net::MatchmakerAdd& request) {
    // All checks come before `_searching` and `_tickets` are touched, so a refused search leaves
    // no trace.
    if (request.minCount < 2 || request.maxCount < request.minCount) throw SocketFailure{3, "Invalid player count"};
    Ticket ticket{.id = Guid::random().text(),
                  .mode = property(request.stringProperties, "mode"),
                  .opponent = property(request.stringProperties, "opponent"),
                  .client = client,
                  .user = {client->presence, request.stringProperties, request.numericProperties}};
    if (ticket.mode != "ranked" && ticket.mode != "training" && ticket.mode != "battle-tower")
        throw SocketFailure{3, "There is no such mode"};
    if (ticket.mode == "battle-tower") checkChallenge(_world, client->userId(), ticket.opponent);
    // The cooldown is a point in time on the world's clock, not a duration.
    if (ticket.mode == "ranked" && _world.account(client->userId()).profile.surrenderCooldown > _world.milliseconds())
        throw SocketFailure{3, "The last match was left too recently"};
    if (!_world.account(client->userId()).runningMatch.empty()) throw SocketFailure{3, "A match is running already"};
    checkReady(_world, client->userId(), ticket.mode);
    auto isTheirs = [&](auto& one) { return one.client->userId() == client->userId(); };
    if (std::ranges::count_if(_tickets, isTheirs) >= mostTickets) throw SocketFailure{3, "Too many matchmaker tickets"};
    // Keeps the time of an earlier search. Whoever starts at 0 s and replaces his ticket at 4 s
    // still gets a rival at 10 s, not at 14 s.
    _searching.try_emplace(client->userId(), _world.milliseconds());
    _tickets.push_back(ticket);
    return ticket.id;
}

// The ticket must belong to this very connection. The search's starting time stays, so that a
// replacing ticket can carry on from it; `pair` forgets it later.
void Matches::cancel(const Client& client, const std::string& ticket) {
    auto found = std::erase_if(_tickets, [&](auto& one) { return one.id == ticket && one.client.get() == &client; });
    if (!found) throw SocketFailure{3, "Matchmaker ticket not found"};
}

// Seats whoever can be seated now: two ranked players of different accounts at once, and a lone
// one with a rival after `patience`. Training, tower and free revenge matches go to their opponent
// without waiting.
void Matches::pair() {
    // A search goes on while its ticket is being replaced, and is over when none has come for a while.
    std::erase_if(_searching, [&](auto& search) {
        bool hasTicket = std::ranges::any_of(_tickets, [&](auto& one) { return one.client->userId() == search.first; });
        // The limit is 6 * 10,000 ms, a minute, counted from the start of the search and not from
        // its last ticket.
        return !hasTicket && _world.milliseconds() - search.second > 6 * patience;
    });
    for (std::size_t i = 0; i < _tickets.size();) {
        // A copy, because the ticket is erased from the list before it is seated.
        auto ticket = _tickets[i];
        auto take = [&](std::size_t index) { _tickets.erase(_tickets.begin() + std::ptrdiff_t(index)); };
        // Who has a revenge for nothing gets it, at once, and nobody else.
        auto isOpen = [&](auto& one) { return one.mode == "ranked" && !hasFreeRevenge(_world, one.client->userId()); };
        auto other = std::ranges::find_if(_tickets, [&](auto& one) {
            return isOpen(one) && isOpen(ticket) && one.client->userId() != ticket.client->userId();
        });
        if (other != _tickets.end()) {
            auto second = *other;
            auto place = std::size_t(other - _tickets.begin());
            // The higher index goes first, or the lower removal would shift it: with places 0 and
            // 2, taking 0 first would move the other ticket to 1.
            take(std::max(place, i));
            take(std::min(place, i));
            seat({ticket, second}, {});
            // Starts over, since `seat` may have removed further tickets of the same players and
            // the indices no longer hold.
            i = 0;
        } else if (!isOpen(ticket) || _world.milliseconds() - _searching[ticket.client->userId()] >= patience) {
            take(i);
            seat({ticket}, ticket.mode == "battle-tower" ? ticket.opponent : rivalFor(ticket.client->userId()));
            i = 0;
        } else ++i;
    }
}

// One of the same rank, so that the same limit holds for both armies, or of the nearest below. Of those one whose stars
// come near, but none of those whom he met last, and led by another commander than his own. Whoever has beaten him
// comes again, until he is beaten.
std::string Matches::rivalFor(const std::string& userId) {
    constexpr std::size_t choice = 4, remembered = 2;
    auto& own = _world.account(userId).profile;
    // A victor comes back without being noted in `_met`, and rank distance, stars and commander
    // aren't considered.
    if (auto* victor = victorOf(_world, userId)) return victor->profile.userId;
    using Distance = std::pair<int, int>;    // in ranks, in stars
    std::vector<std::pair<Distance, std::string>> rivals;
    _world.accounts.each([&](auto& id, auto& account) {
        auto& his = account.profile;
        const int above = int(his.currentRank) - int(own.currentRank);
        // Ranks below count 1 each, ranks above 100 each. Seen from rank 10, a rival of rank 8 is
        // at distance 2 and one of rank 11 at 100, so higher ones come in only when no lower one
        // is near. Stars decide between equal rank distances.
        const Distance distance{above > 0 ? 100 * above : -above, std::abs(his.rankingStars - own.rankingStars)};
        if (account.isRival) rivals.emplace_back(distance, id);
    });
    if (rivals.empty()) throw std::runtime_error("the world has no rivals");
    std::ranges::sort(rivals);
    auto& met = _met[userId];
    // Needs at least 4 rivals: with up to 2 of them struck out, there is still a choice of 2.
    if (rivals.size() > remembered + 1)
        std::erase_if(rivals, [&](auto& rival) { return std::ranges::count(met, rival.second) > 0; });
    // The list is still sorted, so its first entry holds the smallest rank distance. That number
    // is copied, because the entries move while others are erased.
    std::erase_if(rivals, [ranks = rivals[0].first.first](auto& rival) { return rival.first.first != ranks; });
    auto isOther = [&](auto& rival) { return _world.account(rival.second).profile.commanderType != own.commanderType; };
    // The wish for another commander gives way if all who are left share the player's own.
    if (std::ranges::any_of(rivals, isOther)) std::erase_if(rivals, std::not_fn(isOther));
    // Draws among the 4 nearest in stars at most, or among fewer if fewer are left.
    auto rival = rivals[std::size_t(_world.random.range(0, int(std::min(choice, rivals.size()))))].second;
    met.push_back(rival);
    if (met.size() > remembered) met.erase(met.begin());
    return rival;
}

// Takes a snapshot of the account for the match setup, with the army as JSON, so later changes to
// the account don't reach a match already set up.
MatchSide Matches::sideOf(const std::string& userId, bool isComputer, wire::ArmoryType army) const {
    auto& account = _world.account(userId);
    // Rank values 0 to 4 give 0, 5 to 9 give 1 and higher ones 2. A `_strength` of 0 or more
    // replaces this, but for computer sides only.
    int byRank = std::clamp(int(account.profile.currentRank) / 5, 0, 2);
    wire::NakamaItem pet;
    // If no item matches the commander's pet, the side gets the type of a default item.
    for (auto& item : _world.belongings.find(userId)->items)
        if (item.nft == account.profile.commanderPet) pet = item;
    return {userId,
            account.profile.username,
            isComputer,
            float(isComputer && _strength >= 0 ? _strength : byRank),
            std::int32_t(account.profile.commanderType),
            std::int32_t(pet.type),
            toJson(armyOf(_world, userId, army))};
}

// Fits the rival to the player below `amongPeople`; from that rank on, the army and strength from
// `sideOf` stay as they are. Must run inside a world change, after both sides are filled in.
void Matches::prepareRival(MatchSetup& setup) {
    auto& player = _world.account(setup.a.userId);
    if (player.profile.currentRank >= amongPeople) return;
    const Challenge challenge{player.challenge};
    auto army = armyOf(_world, setup.b.userId, armyFor(setup.mode));
    const auto players = armyOf(_world, setup.a.userId, armyFor(setup.mode));
    const auto* last = player.meetings.find(setup.b.userId);
    // An earlier meeting adjusts the share, given the player's present power and whether this
    // rival is the one who beat him. A first meeting uses the plain share of the challenge.
    const float share = last ? last->share(challenge.share(), powerOfCore(players), player.victor == setup.b.userId)
                             : challenge.share();
    auto* rank = _world.catalogue().server.rankInformation.find(player.profile.currentRank);
    // A rank missing from the catalogue puts no limit on the army's power.
    matchTo(army, players, share, rank ? rank->maxAncientPower : INT32_MAX);
    setup.b.armory = toJson(army);
    // Remembers both powers for the next meeting. Training reads these notes but doesn't write
    // them, so practising doesn't shift later ranked matches.
    if (setup.mode == "ranked")
        _world.accounts.change(setup.a.userId).meetings.set(setup.b.userId, {powerOfCore(players), powerOfCore(army)});
    if (_strength < 0) setup.b.strength = challenge.strength();
    // Makes the seed even: 7 becomes 6, and 8 stays 8. Otherwise the seed remains as drawn.
    if (challenge.rivalBegins()) setup.seed -= setup.seed % 2;    // side B
}

// Takes one ticket and a rival's id, or two tickets and an empty id. The tickets are copies, so
// `mode` stays valid while `_tickets` is being emptied.
void Matches::seat(std::vector<Ticket> tickets, std::string rival) {
    auto& mode = tickets[0].mode;
    auto id = Guid::random().text();
    for (auto& seated : tickets)    // one match at a time
        std::erase_if(_tickets, [&](auto& one) { return one.client->userId() == seated.client->userId(); });
    guarded([&] {
        // The match, the players' `runningMatch` and the payment belong to one change. It must be
        // finished before `open`, which looks the match up in the world.
        _world.change([&] {
            auto& match = _world.matches.change(id);
            match.setup = {id, mode, _world.random.next() >> 1,
                           sideOf(tickets[0].client->userId(), false, armyFor(mode)),
                           sideOf(rival.empty() ? tickets[1].client->userId() : rival, !rival.empty(), armyFor(mode))};
            // Tower opponents are left out, so they defend with their own army unaltered.
            if (!rival.empty() && mode != "battle-tower") prepareRival(match.setup);
            for (auto& ticket : tickets) {
                // The boards of the previous matches go into the setup before the room is made;
                // the new board replaces them only afterwards.
                match.setup.lastBoards.push_back(_world.account(ticket.client->userId()).lastBoard);
                _world.accounts.change(ticket.client->userId()).runningMatch = id;
                if (mode != "training") payForMatch(_world, ticket.client->userId(), mode);
            }
        });
        const auto board = open(id).room->board();
        _world.change([&] {
            for (auto& ticket : tickets) _world.accounts.change(ticket.client->userId()).lastBoard = board;
        });
        std::vector<net::MatchmakerUser> users;
        for (auto& ticket : tickets) users.push_back(ticket.user);
        // A rival has no ticket, so his entry is made up for the list the players get.
        if (!rival.empty()) users.push_back(userOf(_world.account(rival)));
        for (auto& ticket : tickets) {
            _searching.erase(ticket.client->userId());
            ticket.client->tell(net::MatchmakerMatched{ticket.id, id, "", users, ticket.user});
        }
    });
}

// ---- running matches ---------------------------------------------------------------------------------------------
Matches::Running& Matches::open(const std::string& matchId) {
    // Gives the running match, or builds its room from the stored setup and state. A match that
    // already has a result can't be opened.
    if (auto found = _running.find(matchId); found != _running.end()) return found->second;
    auto* match = _world.matches.find(matchId);
    if (!match || !match->result.empty()) throw SocketFailure{4, "Match not found"};
    // The entry exists before the room does, because the callback looks it up by id and needs it
    // even for messages sent while the room is being made.
    auto& running = _running[matchId];
    try {
        running.room = _makeRoom(match->setup, match->state, [this, matchId](RoomMessage message) {
            if (!message.speaker.empty()) {
                if (auto* speaker = _world.accounts.find(message.speaker))    // he may have deleted his account
                    _chat.say(matchId, userOf(*speaker).presence, std::move(message.payload));
                return;
            }
            auto& running = _running[matchId];
            constexpr std::int64_t timerUpdate = 3;
            // Timer updates alone don't mark the match as changed, so a mere running clock doesn't
            // make `settle` save the state over and over.
            running.isChanged |= message.opCode != timerUpdate;
            net::MatchData data{matchId, {}, message.opCode, {std::move(message.payload)}, true};
            // An empty receiver means all members. The loop runs over a copy, so a change of the
            // members meanwhile can't disturb it.
            for (auto& client : std::vector(running.members.all()))
                if (message.receiver.empty() || client->userId() == message.receiver) tell(client, data);
        });
    } catch (...) {
        // Without this, the next `open` would find an entry without a room and treat it as a match
        // that merely passes messages on.
        _running.erase(matchId);
        throw;
    }
    return running;
}

// Starts a match that isn't stored in the world and has no room. It lasts as long as it has
// members.
net::MatchInfo Matches::create(const ClientRef& client) {
    auto id = Guid::random().text() + ".";
    _running[id].members.add(client);
    _running[id].knownUsers.insert(client->userId());
    return {.matchId = id, .size = 1, .self = client->presence};
}

net::MatchInfo Matches::join(const ClientRef& client, const net::MatchJoin& request) {
    auto id = request.matchId.value_or(request.token.value_or(""));
    auto& running = open(id);
    // Only the two sides of the setup may enter a match with a room; others are open to whoever
    // knows the id.
    if (running.room) {
        auto& setup = _world.matches.find(id)->setup;
        if (client->userId() != setup.a.userId && client->userId() != setup.b.userId)
            throw SocketFailure{5, "Match join rejected"};
    }
    if (!running.members.has(*client)) {
        // Told before the client is added, so he doesn't hear of his own arrival here; `joined`
        // tells him.
        running.members.tell(net::MatchPresenceEvent{id, {client->presence}, {}});
        running.members.add(client);
    }
    auto presences = running.members.othersThan(*client);
    // Whoever has been in this match before also finds himself among the presences; at his first
    // join he gets only the others.
    if (!running.knownUsers.insert(client->userId()).second) presences.push_back(client->presence);
    return {.matchId = id,
            .authoritative = running.room != nullptr,
            .size = std::int32_t(running.members.all().size()),
            .presences = std::move(presences),
            .self = client->presence};
}

// Second half of joining, to be called after `join`: what the room sends on his arrival reaches
// members only. The room may have its result by then, hence `settle`.
void Matches::joined(const Client& client, const std::string& matchId) {
    client.tell(net::MatchPresenceEvent{matchId, {client.presence}, {}});
    auto found = _running.find(matchId);
    if (found == _running.end() || !found->second.room) return;
    found->second.room->join(client.userId());
    settle(matchId, found->second);
}

// The client must already be removed from the members, or he would count as being back. If the
// same user is still there through another connection, the room isn't told that he left.
void Matches::leaveRoom(Running& running, const Client& client) {
    const bool isBack = std::ranges::count(running.members.all(), client.userId(), &Client::userId);
    if (running.room && !isBack) running.room->leave(client.userId());
}

void Matches::leave(const Client& client, const std::string& matchId) {
    auto found = _running.find(matchId);
    if (found == _running.end() || !found->second.members.has(client)) throw SocketFailure{4, "Match not found"};
    // Told before the removal, so the one who leaves gets the notice too.
    found->second.members.tell(net::MatchPresenceEvent{matchId, {}, {client.presence}});
    found->second.members.remove(client);
    leaveRoom(found->second, client);
    // A match with a room goes on without members, so its players can return to it.
    if (!found->second.room && found->second.members.empty()) _running.erase(found);
}

// Elsewhere a server notices only after a while that a line was cut, and tells it when the player may be back already.
// So does this one, or the games that are played here would never meet it.
void Matches::disconnect(const Client& client) {
    std::erase_if(_tickets, [&](auto& ticket) { return ticket.client.get() == &client; });
    for (auto match = _running.begin(); match != _running.end();) {
        auto& running = match->second;
        if (running.members.remove(client)) {
            constexpr int unnoticed = 20'000;
            // The room learns of the loss at once, the other members 20 seconds later. As the
            // delay is the same for all, the queue stays in order of time and `tick` need look
            // only at its front.
            _cutOff.push_back({_world.milliseconds() + unnoticed, {match->first, {}, {client.presence}}});
            leaveRoom(running, client);
        }
        if (!running.room && running.members.empty()) match = _running.erase(match);
        else ++match;
    }
}

void Matches::receive(const Client& client, const net::MatchDataSend& message) {
    auto found = _running.find(message.matchId);
    if (found == _running.end() || !found->second.members.has(client)) return;    // there is no answer to it
    if (found->second.room) {
        found->second.isChanged = true;
        found->second.room->receive(client.userId(), message.opCode, message.data.data);
        // Nothing may use the entry after this, since `settle` erases it when the match is over.
        return settle(message.matchId, found->second);
    }
    net::MatchData data{message.matchId, client.presence, message.opCode, message.data, true};
    auto isMeant = [&](const ClientRef& other) {
        auto& named = message.presences;
        // Without named presences the message goes to all but its sender; otherwise to the named
        // sessions, not to every connection of a user.
        return named.empty()
               || std::ranges::find(named, other->presence.sessionId, &net::UserPresence::sessionId) != named.end();
    };
    for (auto& other : std::vector(found->second.members.all()))
        if (other.get() != &client && isMeant(other)) other->tell(data);
}

// Holds messages back by the user's delay. Without a delay a message still queues while earlier
// ones to the same client wait, or it would overtake them.
void Matches::tell(const ClientRef& client, const net::MatchData& data) {
    const auto late = _delays.find(client->userId());
    const auto delay = late == _delays.end() ? 0 : late->second;
    const bool isBehind = std::ranges::find(_underWay, client, &UnderWay::client) != _underWay.end();
    if (delay > 0 || isBehind) _underWay.push_back({_world.milliseconds() + delay, client, data});
    else client->tell(data);
}

// Called after whatever may have moved the room on. When there is a result, the entry is erased at
// the end, so `running` is no longer valid for the caller.
void Matches::settle(const std::string& matchId, Running& running) {
    auto result = running.room->result();
    if (!result) {
        // Clears the mark while reading it, so the state is saved once for each batch of changes.
        if (std::exchange(running.isChanged, false))
            _world.change([&] { _world.matches.change(matchId).state = running.room->save(); });
        return;
    }
    constexpr std::int64_t matchResult = 1;
    auto booked = toJson(bookMatch(_world, matchId, *result));
    for (auto& client : running.members.all()) tell(client, {matchId, {}, matchResult, {booked}, true});
    _running.erase(matchId);
}

void Matches::tick(double seconds) {
    // Stops at the first message that isn't due, so what was queued behind it keeps its place.
    while (!_underWay.empty() && _underWay.front().due <= _world.milliseconds()) {
        _underWay.front().client->tell(_underWay.front().data);
        _underWay.erase(_underWay.begin());
    }
    while (!_cutOff.empty() && _cutOff.front().due <= _world.milliseconds()) {
        auto& event = _cutOff.front().event;
        // The match may have ended during the 20 seconds; then the notice is dropped.
        if (auto match = _running.find(event.matchId); match != _running.end()) match->second.members.tell(event);
        _cutOff.erase(_cutOff.begin());
    }
    pair();
    // The ids are gathered first, because `settle` erases finished matches from `_running`, which
    // would break a loop over it.
    std::vector<std::string> ids;
    for (auto& [id, match] : _running)
        if (match.room) ids.push_back(id);
    for (auto& id : ids)
        guarded([&] {
            auto& match = _running[id];
            match.room->tick(seconds);
            settle(id, match);
        });
}

}
