/*
 * Loads the player's heroes and the definitions of their kinds, and merges them into what is held.
 * Whoever keeps a pointer to a hero sees its changes after a load.
 */
#include "game/Core/Heroes/HeroesSubsystem.h"

namespace tindlewick::heroes {

DATA_ASSET(HeroesSubsystem, ScriptableObjectSubsystem)

Task<> HeroesSubsystem::LoadData() {
    constexpr int pageSize = 50;
    auto owned = co_await rpc().ReadAllMercenarys(pageSize);
    auto unique = co_await rpc().ReadAllHeroes(pageSize);
    owned.insert(owned.end(), unique.begin(), unique.end());
    // All three reads come before any change to the heroes, so a failed one leaves them as they
    // were. The definitions must be in place before the loop below looks them up.
    SetDefinitions(co_await rpc().ReadAllHeroDefinitions());

    // Heroes that are no longer owned leave the list; others who hold the pointer keep the object
    // alive.
    std::erase_if(_heroes, [&](auto& held) { return std::ranges::find(owned, held->id, &Hero::id) == owned.end(); });
    for (auto& hero : owned) {
        hero.definition = GetHeroDefinitionByType(hero.heroType);
        // If A and B are held and B and C arrive, A is gone, B is changed in place and C is added.
        if (auto held = GetHeroById(hero.id)) held->ApplyChanges(hero);
        else _heroes.push_back(std::make_shared<Hero>(hero));
    }
}

void HeroesSubsystem::SetDefinitions(const std::vector<HeroDefinition>& definitions) {
    // Heroes that share an old definition keep it until the next load gives them a new one.
    _heroDefinitions.clear();
    for (auto& definition : definitions)
        if (!_heroDefinitions.contains(definition.heroType))
            _heroDefinitions.set(definition.heroType, std::make_shared<const HeroDefinition>(definition));
}

std::shared_ptr<Hero> HeroesSubsystem::GetHeroById(const std::string& heroId) const {
    auto found = std::ranges::find(_heroes, heroId, [](auto& hero) { return hero->id; });
    return found != _heroes.end() ? *found : nullptr;
}

std::shared_ptr<const HeroDefinition> HeroesSubsystem::GetHeroDefinitionByType(HeroType heroType) const {
    auto* definition = _heroDefinitions.find(heroType);
    return definition ? *definition : nullptr;
}

std::optional<Hero> HeroesSubsystem::GetNewHero(HeroType heroType) const {
    auto definition = GetHeroDefinitionByType(heroType);
    if (!definition) return {};
    // The id "-1" is a placeholder, and the hero isn't added to the list.
    return Hero{.id = "-1", .level = 1, .type = definition->class_, .heroType = heroType, .definition = definition};
}

}
