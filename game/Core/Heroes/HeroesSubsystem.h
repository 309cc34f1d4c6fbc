#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"

namespace tindlewick::heroes {

/// The player's heroes and the rules of their kinds. A hero stays the same object for as long as it is owned: a load
/// changes it in place.
class HeroesSubsystem : public ScriptableObjectSubsystem {
public:
    Task<> LoadData();
    void SetDefinitions(const std::vector<HeroDefinition>& definitions);    ///< of the kinds; the first of each counts

    const std::vector<std::shared_ptr<Hero>>& GetHeroes() const { return _heroes; }
    std::shared_ptr<Hero> GetHeroById(const std::string& heroId) const;
    std::shared_ptr<const HeroDefinition> GetHeroDefinitionByType(HeroType heroType) const;
    /// One that isn't owned, to look at; none of a kind that the server doesn't know.
    std::optional<Hero> GetNewHero(HeroType heroType) const;

private:
    communication::RPC& rpc() const { return _communication->nakama().rpc(); }

    Asset<communication::CommunicationSubsystem> _communication;
    FIELDS(_communication)

    Map<HeroType, std::shared_ptr<const HeroDefinition>> _heroDefinitions;
    std::vector<std::shared_ptr<Hero>> _heroes;
};

}
