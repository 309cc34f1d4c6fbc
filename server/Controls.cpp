#include "engine/base/Enums.h"
#include "server/Counting.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Rewards.h"
#include "server/Seasons.h"
#include "server/Tower.h"

// What tests and tools may do to the world beside playing in it. A player is named by user id or user name.
namespace tindlewick::server {
namespace {

struct Push {
    std::string user;
    std::int32_t code = 0;
    RawJson content;
    bool stored = false;
    FIELDS(user, code, content, stored)
};
struct Wanted {
    std::string user, kind;
    double seconds = 0;
    std::int32_t strength = -1, amount = 1;
    FIELDS(user, kind, seconds, strength, amount)
};

}

/// One call of a control.
struct GameServer::Control {
    GameServer& server;
    const std::string& body;
    Wanted wanted = fromJson<Wanted>(body);
    std::string answer = "{}";
    World& world = *server._world;

    std::string idOf(const std::string& name) const {
        auto id = world.findByName(name).value_or(name);
        world.account(id);
        return id;
    }
    std::string user() const { return idOf(wanted.user); }
    /// He is away as soon as this is answered: what comes next may count on it.
    void disconnect(const std::string& id) const {
        for (auto& [socket, client] : std::map(server._clients))
            if (client->userId() == id) {
                socket->drop();
                server.closed(*socket);
            }
    }

    using Row = std::pair<const char*, void (*)(Control& it)>;
    static const std::vector<Row> news, mishaps, players;
};

// ---- what the server tells by itself --------------------------------------------------------------------------------
const std::vector<GameServer::Control::Row> GameServer::Control::news = {
    // {"user", "code", "content", "stored"}
    {"notify",
     [](Control& it) {
         auto push = fromJson<Push>(it.body);
         it.world.change([&] {
             it.world.notify(it.idOf(push.user), wire::NotificationCode(push.code), push.content.text, push.stored);
         });
     }},
    // {"code", "content"} to everybody
    {"stream",
     [](Control& it) {
         auto push = fromJson<Push>(it.body);
         it.world.change([&] { it.world.tellAll(wire::StreamDataCode(push.code), push.content.text); });
     }},
    // {"amount": 1}: all of it comes twice; 0: once
    {"echo", [](Control& it) { it.server._tellsTwice = it.wanted.amount; }},
    // The functions called since last asked
    {"calls",
     [](Control& it) {
         it.answer = toJson(std::vector<std::string>(it.server._calls.begin(), it.server._calls.end()));
         it.server._calls.clear();
     }},
};

// ---- what goes wrong, and what time brings --------------------------------------------------------------------------
const std::vector<GameServer::Control::Row> GameServer::Control::mishaps = {
    // {"function", "kind": fail, nonsense, silence, delay, drop-before, drop-after or cut, "code", "seconds", "times"};
    // times -1: until "mend". The function "Transaction" lets those fail that run or begin, "MatchmakerAdd" a search's
    // start.
    {"fault",
     [](Control& it) {
         auto fault = fromJson<Fault>(it.body);
         if (fault.function == "Transaction") it.world.transactionsToFail = fault.times;
         else it.server._faults.push_back(std::move(fault));
     }},
    {"mend",
     [](Control& it) {
         it.server._faults.clear();
         it.world.transactionsToFail = 0;
     }},
    // {"seconds"}: what would happen meanwhile happens now
    {"advance",
     [](Control& it) {
         for (double left = it.wanted.seconds; left > 0; left -= 1) {
             it.world.moveClock(std::min(left, 1.));
             it.server.pass(std::min(left, 1.));
         }
         constexpr double jump = 60;
         if (it.wanted.seconds > jump) it.server.keepSessions();
     }},
    {"disconnect", [](Control& it) { it.disconnect(it.user()); }},    // {"user"}
    // {"user", "seconds"}: what matches tell from now on; 0 for no delay
    {"late", [](Control& it) { it.server._matches->setDelay(it.user(), it.wanted.seconds); }},
    // {"user"}: the match that runs, as if its record were damaged
    {"lose", [](Control& it) { it.server._matches->drop(it.world.account(it.user()).runningMatch); }},
    // {"user"}: all sessions until now
    {"expire",
     [](Control& it) {
         auto id = it.user();
         it.world.change([&] { it.world.accounts.change(id).sessionsFrom = it.world.seconds() + 1; });
         it.disconnect(id);
     }},
    // All players and matches; everybody has to sign in again
    {"reset",
     [](Control& it) {
         for (auto& [socket, client] : std::map(it.server._clients)) socket->drop();
         it.world.reset();
         it.server._matches = std::make_unique<Matches>(it.world, *it.server._chat, it.server._settings.makeRoom);
     }},
};

// ---- what players have, and whom they meet --------------------------------------------------------------------------
static void owe(World& world, const std::string& id) {
    auto& tables = world.catalogue();
    auto& account = world.accounts.change(id);
    account.unclaimedZelt.set("owed", BigInteger(340'000'000) * BigInteger(1'000'000'000'000));
    changeBalance(account.claimable, tables.promotion.collection, tables.promotion.nonce, 12);
    account.refPoints += tables.server.refPointsPerChest * BigInteger(2);
    account.profile.lastSeasonRank = account.profile.currentRank;
    if (auto* rank = tables.server.rankInformation.find(wire::Rank::KnightI))
        account.profile.unclaimedSeasonRewards = rank->seasonRewards;
    addPoints(world, id, 42'000);
    std::vector<std::string> friends;
    world.accounts.each([&](auto& other, auto& it) {
        if (other != id && it.profile.referrer.empty() && friends.size() < 9) friends.push_back(other);
    });
    for (auto& each : friends) world.accounts.change(each).profile.referrer = account.profile.username;
    addZelt(world, id, {});
}

// What his matches must have brought with them, so that all screens tell of the same player.
static void remember(World& world, const std::string& id) {
    constexpr std::int64_t day = 86400, matchesADay = 4;
    const int matches = world.account(id).profile.matchesPlayed;
    if (matches == 0) return;
    using enum achievements::AchievementGroup;
    auto& account = world.accounts.change(id);
    auto& has = *world.belongings.find(id);
    account.counts.set(ItemCollection, std::int32_t(has.items.size()));    // nobody is told of what is long past
    account.counts.set(GemCollection, std::int32_t(has.items.size()));
    makeHistory(world, id);
    account.counts.set(MatchesPlayed, matches);
    account.profile.created = world.seconds() - matches / matchesADay * day;
    for (auto& authored : world.catalogue().rewards.achievements)
        if (auto* counted = account.counts.find(authored.type); counted && *counted >= authored.threshold)
            for (auto* times : {&account.reached, &account.claimed})
                times->set(times == &account.claimed ? "achievement-" + authored.id : authored.id,
                           world.milliseconds() - day * 1000);
    // What he has passed of the season is his already; only the newest level waits.
    auto& season = world.catalogue().rewards.season;
    for (std::size_t i = 0; i + 1 < season.size() && season[i + 1].xp <= account.seasonXp; ++i)
        account.claimed.set(slotName(int(i) + 1, false), world.milliseconds() - day * 1000);
}

const std::vector<GameServer::Control::Row> GameServer::Control::players = {
    // {"user", "kind": fresh, week or rich}
    {"outfit",
     [](Control& it) {
         auto& tables = it.world.catalogue().players;
         auto& kind = it.wanted.kind;
         it.world.change([&] {
             equip(it.world, it.user(), kind == "rich" ? tables.rich : kind == "week" ? tables.week : tables.fresh);
             addZelt(it.world, it.user(), {});    // tells an open game to look again
         });
     }},
    // {"user"}: the deeds that belong to his outfit
    {"remember", [](Control& it) { it.world.change([&] { remember(it.world, it.user()); }); }},
    // {"user", "kind", "amount"}: counted for quests and achievements of that kind
    {"deed",
     [](Control& it) {
         auto& [user, kind, seconds, strength, amount] = it.wanted;
         it.world.change([&] {
             countForQuests(it.world, it.user(), kind, amount);
             if (auto group = fromName<achievements::AchievementGroup>(kind))
                 count(it.world, it.user(), *group, amount);
         });
     }},
    // {"user", "kind": Stamina, CashGames or another energy, "amount"}: what is left of it
    {"energy",
     [](Control& it) {
         const auto type = fromName<assets::EnergyType>(it.wanted.kind);
         if (!type) throw std::invalid_argument("there is no such energy");
         it.world.change([&] {
             it.world.accounts.change(it.user()).energies.set(*type,
                                                              {float(it.wanted.amount), it.world.milliseconds()});
             addZelt(it.world, it.user(), {});    // tells an open game to look again
         });
     }},
    // {"user"}: all that can wait for a player waits for this one
    {"owe", [](Control& it) { it.world.change([&] { owe(it.world, it.user()); }); }},
    // {"user"}: an attack won, one lost, and one held off
    {"tower",
     [](Control& it) {
         it.world.change([&] {
             const auto id = it.user();
             auto above = [&] { return challengers(it.world, id).front(); };
             bookTowerFight(it.world, {"", id, above(), true});
             bookTowerFight(it.world, {"", id, above(), false});
             bookTowerFight(it.world, {"", towerOrder(it.world).back(), id, false});
         });
     }},
    // {"user"}: one of his rank has just beaten him in a ranked match
    {"beaten",
     [](Control& it) {
         it.world.change([&] {
             auto& account = it.world.accounts.change(it.user());
             it.world.accounts.each([&](auto& id, auto& rival) {
                 if (rival.isRival && rival.profile.currentRank == account.profile.currentRank) account.victor = id;
             });
             account.isRevengeFree = true;
             addZelt(it.world, it.user(), {});    // tells an open game to look again
         });
     }},
    // {"strength": 0 to 2, or -1 for what their rank gives}
    {"rivals", [](Control& it) { it.server._matches->setRivalStrength(it.wanted.strength); }},
};

std::string GameServer::control(const std::string& name, const std::string& body) {
    for (auto* table : {&Control::news, &Control::mishaps, &Control::players})
        for (auto& [known, run] : *table)
            if (known == name) {
                Control call{*this, body};
                run(call);
                return call.answer;
            }
    throw net::ApiFailure(5, "There is no such control");
}

}
