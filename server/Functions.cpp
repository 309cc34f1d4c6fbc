/*
 * Maps the protocol's function codes to handlers and runs one by name. The constructor fills the
 * table through the add methods; call() then finds the code, checks that a player's account exists
 * and runs the handler inside one world.change. Refusals and malformed JSON become ordinary
 * RpcResponse texts with an error code, while other exceptions pass on to the caller.
 */
#include "server/Functions.h"

#include "engine/base/Enums.h"
#include "engine/base/Log.h"

#include <strings.h>

namespace tindlewick::server {
namespace {

std::optional<wire::RpcCode> find(const std::string& name) {
    // The sizes are compared first, since strncasecmp stops after name.size() characters: without
    // that, a name would also match a longer one that begins with it.
    for (auto& one : enumeratorsOf<wire::RpcCode>().declared)
        if (one.name.size() == name.size() && strncasecmp(one.name.data(), name.data(), name.size()) == 0)
            return wire::RpcCode(one.value);
    return {};
}

std::string refusal(wire::ErrorCode code, std::string reason) {
    return toJson(wire::RpcResponse{"", wire::RpcResponseCode::Error, code, std::move(reason)});
}

}

Functions::Functions() {
    addSession();
    addProfile();
    addItems();
    addChests();
    addForge();
    addMarket();
    addArmies();
    addHeroes();
    addProgress();
    addAssets();
    addShop();
    addTower();
    addMatches();
}

std::vector<std::string> Functions::names() const {
    std::vector<std::string> names;
    for (auto& [code, function] : _functions) names.emplace_back(nameOf(code));
    return names;
}
// Also true for a code without a handler, which call() then answers with Not allowed.
bool Functions::exists(const std::string& name) { return name == "Ping" || find(name); }

std::string Functions::call(World& world, const std::string& name, const std::string& userId,
                            const std::string& payload) const {
    if (name == "Ping") return toJson(wire::RpcResponse{"{}"});
    const auto code = find(name);
    const auto function = code ? _functions.find(*code) : _functions.end();
    if (function == _functions.end()) {
        logWarning("The game called {}, which this server doesn't serve", name);
        return refusal(wire::ErrorCode::Generic, "Not allowed");
    }
    auto& [run, kind, who] = function->second;
    // A session may outlive its account.
    if (who == Who::Player && !world.accounts.find(userId))
        return refusal(wire::ErrorCode::NoUser, "Nobody is signed in");
    try {
        Call call{world, userId, kind};
        auto data = world.change([&] { return run(call, payload); });
        // The kind is read after the handler has run, so one that sets call.kind decides what the
        // answer carries.
        return toJson(wire::RpcResponse{std::move(data), call.kind});
    } catch (const Refusal& reason) { return refusal(reason.code, reason.what()); } catch (const JsonError& error) {
        logWarning("{} was called with something else than it takes: {}", name, error.what());
        return refusal(wire::ErrorCode::Generic, "Bad request");
    }
}

}
