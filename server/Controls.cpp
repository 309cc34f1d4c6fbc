#include "engine/base/Enums.h"
#include "server/Counting.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Rewards.h"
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

std::string GameServer::control(const std::string& name, const std::string& body) {
    auto wanted = fromJson<Wanted>(body);
    auto user = [&](const std::string& name) {
        auto id = _world->findByName(name).value_or(name);
        _world->account(id);
        return id;
    };
    auto disconnect = [&](const std::string& id) {
        for (auto& [socket, client] : std::map(_clients))
            if (client->userId() == id) socket->drop();
    };

    if (name == "notify") {    // {"user", "code", "content", "stored"}
        auto push = fromJson<Push>(body);
        _world->change([&] {
            _world->notify(user(push.user), wire::NotificationCode(push.code), push.content.text, push.stored);
        });
    } else if (name == "stream") {    // {"code", "content"} to everybody
        auto push = fromJson<Push>(body);
        _world->change([&] { _world->tellAll(wire::StreamDataCode(push.code), push.content.text); });
    } else if (name == "fault") {
        // {"function", "kind": fail, nonsense, silence, delay, drop-before, drop-after or cut, "code", "seconds",
        //  "times"}; times -1: until "mend". The function "Transaction" lets those fail that run or begin,
        //  "MatchmakerAdd" a search's start.
        auto fault = fromJson<Fault>(body);
        if (fault.function == "Transaction") _world->transactionsToFail = fault.times;
        else _faults.push_back(std::move(fault));
    } else if (name == "mend") {
        _faults.clear();
        _world->transactionsToFail = 0;
    } else if (name == "advance") {    // {"seconds"}: what would happen meanwhile happens now
        for (double left = wanted.seconds; left > 0; left -= 1) {
            _world->moveClock(std::min(left, 1.));
            pass(std::min(left, 1.));
        }
        constexpr double jump = 60;
        if (wanted.seconds > jump) keepSessions();
    } else if (name == "echo") {    // {"amount": 1}: all that the server tells by itself comes twice; 0: once
        _tellsTwice = wanted.amount;
    } else if (name == "disconnect") {    // {"user"}
        disconnect(user(wanted.user));
    } else if (name == "late") {    // {"user", "seconds"}: what matches tell from now on; 0 for no delay
        _matches->setDelay(user(wanted.user), wanted.seconds);
    } else if (name == "lose") {    // {"user"}: the match that runs, as if its record were damaged
        _matches->drop(_world->account(user(wanted.user)).runningMatch);
    } else if (name == "expire") {    // {"user"}: all sessions until now
        auto id = user(wanted.user);
        _world->change([&] { _world->accounts.change(id).sessionsFrom = _world->seconds() + 1; });
        disconnect(id);
    } else if (name == "outfit") {    // {"user", "kind": fresh, week or rich}
        auto& tables = _world->catalogue().players;
        auto id = user(wanted.user);
        _world->change([&] {
            equip(*_world, id,
                  wanted.kind == "rich"   ? tables.rich
                  : wanted.kind == "week" ? tables.week
                                          : tables.fresh);
            addZelt(*_world, id, {});    // tells an open game to look again
        });
    } else if (name == "deed") {    // {"user", "kind", "amount"}: counted for quests and achievements of that kind
        auto id = user(wanted.user);
        _world->change([&] {
            countForQuests(*_world, id, wanted.kind, wanted.amount);
            if (auto kind = fromName<achievements::AchievementGroup>(wanted.kind))
                count(*_world, id, *kind, wanted.amount);
        });
    } else if (name == "owe") {    // {"user"}: all that can wait for a player waits for this one
        auto id = user(wanted.user);
        _world->change([&] {
            auto& tables = _world->catalogue();
            auto& account = _world->accounts.change(id);
            account.unclaimedZelt.set("owed", BigInteger(340'000'000) * BigInteger(1'000'000'000'000));
            changeBalance(account.claimable, tables.promotion.collection, tables.promotion.nonce, 12);
            account.refPoints += tables.server.refPointsPerChest * BigInteger(2);
            account.profile.lastSeasonRank = account.profile.currentRank;
            if (auto* rank = tables.server.rankInformation.find(wire::Rank::KnightI))
                account.profile.unclaimedSeasonRewards = rank->seasonRewards;
            addPoints(*_world, id, 42'000);
            std::vector<std::string> friends;
            _world->accounts.each([&](auto& other, auto& it) {
                if (other != id && it.profile.referrer.empty() && friends.size() < 9) friends.push_back(other);
            });
            for (auto& each : friends) _world->accounts.change(each).profile.referrer = account.profile.username;
            addZelt(*_world, id, {});
        });
    } else if (name == "tower") {    // {"user"}: an attack won, one lost, and one held off
        auto id = user(wanted.user);
        _world->change([&] {
            auto above = [&] { return challengers(*_world, id).front(); };
            bookTowerFight(*_world, {"", id, above(), true});
            bookTowerFight(*_world, {"", id, above(), false});
            bookTowerFight(*_world, {"", towerOrder(*_world).back(), id, false});
        });
    } else if (name == "rivals") {    // {"strength": 0 to 2, or -1 for what their rank gives}
        _matches->setRivalStrength(wanted.strength);
    } else if (name == "reset") {    // all players and matches; everybody has to sign in again
        for (auto& [socket, client] : std::map(_clients)) socket->drop();
        _world->reset();
        _matches = std::make_unique<Matches>(*_world, _settings.makeRoom);
    } else if (name == "calls") {    // the functions called since last asked
        std::vector<std::string> calls(_calls.begin(), _calls.end());
        _calls.clear();
        return toJson(calls);
    } else throw net::ApiFailure(5, "There is no such control");
    return "{}";
}

}
