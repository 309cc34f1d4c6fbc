/*
 * Brings the world's documents back into agreement, in an order that matters. The number counters
 * are raised first, because equipAnew and addRivals further down make new items. Identities and
 * belongings without an account go, accounts without belongings are equipped, and absent rivals
 * are added before the tower is numbered, so that they are counted in. Last, accounts let go of
 * matches that no longer run, and offers of holds that no account's effects know.
 */
#include "server/Mending.h"

#include "server/NewPlayers.h"
#include "server/Tower.h"

#include <set>

namespace tindlewick::server {
namespace {

// What is made from now on must not be taken for what is there.
void countOn(World& world) {
    auto item = world.itemNumber(), offer = world.offerNumber();
    auto count = [&](const std::vector<wire::NakamaItem>& items) {
        for (auto& one : items) item = std::max(item, one.nonce);
    };
    world.belongings.each([&](auto&, auto& has) { count(has.items), count(has.gems); });
    world.offers.each([&](auto&, auto& it) {
        offer = std::max(offer, it.offer.id);
        count(it.goods.items), count(it.goods.gems);
    });
    // Counters that are already at or past the highest number in use are left alone.
    if (item != world.itemNumber() || offer != world.offerNumber()) world.countFrom(item, offer);
}

}

void mend(World& world) {
    countOn(world);
    auto isLost = [&](const std::string& userId) { return !world.accounts.find(userId); };
    for (auto& id : world.identities.ids([&](auto&, auto& identity) { return isLost(identity.userId); }))
        world.identities.remove(id);    // its player begins anew
    for (auto& id : world.belongings.ids([&](auto& id, auto&) { return isLost(id); })) world.belongings.remove(id);
    for (auto& id : world.accounts.ids([&](auto& id, auto&) { return !world.belongings.find(id); }))
        equipAnew(world, id);
    auto rivals = world.accounts.ids([](auto&, auto& account) { return account.isRival; });
    if (rivals.size() < world.catalogue().players.rivals.size()) addRivals(world);
    std::int32_t place = 0;    // in the tower, without gaps
    // Places 1, 2 and 5 become 1, 2 and 3; an account whose place is right already isn't changed.
    for (auto& id : towerOrder(world))
        if (++place != world.account(id).tower.position) world.accounts.change(id).tower.position = place;

    // A match whose document is gone counts as over, like one that has its result.
    auto isRunning = [&](const std::string& id) {
        auto* match = world.matches.find(id);
        return match && match->result.empty();
    };
    for (auto& id : world.accounts.ids(
             [&](auto&, auto& account) { return !account.runningMatch.empty() && !isRunning(account.runningMatch); }))
        world.accounts.change(id).runningMatch.clear();

    std::set<std::string> transactions;
    world.accounts.each([&](auto&, auto& account) {
        for (auto& effect : account.effects) transactions.insert(effect.transactionId);
    });
    for (auto& id : world.offers.ids(
             [&](auto&, auto& offer) { return !offer.heldBy.empty() && !transactions.contains(offer.heldBy); }))
        world.offers.change(id).heldBy.clear();
}

}
