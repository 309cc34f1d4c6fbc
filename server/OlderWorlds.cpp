#include "server/OlderWorlds.h"

#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Rewards.h"

namespace tindlewick::server {
namespace {

// Chests stood among the locked tokens, nobody had a wallet, no currency was booked, and nothing could be traded.
void toOne(World& world) {
    std::vector<std::string> ids;
    world.accounts.each([&](auto& id, auto&) { ids.push_back(id); });
    for (auto& id : ids) {
        auto& account = world.accounts.change(id);
        if (account.profile.wallet.empty()) account.profile.wallet = newWallet(world);
        for (auto& chest : std::exchange(account.profile.lockedBalance, {}))
            addChests(world, id, chest.collection, chest.nonce, chest.balance);
        openBooks(account);
    }
    ids.clear();
    world.belongings.each([&](auto& id, auto&) { ids.push_back(id); });
    for (auto& id : ids)
        for (auto& item : world.belongings.change(id).items)
            item.nonNft = std::uint32_t(item.type) >> 28 == 0;    // broken: what everybody starts with
}

// Rivals hadn't achieved anything, so that every player seemed to be among the first.
void toTwo(World& world) {
    std::vector<std::string> rivals;
    world.accounts.each([&](auto& id, auto& account) {
        if (account.isRival) rivals.push_back(id);
    });
    for (auto& id : rivals) makeHistory(world, id);
}

// There were no lessons. Whoever has played a match needs none.
void toThree(World& world) {
    std::vector<std::string> ids;
    world.accounts.each([&](auto& id, auto& account) {
        if (account.profile.matchesPlayed > 0) ids.push_back(id);
    });
    for (auto& id : ids) world.accounts.change(id).profile.claimedTutorialCompletion = true;
}

// Heroes had no names but those that their players gave them.
void toFour(World& world) {
    std::vector<std::string> ids;
    world.belongings.each([&](auto& id, auto&) { ids.push_back(id); });
    for (auto& id : ids) {
        auto& has = world.belongings.change(id);
        for (auto& hero : has.heroes)
            if (hero.name.empty()) hero.name = nameForHero(world, has);
    }
}

}

void carryOver(World& world, std::int32_t version) {
    if (version < 1) toOne(world);
    if (version < 2) toTwo(world);
    if (version < 3) toThree(world);
    if (version < 4) toFour(world);
}

}
