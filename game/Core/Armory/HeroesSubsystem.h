#pragma once

#include "game/Core/Communication/PlayerStore.h"

namespace tindlewick::armory {
class ArmorySubsystem;
}
namespace tindlewick::notifications {
class NotificationSubsystem;
}
namespace tindlewick::profile {
class ProfileSubsystem;
}

namespace tindlewick::heroes {

/// The player's heroes and the rules of their kinds. A hero stays the same object for as long as it is owned: loads and
/// answers change it in place.
class HeroesSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData() { return Refresh(); }
    void SetDefinitions(const std::vector<HeroDefinition>& definitions);    ///< of the kinds; the first of each counts

    const std::vector<std::shared_ptr<Hero>>& GetHeroes() const { return _heroes; }
    std::shared_ptr<Hero> GetHeroById(const std::string& heroId) const;
    std::shared_ptr<const HeroDefinition> GetHeroDefinitionByType(HeroType heroType) const;
    /// One that isn't owned, to look at; none of a kind that the server doesn't know.
    std::optional<Hero> GetNewHero(HeroType heroType) const;
    bool IsMercenary(HeroType heroType) const;
    bool HeroIsUsed(const std::string& heroId) const;    ///< leads a pawn of some army
    std::string GetHeroName(const Hero& hero) const;     ///< its own, or that of its kind

    // ---- What is done with them. A refusal is shown, and then they give none; only Rename fails.
    Task<std::shared_ptr<Hero>> CreateMercenary(HeroType heroType);
    Task<> Rename(std::string heroId, std::string newName);
    Task<std::optional<Hero>> ApplyRunestones(std::string heroId, int runeStones);
    Task<> LevelUpHero(std::string heroId);
    Task<> BreakthroughHero(std::string heroId);    ///< a level that costs: it has come when the payment has
    /// What a reset would bring, when it is dry; otherwise none.
    Task<std::optional<wire::ResetHeroResponse>> ResetHero(std::string heroId, bool dryRun);
    Task<> DismissMercenary(std::string heroId);    ///< from every army too

    Event<std::shared_ptr<Hero>> OnHeroRenamed, OnMercenaryAdded, OnRunestonesApplied, OnHeroLevelUp,
        OnHeroBreakthrough;
    Event<std::shared_ptr<Hero>> OnHeroUpdate;    ///< it was reset
    Event<std::string> OnDismissMercenary;        ///< the id of one who is gone

private:
    struct Owned {
        std::vector<Hero> heroes;
        std::vector<HeroDefinition> definitions;
    };
    Task<Owned> ReadAll();
    Task<> Read() override;
    void CleanUp() override { _heroes.clear(); }
    std::shared_ptr<Hero> Take(const Hero& hero);
    void FirePawnsChanged(const std::string& heroId) const;

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<notifications::NotificationSubsystem> _notificationSubsystem;
    std::vector<HeroType> _mercenaryTypes{HeroType::MercenaryKnight, HeroType::MercenaryArcher, HeroType::MercenaryMage,
                                          HeroType::MercenaryCleric};
    FIELDS(_profileSubsystem, _armorySubsystem, _notificationSubsystem, _mercenaryTypes)

    Map<HeroType, std::shared_ptr<const HeroDefinition>> _heroDefinitions;
    std::vector<std::shared_ptr<Hero>> _heroes;
};

}
