#pragma once

#include "server/World.h"

// What players do, counted for quests and achievements; all of it belongs into a World::change.
namespace tindlewick::server {

struct AuthoredQuest;

/// One more deed of a kind. What is reached by it is told.
void count(World& world, const std::string& userId, achievements::AchievementGroup what, std::int32_t amount = 1);
/// For kinds that keep the best: a level, a rank, the number of things owned.
void reach(World& world, const std::string& userId, achievements::AchievementGroup what, std::int32_t score);
void countThings(World& world, const std::string& userId);    ///< what is owned now
/// The share of all players who have reached a step, from 0 to 1.
float shareWhoReached(const World& world, achievements::AchievementGroup what, std::int32_t threshold);

void renewQuests(World& world, const std::string& userId);    ///< when a new day has begun
wire::NakamaQuest newQuest(World& world, const AuthoredQuest& quest, std::int64_t end);
void countForQuests(World& world, const std::string& userId, const std::string& what, std::int32_t amount = 1);
/// Whether a quest asks for all others of its interval.
bool isTopLevel(wire::QuestGroup group);
void completeQuest(World& world, const std::string& userId, const std::string& questId);

}
