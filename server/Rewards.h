#pragma once

#include "server/Counting.h"
#include "server/World.h"

// What a change gives and takes; all of it belongs into a World::change, and the owner hears of it.
namespace tindlewick::server {

// ---- rewards -----------------------------------------------------------------------------------------------------
/// Gives rewards of any type, as they are authored.
wire::ReceivedReward grant(World& world, const std::string& userId, const std::vector<wire::RewardDefinition>& rewards,
                           wire::RewardSourceType source, const std::string& sourceId = {});
/// Opens chests at once. Their items are the player's; the answer that carries them lets him see them one by one.
wire::PendingChest openChests(World& world, const std::string& userId, items::NftType type, std::int32_t amount);

/// Marks a reward as taken; refuses the second time.
void claimOnce(World& world, const std::string& userId, const std::string& name);
bool isClaimed(const Account& account, const std::string& name);

// ---- currencies: what isn't there can't be taken --------------------------------------------------------------------
void payPremium(World& world, const std::string& userId, std::int32_t amount);
void addPremium(World& world, const std::string& userId, std::int32_t amount);
void addRunestones(World& world, const std::string& userId, std::int32_t amount);
void addZelt(World& world, const std::string& userId, const BigInteger& amount);
/// Chests can be bought for it, and nothing else.
void addLockedZelt(World& world, const std::string& userId, const BigInteger& amount);
void addPoints(World& world, const std::string& userId, std::int64_t amount);
void addDust(World& world, const std::string& userId, const Map<items::Rarity, std::int32_t>& dust);
/// An amount rounded to what players see of one, so that none is cut off before their eyes.
BigInteger asSeen(const World& world, const BigInteger& zelt);
/// With a number of a million digits one reckons for minutes.
bool fitsAPurse(const BigInteger& amount);
BigInteger claimableZelt(const World& world, const Account& account);    ///< what was left lying, or never came
BigInteger balanceOf(const Account& account, Currency currency);
/// After balances were set by hand: they count as received.
void openBooks(Account& account);

void addItems(World& world, const std::string& userId, std::vector<wire::NakamaItem> items);
/// A companion who comes once, to who has called him and has the points.
void bringDoz(World& world, const std::string& userId);
/// What boosters and the VIP level add is part of the answer.
std::int32_t addSeasonXp(World& world, const std::string& userId, std::int32_t amount);
float boosterBonus(const World& world, const Account& account, wire::BoosterType type);

// ---- energies -----------------------------------------------------------------------------------------------------
EnergyState energyState(const World& world, const Account& account, assets::EnergyType type);    ///< as last changed
float energyNow(const World& world, const Account& account, assets::EnergyType type);
void changeEnergy(World& world, const std::string& userId, assets::EnergyType type, float difference);

}
