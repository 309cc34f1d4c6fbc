#pragma once

#include "server/World.h"

// Things and how they change hands. A thing that waits for a transaction stays where it is until that is through, and
// nobody else gets it meanwhile: of two operations on one thing, the first wins.
namespace tindlewick::server {

std::string newWallet(World& world);    ///< an address that nobody else has
bool isWallet(std::string_view address);

const wire::NakamaItem* findItem(const Belongings& has, const std::string& id);
/// One that can be used now; refuses what isn't there, and what a running transaction holds.
const wire::NakamaItem& freeItem(const World& world, const std::string& userId, const std::string& id);
void checkFree(const World& world, const std::string& userId, const std::vector<std::string>& ids);    ///< none twice
bool isTradableEquipment(const Catalogue& catalogue, const wire::NakamaItem& item);
bool isHeld(const Account& account, const std::string& id);       ///< by a running transaction
bool isLeaving(const Account& account, const std::string& id);    ///< held, and gone afterwards

Goods goodsOf(const Belongings& has, const std::vector<std::string>& ids);    ///< leaves out what isn't there
/// Takes and gives in one step, and tells the owner of both at once. What is gone isn't worn any more.
void exchange(World& world, const std::string& userId, const Goods& taken, const Goods& given);

/// Refuses when fewer are there than it takes.
void changeBalance(std::vector<wire::SftBalance>& balances, const std::string& collection, const std::string& nonce,
                   const BigInteger& difference);
void addChests(World& world, const std::string& userId, const std::string& collection, const std::string& nonce,
               const BigInteger& amount);    ///< closed ones

}
