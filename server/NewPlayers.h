#pragma once

#include "server/Catalogue.h"
#include "server/World.h"

namespace tindlewick::server {

// All of these belong into a World::change.

std::string createAccount(World& world, const std::string& username, const Outfit& outfit);
/// Gives an account these things in place of all that it had.
void equip(World& world, const std::string& userId, const Outfit& outfit);
/// Things for an account that has lost them; its balances and its rank stay.
void equipAnew(World& world, const std::string& userId);
void addRivals(World& world);                                  ///< those who aren't there
void makeHistory(World& world, const std::string& rivalId);    ///< what somebody has done who played so many matches
Outfit rivalOutfit(const World& world, wire::Rank rank);

wire::NakamaItem newItem(World& world, const std::string& owner, items::NftType type, items::Level level, int quality);
/// Equipment of that rarity at level One, of whatever class and slot the reward leaves open.
wire::NakamaItem randomItem(World& world, const std::string& owner, items::Rarity rarity,
                            std::optional<wire::PawnType> class_ = {}, std::optional<items::Category> slot = {});
/// What was drawn, and for whoever has played only a few matches the first of several draws that one of his heroes
/// would put on. What was just `found`, too, isn't in his bag yet.
wire::NakamaItem drawnFor(const World& world, const std::string& owner, const std::vector<wire::NakamaItem>& found,
                          const std::function<wire::NakamaItem()>& draw);
/// As good as somebody in this outfit finds them: the better, the rarer.
wire::NakamaItem foundItem(World& world, const std::string& owner, const Outfit& outfit);
std::vector<wire::NakamaItem> chestItems(World& world, const std::string& owner, const AuthoredChest& chest);
/// Of names and faces he gets those that are rarest among his owner's heroes.
heroes::Hero newHero(World& world, const Belongings& has, wire::PawnType class_, int level, bool isRival = false);
std::string nameForHero(World& world, const Belongings& has, wire::PawnType class_, bool isRival = false);
std::string idForHero(World& world, const Belongings& has, wire::PawnType class_);

}
