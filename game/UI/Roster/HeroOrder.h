#pragma once

#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Player/Sorting.h"

// In which order a player wants to see his heroes: one for all lists, kept with the account.
namespace tindlewick::roster {

using heroes::Hero, player::SortDirection, player::SortKey, player::SortModeDefinition;
using Heroes = std::vector<std::shared_ptr<Hero>>;

std::optional<SortModeDefinition> StoredHeroOrder();
void StoreHeroOrder(SortModeDefinition order);
/// By level or ancient power; any other key leaves them as they are.
Heroes SortHeroes(Heroes heroes, SortKey key, SortDirection direction);
Heroes SortHeroes(Heroes heroes);    ///< as it is stored

}
