/*
 * Moves items, the gems in their sockets and counted balances in and out of a player's belongings.
 * Lookups go by the nft id, and what a running transaction holds is read from the `taken` lists of
 * the account's effects, so nothing is marked on the item itself. A trade can be checked with
 * checkFree, gathered with goodsOf and carried out with exchange, which does no checks of its own.
 * Requests that can't be met throw a Refusal.
 */
#include "server/Items.h"

#include "server/Catalogue.h"
#include "server/Counting.h"

#include <algorithm>

namespace tindlewick::server {
namespace {

constexpr std::string_view walletStart = "erd1", alphabet = "023456789acdefghjklmnpqrstuvwxyz";
constexpr std::size_t walletSize = 62;

bool contains(const std::vector<std::string>& ids, const std::string& id) {
    return std::ranges::find(ids, id) != ids.end();
}
// Compares the nft id only, so an item whose level or owner has changed still counts as the same
// one.
bool isIn(const std::vector<wire::NakamaItem>& items, const std::string& id) {
    return std::ranges::find(items, id, &wire::NakamaItem::nft) != items.end();
}

// Whoever wore it wears what everybody starts with.
void takeOff(World& world, const std::string& userId, const std::vector<std::string>& gone) {
    for (auto& [type, army] : world.belongings.change(userId).armories)
        for (auto& pawn : army)
            for (auto& [slot, id] : pawn.equipment)
                if (contains(gone, id)) id.clear();
    if (contains(gone, world.account(userId).profile.commanderPet.value_or("")))
        world.accounts.change(userId).profile.commanderPet.reset();
}

}

std::string newWallet(World& world) {
    std::string address(walletStart);
    while (address.size() < walletSize) address += alphabet[std::size_t(world.random.range(0, int(alphabet.size())))];
    return address;
}

bool isWallet(std::string_view address) {
    // The alphabet has no '1' but the prefix does, so the search for foreign characters starts
    // behind the prefix.
    return address.size() == walletSize && address.starts_with(walletStart)
           && address.find_first_not_of(alphabet, walletStart.size()) == address.npos;
}

// The pointer leads into has.items, so it must not be kept across an exchange, which erases from
// and appends to that list.
const wire::NakamaItem* findItem(const Belongings& has, const std::string& id) {
    auto found = std::ranges::find(has.items, id, &wire::NakamaItem::nft);
    return found == has.items.end() ? nullptr : &*found;
}
const wire::NakamaItem& freeItem(const World& world, const std::string& userId, const std::string& id) {
    auto* item = findItem(*world.belongings.find(userId), id);
    if (!item) throw Refusal(wire::ErrorCode::InvalidItem, "You have no such item");
    if (isHeld(world.account(userId), id)) throw Refusal(wire::ErrorCode::InvalidItem, "This item is in use already");
    return *item;
}
void checkFree(const World& world, const std::string& userId, const std::vector<std::string>& ids) {
    for (auto id = ids.begin(); id != ids.end(); ++id) {
        freeItem(world, userId, *id);
        // The search finds the first equal id, which is this one unless it came earlier: in {a, b,
        // a} the third finds position 0 and is refused.
        if (std::find(ids.begin(), id, *id) != id)
            throw Refusal(wire::ErrorCode::InvalidItem, "An item can't be used twice");
    }
}
bool isTradableEquipment(const Catalogue& catalogue, const wire::NakamaItem& item) {
    auto* type = catalogue.find(item.type, item.level);
    return type && type->equipmentData && !item.nonNft;
}
bool isHeld(const Account& account, const std::string& id) {
    return std::ranges::any_of(account.effects, [&](auto& effect) { return contains(effect.taken, id); });
}
// An effect that takes an item but has a sockets entry for it only holds it for the meantime;
// without an entry the item goes.
bool isLeaving(const Account& account, const std::string& id) {
    return std::ranges::any_of(
        account.effects, [&](auto& effect) { return contains(effect.taken, id) && !effect.sockets.contains(id); });
}

// Copies everything, so the result outlives later changes to the belongings. Gems come along only
// through the sockets of a listed item.
Goods goodsOf(const Belongings& has, const std::vector<std::string>& ids) {
    Goods goods;
    for (auto& id : ids) {
        auto* item = findItem(has, id);
        if (!item) continue;
        goods.items.push_back(*item);
        auto* sockets = has.sockets.find(id);
        if (!sockets) continue;
        goods.sockets.set(id, *sockets);
        for (auto& gem : has.gems)
            if (contains(*sockets, gem.nft)) goods.gems.push_back(gem);
    }
    return goods;
}

// An item may be in both taken and given, as when its gems change: it is removed, then added again
// in its new state.
void exchange(World& world, const std::string& userId, const Goods& taken, const Goods& given) {
    auto& has = world.belongings.change(userId);
    wire::ItemsNotification update{.sockets = taken.sockets, .socketedGems = taken.gems};
    std::vector<std::string> gone;
    for (auto& item : taken.items) {
        update.items.push_back({wire::UpdateType::Lost, item});
        has.sockets.erase(item.nft);
        // An item that comes back keeps its id, so whoever wears it may go on wearing it.
        if (!isIn(given.items, item.nft)) gone.push_back(item.nft);
    }
    std::erase_if(has.items, [&](auto& item) { return isIn(taken.items, item.nft); });
    std::erase_if(has.gems, [&](auto& gem) { return isIn(taken.gems, gem.nft); });

    // An update tells only what is in the sockets now; a gem that leaves one that stays is told before.
    for (auto& [id, sockets] : given.sockets)
        for (auto& gem : taken.gems)
            if (auto* before = taken.sockets.find(id);
                before && contains(*before, gem.nft) && !contains(sockets, gem.nft))
                world.notify(userId, wire::NotificationCode::ItemLost, wire::ItemNotification{gem, {}, {gem}});
    for (auto item : given.items) {
        item.owner = userId;
        update.items.push_back({wire::UpdateType::Received, item});
        has.items.push_back(std::move(item));
    }
    for (auto& [id, sockets] : given.sockets) {
        update.sockets.set(id, sockets);
        has.sockets.set(id, sockets);
    }
    for (auto gem : given.gems) {
        gem.owner = userId;
        // Gems that were taken are in the update already; one that returns is not listed twice.
        if (!isIn(update.socketedGems, gem.nft)) update.socketedGems.push_back(gem);
        has.gems.push_back(std::move(gem));
    }
    if (!gone.empty()) takeOff(world, userId, gone);
    if (!update.items.empty()) world.notify(userId, wire::NotificationCode::ItemUpdates, update);
    if (!given.items.empty()) countThings(world, userId);
}

void changeBalance(std::vector<wire::SftBalance>& balances, const std::string& collection, const std::string& nonce,
                   const BigInteger& difference) {
    auto kind = std::ranges::find_if(
        balances, [&](auto& balance) { return balance.collection == collection && balance.nonce == nonce; });
    // A kind that isn't listed counts as zero. With 3 there, a difference of -5 gives -2 and is
    // refused before anything is written, while -3 gives 0 and the entry is dropped below.
    auto now = difference + (kind == balances.end() ? BigInteger() : kind->balance);
    if (now < BigInteger()) throw Refusal(wire::ErrorCode::InvalidItem, "You don't have that many");
    if (kind != balances.end()) kind->balance = now;
    else balances.push_back({collection, nonce, collection + "-" + nonce, now});
    std::erase_if(balances, [](auto& balance) { return balance.balance == BigInteger(); });
}
void addChests(World& world, const std::string& userId, const std::string& collection, const std::string& nonce,
               const BigInteger& amount) {
    changeBalance(world.accounts.change(userId).chests, collection, nonce, amount);
}

}
