#pragma once

#include "server/World.h"

// What a change gives and takes; all of it belongs into a World::change, and the owner hears of it.
namespace tindlewick::server {

struct AuthoredQuest;

wire::ReceivedReward grant(World& world, const std::string& userId, const std::vector<wire::RewardDefinition>& rewards,
                           wire::RewardSourceType source, const std::string& sourceId = {});

void payPremium(World& world, const std::string& userId, std::int32_t amount);    ///< refuses when it isn't there
void addPremium(World& world, const std::string& userId, std::int32_t amount);
void addZelt(World& world, const std::string& userId, const BigInteger& amount);
void addDust(World& world, const std::string& userId, const Map<items::Rarity, std::int32_t>& dust);
void addItems(World& world, const std::string& userId, std::vector<wire::NakamaItem> items);
void addSeasonXp(World& world, const std::string& userId, std::int32_t amount);

EnergyState energyState(const World& world, const Account& account, assets::EnergyType type);    ///< as last changed
float energyNow(const World& world, const Account& account, assets::EnergyType type);
void changeEnergy(World& world, const std::string& userId, assets::EnergyType type, float difference);

/// Counts for quests and achievements; what is reached is told.
void count(World& world, const std::string& userId, achievements::AchievementGroup what, std::int32_t amount = 1);
void renewQuests(World& world, const std::string& userId);    ///< when a new day has begun
wire::NakamaQuest newQuest(World& world, const AuthoredQuest& quest, std::int64_t end);
void countForQuests(World& world, const std::string& userId, const std::string& what, std::int32_t amount = 1);
/// Marks a reward as taken; refuses the second time.
void claimOnce(World& world, const std::string& userId, const std::string& name);
bool isClaimed(const Account& account, const std::string& name);

}
