#pragma once

#include "protocol/Backend.h"
#include "server/Catalogue.h"
#include "server/Rewards.h"
#include "server/World.h"

namespace tindlewick::server {

/// One call of a server function: who asks, and the world that it reads and changes.
struct Call {
    World& world;
    std::string userId;    ///< none when it came by the HTTP key
    wire::RpcResponseCode kind{};

    const Account& me() const { return world.account(userId); }
    Account& changeMe() const { return world.accounts.change(userId); }
    const Belongings& mine() const { return *world.belongings.find(userId); }
    Belongings& changeMine() const { return world.belongings.change(userId); }
    const Catalogue& catalogue() const { return world.catalogue(); }
};

struct Nothing {
    FIELDS()
};

/// The server functions by name. One that isn't here yet answers "not allowed"; it joins with the store that calls it.
class Functions {
public:
    Functions();

    /// Runs as one change of the world. The answer is the protocol's RpcResponse as JSON text.
    std::string call(World& world, const std::string& name, const std::string& userId,
                     const std::string& payload) const;
    std::vector<std::string> names() const;
    static bool exists(const std::string& name);    ///< whether the protocol knows it; letter case doesn't count

private:
    using Code = wire::RpcCode;
    enum class Who { Player, Anybody };
    struct Function {
        std::function<std::string(Call&, const std::string& payload)> run;
        wire::RpcResponseCode kind{};
        Who who = Who::Player;
    };
    template <class Answer, class Request>
    void add(Code code, Answer (*function)(Call&, const Request&), wire::RpcResponseCode kind = {}, Who who = {}) {
        _functions[code] = {[function](Call& call, const std::string& payload) {
                                auto request = fromJson<Request>(payload);
                                if constexpr (std::is_void_v<Answer>) {
                                    function(call, request);
                                    return std::string("{}");
                                } else if constexpr (std::is_same_v<Answer, std::string>)
                                    return function(call, request);
                                else return toJson(function(call, request));
                            },
                            kind, who};
    }
    void addSession();
    void addProfile();
    void addItems();
    void addChests();
    void addForge();
    void addMarket();
    void addArmies();
    void addHeroes();
    void addProgress();
    void addAssets();
    void addShop();
    void addTower();
    void addMatches();

    std::map<Code, Function> _functions;
};

}
