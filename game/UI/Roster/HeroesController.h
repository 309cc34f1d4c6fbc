#pragma once

#include "game/Kit/FadeTransition.h"
#include "game/Kit/Heroes/HeroGrid.h"
#include "game/Kit/SortButtons.h"
#include "game/UI/Roster/HeroOrder.h"

namespace tindlewick::roster {

using cards::HeroDisplay;

/// All heroes of the player, and at the end a place to hire one more. A press on a hero opens his page.
class HeroesContentController : public Component {
public:
    void Init();    ///< everybody, whatever was filtered
    void InitHeroes(Heroes heroes);
    void Open(const Hero& hero) { _heroGrid->Select(hero); }
    Event<> OnHeroClicked;    ///< his page is on its way
    Event<> OnBack;           ///< it couldn't be opened

private:
    void Created() override;
    void Enabled() override;
    void HandleSort(SortKey sortKey, SortDirection sortDirection);
    void Filter();
    static bool canRise(const Hero& hero) { return hero.definition && !hero.isMaxLevel() && hero.CurrentLevelFull(); }
    Task<> HandleHeroClicked(HeroDisplay heroDisplay);
    Task<> HandleEmptyHeroClicked();
    void HandleMercenaryAdded(std::shared_ptr<Hero> hero);
    void HandleHeroChanged(std::shared_ptr<Hero> hero) { _heroGrid->Renew(*hero); }

    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Ref<kit::SortButtonGroup> _sortButtonGroup;
    Ref<cards::HeroDisplayGridController> _heroGrid;
    Ref<Toggle> _used, _levelUp;
    Ref<SceneObject> _ready;    // how many can rise
    FIELDS(_heroesSubsystem, _armorySubsystem, _sortButtonGroup, _heroGrid, _used, _levelUp, _ready)

    Busy _opening;
    bool _isShown = false;
};

/// The screen of the heroes: its controls make room for a hero's page, and come back after it.
class HeroesController : public Component {
private:
    void Created() override;
    Task<> ShowWanted();
    Task<> Start() override;
    void Enabled() override;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Ref<HeroesContentController> _heroesContentController;
    Ref<kit::FadeTransition> _transition;
    FIELDS(_heroesSubsystem, _heroesContentController, _transition)
};

}
